#pragma once

#include "game/screens/base/Element.h"

#include <optional>

namespace Tavrel
{
class CanvasManager;
class DefHeroSkin;
class DefJetpackSkin;
class PlayerProfile;
struct BadgeUpgrade;

// The game's half of a screen, a bar or a popup. Its layout is the other half: the screen changes elements by name, and
// gets what the player does with them in OnEvent.
//
// A screen is made and loaded when it is first needed, and kept. Each time it is shown it passes Opening and enters
// Running, where it fills its layout.
class ScreenBase
{
public:
    explicit ScreenBase(ScreenId id);
    ScreenBase(const ScreenBase&) = delete;
    ScreenBase& operator=(const ScreenBase&) = delete;
    virtual ~ScreenBase();

    ScreenId GetId() const { return id; }

    // For the canvas manager
    void Load();
    void SetShown(bool value);
    void SetActive(bool value);
    bool IsShown() const { return isShown; }
    bool IsActive() const { return isActive; }
    void Update(float seconds);
    void ProcessEvents();
    void WatchTransition(); // sees whether the layout tells its end
    void StartTransition(bool isIn, const AsciiString& otherLayout);
    bool IsTransitionDone() const { return isTransitionDone; }
    void EndTransition() { isTransitionDone = true; }
    void UpdateFocus();

    void Close(); // and takes no more presses
    virtual void OnBack();
    virtual bool HidesPauseWhileOpen() const { return false; }
    virtual AsciiString GetTitleKey() const { return {}; }     // for the bar on top; empty: it keeps its title
    virtual uint32_t GetBarPartsInTheWay() const { return 0; } // of the bar on top: they are hidden
    virtual void OnLanguageChanged() {}                        // texts that the screen has put together are made anew

    bool LockTriggers(); // until it is entered again; false when they were locked already
    void UnlockTriggers() { areTriggersLocked = false; }
    static float GetUiSpeedFactor();
    static AsciiString GetPlayerName(const PlayerProfile& profile);

protected:
    enum class State
    {
        None,
        Opening,
        Running
    };

    // What a screen does. Call the base's version first.
    virtual void OnActiveChanged(bool /*isActive*/) {}
    virtual void OnEnterOpening() { RequestState(State::Running); }
    virtual void OnExitOpening() {}
    virtual void OnUpdateOpening(float /*seconds*/, float /*stateTime*/) {}
    virtual void OnEnterRunning();
    virtual void OnExitRunning() {}
    virtual void OnUpdateRunning(float /*seconds*/, float /*stateTime*/) {}
    virtual void OnEvent(const ScreenEvent&) {}

    void RequestState(State state) { requested = state; }
    void SetFastMode(bool isFast); // animations of the whole interface run ten times as fast

    // What several screens tell of the player, in elements of the same names
    static void FillSaveSlotSummary(const Element& where, const PlayerProfile& profile, int slot);
    static void ShowPrestige(const Element& where, const PlayerProfile& profile);
    void ShowXpReward(const PlayerProfile& profile, int level); // of the level after this one
    static void ShowHero(const Element& skeleton, const DefHeroSkin* heroSkin = nullptr,
                         const DefJetpackSkin* jetpackSkin = nullptr); // null means what he wears
    void ShowEventBackground();                                        // over the layout's own, when an event has one
    static void ShowBadgePrice(const Element& where, const BadgeUpgrade& upgrade);

    void SetFocusTarget(const Element& element, int frames = 1); // for controllers
    static bool IsSteeredByController();                         // or by keys; elements get the focus by touches, too

private:
    const ScreenId id;

protected:
    const Element layout{id}; // the whole of it
    ScreenFlow& flow = ScreenFlow::GetInstance();

private:
    void ApplyPendingState();
    void EnterState();
    void ExitState();

    bool isLoaded = false;
    bool isActive = false;
    bool isShown = false;
    bool areTriggersLocked = false;
    bool isTransitionDone = true;
    bool isFast = false;
    State state = State::None;
    State requested = State::None;
    float stateTime = 0;
    std::optional<Element> focusTarget;
    int focusDelay = 0;
};
}
