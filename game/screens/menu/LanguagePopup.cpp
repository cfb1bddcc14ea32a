/*
 * Builds a button for each language of the string table and switches the game to the one that is
 * pressed. The tag ties the steps together: it names the button, so that ShowCurrent finds it
 * again, and it is the button's user data, which comes back with the press. The current language
 * isn't kept here but read from the string table each time.
 */
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "game/screens/base/GameScreenManager.h"

#include <cctype>
#include <string>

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

constexpr size_t ButtonsInRow = 4;

// Needs a string table. OnEnterRunning checks for it before the first call, and without one it
// adds no buttons.
const StringTable& GetTexts() { return *UserInterfaceManager::GetInstance().GetDefaultStringTable(); }

// "LANGUAGE_DE" for "de"; hyphens become underscores
AsciiString GetNameKey(const AsciiString& tag)
{
    std::string code(tag.View());
    for (char& c : code)
        c = c == '-' ? '_' : char(std::toupper(c));
    return Format("LANGUAGE_{0}", code);
}

void LanguagePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowHero(layout["spine_telmo"]);
    // Otherwise entering again would add all the languages a second time.
    layout["swipie_language_row"].ClearPages();
    if (!UserInterfaceManager::GetInstance().GetDefaultStringTable())
        return; // without texts there are no languages
    Element row;
    size_t count = 0;
    for (const StringTable::Language& language : GetTexts().GetLanguages())
    {
        // Every fourth language starts a new row: nine of them give rows of 4, 4 and 1.
        if (count++ % ButtonsInRow == 0)
            row = layout["swipie_language_row"].AddPage();
        const Element page = row["swipie_language_column"].AddPage();
        // The page's button has the same name on every page, so it gets one of its own, such as
        // "button_de".
        const Element button = page["button_language"].Rename(Format("button_{0}", language.tag));
        button.SetUserData(language.tag);
        button["language_title"].SetText(GetNameKey(language.tag));
        if (&language == GetTexts().GetLanguage())
            SetFocusTarget(button, 2); // once the list has it
    }
    ShowCurrent();
}

void LanguagePopup::ShowCurrent()
{
    // The current language is recognised by its address, so the loop has to go by reference; a
    // copy would never match.
    for (const StringTable::Language& language : GetTexts().GetLanguages())
        layout[Format("button_{0}", language.tag)].FireTrigger(&language == GetTexts().GetLanguage() ? "set_on"
                                                                                                     : "set_off");
}

void LanguagePopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("language_pressed") || event.inheritedUserData.IsEmpty())
        return;
    // Comes before ShowCurrent, which marks whatever language the table has by then.
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, event.inheritedUserData.CString());
    ShowCurrent();
    layout.FireTrigger("greet");
}
}
}
