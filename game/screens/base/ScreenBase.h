#pragma once

#include "engine/core/Format.h"
#include "game/screens/base/ScreenFlow.h"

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
    static AsciiString GetGameText(const AsciiString& key);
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

    // Changing the layout. An element is named by its handle, "panel.title" is one within another.
    void FireTrigger(const AsciiString& trigger);
    void SetText(const AsciiString& element, const AsciiString& text);
    void SetInputText(const AsciiString& element, const AsciiString& text); // of a field to type in
    template <typename... Arguments> // from the game's texts, with "{0}" and so on filled in
    void SetTextByKey(const AsciiString& element, const AsciiString& key, const Arguments&... arguments)
    {
        SetText(element, Format(GetGameText(key), arguments...));
    }
    template <typename T>
    void SetProperty(const AsciiString& element, const AsciiString& property, const T& value)
    {
        flow.Change(id, element, [property, value](Component& found) { ApplyProperty(found, property, value); });
    }
    void SetFontSize(const AsciiString& element, int size) { SetProperty(element, "fontSize", float(size)); }
    void SetFont(const AsciiString& element, const AsciiString& name) { SetProperty(element, "fontName", name); }
    void SetPosition(const AsciiString& element, Vector2 position)
    {
        SetProperty(element, "position", Vector3{position.x, position.y, 0});
    }
    void SetScale(const AsciiString& element, Vector3 scale) { SetProperty(element, "scale", scale); }
    void SetWidth(const AsciiString& element, float width) { SetProperty(element, "width", width); }
    void SetHeight(const AsciiString& element, float height) { SetProperty(element, "height", height); }
    void SetPercentageSize(const AsciiString& element, Vector2 size) { SetProperty(element, "percentageSize", size); }
    void SetColour(const AsciiString& element, Colour colour) { SetProperty(element, "colour", colour); }
    void SetColourBoost(const AsciiString& element, Colour colour); // adds each part that is full
    void SetUserData(const AsciiString& element, const AsciiString& text) { SetProperty(element, "userData", text); }
    void SetTexture(const AsciiString& element, const AsciiString& texture, const AsciiString& atlas = {});
    void SetAnimationTime(const AsciiString& element, const AsciiString& animation, float seconds); // it stays there
    void Rename(const AsciiString& element, const AsciiString& newName) { SetProperty(element, "handle", newName); }
    void SetSkeleton(const AsciiString& element, const AsciiString& file, const AsciiString& skeletonFile);
    void SetSkeletonSkin(const AsciiString& element, const AsciiString& skin)
    {
        SetProperty(element, "spineSkin", skin);
    }
    void SetSkeletonAnimation(const AsciiString& element, const AsciiString& name)
    {
        SetProperty(element, "animation", name);
    }
    void SubscribeTouches(const AsciiString& element, bool isSubscribed);
    void SubscribeSlider(const AsciiString& element);
    void SubscribeTextInput(const AsciiString& element,
                            bool isSubscribed); // which then takes only what names consist of

    // Pages of a swipie
    AsciiString AddPage(const AsciiString& swipie, const AsciiString& contentTemplate = {}); // returns its handle
    void ClearPages(const AsciiString& swipie);
    void GoToPage(const AsciiString& swipie, int page, bool isAnimated = true);
    void GoToPage(const AsciiString& swipie, const AsciiString& page, bool isAnimated = true); // by its handle
    void GoToNextPage(const AsciiString& swipie); // after the last comes the first

    // What several screens tell of the player, in elements of the same names
    void FillSaveSlotSummary(const AsciiString& element, const PlayerProfile& profile, int slot);
    void ShowPrestige(const PlayerProfile& profile, const AsciiString& element = {});
    void ShowXpReward(const PlayerProfile& profile, int level); // of the level after this one
    void ShowHero(const AsciiString& skeleton, const DefHeroSkin* heroSkin = nullptr,
                  const DefJetpackSkin* jetpackSkin = nullptr); // null means what he wears
    void ShowEventBackground();                                 // over the layout's own, when an event brings one
    void ShowBadgePrice(const AsciiString& element, const BadgeUpgrade& upgrade);

    void SetFocusTarget(const AsciiString& element, int frames = 1); // for controllers
    static bool IsSteeredByController(); // or by keys; elements get the focus by touches, too

    static AsciiString JoinElementPath(const AsciiString& prefix, const AsciiString& name);
    static AsciiString NextElementId(); // a name that no element has

    ScreenFlow& flow = ScreenFlow::GetInstance();

private:
    template <typename T>
    static void ApplyProperty(Component& element, const AsciiString& name, const T& value)
    {
        if (auto* property = element.GetPropertyMap().Find<T>(name))
            property->SetValue(value);
        else
            LogMissingProperty(element, name);
    }
    static void LogMissingProperty(const Component& element, const AsciiString& name);

    void ApplyPendingState();
    void EnterState();
    void ExitState();

    const ScreenId id;
    bool isLoaded = false;
    bool isActive = false;
    bool isShown = false;
    bool areTriggersLocked = false;
    bool isTransitionDone = true;
    bool isFast = false;
    State state = State::None;
    State requested = State::None;
    float stateTime = 0;
    AsciiString focusTarget;
    int focusDelay = 0;
};
}
