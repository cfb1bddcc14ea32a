/*
 * Decides which screens are open and moves them on once a frame. Open and Close mostly just note
 * requests, which CarryOutRequests turns into changes when the pictures are loaded, so a screen
 * may ask for another in the middle of its own update. An open screen's id is in the list of its
 * kind; while a transition runs, the id is also in opening or, once it has left that list, in
 * closing. The back stack holds the way back through the canvases, and focuses holds what was
 * chosen on screens that were left or covered.
 */
#include "game/screens/base/CanvasManager.h"

#include "engine/core/Log.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/RunControl.h"
#include "game/screens/base/FocusFrame.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
bool Contains(const std::vector<ScreenId>& ids, ScreenId id)
{
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}
}

CanvasManager::CanvasManager()
{
    DeviceProperties::GetInstance().AddObserver(DeviceProperties::LANGUAGE, {this, &CanvasManager::OnLanguageChanged});
    UserInterfaceManager::GetInstance().GetDpadFocus().placed.Add(&ShowFocusFrame);
}

// Both registrations from the constructor are undone first, since the language observer holds a
// pointer to this manager.
CanvasManager::~CanvasManager()
{
    UserInterfaceManager::GetInstance().GetDpadFocus().placed.Remove(&ShowFocusFrame);
    DeviceProperties::GetInstance().RemoveObserver(DeviceProperties::LANGUAGE,
                                                   {this, &CanvasManager::OnLanguageChanged});
    // Done by hand so that the screens go while the manager's other members still exist.
    screens.clear();
}

// Visits at most 32 screens of each kind, oldest first. Each is looked up again just before its
// turn, so one that an earlier action has destroyed is skipped.
template <typename Action>
void CanvasManager::ForEachOpen(const Action& action)
{
    constexpr size_t MaxOpen = 32;
    for (const Ids& kind : open)
    {
        std::array<ScreenId, MaxOpen> ids; // a copy, since a screen may open and close others
        const auto end = std::copy_n(kind.begin(), std::min(kind.size(), MaxOpen), ids.begin());
        for (auto id = ids.begin(); id != end; ++id)
            if (ScreenBase* screen = GetScreen(*id))
                action(*screen);
    }
}

void CanvasManager::Open(ScreenId id, std::any request)
{
    if (!HasScreen(id))
        return Log("There is no screen \"{0}\"", id.GetLayoutName());
    ScreenBase* screen = GetScreen(id);
    if (std::erase(closeRequests, id) > 0 && screen)
        screen->UnlockTriggers(); // the screen stays open, so it must accept presses again
    if (IsOpenOrPending(id))
    {
        // A screen that still waits gets the newer request in place of the old one, and one that
        // is already open gets it at once. Without a request there is nothing to do.
        if (request.has_value() && Contains(openRequests, id))
            requests[id] = std::move(request);
        else if (request.has_value() && screen)
            screen->EnterAgain(std::move(request));
        return;
    }
    // The canvas being left must be noted for the way back before it is closed. CanvasLoading
    // skips this, and OpenNow then replaces the former canvas without noting it.
    if (GetScreenKind(id) == ScreenKind::Canvas && id != CanvasLoading)
        for (const ScreenId other : Ids(GetOpen(ScreenKind::Canvas)))
        {
            RememberForBack(other, id);
            Close(other);
        }
    openRequests.push_back(id);
    requests[id] = std::move(request);
}

// Going from menu to shop puts the menu on the stack. Opening the menu again finds it on top,
// takes it off and doesn't add the shop, so going to and fro never makes the stack grow.
void CanvasManager::RememberForBack(ScreenId left, ScreenId next)
{
    if (!backStack.empty() && backStack.back() == next)
    {
        backStack.pop_back(); // this was the way back
        focuses.erase(left);
        return;
    }
    RememberFocus(left);
    // A screen entered by going forward starts without an old focus.
    focuses.erase(next);
    if (const ScreenRow* row = FindScreenRow(left); row && row->isRemembered)
        backStack.push_back(left);
}

// When the player comes back, the focus of keys and controllers is where he was, however many screens were opened, and
// even if he left with a finger.
void CanvasManager::RememberFocus(ScreenId left)
{
    ComponentVisual* chosen = UserInterfaceManager::GetInstance().GetDpadFocus().GetChosen();
    // An entry that is already there is kept, so the first focus noted wins until it is erased.
    // Null is noted if nothing visible was chosen, and then none is requested later.
    focuses.try_emplace(left, chosen && chosen->IsShown() ? chosen : nullptr);
}

