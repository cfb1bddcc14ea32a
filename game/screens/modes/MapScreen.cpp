#include "game/defs/DefLab.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MenuRequest.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/modes/LobbyRun.h"
#include "game/screens/story/DialoguePopup.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Tavrel
{
namespace
{
// The laboratories of the story along a pipe: beaten ones, the one that is played, and those to come. Nothing is chosen
// here. After a victory the screen shows how the next laboratory opens.
class MapScreen final : public ScreenBase
{
public:
    MapScreen() : ScreenBase(CanvasMap) {}
    void OnBack() override {} // the bar on top leads back
    AsciiString GetTitleKey() const override { return "SCREEN_TITLE_MAP"; }

private:
    void OnEnterRunning() override;
    void OnExitRunning() override { AllowInput(true); }
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void FillLabs();
    void FillLab(int index, const DefLab& lab);
    void NameLab(int index, const DefLab& lab);
    int GetNearestPage(int index) const { return std::min(index, int(pages.size()) - 1); }

    void UpdateUnlock(float seconds);
    void ScrollToNewLab();
    void OpenNewLab();
    void ShowDialogue();
    void FinishUnlock();
    void AllowInput(bool isAllowed);

    void InviteToSwipe(float seconds);
    void OnSwiped();

    std::vector<AsciiString> pages; // of each laboratory and, after them, of those still to come
    int currentLab = 0;

    bool isUnlocking = false;
    bool isInputLocked = false; // by this screen
    float unlockTime = 0;
    size_t nextUnlockStep = 0;

    bool hasUnlocked = false; // in this visit: only then is the player invited to look around
    bool isHandShown = false;
    float idleTime = 0;
};

const RegisterScreen<MapScreen> registration(CanvasMap);

constexpr const char* Swipie = "swipie_laboratory";
constexpr float IdleTimeUntilHand = 3; // seconds
constexpr int FirstLabWithLock = 2;    // before, the first steps in the game lead the player themselves

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

const char* GetContent(int index) { return index == 0 ? "content_tutorial" : "content_default"; }
}

void MapScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    MenuRequest& request = MenuRequest::GetInstance();
    isUnlocking = std::exchange(request.isLabUnlockShown, false) || request.isStoryCompleted;
    hasUnlocked = isUnlocking;
    unlockTime = idleTime = 0;
    nextUnlockStep = 0;
    isHandShown = false;

    if (!Screens().HasScreen(PopupLeaderboards))
        FireTrigger("leaderboard_locked");
    FillLabs();
    if (isUnlocking && currentLab >= FirstLabWithLock)
        AllowInput(false);
}

void MapScreen::OnLanguageChanged()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    for (int i = 0; i < std::min(labs.GetStoryLabCount(), int(pages.size())); ++i)
        if (const DefLab* lab = labs.storyLabs[size_t(i)].Get())
            NameLab(i, *lab);
}

// The laboratories

void MapScreen::FillLabs()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    currentLab = GetProfile()->story.labIndex;
    ClearPages(Swipie);
    pages.clear();
    for (int i = 0; i < labs.GetStoryLabCount(); ++i)
    {
        pages.push_back(AddPage(Swipie));
        if (const DefLab* lab = labs.storyLabs[size_t(i)].Get())
            FillLab(i, *lab);
    }
    if (GameProperties::Get().hasComingSoonLab)
    {
        pages.push_back(AddPage(Swipie));
        const auto in = [this](const char* name) { return JoinElementPath(pages.back(), name); };
        SetText(in("lab_kudos"), "???");
        FireTrigger(in("set_content_coming_soon"));
        FireTrigger(in("marker_set_coming_soon"));
        SetPercentageSize(in("bar"), {0, 100});
    }
    if (!pages.empty()) // a new one is unlocked from the one before
        GoToPage(Swipie, pages[size_t(GetNearestPage(std::max(currentLab - int(isUnlocking), 0)))], false);
}

