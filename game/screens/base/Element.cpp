/*
 * Turns calls on an element into changes that ScreenFlow carries out later, and turns what the
 * player does with it into ScreenEvents. An Element holds only a screen and a path, so it can be
 * used before the component it names is there. Setters pack their values by copy into an action
 * that runs once the component is found. Listeners go the other way: they post events with the
 * layout and handle, from which a screen can tell the sender. Looking up the game's texts is
 * separate and gives its answer at once.
 */
#include "game/screens/base/Element.h"

#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/ui/components/ComponentSlideBar.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentTextInput.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/input/InputCodes.h"
#include "engine/ui/input/InputManager.h"
#include "game/defs/DefBlocks.h"

namespace Tavrel
{
namespace
{
// Applies the change only if the element is of this type.
template <typename T, typename Action>
ScreenFlow::Action For(Action change)
{
    // The change is captured by value because the action outlives the call that made it. An
    // element of another type is passed over without a log entry.
    return [change](Component& element)
    {
        if (T* found = GameCore::Cast<T>(&element))
            change(*found);
    };
}

ScreenEvent MakeTouchEvent(Component& element, const UITouchInfo& touch, ScreenEvent::Phase phase)
{
    // Positions are sent as parts of the screen size, so that they don't depend on the resolution:
    // x = 512 on a screen 1024 wide becomes 0.5.
    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
    return {.kind = ScreenEvent::Kind::Touch,
            .layout = element.FindParentScreen(),
            .name = element.GetPropertyMap().Find<AsciiString>("handle")->GetValue(),
            .phase = phase,
            .touchId = touch.id,
            .position = {touch.position.x / size.x, touch.position.y / size.y}};
}

// The phase is a template argument because the listener's signature has no room for it. Each phase
// thus gets a function of its own, which can be removed again by name.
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
    // The cast is unchecked. It holds because SubscribeTextInput adds this listener to nothing but
    // a ComponentTextInput; the same goes for PostSubmission.
    const auto& input = static_cast<ComponentTextInput&>(element);
    ScreenFlow::GetInstance().PostEvent({.kind = ScreenEvent::Kind::TextChanged,
                                         .layout = input.FindParentScreen(),
                                         .name = input.handle,
                                         .userData = input.userData,
                                         .text = AsciiString(input.GetText())});
}

void PostSubmission(Component& element)
{
    const auto& input = static_cast<ComponentTextInput&>(element);
    ScreenFlow::GetInstance().PostEvent({.kind = ScreenEvent::Kind::TextSubmitted,
                                         .layout = input.FindParentScreen(),
                                         .name = input.handle,
                                         .text = AsciiString(input.GetText())});
}

// Escape ends the editing. Nobody should have to press it again to leave the popup.
void CloseWithEscape(Component& input, int key, bool&)
{
    if (key == InputCode::Escape)
        ScreenFlow::GetInstance().PostEvent({.layout = input.FindParentScreen(), .name = "close_pressed"});
}

// Removes characters that aren't allowed in names, or in numbers, and tells the screen whether the text would do as a
// name.
void FilterText(ComponentTextInput& input, const std::string& typed, std::string& text)
{
    constexpr std::string_view InNumbers = "0123456789.";
    constexpr std::string_view InNames = "0123456789._abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

    const bool isNumber = input.keyboardTypePreference->EqualsNoCase(std::string_view("NumberPad"));
    const std::string_view allowed = isNumber ? InNumbers : InNames;
    // Works on bytes and changes the text in place. None of the bytes of a character outside ASCII
    // is in the list, so such a character disappears whole. The text counts as clean if nothing
    // had to be removed.
    const bool isClean = std::erase_if(text, [allowed](char c) { return allowed.find(c) == allowed.npos; }) == 0;
    if (isNumber)
        return;
    // The length is counted in code points, not bytes: "é" takes two bytes in UTF-8 but counts
    // once.
    ScreenEvent event{.kind = ScreenEvent::Kind::TextAccepted,
                      .layout = input.FindParentScreen(),
                      .name = input.handle,
                      .text = AsciiString(typed),
                      .isLongEnough = ToCodePoints(typed).size() >= ScreenEvent::ShortestName};
    // For a name, TextAccepted is posted every time, and TextRejected follows if the text is too
    // short or lost a character. A screen that handles both must let the later one win. Number
    // fields have returned above and post neither.
    ScreenFlow::GetInstance().PostEvent(event);
    event.kind = ScreenEvent::Kind::TextRejected;
    if (!event.isLongEnough || !isClean)
        ScreenFlow::GetInstance().PostEvent(event);
}

void ShowPage(ComponentSwipie& swipie, int page, bool isAnimated)
{
    // A page number that doesn't exist leaves the swipie where it is.
    if (!swipie.GetPage(page))
        return;
    if (isAnimated)
        swipie.targetPage = page;
    else
        swipie.JumpToPage(page);
}

AsciiString NextPageName()
{
    // One count serves all screens, so names run "uuid_1", "uuid_2" and so on without repeating
    // when a list is cleared and filled again.
    static uint32_t last = 0;
    return Format("uuid_{0}", ++last);
}

AsciiString Join(const AsciiString& path, const AsciiString& name) { return path.IsEmpty() ? name : path + "." + name; }

// Texts that say what to press can have other versions for keyboards and controllers.
const AsciiString* FindGameText(const AsciiString& key)
{
    const StringTable* texts =
        UserInterfaceManager::Exists() ? UserInterfaceManager::GetInstance().GetDefaultStringTable() : nullptr;
    if (!texts)
        return nullptr;
    const InputManager& input = InputManager::GetInstance();
    // The keyboard goes first if both are in use. With it, "JUMP" is looked up as "JUMP_KEYS",
    // then as plain "JUMP" if the table has no such version.
    const char* device = input.IsKeyboardInUse() ? "_KEYS" : input.IsControllerActive() ? "_PAD" : nullptr;
    const AsciiString* text = device ? texts->Find(key + device) : nullptr;
    return text ? text : texts->Find(key);
}
}

