/*
 * Fills the endless lobby from the profile and the definitions whenever the screen is entered,
 * then reacts to its buttons. The Show methods write one part of the layout each and keep nothing
 * in the class, so calling one again is enough to refresh its part. Laboratory pages hand their
 * state to the event handler through their user data. Runs start through StartLobbyRun with its
 * default energy of 0, so an endless flight costs none.
 */
#include "engine/platform/ios/OpenUrl.h"
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The lobby of endless flights: the player's best one, the laboratories on the way, and the stickers left for today
class EndlessScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowRecord();
    void ShowStickers();
    void ShowLabs();
    void ShowLeaderboardNews();
};

const RegisterScreen<EndlessScreen> registration(CanvasEndless);

void EndlessScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    ShowRecord();
    ShowStickers();
    ShowLabs();
    ShowLeaderboardNews();
    layout.FireTrigger(GameProperties::Get().hasPlayTogether ? "set_challenge_enable" : "set_challenge_disable");
}

void EndlessScreen::ShowRecord()
{
    const int best = GetProfile()->endless.GetHighscore();
    layout["results_kudos_best"].SetText(FormatThousands(best));
    if (best == 0)
        layout.FireTrigger("disable_sparks");
}

void EndlessScreen::ShowStickers()
{
    const int limit = GetMetaTables()->stickiesPerDay;
    // If more stickies than the limit are recorded, the clamp keeps the text from going negative.
    // With a limit of 5, 2 collected show as 3/5 and a bar at 0.6, and 7 collected as 0/5.
    const int left = std::max(limit - GetProfile()->materials.GetDailyStickies(), 0);
    layout["stickies_left_today"].SetText(Format("{0}/{1}", left, limit));
    // A limit of 0 must not reach the division, so the bar is empty then.
    layout["stickies_bar"].SetAnimationTime("bar_fill", limit > 0 ? float(left) / float(limit) : 0);
}

void EndlessScreen::ShowLabs()
{
    const PlayerProfile& profile = *GetProfile();
    layout["swipie_lab"].ClearPages();
    for (const EndlessLabEntry& entry : GetDefs<DefLab>().endless.labs)
    {
        if (!entry.lab)
            continue;
        const Element page = layout["swipie_lab"].AddPage();
        // Strictly less, because the laboratory at labIndex isn't beaten yet: an entry that needs
        // 3 is closed at labIndex 3 and opens at 4. After a prestige, entries are open whatever
        // labIndex is.
        const bool isOpen = entry.storyLabNeeded < profile.story.labIndex || profile.story.GetPrestige() > 0;
        page["lab_name"].SetText(entry.name);
        // The entry's plain picture stands in when its backing has no texture.
        const Picture& backing = entry.backing.texture.IsEmpty() ? entry.picture : entry.backing;
        page["lab_backing"].SetPicture(backing);
        page["lab_icon"].SetPicture(entry.icon);
        // OnEvent tells open from locked pages by this alone: a press with empty user data shows
        // no message, and a locked page's name key goes into the text on how to unlock it.
        page.SetUserData(isOpen ? AsciiString() : entry.name);
        page.FireTrigger(isOpen ? "enable_lab" : "disable_lab");
    }
}

void EndlessScreen::ShowLeaderboardNews()
{
    layout["button_leaderboard"].FireTrigger(GetProfile()->endless.isLeaderboardDiscovered ? "notification_disable"
                                                                                           : "notification_enable");
}

void EndlessScreen::OnEvent(const ScreenEvent& event)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (event.Is("play_pressed"))
        StartLobbyRun({.kind = RunKind::Endless});
    else if (event.Is("pressed") && !event.inheritedUserData.IsEmpty())
        screens.ShowMessage(Format(GetGameText("ENDLESS_UNLOCK"), GetGameText(event.inheritedUserData)));
    else if (event.Is("leaderboard_pressed"))
    {
        // Set before ShowLeaderboardNews, which reads it to take the mark off the button.
        // HasEndlessNews on the modes screen also reports news until this is true.
        GetProfile()->endless.isLeaderboardDiscovered = true;
        GetProfile()->RequestSave();
        ShowLeaderboardNews();
        ShowLeaderboard(Leaderboard::Endless);
    }
    else if (event.Is("challenge_pressed"))
        OpenURL(GetPlayTogetherPage("endless"));
}
}
}