void MapScreen::FillLab(int index, const DefLab& lab)
{
    const AsciiString& page = pages[size_t(index)];
    const auto in = [&page](const char* name) { return JoinElementPath(page, name); };
    const bool isBeaten = index < currentLab;
    const bool isCurrent = index == currentLab && !isUnlocking;

    NameLab(index, lab);
    SetText(in("lab_kudos"), FormatShortNumber(lab.bossKudos));
    SetTexture(in("map_icon_texture"), lab.mapIcon.texture, lab.mapIcon.atlas);
    SetTexture(in("lab_texture"), lab.mapBackground.texture, lab.mapBackground.atlas);
    FireTrigger(in(lab.isBoss ? "enable_boss" : "disable_boss"));
    if (const DefSprite* boss = lab.mapBossSprite.Get())
    {
        SetSkeleton(in("boss_spine"), boss->filename, boss->filenameSkel);
        SetSkeletonSkin(in("boss_spine"), boss->skin);
        SetSkeletonAnimation(in("boss_spine"), isBeaten ? lab.mapBossAnimDefeated : lab.mapBossAnim);
    }
    if (index == currentLab)
        ShowHero(in("hero"));

    FireTrigger(JoinElementPath(in(GetContent(index)), isBeaten    ? "set_lab_previous"
                                                       : isCurrent ? "set_lab_current"
                                                                   : "set_lab_next"));
    FireTrigger(in(isBeaten ? "marker_set_done" : "marker_set_locked"));
    SetPercentageSize(in("bar"), {isBeaten ? 100.0f : 0.0f, 100});
    FireTrigger(in(index == 0 ? "set_content_tutorial" : "set_content_default"));
}

void MapScreen::NameLab(int index, const DefLab& lab)
{
    const AsciiString& page = pages[size_t(index)];
    SetTextByKey(JoinElementPath(page, index == 0 ? "name_level_tutorial" : "name_level"), lab.name);
    SetTextByKey(JoinElementPath(page, "name_act"), "ACT_N", lab.actNumber);
}

// A new laboratory

void MapScreen::OnUpdateRunning(float seconds, float)
{
    if (isUnlocking)
        UpdateUnlock(seconds);
    else if (hasUnlocked && !isHandShown)
        InviteToSwipe(seconds);
}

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
        if (!Screens().IsOpenOrPending(PopupDialogue))
            FinishUnlock();
    }
    else if (unlockTime >= Steps[nextUnlockStep].time)
        (this->*Steps[nextUnlockStep++].take)();
}

void MapScreen::ScrollToNewLab()
{
    if (!pages.empty())
        GoToPage(Swipie, pages[size_t(GetNearestPage(currentLab))]);
}

// After the last one there is nothing to open.
void MapScreen::OpenNewLab()
{
    if (currentLab >= GetDefs<DefLab>().GetStoryLabCount())
        return;
    const AsciiString& page = pages[size_t(currentLab)];
    FireTrigger(JoinElementPath(page, "set_lab_current"));
    FireTrigger(JoinElementPath(page, "play_anim_unlock"));
}

void MapScreen::ShowDialogue()
{
    const DefLab* beaten = currentLab > 0 ? GetDefs<DefLab>().GetStoryLab(currentLab - 1) : nullptr;
    if (!beaten || !beaten->mapDialogue)
        return;
    if (isInputLocked)
        flow.ReleaseInputLock(); // the dialogue is turned by touches, and covers the rest
    DialoguePopup::Play(*beaten->mapDialogue);
}

void MapScreen::FinishUnlock()
{
    isUnlocking = false;
    AllowInput(true);
    if (MenuRequest::GetInstance().isStoryCompleted)
        Screens().Open(PopupEndgame);
}

void MapScreen::AllowInput(bool isAllowed)
{
    if (!isAllowed)
        flow.SetInputLock(BarEffects, "button_dummy", true);
    else if (isInputLocked)
        flow.ReleaseInputLock();
    isInputLocked = !isAllowed;
    if (auto* bar = static_cast<MainBarScreen*>(Screens().GetScreen(BarMain)))
        bar->SetNavigationAllowed(isAllowed);
}

// What the player does

void MapScreen::InviteToSwipe(float seconds)
{
    if (!GetProfile()->isOnboardingFinished || Screens().IsOpenOrPending(PopupEndgame))
        return;
    idleTime += seconds;
    if (idleTime < IdleTimeUntilHand)
        return;
    isHandShown = true;
    FireTrigger("enable_hand");
}

void MapScreen::OnSwiped()
{
    if (std::exchange(isHandShown, false))
        FireTrigger("disable_hand");
    idleTime = 0;
}

void MapScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("leaderboard_pressed"))
        ShowLeaderboard(Leaderboard::Story);
    else if (event.Is("swipie_moved"))
        OnSwiped();
}
}
