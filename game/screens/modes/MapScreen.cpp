/*
 * Draws the story as a row of pages and, on request, plays the opening of the newest laboratory.
 * Entering resets the visit's state, loads the boss figures and fills the pages. While isUnlocking
 * is set, the update runs timed steps that scroll, open the page and play the dialogue, then
 * FinishUnlock saves, redraws the texts and gives the input back. Otherwise the screen just waits
 * for events, and a hand may invite the player to swipe. The drawing methods look at both
 * currentLab and isUnlocking, so these must be set before the pages are filled.
 */
#include "game/screens/modes/MapScreen.h"

#include "game/defs/DefLab.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/LabRequirement.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/MainMenuScreen.h"
#include "game/screens/modes/LobbyRun.h"
#include "game/screens/story/DialoguePopup.h"
#include "game/services/AnalyticsRecorder.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

namespace Tavrel
{
namespace
{
// The story's laboratories along a pipe: beaten, current and future ones. The next flight can start here, too. After a
// victory, the map shows how the next laboratory opens.
class MapScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void LoadBosses();
    void FillLabs();
    void FillLab(int index, const DefLab& lab);
    void NameLab(int index, const DefLab& lab);
    bool DoFlightsLeadTo(int index) const;
    // Limits an index to the last page: with 10 pages, 10 becomes 9. Without any pages the result
    // is -1, so callers check that first.
    int GetNearestPage(int index) const { return std::min(index, int(pages.size()) - 1); }

    void UpdateUnlock(float seconds);
    void ScrollToNewLab();
    void OpenNewLab();
    void ShowDialogue();
    void FinishUnlock();
    void AllowInput(bool isAllowed);

    void EnterLab(int index);
    void InviteToSwipe(float seconds);
    void OnSwiped();

    std::vector<Element> pages; // first the laboratories, then placeholders for future ones
    // Index of the next laboratory to beat, so the ones before it are beaten. Once the story is
    // over it equals the number of laboratories and points past the last one.
    int currentLab = 0;
    std::vector<Bundle::AssetUse> figures; // of all bosses

    bool isUnlocking = false;
    bool isInputLocked = false; // by this screen
    float unlockTime = 0;
    // Index into the steps of UpdateUnlock; equal to their number once the last has been taken.
    size_t nextUnlockStep = 0;

    bool hasUnlocked = false; // a laboratory, in this visit; only then is the player invited to look around
    bool isHandShown = false;
    float idleTime = 0;
};

const RegisterScreen<MapScreen> registration(CanvasMap);

constexpr const char* Swipie = "swipie_laboratory";
constexpr float IdleTimeUntilHand = 3; // seconds

const char* GetContent(int index) { return index == 0 ? "content_tutorial" : "content_default"; }
}

void MapScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const auto request = GetRequest<MapRequest>();
    // The end of the story plays the same sequence, but there is no new laboratory to look at, so
    // hasUnlocked stays false and the hand never appears.
    isUnlocking = request.showsUnlock || request.isStoryCompleted;
    hasUnlocked = request.showsUnlock && !request.isStoryCompleted;
    unlockTime = idleTime = 0;
    nextUnlockStep = 0;
    isHandShown = false;

    LoadBosses();
    FillLabs();
    if (isUnlocking) // leaving now would skip the dialogue
        AllowInput(false);
    else
        GetAnalytics().SendDiscovery("map");
}

void MapScreen::OnExitRunning()
{
    // Leaving in the middle of the sequence would otherwise keep the navigation bar blocked on
    // other screens.
    AllowInput(true);
    figures.clear();
}

void MapScreen::OnLanguageChanged()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    // The page count can be higher, because of the placeholder at the end, or 0 if the pages
    // aren't filled yet. The smaller number keeps both lists within bounds.
    for (int i = 0; i < std::min(labs.GetStoryLabCount(), int(pages.size())); ++i)
        if (const DefLab* lab = labs.storyLabs[size_t(i)].Get())
            NameLab(i, *lab);
}

// The laboratories

// Otherwise they would be loaded one by one on the main thread while the screen appears.
void MapScreen::LoadBosses()
{
    std::vector<BundleFigure::Names> names;
    for (const auto& lab : GetDefs<DefLab>().storyLabs)
        if (const DefSprite* boss = lab ? lab->mapBossSprite.Get() : nullptr)
            names.push_back({boss->filename, boss->filenameSkel, boss->skin});
    // Held in a member until the screen is left, so the figures stay in use while the pages show
    // them.
    figures = BundleFigure::Use(names);
}