Element Element::operator[](const AsciiString& handle) const { return Element(screen, Join(path, handle)); }

void Element::FireTrigger(const AsciiString& trigger) const
{
    if (!trigger.IsEmpty()) // records may leave theirs out; buttons have triggers without a name
        ScreenFlow::GetInstance().FireTrigger(screen, Join(path, trigger));
}

void Element::SetInputText(const AsciiString& text) const
{
    Change(For<ComponentTextInput>([text](ComponentTextInput& input) { input.SetText(std::string(text.View())); }));
}

void Element::SetTexture(const AsciiString& texture, const AsciiString& atlas) const
{
    // Without an atlas, the element keeps the one it has.
    SetProperty("texture", texture);
    if (!atlas.IsEmpty())
        SetProperty("textureAtlas", atlas);
}

void Element::SetPicture(const Picture& picture) const { SetTexture(picture.texture, picture.atlas); }

void Element::SetSkeleton(const AsciiString& file, const AsciiString& skeletonFile) const
{
    SetProperty("spineFile", file);
    SetProperty("spineFileSkel", skeletonFile);
}

void Element::SetAnimationTime(const AsciiString& animation, float seconds) const
{
    Change([animation, seconds](Component& found)
           { found.SeekAnimation(animation, true, std::max(seconds, 0.0f), false); });
}

Element Element::Rename(const AsciiString& handle) const
{
    // This must be queued under the old path, while the element still has that handle. Later
    // changes use the returned element: renaming "list.row" to "skin" cuts the path at index 4 and
    // gives "list.skin".
    SetProperty("handle", handle);
    const int dot = path.LastIndexOf('.');
    return Element(screen, dot < 0 ? handle : Join(path.Substring(0, size_t(dot)), handle));
}

void Element::SubscribeTouches(bool isSubscribed) const
{
    Change(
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
                // Removing first, even when subscribing, keeps a repeated call from posting every
                // touch twice.
                event->Remove(listener);
                if (isSubscribed)
                    event->Add(listener);
            }
            ApplyProperty(found, "multiTouchEnabled", isSubscribed);
        });
}

