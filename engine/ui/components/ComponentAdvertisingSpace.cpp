/*
 * Requests an advertisement for a named place and shows its picture while the component is
 * visible. Loading, a reset while idle or a new adspaceName sets isRequested, and the next Update
 * outside the Showing state calls Request. A found advertisement starts as Paused, an Update that
 * finds the component visible changes that to Showing, and later updates run the close button's
 * countdown and refresh picture and place. Resizing is noted in OnPropertyChanged and answered in
 * Update, which restores the proportions given by adspaceDimensions.
 */
#include "engine/ui/components/ComponentAdvertisingSpace.h"

#include "engine/core/Log.h"
#include "engine/ui/components/AdvertisingService.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr std::string_view CloseButtonName = "closeButton";

const RegisterComponentType<ComponentAdvertisingSpace, ComponentTexture> registration("ComponentAdvertisingSpace");
}

ComponentAdvertisingSpace::ComponentAdvertisingSpace() { resetEvent.Add({this, &ComponentAdvertisingSpace::OnReset}); }

ComponentAdvertisingSpace::~ComponentAdvertisingSpace()
{
    // The advertisement is reference counted and may outlive this component, so it is told that it
    // can't be seen any more.
    if (advertisement)
        advertisement->Place(UserInterfaceManager::GetInstance().GetViewportRect(), nullptr);
}

// Size

void ComponentAdvertisingSpace::ReadDimensions()
{
    const int separator = adspaceDimensions->IndexOf('x');
    // "320x50" gives (320, 50). Text without an "x" gives zero, which turns the proportions off;
    // otherwise both sides are at least 1, so KeepProportions can't divide by zero.
    dimensions = separator < 0 ? Vector2::Zero
                               : Vector2{std::max(adspaceDimensions->Substring(0, size_t(separator)).ToFloat(), 1.0f),
                                         std::max(adspaceDimensions->Substring(size_t(separator) + 1).ToFloat(), 1.0f)};
}

void ComponentAdvertisingSpace::TakeDimensions()
{
    if (dimensions == Vector2::Zero)
        return;
    width = dimensions.x;
    height = dimensions.y;
    width.SaveLoadedValue();
    height.SaveLoadedValue();
    // Assigning width and height can raise these flags through OnPropertyChanged; left set, they
    // would make the next Update adjust the size again.
    hasNewWidth = hasNewHeight = false;
}

// If both have changed, the height takes precedence.
void ComponentAdvertisingSpace::KeepProportions()
{
    // With 320x50, a new height of 100 gives a width of 100 * 320 / 50 = 640; a new width of 160
    // alone gives a height of 25.
    if (dimensions != Vector2::Zero && hasNewHeight)
        width = height * dimensions.x / dimensions.y;
    else if (dimensions != Vector2::Zero && hasNewWidth)
        height = width * dimensions.y / dimensions.x;
    hasNewWidth = hasNewHeight = false;
}

// Changes

void ComponentAdvertisingSpace::OnLoaded()
{
    ComponentTexture::OnLoaded();
    ReadDimensions();
    state = State::Idle;
    isRequested = true;
}

void ComponentAdvertisingSpace::OnLoadComplete()
{
    ComponentTexture::OnLoadComplete();
    TakeDimensions();
}

void ComponentAdvertisingSpace::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTexture::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &adspaceDimensions)
    {
        ReadDimensions();
        TakeDimensions();
    }
    else if (&property == &width)
        hasNewWidth = true;
    else if (&property == &height)
        hasNewHeight = true;
    else if (&property == &autoShowCloseBtn && advertisement)
    {
        if (isCloseButtonAwaited)
            ShowCloseButton(); // nobody else would
        HideCloseButton();
    }
    else if (&property == &adspaceName)
        isRequested = true;
    else if (state == State::Showing && !IsShown())
        Pause();
}

void ComponentAdvertisingSpace::OnReset(Component&)
{
    isRequested |= state == State::Idle;
    if (advertisement)
        HideCloseButton();
}

void ComponentAdvertisingSpace::OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason)
{
    ComponentTexture::OnChildAdded(child, reason);
    if (child.GetName().EqualsNoCase(CloseButtonName))
        closeButton = GameCore::Cast<ComponentVisual>(&child);
}

// Showing

void ComponentAdvertisingSpace::Update(float seconds)
{
    ComponentTexture::Update(seconds);
    KeepProportions();
    // A new name that arrives while an advertisement is showing waits until that one is paused.
    if (isRequested && state != State::Showing)
        Request();
    else if (state == State::Paused && IsVisible())
    {
        // The countdown starts afresh when the advertisement comes back into view.
        HideCloseButton();
        state = State::Showing;
        PlaceAdvertisement();
    }
    else if (state == State::Showing)
        Show(seconds);
    // Keeps the updates coming, which the countdown and the check for visibility depend on.
    if (state != State::Idle)
        Wake();
}

void ComponentAdvertisingSpace::Request()
{
    isRequested = false;
    IAdvertisingServiceAggregate* service = IAdvertisingServiceAggregate::GetInstance();
    if (!adspaceName->IsEmpty() && !service)
        LogOnce("{0}: there is no advertising service", GetFullPath());
    advertisement = adspaceName->IsEmpty() || !service ? nullptr : service->FindAdvertisement(adspaceName);
    state = advertisement ? State::Paused : State::Idle;
    if (advertisement)
        HideCloseButton();
    else
        ShowPicture(nullptr);
}

void ComponentAdvertisingSpace::Show(float seconds)
{
    untilCloseButton -= seconds;
    if (isCloseButtonAwaited && untilCloseButton <= 0)
        ShowCloseButton();
    ShowPicture(advertisement->GetTexture());
    PlaceAdvertisement();
}

// Without one, the space shows its own "texture".
void ComponentAdvertisingSpace::ShowPicture(const SmartPtr<Texture2D>& picture)
{
    // Show gets here in each of its updates, since the picture may arrive late; the comparison
    // avoids setting the same texture again.
    if (picture != GetHandler().GetGivenTexture())
        SetTexture(picture);
}

void ComponentAdvertisingSpace::Pause()
{
    // The state changes first because PlaceAdvertisement passes a null place in any state but
    // Showing.
    state = State::Paused;
    PlaceAdvertisement();
}

void ComponentAdvertisingSpace::PlaceAdvertisement()
{
    const Rectangle place = GetScreenRect();
    advertisement->Place(UserInterfaceManager::GetInstance().GetViewportRect(),
                         state == State::Showing ? &place : nullptr);
}

void ComponentAdvertisingSpace::ShowCloseButton()
{
    isCloseButtonAwaited = false;
    if (ComponentVisual* button = closeButton.Get())
        button->visible = button->updating = true;
}

void ComponentAdvertisingSpace::HideCloseButton()
{
    isCloseButtonAwaited = autoShowCloseBtn;
    untilCloseButton = autoShowCloseBtnInTime;
    // With autoShowCloseBtn off this becomes empty, so the button's visibility is left alone.
    closeButton = autoShowCloseBtn ? GameCore::Cast<ComponentVisual>(FindChild(AsciiString(CloseButtonName))) : nullptr;
    if (ComponentVisual* button = closeButton.Get())
        button->visible = button->updating = false;
}
}
