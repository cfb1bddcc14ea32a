#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainMenuScreen.h"

#include <algorithm>

// The panel over the play button: the event that goes on, or else the next one, or the boss that waits at the end of
// the laboratory.
namespace Tavrel
{
void MainMenuScreen::RefreshEvent()
{
    const PlayerProfile& profile = *GetProfile();
    const DefEvent* current = profile.seasons.GetCurrent();
    int64_t secondsUntilStart = 0;
    const bool areEventsOpen = profile.sections.IsUnlocked(GameSection::Factory);
    const DefEvent* next = current || !areEventsOpen ? nullptr : profile.seasons.GetUpcoming(&secondsUntilStart);
    const bool isNew = current != shownEvent || next != shownNextEvent || shownEventTime < 0;
    shownEvent = current;
    shownNextEvent = next;
    if (isNew && current)
        ShowCurrentEvent(*current);
    else if (isNew && next)
        ShowNextEvent(*next);
    else if (isNew)
        ShowNextBoss();
    if (isNew)
        ShowBackground(current);
    if (current || next)
        ShowEventTime(current ? current->GetPeriod(profile.Now()).end - profile.Now() : secondsUntilStart);
}

void MainMenuScreen::ShowBackground(const DefEvent* event)
{
    const bool hasOwn = event && !event->mainMenuBack.texture.IsEmpty();
    const Picture& picture = hasOwn ? event->mainMenuBack : GameProperties::Get().mainMenuBackground;
    if (!picture.texture.IsEmpty())
        SetTexture("bg_main_menu", picture.texture, picture.atlas);
}

void MainMenuScreen::ShowCurrentEvent(const DefEvent& event)
{
    const PlayerProfile& profile = *GetProfile();
    const MetaTables& tables = *GetMetaTables();
    FireTrigger("event_enable");
    SetText("event_name", GetGameText(event.name));
    SetText("event_goal", GetGameText(event.description));
    SetSkeleton("event_spine", event.icons.mainMenuSpineAtlas, event.icons.mainMenuSpineSkeleton);
    SetSkeletonAnimation("event_spine", event.icons.mainMenuSpineAnim);
    if (event.type == DefEvent::Type::MiniEvent)
        return FireTrigger("enable_minievent");

    constexpr int LastLevel = int(MetaTables::SeasonTiers) - 1;
    int points = 0;
    const int level = std::clamp(profile.seasons.GetPoints(&event, points), 0, LastLevel);
    const int start = tables.GetEventLevelStart(level);
    const int way = std::max(tables.GetEventLevelEnd(level) - start, 1);
    const bool isComplete = points >= tables.GetEventLevelEnd(LastLevel);
    SetText("event_points", Format("{0}/{1}", std::clamp(points - start, 0, way), way));
    SetText("event.bar_xp_value", Format("{0}", isComplete ? LastLevel + 1 : level));
    SetAnimationTime("event.bar_fill", "bar_fill", std::clamp(float(points - start) / float(way), 0.0f, 1.0f));
}

void MainMenuScreen::ShowNextEvent(const DefEvent& event)
{
    FireTrigger("set_no_event");
    FireTrigger("event_enable");
    FireTrigger("set_next_event");
    SetText("event_name", GetGameText(event.name));
    SetTextByKey("event_goal", "EVENT_NEXT");
    SetSkeleton("event_spine", event.icons.mainMenuSpineAtlas, event.icons.mainMenuSpineSkeleton);
    SetSkeletonAnimation("event_spine", event.icons.mainMenuSpineAnimNextEvent);
}

void MainMenuScreen::ShowNextBoss()
{
    shownEventTime = 0;
    const PlayerProfile& profile = *GetProfile();
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.story.labIndex);
    if (!lab)
        return;
    const int way = std::max(lab->bossKudos, 1);
    const int flown = std::clamp(profile.jetpacks.GetKudos(), 0, way);
    FireTrigger("set_no_event");
    SetText("event_name", GetGameText(lab->bossName));
    SetText("event_timer", {});
    SetTextByKey("event_goal", "BOSS_WAY");
    SetTexture("event_icon", lab->bossIcon.texture, lab->bossIcon.atlas);
    SetText("event_points", Format("{0}/{1}", flown, way));
    SetAnimationTime("event.bar_fill", "bar_fill", float(flown) / float(way));
}

void MainMenuScreen::ShowEventTime(int64_t seconds)
{
    seconds = std::max<int64_t>(seconds, 0);
    if (seconds == shownEventTime)
        return;
    shownEventTime = seconds;
    SetText("event_timer", FormatDuration(seconds));
}
}
