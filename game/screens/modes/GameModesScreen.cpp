/*
 * Shows the doors to the arcade, endless, boss rush and challenge lobbies, with lock texts,
 * progress and news marks for each. The Modes table ties a lobby to its layout elements, its
 * locked event and the functions that describe it, and the loops over that table fill the texts
 * and marks. Pressing an open door goes through Enter, which marks news as read and then opens the
 * lobby. When the request names a lobby, the screen stays invisible and opens that lobby itself,
 * and remembers it for the next entry.
 */
#include "game/screens/modes/GameModesScreen.h"

#include "game/defs/DefBossRush.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The doors to the four modes besides the story. GameModesRequest leads straight on to one of them.
class GameModesScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { ShowTexts(); }
    void OnEvent(const ScreenEvent& event) override;

    void ShowModes();
    void ShowNotifications();
    void ShowTexts();
    void Enter(ScreenId lobby);
    void ReadNews(ScreenId lobby);

    // Kept between entries, so that coming back from that lobby can put the focus on its button.
    ScreenId passedLobby = NoScreen; // to which it has led on after a run
};

const RegisterScreen<GameModesScreen> registration(CanvasGameModes);

// A prestige opens the challenges even while their section is still locked.
bool AreChallengesOpen(const PlayerProfile& profile)
{
    return profile.sections.IsUnlocked(GameSection::Challenges) || profile.story.GetPrestige() > 0;
}

bool HasArcadeNews(const PlayerProfile& profile)
{
    return profile.sections.IsUnlocked(GameSection::Arcade) &&
           (!profile.sections.IsDiscovered(GameSection::Arcade) || profile.arcade.HasNews());
}

// Three things count as news: the section was never entered, a notification is waiting, or the
// endless leaderboard was never opened. Entering the lobby settles the first two, and the last one
// only goes when the leaderboard button there is pressed.
bool HasEndlessNews(const PlayerProfile& profile)
{
    return profile.sections.IsUnlocked(GameSection::Endless) &&
           (!profile.sections.IsDiscovered(GameSection::Endless) || profile.endless.isNotificationPending ||
            !profile.endless.isLeaderboardDiscovered);
}

bool HasChallengeNews(const PlayerProfile& profile)
{
    return profile.sections.IsUnlocked(GameSection::Challenges) && profile.challenges.isNotificationPending;
}

// The requirements for unlocking a mode

AsciiString DescribeLabToBeat(int storyLab)
{
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(storyLab);
    // An unknown laboratory gives an empty text, which leaves the lock label blank and makes
    // OnEvent show no message.
    return lab ? Format(GetGameText("CHALLENGE_UNLOCK"), GetGameText(lab->name)) : AsciiString();
}

AsciiString DescribeArcadeLock()
{
    return Format(GetGameText("UNLOCKS_AT_XP_LVL"), GetOpeningLevel(GameSection::Arcade));
}

AsciiString DescribeEndlessLock()
{
    const std::vector<EndlessLabEntry>& labs = GetDefs<DefLab>().endless.labs;
    // The first entry of the list stands for the whole mode, so the order of the definitions
    // decides which laboratory the text names.
    return labs.empty() ? AsciiString() : DescribeLabToBeat(labs.front().storyLabNeeded);
}

AsciiString DescribeBossRushLock() { return GetGameText("BR_MODE_LOCKED"); }

AsciiString DescribeChallengesLock()
{
    const DefChallengeSet* first = GetDefs<DefChallengeSet>().GetNearest(0);
    return first ? DescribeLabToBeat(first->storyLabIndex) : AsciiString();
}

// The player's progress in a mode, or how long it's still open

AsciiString DescribeArcadeTime(const PlayerProfile& profile)
{
    const MetaTables& tables = *GetMetaTables();
    // The schedule's own time, not the profile's clock directly, since the slots' end times are
    // compared with it.
    const uint64_t now = tables.GetScheduleTime(uint64_t(profile.Now())).time;
    uint64_t end = 0; // time when the first game ends
    if (const ArcadeSnapshot* snapshot = tables.FindSnapshot(now))
        for (const ArcadeSnapshot::Slot& slot : snapshot->slots)
            if (slot.mode >= 0 && slot.end > now)
                end = end == 0 ? slot.end : std::min(end, slot.end);
    return end == 0 ? AsciiString("-") : FormatDuration(int64_t(end - now));
}

AsciiString DescribeEndlessRecord(const PlayerProfile& profile)
{
    return FormatThousands(profile.endless.GetHighscore());
}

AsciiString DescribeBossRushRecord(const PlayerProfile& profile)
{
    return Format("{0}/{1}", profile.bossRush.bestScore, GetDefs<DefBossRushBoss>().GetCount());
}

AsciiString DescribeChallengesBeaten(const PlayerProfile& profile)
{
    const int sets = int(GetDefs<DefChallengeSet>().GetCount());
    int beaten = 0; // only of sets that there still are
    // Counting by the current sets keeps the first number in step with the second: progress stored
    // for a set that is no longer defined adds nothing. Three sets with 2, 0 and 5 completed give
    // 7 out of three times ChallengesPerSet.
    for (int set = 0; set < sets; ++set)
        beaten += profile.challenges.CountSetCompleted(set);
    return Format("{0}/{1}", beaten, sets * int(DefChallengeSet::ChallengesPerSet));
}

