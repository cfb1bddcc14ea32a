#include "game/screens/base/ScreenBase.h"

#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/ui/components/ComponentSlideBar.h"
#include "engine/ui/components/ComponentTextInput.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/screens/base/CanvasManager.h"
#include "game/screens/base/ScreenStatistics.h"

namespace Tavrel
{
namespace
{
float uiSpeedFactor = 1;

ScreenEvent MakeTouchEvent(Component& element, const UITouchInfo& touch, ScreenEvent::Phase phase)
{
    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
    return {.kind = ScreenEvent::Kind::Touch,
            .layout = element.FindParentScreen(),
            .name = element.GetPropertyMap().Find<AsciiString>("handle")->GetValue(),
            .phase = phase,
            .touchId = touch.id,
            .position = {touch.position.x / size.x, touch.position.y / size.y}};
}

template <ScreenEvent::Phase Phase>
void PostTouch(Component& element, const UITouchInfo& touch, bool&)
{
    ScreenFlow::GetInstance().PostEvent(MakeTouchEvent(element, touch, Phase));
}

void PostSliderValue(ComponentSlideBar& bar, int knob)
{
    ScreenFlow::GetInstance().PostEvent({.kind = ScreenEvent::Kind::SliderMoved,
                                         .layout = bar.FindParentScreen(),
                                         .name = bar.handle,
                                         .value = knob == 0 ? bar.sliderPosOne : bar.sliderPosTwo});
}

void PostText(Component& element)
{
    const auto& input = static_cast<ComponentTextInput&>(element);
    ScreenFlow::GetInstance().PostEvent({.kind = ScreenEvent::Kind::TextChanged,
                                         .layout = input.FindParentScreen(),
                                         .name = input.handle,
                                         .userData = input.userData,
                                         .text = AsciiString(input.GetText())});
}

// Takes out what names, or numbers, can't have. The screen hears whether what was typed would do as a name.
void FilterText(ComponentTextInput& input, const std::string& typed, std::string& text)
{
    constexpr std::string_view InNumbers = "0123456789.";
    constexpr std::string_view InNames = "0123456789._abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

    const bool isNumber = input.keyboardTypePreference->EqualsNoCase(std::string_view("NumberPad"));
    const std::string_view allowed = isNumber ? InNumbers : InNames;
    const bool isClean = std::erase_if(text, [allowed](char c) { return allowed.find(c) == allowed.npos; }) == 0;
    if (isNumber)
        return;
    ScreenEvent event{.kind = ScreenEvent::Kind::TextAccepted,
                      .layout = input.FindParentScreen(),
                      .name = input.handle,
                      .isLongEnough = ToCodePoints(typed).size() >= ScreenEvent::ShortestName};
    ScreenFlow::GetInstance().PostEvent(event);
    event.kind = ScreenEvent::Kind::TextRejected;
    if (!event.isLongEnough || !isClean)
        ScreenFlow::GetInstance().PostEvent(event);
}
}

ScreenBase::ScreenBase(ScreenId id) : id(id) {}

ScreenBase::~ScreenBase()
{
    if (isLoaded)
        flow.Unload(id);
}

void ScreenBase::Load()
{
    if (!isLoaded)
        flow.Load(id);
    isLoaded = true;
}

void ScreenBase::SetShown(bool value)
{
    if (value != isShown)
        flow.Show(id, value);
    isShown = value;
}

void ScreenBase::SetActive(bool value)
{
    if (value == isActive)
        return;
    isActive = value;
    if (isActive)
    {
        stateTime = 0;
        state = State::None;
        requested = State::Opening;
    }
    else
        ExitState();
    OnActiveChanged(isActive);
}

void ScreenBase::Update(float seconds)
{
    constexpr int MostChanges = 4; // in a frame: screens may ask for the next state while they enter one
    for (int changes = 0; isShown && requested != State::None && changes < MostChanges; ++changes)
        ApplyPendingState();
    if (!isShown || requested != State::None)
        return;
    stateTime += seconds;
    if (state == State::Opening)
        OnUpdateOpening(seconds, stateTime);
    else if (state == State::Running)
        OnUpdateRunning(seconds, stateTime);
}

void ScreenBase::ApplyPendingState()
{
    ExitState();
    state = requested;
    requested = State::None;
    stateTime = 0;
    if (state == State::Opening)
        OnEnterOpening();
    else if (state == State::Running)
        OnEnterRunning();
}

void ScreenBase::ExitState()
{
    if (state == State::Opening)
        OnExitOpening();
    else if (state == State::Running)
        OnExitRunning();
    state = State::None;
}

void ScreenBase::ProcessEvents()
{
    if (!isShown)
        return;
    for (const ScreenEvent& event : flow.GetEvents(id))
    {
        CountPress(id, event);
        if (event.kind != ScreenEvent::Kind::Trigger)
            OnEvent(event);
        else if (event.name == "close_pressed")
            OnBack();
        else if (event.name != "transition_finished" && !areTriggersLocked)
            OnEvent(event);
    }
}

void ScreenBase::WatchTransition()
{
    for (const ScreenEvent& event : flow.GetEvents(id))
        isTransitionDone |= event.Is("transition_finished");
}

void ScreenBase::StartTransition(bool isIn, const AsciiString& otherLayout)
{
    isTransitionDone = false;
    flow.PlayTransition(id, isIn, otherLayout);
}

void ScreenBase::Close()
{
    CanvasManager::GetInstance().Close(id);
    LockTriggers();
}

void ScreenBase::OnBack()
{
    if (GameSoundManager* sound = GameSoundManager::GetInstance())
        sound->PlaySound("uiBack");
    Close();
}

bool ScreenBase::LockTriggers() { return !std::exchange(areTriggersLocked, true); }

void ScreenBase::OnEnterRunning()
{
    areTriggersLocked = false;
    focusTarget.Clear();
    focusDelay = 1;
    flow.FireReset(id);
}

float ScreenBase::GetUiSpeedFactor() { return uiSpeedFactor; }

void ScreenBase::SetFastMode(bool isItFast)
{
    if (isItFast == isFast)
        return;
    isFast = isItFast;
    uiSpeedFactor = isFast ? 10.0f : 1.0f;
    if (Component* root = UserInterfaceManager::GetInstance().GetRoot())
        root->SetAnimationSpeed(uiSpeedFactor);
}

void ScreenBase::FireTrigger(const AsciiString& trigger) { flow.FireTrigger(id, trigger); }

void ScreenBase::SetText(const AsciiString& element, const AsciiString& text) { SetProperty(element, "text", text); }

void ScreenBase::SetInputText(const AsciiString& element, const AsciiString& text)
{
    flow.Change(id, element,
                [text](Component& found)
                {
                    if (auto* input = GameCore::Cast<ComponentTextInput>(&found))
                        input->SetText(std::string(text.View()));
                });
}

void ScreenBase::SetColourBoost(const AsciiString& element, Colour colour)
{
    const auto isFull = [](uint8_t part) { return part == 255 ? 1.0f : 0.0f; };
    SetProperty(element, "colourBoost",
                Vector4{isFull(colour.Red()), isFull(colour.Green()), isFull(colour.Blue()), 0});
}

void ScreenBase::SetTexture(const AsciiString& element, const AsciiString& texture, const AsciiString& atlas)
{
    SetProperty(element, "texture", texture);
    if (!atlas.IsEmpty())
        SetProperty(element, "textureAtlas", atlas);
}

void ScreenBase::SetAnimationTime(const AsciiString& element, const AsciiString& animation, float seconds)
{
    flow.Change(id, element,
                [animation, seconds](Component& found)
                { found.SeekAnimation(animation, true, std::max(seconds, 0.0f), false); });
}

void ScreenBase::SetSkeleton(const AsciiString& element, const AsciiString& file, const AsciiString& skeletonFile)
{
    SetProperty(element, "spineFile", file);
    SetProperty(element, "spineFileSkel", skeletonFile);
}

void ScreenBase::SubscribeTouches(const AsciiString& element, bool isSubscribed)
{
    flow.Change(id, element,
                [isSubscribed](Component& found)
                {
                    using Listener = ComponentEvent<const UITouchInfo&, bool&>::Listener;
                    const std::pair<ComponentEvent<const UITouchInfo&, bool&>*, Listener> listeners[] = {
                        {&found.multiTouchDownEvent, PostTouch<ScreenEvent::Phase::Down>},
                        {&found.multiTouchMovedEvent, PostTouch<ScreenEvent::Phase::Moved>},
                        {&found.multiTouchUpEvent, PostTouch<ScreenEvent::Phase::Up>},
                    };
                    for (const auto& [event, listener] : listeners)
                    {
                        event->Remove(listener);
                        if (isSubscribed)
                            event->Add(listener);
                    }
                    ApplyProperty(found, "multiTouchEnabled", isSubscribed);
                });
}

void ScreenBase::SubscribeSlider(const AsciiString& element)
{
    flow.Change(id, element,
                [](Component& found)
                {
                    if (auto* bar = GameCore::Cast<ComponentSlideBar>(&found))
                    {
                        bar->valueChanged.Remove(PostSliderValue);
                        bar->valueChanged.Add(PostSliderValue);
                    }
                });
}

void ScreenBase::SubscribeTextInput(const AsciiString& element, bool isSubscribed)
{
    flow.Change(id, element,
                [isSubscribed](Component& found)
                {
                    auto* input = GameCore::Cast<ComponentTextInput>(&found);
                    if (!input)
                        return;
                    input->textFilters.Remove(FilterText);
                    input->editedEvent.Remove(PostText);
                    if (!isSubscribed)
                        return;
                    input->textFilters.Add(FilterText);
                    input->editedEvent.Add(PostText);
                });
}

void ScreenBase::SetFocusTarget(const AsciiString& element, int frames)
{
    focusTarget = element;
    focusDelay = frames;
}

void ScreenBase::UpdateFocus()
{
    if (focusTarget.IsEmpty() || focusDelay-- > 0)
        return;
    flow.Change(id, focusTarget,
                [](Component& found)
                {
                    found.RequestFocus();
                    if (auto* visual = GameCore::Cast<ComponentVisual>(&found)) // for keys and controllers
                        UserInterfaceManager::GetInstance().GetDpadFocus().Request(*visual, false);
                });
    focusTarget.Clear();
}

bool ScreenBase::IsSteeredByController()
{
    return UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent() != nullptr;
}

AsciiString ScreenBase::JoinElementPath(const AsciiString& prefix, const AsciiString& name)
{
    return prefix.IsEmpty() ? name : prefix + "." + name;
}

AsciiString ScreenBase::NextElementId()
{
    static uint32_t last = 0;
    return Format("uuid_{0}", ++last);
}

AsciiString ScreenBase::GetGameText(const AsciiString& key)
{
    const StringTable* texts = UserInterfaceManager::GetInstance().GetDefaultStringTable();
    const AsciiString* text = texts ? texts->Find(key) : nullptr;
    if (!text)
        LogOnce("The game's texts have no \"{0}\"", key);
    return text ? *text : AsciiString("STRING NOT FOUND");
}

void ScreenBase::LogMissingProperty(const Component& element, const AsciiString& name)
{
    LogOnce("{0} is a {1}, which has no property \"{2}\" of this kind", element.GetFullPath(), element.GetTypeName(),
            name);
}
}
