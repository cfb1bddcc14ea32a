#pragma once

#include "game/app/PlayerProfile.h"
#include "game/screens/ScreenBase.h"

#include <map>
#include <set>

namespace Tavrel
{
// The hub between runs: the hero as he will fly, the way into the next run, and the doors to all other screens, each
// with a mark when there is something to take.
class MainMenuScreen final : public ScreenBase
{
public:
    MainMenuScreen() : ScreenBase(CanvasMain) {}

    // The skins and jetpack screens show here what they offer; null means what the player wears.
    void RefreshSkins(const DefHeroSkin* heroSkin = nullptr, const DefJetpackSkin* jetpackSkin = nullptr);
    void RefreshBadges();

    void OnBack() override {}

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void UnlockSections();
    void GiveDefaultThings();

    void RefreshLocks();
    void RefreshNotifications();
    void RefreshPlay();
    void RefreshNextRun();
    void RefreshEvent();
    void ShowCurrentEvent(const DefEvent& event);
    void ShowNextBoss();
    void RefreshEventTime();
    void OpenNextPopup();
    void ShowNewExperience();

    void GoTo(ScreenId screen);
    void StartRun();
    void Switch(const char* element, bool isOn, const char* onTrigger, const char* offTrigger);

    std::set<ScreenId> shownNotices;           // in this visit
    std::map<AsciiString, bool> shownSwitches; // a trigger is fired only when its state changes
    int shownEnergy = -1;
    int shownMoney = -1; // coins, gems and experience together: any change may open or close something
    const DefEvent* shownEvent = nullptr;
    int64_t shownEventTime = -1;
};
}
