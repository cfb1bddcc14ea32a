#pragma once

#include "engine/platform/ios/DeviceProperties.h"
#include "game/screens/base/ScreenBase.h"

#include <memory>
#include <vector>

namespace Tavrel
{
// Opens and closes the game's screens, bars and popups. Requests are carried out once a frame, with transitions; a
// canvas that opens replaces the one before it, which the way back remembers.
class CanvasManager
{
public:
    static CanvasManager& GetInstance();

    CanvasManager();
    CanvasManager(const CanvasManager&) = delete;
    CanvasManager& operator=(const CanvasManager&) = delete;
    virtual ~CanvasManager();

    // Requests. Opening takes back a close of the same frame, and the other way round.
    void Open(ScreenId id);
    void Close(ScreenId id);
    void CloseAll(ScreenId keep = NoScreen);
    void OpenWhenAllowed(const AsciiString& layoutName); // from links: after the intro, without a run
    void GoBack();                                       // closes the popup on top, or returns to the canvas before
    void HandleBackKey();
    void ClearBackStack() { backStack.clear(); }

    // Questions
    bool IsOpenOrPending(ScreenId id) const;
    bool IsClosedOrClosing(ScreenId id) const;
    bool HasOpen(ScreenKind kind) const { return !GetOpen(kind).empty(); }
    virtual bool HasScreen(ScreenId id) const = 0; // whether the game knows what belongs behind its layout
    ScreenBase* GetScreen(ScreenId id) const { return screens[size_t(id)].get(); } // null until it was needed
    ScreenBase* GetOrCreateScreen(ScreenId id);
    ScreenBase* GetPopup() const;    // the first one that is open
    ScreenBase* GetTopPopup() const; // the one that lies over the others
    ScreenBase* GetCanvas() const;   // the one that is open
    void DestroyScreen(ScreenId id);

    // Once a frame: first Update, then the interface, ScreenFlow::ProcessFrame, and ProcessEvents
    virtual void Update(float seconds);
    void ProcessEvents();

protected:
    virtual std::unique_ptr<ScreenBase> CreateScreen(ScreenId id) = 0;
    virtual void OnScreenOpened(ScreenId /*id*/) {}
    virtual void OnPopupClosed() {}
    virtual bool IsKeptInHistory(ScreenId id) const { return id > PopupInfoTutorial; }
    virtual ScreenId GetHomeScreen() const { return NoScreen; } // where the way back ends
    virtual bool IsLinkAllowed() const { return true; }
    virtual bool HandlesBackKeyOnBar() { return false; }

private:
    using Ids = std::vector<ScreenId>;

    Ids& GetOpen(ScreenKind kind) { return open[size_t(kind)]; }
    const Ids& GetOpen(ScreenKind kind) const { return open[size_t(kind)]; }
    template <typename Action>
    void ForEachOpen(const Action& action);

    void RememberForBack(ScreenId left, ScreenId next);
    bool ArePicturesLoaded() const;
    void CarryOutRequests();
    void OpenNow(ScreenId id, AsciiString from);
    void StartOpening(ScreenId id, const AsciiString& from);
    void StartClosing(ScreenId id, const AsciiString& to);
    void FinishTransitions();
    void UpdateKeys();
    void OpenPendingLink();
    void OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&, const std::string&);

    std::array<std::unique_ptr<ScreenBase>, ScreenCount> screens;
    std::array<Ids, 3> open; // by kind, in the order of opening
    Ids openRequests;
    Ids closeRequests;
    Ids opening; // whose transition runs
    Ids closing;
    Ids backStack; // the last one is the nearest
    AsciiString pendingLink;
};
}