void Element::SubscribeSlider() const
{
    Change(For<ComponentSlideBar>(
        [](ComponentSlideBar& bar)
        {
            bar.valueChanged.Remove(PostSliderValue);
            bar.valueChanged.Add(PostSliderValue);
        }));
}

void Element::SubscribeTextInput(bool isSubscribed) const
{
    Change(For<ComponentTextInput>(
        [isSubscribed](ComponentTextInput& input)
        {
            // All four are taken off before any is added, so the call can be repeated, and
            // unsubscribing is the same path cut short.
            input.textFilters.Remove(FilterText);
            input.editedEvent.Remove(PostText);
            input.submittedEvent.Remove(PostSubmission);
            input.keyEvent.Remove(CloseWithEscape);
            if (!isSubscribed)
                return;
            input.textFilters.Add(FilterText);
            input.editedEvent.Add(PostText);
            input.submittedEvent.Add(PostSubmission);
            input.keyEvent.Add(CloseWithEscape);
        }));
}

// Pages

Element Element::AddPage(const AsciiString& contentTemplate) const
{
    // The name is chosen now although the page is made later, so the caller can queue changes to
    // the page straight away.
    const AsciiString name = NextPageName();
    Change(For<ComponentSwipie>(
        [screen = screen, name, contentTemplate](ComponentSwipie& swipie)
        {
            // Pages count from 0, so the old count is the new page's number: with two pages,
            // numPages becomes 3 and the new one is page 2.
            const int number = swipie.GetPageCount();
            swipie.numPages = number + 1;
            ComponentSwipiePage* page = swipie.GetPage(number);
            if (!page)
                return;
            page->handle = name;
            ScreenFlow::GetInstance().Remember(screen, name, *page);
            // The template has to be set before LoadPage, which builds the content from it.
            if (!contentTemplate.IsEmpty())
                page->contentTemplate = contentTemplate;
            swipie.LoadPage(*page); // so that the next changes can reach its elements
        }));
    return Element(screen, name); // the name is unique, so it needs no path
}

void Element::ClearPages() const
{
    Change(For<ComponentSwipie>([](ComponentSwipie& swipie) { swipie.numPages = 0; }));
}

void Element::GoToPage(int page, bool isAnimated) const
{
    Change(For<ComponentSwipie>([=](ComponentSwipie& swipie) { ShowPage(swipie, page, isAnimated); }));
}

void Element::GoToPage(const Element& page, bool isAnimated) const
{
    Change(For<ComponentSwipie>(
        [name = page.path, isAnimated](ComponentSwipie& swipie)
        {
            // The search waits until the change runs, so a page added earlier in the same frame is
            // found. It compares the whole path with a handle, which suits elements from AddPage,
            // as their path is the bare name. Without a match nothing moves.
            for (int i = 0; i < swipie.GetPageCount(); ++i)
                if (const ComponentSwipiePage* candidate = swipie.GetPage(i); candidate && *candidate->handle == name)
                    return ShowPage(swipie, i, isAnimated);
        }));
}

void Element::LeafThrough() const
{
    Change(For<ComponentSwipie>([](ComponentSwipie& swipie) { swipie.LeafThrough(); }));
}

void Element::LogMissingProperty(const Component& element, const AsciiString& name)
{
    LogOnce("{0} is a {1}, which has no property \"{2}\" of this kind", element.GetFullPath(), element.GetTypeName(),
            name);
}

AsciiString GetGameText(const AsciiString& key)
{
    // A missing text gives a placeholder that is easy to spot on the screen, and a log entry. The
    // same happens while there is no string table.
    const AsciiString* text = FindGameText(key);
    if (!text)
        LogOnce("The game's texts have no \"{0}\"", key);
    return text ? *text : AsciiString("STRING NOT FOUND");
}

AsciiString GetGameText(const AsciiString& key, const AsciiString& substitute)
{
    // Here a missing text is expected, so nothing is logged.
    const AsciiString* text = FindGameText(key);
    return text ? *text : substitute;
}
}
