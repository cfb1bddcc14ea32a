#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/profile/ProfileScreen.h"

namespace Tavrel
{
namespace
{
// Lets the player choose his name.
class ProfileNameScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override { layout[Input].SubscribeTextInput(false); }
    void OnEvent(const ScreenEvent& event) override;
    void SteerToAccept();
    void Accept();

    static constexpr const char* Input = "user_name_input";

    AsciiString name;
};

const RegisterScreen<ProfileNameScreen> registration(PopupProfileName);

void ProfileNameScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    name = GetProfile()->identity.isNameFirstEdit ? AsciiString() : GetProfile()->identity.name;
    layout[Input].SetInputText(name);
    layout[Input].SubscribeTextInput(true); // only now, so that the old name isn't checked
    SetFocusTarget(layout[Input]);
    layout.FireTrigger("accept_default");
    layout.FireTrigger("message_disable");
}

void ProfileNameScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::Kind::TextChanged)
        name = event.text;
    else if (event.kind == ScreenEvent::Kind::TextAccepted)
    {
        layout.FireTrigger(event.isLongEnough ? "accept_default" : "accept_locked");
        if (event.isLongEnough)
            SteerToAccept();
    }
    else if (event.kind == ScreenEvent::Kind::TextRejected)
        layout.FireTrigger("message_enable");
    else if (event.Is("accept_pressed") && name.GetLength() >= ScreenEvent::ShortestName)
        Accept();
    else if (event.Is("accept_pressed") || event.Is("accept_pressed_locked"))
        SetFocusTarget(layout[Input]);
}

// So that the key that ends the name also takes it
void ProfileNameScreen::SteerToAccept()
{
    layout["accept"].Change(
        [](Component& button)
        { UserInterfaceManager::GetInstance().GetDpadFocus().Request(static_cast<ComponentVisual&>(button), false); });
}

void ProfileNameScreen::Accept()
{
    PlayerProfile& profile = *GetProfile();
    profile.identity.name = name;
    profile.identity.isNameFirstEdit = false;
    profile.RequestSave();
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (auto* popup = screens.Find<ProfileScreen>())
        popup->RefreshNameAndAvatar();
    if (auto* bar = screens.Find<MainBarScreen>())
        bar->RefreshProfile();
    Close();
}
}
}