void CanvasManager::RestoreFocus()
{
    const ScreenBase* top = GetTop();
    if (!top || !IsOpenOrPending(top->GetId())) // it is only left when the next screen's pictures are loaded
        return;
    const auto focus = focuses.find(top->GetId());
    if (focus == focuses.end())
        return;
    if (auto* former = GameCore::Cast<ComponentVisual>(focus->second.Get()))
        UserInterfaceManager::GetInstance().GetDpadFocus().Request(*former, false);
    // This runs each frame, so the focus is requested again until all transitions have ended, and
    // only then forgotten.
    if (opening.empty() && closing.empty()) // until then it may be covered
        focuses.erase(focus);
}

void CanvasManager::Close(ScreenId id)
{
    // A screen that still waits to open just loses its request, as there is nothing to close yet.
    if (Contains(closeRequests, id) || std::erase(openRequests, id) > 0)
        return;
    closeRequests.push_back(id);
}

// Starts both request lists afresh. The screen to keep stays if it is open, even if its closing
// had been asked for, and still opens if it was waiting.
void CanvasManager::CloseAll(ScreenId keep)
{
    const bool isKeptOpening = Contains(openRequests, keep);
    openRequests.clear();
    closeRequests.clear();
    if (isKeptOpening)
        openRequests.push_back(keep);
    for (const Ids& kind : open)
        for (const ScreenId id : kind)
            if (id != keep)
                closeRequests.push_back(id);
}

// Only the latest link is kept; OpenPendingLink looks at it at the end of each update.
void CanvasManager::OpenWhenAllowed(const AsciiString& layoutName) { pendingLink = layoutName; }

void CanvasManager::GoBack()
{
    if (ScreenBase* popup = GetTopPopup())
        return popup->Close();
    LeaveCanvas();
}

void CanvasManager::LeaveCanvas()
{
    while (!backStack.empty() && IsOpenOrPending(backStack.back()))
        backStack.pop_back(); // already open
    // With no way back left, home is the last resort. At home itself the stack stays empty and
    // nothing happens.
    if (backStack.empty() && GetHomeScreen() != NoScreen && !IsOpenOrPending(GetHomeScreen()))
        backStack.push_back(GetHomeScreen());
    if (backStack.empty())
        return;
    // The canvas stays visible until the next one is loaded, and mustn't take presses meanwhile.
    // Open unlocks it if it is asked for again.
    if (ScreenBase* canvas = GetCanvas())
        canvas->LockTriggers();
    // The entry stays on the stack here, because RememberForBack must find it on top to know that
    // this is the way back.
    Open(backStack.back());
}

// Unlike GoBack, this asks the screen through OnBack, so a screen can ignore the key. The topmost
// popup comes first, then the bar, then the canvas.
void CanvasManager::HandleBackKey()
{
    if (ScreenBase* popup = GetTopPopup())
        popup->OnBack();
    else if (HandlesBackKeyOnBar())
        return;
    else if (ScreenBase* canvas = GetCanvas())
        canvas->OnBack();
}

bool CanvasManager::IsOpenOrPending(ScreenId id) const
{
    // Answers for the time after the requests are carried out: an open screen with a close request
    // counts as gone.
    return Contains(openRequests, id) || (Contains(GetOpen(GetScreenKind(id)), id) && !Contains(closeRequests, id));
}

bool CanvasManager::HasOpen(ScreenKind kind) const
{
    return !GetOpen(kind).empty() || std::any_of(openRequests.begin(), openRequests.end(),
                                                 [kind](ScreenId id) { return GetScreenKind(id) == kind; });
}

// True if the canvas will soon be seen uncovered: it waits to open, or all popups over it are
// about to close. If another popup is waiting, or the canvas already lies open with no popup, the
// answer is false.
bool CanvasManager::IsAboutToAppear(ScreenId canvas) const
{
    const auto isPopup = [](ScreenId id) { return GetScreenKind(id) == ScreenKind::Popup; };
    const Ids& popups = GetOpen(ScreenKind::Popup);
    return IsOpenOrPending(canvas) && (Contains(openRequests, canvas) || !popups.empty()) &&
           std::none_of(openRequests.begin(), openRequests.end(), isPopup) &&
           std::all_of(popups.begin(), popups.end(), [this](ScreenId id) { return Contains(closeRequests, id); });
}

bool CanvasManager::IsWaitingForScreen() const
{
    return std::any_of(openRequests.begin(), openRequests.end(),
                       [](ScreenId id) { return GetScreenKind(id) != ScreenKind::Bar; });
}