void MapScreen::FillLabs()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    currentLab = GetProfile()->story.labIndex;
    layout[Swipie].ClearPages();
    pages.clear();
    for (int i = 0; i < labs.GetStoryLabCount(); ++i)
    {
        // A page is added even when the definition is missing, so that page numbers and laboratory
        // indices stay the same.
        pages.push_back(layout[Swipie].AddPage());
        if (const DefLab* lab = labs.storyLabs[size_t(i)].Get())
            FillLab(i, *lab);
    }
    if (GameProperties::Get().hasComingSoonLab)
    {
        pages.push_back(layout[Swipie].AddPage());
        pages.back()["lab_kudos"].SetText("???");
        pages.back().FireTrigger("set_content_coming_soon");
        pages.back().FireTrigger("marker_set_coming_soon");
        pages.back()["bar"].SetPercentageSize({0, 100});
    }
    // With currentLab at 4, the list starts at page 3 during an unlock and at page 4 otherwise.
    // The lower limit of 0 covers an unlock at index 0, and GetNearestPage covers a finished
    // story.
    if (!pages.empty()) // if a new one opens, start at the one before it
        layout[Swipie].GoToPage(pages[size_t(GetNearestPage(std::max(currentLab - int(isUnlocking), 0)))], false);
}

void MapScreen::FillLab(int index, const DefLab& lab)
{
    const Element& page = pages[size_t(index)];
    const bool isBeaten = index < currentLab;
    // During an unlock the new laboratory is drawn as a future one, so OpenNewLab has something to
    // open.
    const bool isCurrent = index == currentLab && !isUnlocking;

    NameLab(index, lab);
    // OnEvent reads the number back from this text. The placeholder page gets none, which is how a
    // press on it is told from a press on a locked laboratory.
    page.SetUserData(Format("{0}", index));
    page["lab_kudos"].SetText(FormatShortNumber(lab.bossKudos));
    page["map_icon_texture"].SetPicture(lab.mapIcon);
    page["lab_texture"].SetPicture(lab.mapBackground);
    page.FireTrigger(lab.isBoss ? "enable_boss" : "disable_boss");
    if (const DefSprite* boss = lab.mapBossSprite.Get())
    {
        page["boss_spine"].SetSkeleton(boss->filename, boss->filenameSkel);
        page["boss_spine"].SetSkeletonSkin(boss->skin);
        page["boss_spine"].SetSkeletonAnimation(isBeaten ? lab.mapBossAnimDefeated : lab.mapBossAnim);
    }
    if (index == currentLab)
        ShowHero(page["hero"]);

    // The first laboratory has a content element of its own, so the trigger must go to the one
    // that GetContent names for this index.
    page[GetContent(index)].FireTrigger(isBeaten ? "set_lab_previous" : isCurrent ? "set_lab_current" : "set_lab_next");
    page.FireTrigger(isBeaten ? "marker_set_done" : "marker_set_locked");
    page["bar"].SetPercentageSize({isBeaten ? 100.0f : 0.0f, 100});
    page.FireTrigger(index == 0 ? "set_content_tutorial" : "set_content_default");
}

void MapScreen::NameLab(int index, const DefLab& lab)
{
    const Element& page = pages[size_t(index)];
    page[index == 0 ? "name_level_tutorial" : "name_level"].SetText(lab.name);
    page["name_act"].SetTextByKey("ACT_N", lab.actNumber);
    // The requirement stays blank during the unlock; FinishUnlock calls this again once
    // isUnlocking is off, and only then do it and the price appear.
    page["lab_requirement"].SetText(index == currentLab && !isUnlocking ? DescribeRequirement(lab) : AsciiString());
    if (isUnlocking || !DoFlightsLeadTo(index))
        return;
    page.FireTrigger("set_price");
    page["flight_price"].SetText(Format("{0}", GetMetaTables()->energy.runCost));
}

// After the story, they lead to its last laboratory.
bool MapScreen::DoFlightsLeadTo(int index) const
{
    // With 10 laboratories, currentLab 4 gives only index 4, and currentLab 10 gives index 9.
    return index == std::min(currentLab, GetDefs<DefLab>().GetStoryLabCount() - 1);
}

// A new laboratory

void MapScreen::OnUpdateRunning(float seconds, float)
{
    if (isUnlocking)
        UpdateUnlock(seconds);
    else if (hasUnlocked && !isHandShown)
        InviteToSwipe(seconds);
}

