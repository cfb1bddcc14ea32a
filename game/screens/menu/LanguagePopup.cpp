#include "engine/platform/ios/DeviceProperties.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
// The languages of the game. Pressing one changes all texts at once.
class LanguagePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;
    void ShowCurrent();
};

const RegisterScreen<LanguagePopup> registration(PopupSettingsLanguage);

const StringTable& GetTexts() { return *UserInterfaceManager::GetInstance().GetDefaultStringTable(); }

void LanguagePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowHero(layout["spine_telmo"]);
    layout["swipie_language_row"].ClearPages();
    if (!UserInterfaceManager::GetInstance().GetDefaultStringTable())
        return; // without texts there are no languages
    for (const StringTable::Language& language : GetTexts().GetLanguages())
    {
        const Element button =
            layout["swipie_language_row"].AddPage()["button_language"].Rename(Format("button_{0}", language.suffix));
        button.SetUserData(language.tag);
        button["language_title"].SetText(language.displayName);
        if (&language == GetTexts().GetLanguage())
            SetFocusTarget(button, 2); // once the list has it
    }
    ShowCurrent();
}

void LanguagePopup::ShowCurrent()
{
    for (const StringTable::Language& language : GetTexts().GetLanguages())
        layout[Format("button_{0}", language.suffix)].FireTrigger(&language == GetTexts().GetLanguage() ? "set_on"
                                                                                                        : "set_off");
}

void LanguagePopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("language_pressed") || event.inheritedUserData.IsEmpty())
        return;
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, event.inheritedUserData.CString());
    ShowCurrent();
    layout.FireTrigger("greet");
}
}
}