bool CanvasManager::IsClosedOrClosing(ScreenId id) const
{
    return Contains(closeRequests, id) || Contains(closing, id);
}

bool CanvasManager::IsArriving(ScreenId id) const { return Contains(openRequests, id) || Contains(opening, id); }

bool CanvasManager::IsPopupLeaving() const
{
    return std::any_of(closing.begin(), closing.end(),
                       [](ScreenId id) { return GetScreenKind(id) == ScreenKind::Popup; });
}

ScreenBase* CanvasManager::GetScreen(ScreenId id) const
{
    const auto screen = screens.find(id);
    return screen == screens.end() ? nullptr : screen->second.get();
}

ScreenBase* CanvasManager::GetOrCreateScreen(ScreenId id)
{
    // Screens are created and loaded at first use and then kept. If none could be created the
    // entry stays empty, and the next call tries again.
    auto& screen = screens[id];
    if (!screen && (screen = CreateScreen(id)))
        screen->Load();
    return screen.get();
}

// Gives the oldest open popup, while GetTopPopup gives the newest.
ScreenBase* CanvasManager::GetPopup() const
{
    const Ids& popups = GetOpen(ScreenKind::Popup);
    return popups.empty() ? nullptr : GetScreen(popups.front());
}

ScreenBase* CanvasManager::GetTopPopup() const
{
    const Ids& popups = GetOpen(ScreenKind::Popup);
    return popups.empty() ? nullptr : GetScreen(popups.back());
}

ScreenBase* CanvasManager::GetCanvas() const
{
    const Ids& canvases = GetOpen(ScreenKind::Canvas);
    return canvases.empty() ? nullptr : GetScreen(canvases.back());
}

void CanvasManager::DestroyScreen(ScreenId id)
{
    // The id leaves all three lists before the screen goes, so none of them names a screen that no
    // longer exists.
    for (Ids* ids : {&GetOpen(GetScreenKind(id)), &opening, &closing})
        std::erase(*ids, id);
    screens.erase(id);
}

void CanvasManager::Update(float seconds)
{
    // Requests come first, so a screen opened now is updated in this same frame. What screens ask
    // for during their update waits for the next round.
    CarryOutRequests();
    RestoreFocus();
    FinishTransitions();
    ForEachOpen(
        [seconds](ScreenBase& screen)
        {
            screen.Update(seconds);
            screen.UpdateFocus();
        });
    ScreenFlow::GetInstance().MoveScreens(seconds);
    UpdateKeys();
    OpenPendingLink();
}

// During a run, the keys that press buttons steer the hero, unless he has to answer something.
void CanvasManager::UpdateKeys()
{
    const HudControl* hud = HudControl::GetInstance();
    UserInterfaceManager::GetInstance().GetDpadFocus().isEnabled =
        GetPopup() || !IsOpenOrPending(HudGame) || (hud && hud->HasPanel());
    // The pause button acts as the back key, in menus as well as in a run.
    if (const GameInput* input = GameInput::GetInstance(); input && input->WasPressed(GameInputButton::Pause))
        HandleBackKey();
}

void CanvasManager::ProcessEvents()
{
    ForEachOpen([](ScreenBase& screen) { screen.ProcessEvents(); });
    // Closing screens have already left the open lists, so they are reached only through here.
    for (const Ids* moving : {&closing, &opening})
        for (const ScreenId id : *moving)
            if (ScreenBase* screen = GetScreen(id))
                screen->WatchTransition();
}

// Screens open once their pictures are loaded. Until then, the last ones stay.
bool CanvasManager::ArePicturesLoaded() const
{
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    bool areLoaded = true;
    // There is no early exit: every waiting screen is prepared, even after one has said that it
    // isn't ready, so their loading can overlap.
    for (const ScreenId id : openRequests)
        areLoaded &= !interface.prepareScreen || interface.prepareScreen(id.GetLayoutName());
    return areLoaded;
}

