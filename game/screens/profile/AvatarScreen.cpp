/*
 * Lists the avatars the player may see and lets one be chosen. Entering rebuilds the rows from the
 * definitions and notes which row each avatar landed in. The id stored on a cell's button comes
 * back with its events, and OnEvent uses it to find the avatar again. Choosing one updates the
 * profile, refreshes the screens that show the avatar and closes the popup, while a locked one
 * only brings up a message.
 */
#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/profile/ProfileScreen.h"

#include <map>

namespace Tavrel
{
namespace
{
// All avatars in rows of five. Pressing one chooses it, or says how to get it.
class AvatarScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowAvatar(const Element& cell, const DefAvatar& avatar);
    void Choose(const DefAvatar& avatar);
    void ExplainHowToGet(const DefAvatar& avatar);

    std::map<AsciiString, int> rows; // by the avatar's id
};

const RegisterScreen<AvatarScreen> registration(PopupProfileAvatar);

constexpr int AvatarsInRow = 5;
constexpr const char* Rows = "swipie_avatar_row";

void AvatarScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    layout[Rows].ClearPages();
    rows.clear();
    Element column;
    for (const DefAvatar& avatar : GetDefs<DefAvatar>())
    {
        // Skipped before the counting, so a hidden avatar leaves no gap in its row.
        if (avatar.isHiddenUntilOwned && !GetProfile()->identity.avatars.IsUnlocked(&avatar))
            continue;
        // The map holds one entry per avatar shown so far, so its size is the position of the next
        // one. The seventh has count 6, which gives row 6 / 5 = 1; a new row begins at counts 0,
        // 5, 10 and so on, and column keeps pointing to it in between.
        const int count = int(rows.size());
        if (count % AvatarsInRow == 0)
            column = layout[Rows].AddPage()["swipie_avatar_column"];
        rows[avatar.GetId()] = count / AvatarsInRow;
        ShowAvatar(column.AddPage(), avatar);
    }
}

void AvatarScreen::ShowAvatar(const Element& cell, const DefAvatar& avatar)
{
    const bool isOwned = GetProfile()->identity.avatars.IsUnlocked(&avatar);
    // Prizes are shown before they're owned, with an icon for where they come from: prestige or an
    // event. Default and hidden avatars get neither icon.
    const bool isPrize = !avatar.isUnlockedByDefault && !avatar.isHiddenUntilOwned;
    const bool isOfPrestige = avatar.unlockMethod == DefAvatar::UnlockMethod::Prestige;
    cell["btn_pic"].SetUserData(avatar.GetId());
    // Gives each button a name of its own, made from the avatar's id. It follows the user data
    // because that line still finds the button under its old name.
    cell["btn_pic"].Rename(Format("button_{0}", avatar.GetId()));
    cell["avatar_icon"].SetPicture(avatar.icon);
    cell.FireTrigger(isOwned ? "set_enabled" : "set_locked");
    if (&avatar == GetProfile()->identity.GetAvatar())
        cell.FireTrigger("set_chosen");
    cell.FireTrigger(isPrize && isOfPrestige ? "enable_icon_prestige" : "disable_icon_prestige");
    cell.FireTrigger(isPrize && !isOfPrestige ? "enable_icon_event" : "disable_icon_event");
    if (isPrize && !isOfPrestige)
        cell["icon_event"].SetPicture(avatar.eventIcon);
}

void AvatarScreen::OnEvent(const ScreenEvent& event)
{
    const DefAvatar* avatar = GetDefs<DefAvatar>().FindById(event.inheritedUserData.View());
    // Events whose user data names no avatar, such as those without any, are ignored.
    if (!avatar)
        return;
    if (event.Is("pic_pressed"))
        Choose(*avatar);
    else if (event.Is("pic_pressed_locked"))
        ExplainHowToGet(*avatar);
    else if (const auto row = rows.find(avatar->GetId()); event.Is("avatar_focus") && row != rows.end())
        layout[Rows].GoToPage(row->second);
}

void AvatarScreen::Choose(const DefAvatar& avatar)
{
    // Set first, since the screens refreshed below are meant to show the new choice. Either of
    // them may be absent.
    GetProfile()->identity.SetAvatar(&avatar);
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (auto* profile = screens.Find<ProfileScreen>())
        profile->RefreshNameAndAvatar();
    if (auto* bar = screens.Find<MainBarScreen>())
        bar->RefreshProfile();
    Close();
}

void AvatarScreen::ExplainHowToGet(const DefAvatar& avatar)
{
    // Prestige avatars share one message; the others bring their own, and without one the press
    // does nothing.
    const AsciiString key = avatar.unlockMethod == DefAvatar::UnlockMethod::Prestige
                                ? AsciiString("SKINS_MESSAGE_PRESTIGE")
                                : avatar.unlockMessage;
    if (!key.IsEmpty())
        Screens().ShowMessage(GetGameText(key));
}
}
}
