#pragma once

#include "engine/core/Singleton.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "game/screens/base/ScreenBase.h"
#include "game/screens/base/ScreenTable.h"

#include <any>
#include <map>
#include <memory>
#include <vector>

namespace Tavrel
{
// Opens and closes screens, bars and popups. That happens once a frame and with transitions. A canvas replaces the one
// before it, to which the way back leads.
class CanvasManager : public Singleton<CanvasManager>
{
public:
    CanvasManager();
    virtual ~CanvasManager();

    // Open and Close cancel each other within a frame. A screen that is open already changes only if there is a
    // request; it reads that with GetRequest.
    void Open(ScreenId id, std::any request = {});
    void Close(ScreenId id);
    void CloseAll(ScreenId keep = NoScreen);
    void OpenWhenAllowed(const AsciiString& layoutName); // for links: waits until intro and run are over
    void GoBack();                                       // closes the top popup, or returns to the last canvas
    void LeaveCanvas();                                  // returns to the last canvas, even if a popup is open
    void HandleBackKey();
    void ClearBackStack() { backStack.clear(); }

    // Questions
    bool IsOpenOrPending(ScreenId id) const;
    bool IsClosedOrClosing(ScreenId id) const;
    bool IsArriving(ScreenId id) const;  // what it is going to cover can still be seen
    bool IsPopupLeaving() const;         // it can still be seen
    bool HasOpen(ScreenKind kind) const; // or is about to open one
    bool IsWaitingForScreen() const;     // a canvas or popup opens once its pictures are loaded
    bool HasPendingLink() const { return !pendingLink.IsEmpty(); }
    virtual bool HasScreen(ScreenId id) const = 0; // whether it has a class
    ScreenBase* GetScreen(ScreenId id) const;      // null until it's first needed
    ScreenBase* GetOrCreateScreen(ScreenId id);
    ScreenBase* GetPopup() const;    // the lowest
    ScreenBase* GetTopPopup() const; // the highest
    ScreenBase* GetCanvas() const;
    void DestroyScreen(ScreenId id);

    // Once a frame: first Update, then ScreenFlow::ChangeLayouts, the interface, and ProcessEvents
    virtual void Update(float seconds);
    void ProcessEvents();

protected:
    virtual std::unique_ptr<ScreenBase> CreateScreen(ScreenId id) = 0;
    virtual void OnScreenOpened(ScreenId /*id*/) {}
    virtual bool CompleteRequests() { return true; } // adds what follows at once; false if that takes a frame more
    bool IsAboutToAppear(ScreenId canvas) const;     // with nothing over it
    virtual void OnPopupClosed() {}
    virtual ScreenId GetHomeScreen() const { return NoScreen; } // the end of the way back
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
    ScreenBase* GetTop() const { return GetTopPopup() ? GetTopPopup() : GetCanvas(); }
    void RememberFocus(ScreenId left);
    void RestoreFocus();
    void UpdateKeys();
    void OpenPendingLink();
    void OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&, const std::string&);

    std::map<ScreenId, std::unique_ptr<ScreenBase>> screens;
    std::array<Ids, 3> open; // by kind, in the order of opening
    Ids openRequests;
    std::map<ScreenId, std::any> requests; // requests for the screens in openRequests
    Ids closeRequests;
    Ids opening; // their transition is running
    Ids closing;
    Ids backStack;                                                          // the last one is where the player was last
    std::map<ScreenId, GameCore::GameCoreEntityWeakPtr<Component>> focuses; // what had it when another screen opened
    AsciiString pendingLink;
};
}