// Until everything is ready nothing changes at all. Then closing comes before opening, so that the
// new canvas can be told which one it follows.
void CanvasManager::CarryOutRequests()
{
    if (!CompleteRequests() || !ArePicturesLoaded())
        return;
    const auto isCanvas = [](ScreenId id) { return GetScreenKind(id) == ScreenKind::Canvas; };
    const auto next = std::find_if(openRequests.begin(), openRequests.end(), isCanvas);
    const AsciiString nextCanvas = next != openRequests.end() ? AsciiString(next->GetLayoutName()) : AsciiString();
    AsciiString formerCanvas;
    // The list is emptied before the loop, so requests made while screens close are kept for later
    // instead of changing the list being walked.
    for (const ScreenId id : std::exchange(closeRequests, {}))
        if (std::erase(GetOpen(GetScreenKind(id)), id) > 0)
        {
            StartClosing(id, isCanvas(id) ? nextCanvas : AsciiString());
            if (isCanvas(id))
                formerCanvas = id.GetLayoutName();
            if (GetScreenKind(id) == ScreenKind::Popup)
                OnPopupClosed();
        }
    // A popup that is still closing goes back into the emptied list and is tried again next frame,
    // until its transition is over. Its request stays stored meanwhile.
    for (const ScreenId id : std::exchange(openRequests, {}))
        if (GetScreenKind(id) == ScreenKind::Popup && Contains(closing, id))
            openRequests.push_back(id); // its next message comes after the last one has gone
        else if (!Contains(GetOpen(GetScreenKind(id)), id))
            OpenNow(id, isCanvas(id) ? formerCanvas : AsciiString());
}

void CanvasManager::OpenNow(ScreenId id, AsciiString from)
{
    // A popup is about to cover this screen, so its focus is noted for when the popup goes. A
    // screen that is still opening is passed over.
    if (const ScreenBase* below = GetTop();
        below && GetScreenKind(id) == ScreenKind::Popup && !Contains(opening, below->GetId()))
    {
        RememberFocus(below->GetId());
        focuses.erase(id);
    }
    GetOrCreateScreen(id)->SetRequest(std::move(requests[id]));
    Ids& ofItsKind = GetOpen(GetScreenKind(id));
    // A canvas is still here if nobody asked to close it, as with CanvasLoading, or if two were
    // requested in one round. The newer one replaces it, so only one stays open.
    if (GetScreenKind(id) == ScreenKind::Canvas && !ofItsKind.empty())
    {
        const ScreenId left = ofItsKind.front();
        from = left.GetLayoutName();
        ofItsKind.erase(ofItsKind.begin());
        StartClosing(left, id.GetLayoutName());
    }
    ofItsKind.push_back(id);
    if (GetScreenKind(id) != ScreenKind::Bar)
        OnScreenOpened(id);
    StartOpening(id, from);
}

void CanvasManager::StartOpening(ScreenId id, const AsciiString& from)
{
    // Were the id left in the closing list, FinishTransitions would hide the screen that has just
    // been opened.
    std::erase(closing, id);
    opening.push_back(id);
    ScreenBase& screen = *GetScreen(id);
    screen.SetActive(false); // it may still be closing
    screen.SetShown(true);
    screen.SetActive(true);
    screen.StartTransition(true, from);
}

void CanvasManager::StartClosing(ScreenId id, const AsciiString& to)
{
    // A screen closed in the middle of its arrival changes lists, so it is never in both.
    std::erase(opening, id);
    closing.push_back(id);
    GetScreen(id)->StartTransition(false, to);
}

void CanvasManager::FinishTransitions()
{
    // An id whose screen no longer exists counts as done, and so drops out of the lists.
    const auto isDone = [this](ScreenId id) { return !GetScreen(id) || GetScreen(id)->IsTransitionDone(); };
    // Screens are hidden before their ids are erased, since afterwards nothing would tell which
    // ones had just finished.
    for (const ScreenId id : Ids(closing))
        if (ScreenBase* screen = GetScreen(id); screen && isDone(id))
        {
            screen->SetActive(false);
            screen->SetShown(false);
        }
    std::erase_if(closing, isDone);
    std::erase_if(opening, isDone);
}

void CanvasManager::OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&, const std::string&)
{
    ForEachOpen([](ScreenBase& screen) { screen.OnLanguageChanged(); });
}

void CanvasManager::OpenPendingLink()
{
    // The link is kept during the intro and the tutorial, and tried again each frame.
    if (pendingLink.IsEmpty() || IsOpenOrPending(CanvasIntro) || IsOpenOrPending(PopupInfoTutorial))
        return;
    // If links aren't allowed now or a run is on, the link is dropped below rather than kept. The
    // same happens to a name that belongs to no screen.
    if (IsLinkAllowed() && !IsOpenOrPending(HudGame))
    {
        if (!IsOpenOrPending(BarMain))
            return; // the title has gone, but the menu hasn't come yet, which opens it
        if (ScreenBase* popup = GetPopup())
            return popup->Close(); // the link waits until the popup has gone
        if (const ScreenId id = FindScreenId(pendingLink); id != NoScreen)
            Open(id);
    }
    pendingLink.Clear();
}
}