// One door. The describing functions are plain pointers that are called anew for each use, so the
// texts follow the current language and profile; describeLock serves both the label on the door
// and the message after pressing it.
struct Mode
{
    ScreenId lobby;
    const char* button;
    const char* lockedEvent;
    AsciiString (*describeLock)();
    const char* lockText;
    AsciiString (*describeState)(const PlayerProfile& profile);
    const char* stateText;
    bool (*hasNews)(const PlayerProfile& profile);
    const char* notification;
};
// The lambda captures nothing, so it converts to a plain function pointer like the others. A new
// row gets its texts, mark and locked message from the loops below, but its triggers in ShowModes,
// its pressed event in OnEvent and its news in ReadNews are written out by hand.
constexpr Mode Modes[] = {
    {CanvasArcade, "button_arcade", "arcade_pressed_locked", DescribeArcadeLock, "arcade_lock", DescribeArcadeTime,
     "arcade_time", HasArcadeNews, "notification_arcade"},
    {CanvasEndless, "button_endless", "endless_pressed_locked", DescribeEndlessLock, "endless_lock",
     DescribeEndlessRecord, "endless_best", HasEndlessNews, "notification_endless"},
    {CanvasBossRush, "button_boss_rush", "boss_rush_pressed_locked", DescribeBossRushLock, "boss_rush_lock",
     DescribeBossRushRecord, "boss_rush_best", [](const PlayerProfile& profile) { return profile.bossRush.HasNews(); },
     "notification_boss_rush"},
    {CanvasChallenges, "button_challenge", "challenge_pressed_locked", DescribeChallengesLock, "challenge_lock",
     DescribeChallengesBeaten, "challenge_beaten", HasChallengeNews, "notification_challenges"},
};
}

void GameModesScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // Comes before the lobby is opened below, so the bars and the music are also back when this
    // screen is only passed through after a run.
    BringBackMenu();
    ShowModes();
    ShowNotifications();
    ShowTexts();
    const ScreenId lobby = GetRequest<GameModesRequest>().lobby;
    // Both cases fire a trigger, because an earlier pass may have left the content invisible.
    layout.FireTrigger(lobby == NoScreen ? "set_visible_true" : "set_visible_false");
    if (lobby != NoScreen)
        Screens().Open(lobby);
    else if (const auto* left = std::ranges::find(Modes, passedLobby, &Mode::lobby); left != std::end(Modes))
        SetFocusTarget(layout[left->button]);
    // Must come after the search above, which still needs the previous value. An entry without a
    // lobby stores NoScreen, so the focus is set only once per pass.
    passedLobby = lobby;
}

void GameModesScreen::ShowModes()
{
    const PlayerProfile& profile = *GetProfile();
    layout.FireTrigger(profile.sections.IsUnlocked(GameSection::Arcade) ? "set_arcade_enable" : "set_arcade_locked");
    // Whether a door is shown at all is separate from whether it's locked: definitions and game
    // properties decide the first, the profile the second.
    layout.FireTrigger(GetDefs<DefGameMode>().isArcadeEnabled ? "set_arcade_show" : "set_arcade_hide");
    layout.FireTrigger(profile.sections.IsUnlocked(GameSection::Endless) ? "set_endless_enable" : "set_endless_locked");
    layout.FireTrigger(GameProperties::Get().hasEndlessMode ? "set_endless_show" : "set_endless_hide");
    layout.FireTrigger("set_boss_rush_show");
    if (!profile.bossRush.IsUnlocked())
        layout.FireTrigger("set_boss_rush_locked");
    layout.FireTrigger(AreChallengesOpen(profile) ? "set_challenge_enable" : "set_challenge_locked");
}

void GameModesScreen::ShowNotifications()
{
    for (const Mode& mode : Modes)
        layout[mode.notification].FireTrigger(mode.hasNews(*GetProfile()) ? "notification_enable"
                                                                          : "notification_disable");
}

void GameModesScreen::ShowTexts()
{
    for (const Mode& mode : Modes)
    {
        // Runs on entry and again when the language changes. The time left in the arcade is
        // therefore a snapshot and doesn't count down while the screen stays open.
        layout[mode.lockText].SetText(mode.describeLock());
        layout[mode.stateText].SetText(mode.describeState(*GetProfile()));
    }
}

void GameModesScreen::OnEvent(const ScreenEvent& event)
{
    // Locked presses are looked up in the table first and end here even if there's no text to
    // show, so they can never enter a lobby.
    for (const Mode& mode : Modes)
        if (event.Is(mode.lockedEvent))
        {
            if (const AsciiString text = mode.describeLock(); !text.IsEmpty())
                Screens().ShowMessage(text);
            return;
        }

    if (event.Is("arcade_pressed"))
        Enter(CanvasArcade);
    else if (event.Is("endless_pressed"))
        Enter(CanvasEndless);
    else if (event.Is("boss_rush_pressed") && GetProfile()->bossRush.IsUnlocked())
        Enter(CanvasBossRush);
    else if (event.Is("challenge_pressed"))
        Enter(CanvasChallenges);
}

void GameModesScreen::Enter(ScreenId lobby)
{
    // Read first, so the flags are already cleared and their save requested when the lobby opens.
    ReadNews(lobby);
    Screens().Open(lobby);
}

// Clears the flags that HasEndlessNews and HasChallengeNews look at. The marks on this screen
// aren't redrawn here; they follow the next time it's entered.
void GameModesScreen::ReadNews(ScreenId lobby)
{
    PlayerProfile& profile = *GetProfile();
    if (lobby == CanvasEndless)
    {
        profile.endless.isNotificationPending = false;
        profile.sections.SetDiscovered(GameSection::Endless, true);
    }
    else if (lobby == CanvasChallenges)
    {
        profile.challenges.isNotificationPending = false;
        profile.sections.SetDiscovered(GameSection::Challenges, true);
    }
    profile.RequestSave();
}
}