// Takes at most one step per update, in order, even after a long frame: if the first update lasts
// 3 seconds, the three steps still run in three successive updates. From the update after the last
// step on, it waits for the dialogue to close. If ShowDialogue had nothing to play, the sequence
// finishes right there.
void MapScreen::UpdateUnlock(float seconds)
{
    struct Step
    {
        float time; // seconds since the screen was entered
        void (MapScreen::*take)();
    };
    constexpr Step Steps[] = {
        {0.3f, &MapScreen::ScrollToNewLab}, {0.5f, &MapScreen::OpenNewLab}, {2.0f, &MapScreen::ShowDialogue}};

    unlockTime += seconds;
    if (nextUnlockStep == std::size(Steps))
    {
        // Pending counts too, since a dialogue that was just requested may not be open yet.
        if (!Screens().IsOpenOrPending(PopupDialogue))
            FinishUnlock();
    }
    else if (unlockTime >= Steps[nextUnlockStep].time)
        (this->*Steps[nextUnlockStep++].take)();
}

void MapScreen::ScrollToNewLab()
{
    // Here the page after the one FillLabs started at comes into view, unless the story is over
    // and there's no further page.
    if (!pages.empty())
        layout[Swipie].GoToPage(pages[size_t(GetNearestPage(currentLab))]);
}

// After the last one, there's nothing to open.
void MapScreen::OpenNewLab()
{
    if (currentLab >= GetDefs<DefLab>().GetStoryLabCount())
        return;
    ScrollToNewLab(); // again, since an impatient tap stops the list
    const Element& page = pages[size_t(currentLab)];
    page.FireTrigger("set_lab_current");
    page.FireTrigger("play_anim_unlock");
}

void MapScreen::ShowDialogue()
{
    ScrollToNewLab();
    // The dialogue belongs to the laboratory just beaten, the one before currentLab. At index 0
    // there is none.
    const DefLab* beaten = currentLab > 0 ? GetDefs<DefLab>().GetStoryLab(currentLab - 1) : nullptr;
    if (!beaten || !beaten->mapDialogue)
        return;
    if (isInputLocked)
        flow.ReleaseInputLock(); // the dialogue needs touches, and covers everything else
    DialoguePopup::Play(*beaten->mapDialogue);
}

void MapScreen::FinishUnlock()
{
    // Has to be cleared before OnLanguageChanged below, because NameLab leaves out the requirement
    // and the price while it's set.
    isUnlocking = false;
    // The dialogue counts as seen only here, after it has closed, so a sequence broken off earlier
    // leaves the flag as it was.
    GetProfile()->story.isLabDialoguePending = false;
    GetProfile()->RequestSave();
    OnLanguageChanged(); // now with what the new laboratory requires
    AllowInput(true);
    if (GetRequest<MapRequest>().isStoryCompleted)
        Screens().Open(PopupEndgame);
}

void MapScreen::AllowInput(bool isAllowed)
{
    if (!isAllowed)
        flow.SetInputLock(BarEffects, "button_dummy", true);
    else if (isInputLocked)
        flow.ReleaseInputLock();
    isInputLocked = !isAllowed;
    // The bar is looked up each time and may not be there; then only the input lock changes.
    if (auto* bar = Screens().Find<MainBarScreen>())
        bar->SetNavigationAllowed(isAllowed);
}

// What the player does

void MapScreen::InviteToSwipe(float seconds)
{
    // Time spent in the onboarding or under the endgame popup doesn't count as idle, since the
    // method returns before adding it.
    if (!GetProfile()->isOnboardingFinished || Screens().IsOpenOrPending(PopupEndgame))
        return;
    idleTime += seconds;
    if (idleTime < IdleTimeUntilHand)
        return;
    isHandShown = true;
    layout.FireTrigger("enable_hand");
}

void MapScreen::OnSwiped()
{
    // The trigger is fired only if the hand was really visible. Clearing the flag also lets the
    // update count again, so the hand returns after another 3 idle seconds.
    if (std::exchange(isHandShown, false))
        layout.FireTrigger("disable_hand");
    idleTime = 0;
}

void MapScreen::EnterLab(int index)
{
    // Only one laboratory can be flown to, so a press on any other just says so. For the right one
    // the main menu starts the run, and if that screen isn't found, nothing happens.
    if (!DoFlightsLeadTo(index))
        Screens().ShowMessage(GetGameText("LAB_CALM"));
    else if (auto* menu = Screens().Find<MainMenuScreen>())
        menu->StartRun();
}

void MapScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("leaderboard_pressed"))
        ShowLeaderboard(Leaderboard::Story);
    else if (event.Is("lab_pressed"))
        EnterLab(std::atoi(event.inheritedUserData.CString()));
    else if (event.Is("lab_pressed_locked"))
        Screens().ShowMessage(GetGameText(event.inheritedUserData.IsEmpty() ? "COMING_SOON" : "LAB_LOCKED"));
    else if (event.Is("swipie_moved"))
        OnSwiped();
}
}
