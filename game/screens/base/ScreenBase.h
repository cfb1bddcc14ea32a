#pragma once

#include "game/gameplay/skeleton/BundleFigure.h"
#include "game/screens/base/Element.h"

#include <any>
#include <optional>
#include <vector>

namespace Tavrel
{
class CanvasManager;
class DefHeroSkin;
class DefJetpackSkin;
class PlayerProfile;
struct BadgeUpgrade;

// The game's half of a screen, a bar or a popup. The other half is its layout: the screen changes the layout's elements
// by name, and OnEvent receives what the player does with them.
//
// A screen is created and loaded when it's first needed, and then kept. Each time it opens, it goes through Opening to
// Running, and fills its layout there.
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
    void SetRequest(std::any newRequest) { request = std::move(newRequest); }
    void EnterAgain(std::any newRequest = {}); // fills the layout anew while the screen is open
    bool IsShown() const { return isShown; }
    bool IsActive() const { return isActive; }
    void Update(float seconds);
    void ProcessEvents();
    void WatchTransition(); // notices when the layout reports the end
    void StartTransition(bool isIn, const AsciiString& otherLayout);
    bool IsTransitionDone() const { return isTransitionDone; }
    void UpdateFocus();

    void Close();                                              // from now on it ignores presses
    virtual void OnBack();                                     // closes popups; canvases are left by the bar on top
    virtual uint32_t GetBarPartsInTheWay() const { return 0; } // parts of the bar on top to hide
    virtual void OnLanguageChanged() {}                        // set the texts again that code has put together

    bool LockTriggers(); // until it opens again; false if they were locked already
    void UnlockTriggers() { areTriggersLocked = false; }
    static float GetUiSpeedFactor();
    static AsciiString GetPlayerName(const PlayerProfile& profile);
    // What ShowHero shows. If it is loaded already, it appears in the layout's first frame.
    static BundleFigure::Names GetHeroFigure(const DefHeroSkin* heroSkin = nullptr,
                                             const DefJetpackSkin* jetpackSkin = nullptr);

protected:
    enum class State
    {
        None,
        Opening,
        Running
    };

    // What a screen does. Call the base class's version first.
    virtual void OnActiveChanged(bool /*isActive*/) {}
    virtual void OnEnterOpening() { RequestState(State::Running); }
    virtual void OnExitOpening() {}
    virtual void OnUpdateOpening(float /*seconds*/, float /*stateTime*/) {}
    virtual void OnEnterRunning();
    virtual void OnExitRunning() {}
    virtual void OnUpdateRunning(float /*seconds*/, float /*stateTime*/) {}
    virtual void OnEvent(const ScreenEvent&) {}

    // What the screen was opened with, or a default one if there was nothing
    template <typename Request>
    Request GetRequest() const
    {
        const auto* given = std::any_cast<Request>(&request);
        if (!given && request.has_value())
            LogWrongRequest();
        return given ? *given : Request();
    }

    void RequestState(State state) { requested = state; }
    void SetFastMode(bool isFast); // runs all animations of the interface ten times as fast

    // What several screens show, in elements of the same names
    static void FillSaveSlotSummary(const Element& where, const PlayerProfile& profile, int slot);
    static void ShowPrestige(const Element& where, const PlayerProfile& profile);
    int ShowXpBar(const PlayerProfile& profile, int hiddenLevels = 0); // leaves these out; returns the level shown
    // Shows the reward for the level after this one. Returns its name, or nothing if it's an amount.
    AsciiString ShowXpReward(const PlayerProfile& profile, int level);
    static void ShowHero(const Element& skeleton, const DefHeroSkin* heroSkin = nullptr,
                         const DefJetpackSkin* jetpackSkin = nullptr); // null: what he wears
    static void ShowHeroOf(const PlayerProfile& profile, const Element& skeleton);
    void ShowEventBackground(); // without an event's, the game's own
    static void ShowBadgePrice(const Element& where, const BadgeUpgrade& upgrade);
    template <typename IsOpen, typename GetName> // both get the tab's index; closed ones can't be chosen
    static std::vector<Element> ShowTabs(const Element& swipie, int count, int chosen, const IsOpen& isOpen,
                                         const GetName& getName)
    {
        std::vector<Element> tabs;
        swipie.ClearPages();
        for (int i = 0; i < count; ++i)
        {
            const Element tab = swipie.AddPage();
            tab.SetUserData(Format("{0}", i));
            tab["tab_name"].SetText(getName(i));
            tab.FireTrigger(!isOpen(i) ? "set_tab_locked" : i == chosen ? "set_tab_open" : "set_tab_closed");
            tabs.push_back(tab);
        }
        return tabs;
    }
    static void ChangeTab(const std::vector<Element>& tabs, size_t former, size_t chosen)
    {
        tabs[former].FireTrigger("set_tab_closed");
        tabs[chosen].FireTrigger("set_tab_open");
    }

    void SetFocusTarget(const Element& element, int frames = 1); // for keys and controllers
    static bool IsSteeredByController();                         // also true for the keyboard

private:
    const ScreenId id;

protected:
    const Element layout{id};
    ScreenFlow& flow = ScreenFlow::GetInstance();

private:
    void ApplyPendingState();
    void ExitState();
    void LogWrongRequest() const;

    std::any request;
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
