/*
 * Fills the event card of the main menu. RefreshEvent picks the subject, compares it with
 * shownEvent and shownNextEvent and redraws the card only if it differs, whereas the remaining
 * time of an event is brought up to date on each call. A negative shownEventTime means that no
 * card has been drawn yet; it forces a drawing and leaves out the turn of the card.
 */
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainMenuScreen.h"

#include <algorithm>

// The panel above the play button: the current event, the next one, or the boss at the end of the laboratory
namespace Tavrel
{
void MainMenuScreen::RefreshEvent()
{
    const PlayerProfile& profile = *GetProfile();
    const DefEvent* current = profile.seasons.GetCurrent();
    int64_t secondsUntilStart = 0;
    const bool areEventsOpen = profile.sections.IsUnlocked(GameSection::Factory);
    // Asked for only without a current event; otherwise secondsUntilStart stays 0 and isn't used.
    const DefEvent* next = current || !areEventsOpen ? nullptr : profile.seasons.GetUpcoming(&secondsUntilStart);
    // Points aren't compared, so progress within the same event or laboratory doesn't redraw the
    // card by itself.
    const bool isNew = current != shownEvent || next != shownNextEvent || shownEventTime < 0;
    if (isNew && shownEventTime >= 0)
        layout.FireTrigger("event_turn"); // so that the card doesn't just change in front of the player
    shownEvent = current;
    shownNextEvent = next;
    if (isNew && current)
        ShowCurrentEvent(*current);
    else if (isNew && next)
        ShowNextEvent(*next);
    else if (isNew)
        ShowNextBoss();
    if (isNew)
        ShowEventBackground();
    if (current || next)
        ShowEventTime(current ? current->GetPeriod(profile.Now()).end - profile.Now() : secondsUntilStart);
}

void MainMenuScreen::ShowCurrentEvent(const DefEvent& event)
{
    const PlayerProfile& profile = *GetProfile();
    const MetaTables& tables = *GetMetaTables();
    layout.FireTrigger("event_enable");
    layout["event_name"].SetText(event.name);
    layout["event_goal"].SetText(GetGameText(event.description));
    layout["event_spine"].SetSkeleton(event.icons.mainMenuSpineAtlas, event.icons.mainMenuSpineSkeleton);
    layout["event_spine"].SetSkeletonAnimation(event.icons.mainMenuSpineAnim);
    // Mini-events stop here, without points, level or bar.
    if (event.type == DefEvent::Type::MiniEvent)
        return layout.FireTrigger("enable_minievent");

    constexpr int LastLevel = int(MetaTables::SeasonTiers) - 1;
    const int points = profile.seasons.GetPoints(&event);
    const int level = std::clamp(profile.seasons.GetLevel(&event), 0, LastLevel);
    const int start = tables.GetEventLevelStart(level);
    // If the level goes from 300 to 500, 350 points read 50/200 and fill a quarter of the bar. The
    // minimum of 1 keeps the division below valid when start and end are equal.
    const int needed = std::max(tables.GetEventLevelEnd(level) - start, 1);
    // The level is clamped to LastLevel, so the finished state needs a test of its own to show one
    // more.
    const bool isComplete = points >= tables.GetEventLevelEnd(LastLevel);
    layout["event_points"].SetText(
        Format("{0}/{1}", FormatThousands(std::clamp(points - start, 0, needed)), FormatThousands(needed)));
    layout["bar_xp_value"].SetText(Format("{0}", isComplete ? LastLevel + 1 : level));
    layout["bar_fill"].SetAnimationTime("bar_fill", std::clamp(float(points - start) / float(needed), 0.0f, 1.0f));
}

void MainMenuScreen::ShowNextEvent(const DefEvent& event)
{
    layout.FireTrigger("set_no_event");
    layout.FireTrigger("event_enable");
    layout.FireTrigger("set_next_event");
    layout["event_name"].SetText(event.name);
    layout["event_goal"].SetTextByKey("EVENT_NEXT");
    layout["event_spine"].SetSkeleton(event.icons.mainMenuSpineAtlas, event.icons.mainMenuSpineSkeleton);
    layout["event_spine"].SetSkeletonAnimation(event.icons.mainMenuSpineAnimNextEvent);
}

void MainMenuScreen::ShowNextBoss()
{
    // Set even if there is no laboratory, or a negative value would make each call of RefreshEvent
    // count as new.
    shownEventTime = 0;
    const PlayerProfile& profile = *GetProfile();
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.story.labIndex);
    if (!lab)
        return;
    const int goal = std::max(lab->bossKudos, 1);
    // With a goal of 5000, a best of 1200 fills 0.24 of the bar; 6000 is cut to 5000, which makes
    // isKnown true.
    const int flown = std::clamp(profile.story.GetBestPoints(*lab), 0, goal);
    layout.FireTrigger("set_no_event");
    layout["event_name"].SetText(lab->bossName);
    layout["event_timer"].SetText({});
    const AsciiString goalText = FormatThousands(goal);
    const bool isKnown = flown == goal; // each run begins at 0, so the player doesn't stand before the boss
    layout["event_goal"].SetText(Format(GetGameText(isKnown ? "BOSS_MET" : "BOSS_WAY"), goalText));
    layout["event_points"].SetText(isKnown ? AsciiString() : Format("{0}/{1}", FormatThousands(flown), goalText));
    layout["event_icon"].SetPicture(lab->bossIcon);
    layout["bar_fill"].SetAnimationTime("bar_fill", float(flown) / float(goal));
}

void MainMenuScreen::ShowEventTime(int64_t seconds)
{
    // This also keeps shownEventTime from turning negative, which would look like a card that was
    // never drawn.
    seconds = std::max<int64_t>(seconds, 0);
    if (seconds == shownEventTime)
        return;
    shownEventTime = seconds;
    layout["event_timer"].SetText(FormatDuration(seconds));
}
}
