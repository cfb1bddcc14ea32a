/*
 * Lets the player type into a text. The keyboard field holds the typed characters and the
 * selection, while the inherited layout shows them. Focus and touches lead to BeginEditing, which
 * activates the field; its changes come back through OnFieldChanged to SetText, which filters and
 * shortens them and writes the accepted text back. Losing the focus runs EndEditing, which reports
 * the result. Update refreshes the layout before it moves the caret, because the caret's place and
 * the scrolling are measured from that layout.
 */
#include "engine/ui/components/ComponentTextInput.h"

#include "engine/core/MathHelpers.h"
#include "engine/core/Utf8.h"
#include "engine/platform/ios/KeyboardIPhone.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "engine/ui/input/InputCodes.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTextInput, ComponentText> registration("ComponentTextInput");

constexpr int KeysThatEnd[] = {InputCode::Escape, InputCode::Return, InputCode::Up, InputCode::Down};

constexpr struct
{
    std::string_view name;
    KeyboardType type;
} KeyboardTypes[] = {
    {"url", KeyboardType::Url}, {"emailaddress", KeyboardType::EmailAddress}, {"numberpad", KeyboardType::Number}};

// Aborts if the target is missing or of another type, and logs a different message for each case.
ScriptResult ClearTextInput(Component* self, Component* target)
{
    auto* field = GameCore::Cast<ComponentTextInput>(target);
    if (field)
        field->ClearText();
    else if (target)
        LogScript(self, "Target is not a TextInput. {0} {1}", target->GetTypeName(), target->GetFullPath());
    else
        LogScript(self, "Target not found.");
    return field ? ScriptResult::Continue : ScriptResult::Abort;
}
const ScriptFunction
    clear("ClearTextInput", ClearTextInput,
          "@Function: ClearTextInput(Component target)@Description:  Clears the current Text value of the specified "
          "TextInput component.\n\n@Param 1: target: The target TextInput component to be cleared.");
}

ComponentTextInput::ComponentTextInput()
{
    focusGainedEvent.Add(
        [this](Component&)
        {
            // A touch requests the focus while the finger is still down; editing then waits until
            // it is lifted. Focus gained in another way starts editing at once.
            if (!isTouchHeld)
                BeginEditing();
        });
    focusLostEvent.Add(
        [this](Component&)
        {
            isTouchHeld = false;
            EndEditing();
        });
    field.textChanged.Add({this, &ComponentTextInput::OnFieldChanged});
    field.keyboardDone.Add({this, &ComponentTextInput::OnSubmitted});
}

// The text

std::string ComponentTextInput::BuildDisplayText() const
{
    const std::string& typed = field.GetText();
    if (typed.empty() && !HasFocus())
        return GetLocalisedText(defaultText, localiseText);
    // One star for each code point, not each byte: "héé" has 5 bytes but gives 3 stars. This keeps
    // the caret places in step with the field's selection, which counts code points too.
    return maskText ? std::string(ToCodePoints(typed).size(), '*') : typed;
}

void ComponentTextInput::SetText(const std::string& requested)
{
    // What the player types can be refused: then the caret keeps its distance from the end.
    const bool isTyped = field.IsActive() && requested == field.GetText();
    const int typedLength = int(ToCodePoints(requested).size());
    // Characters behind the caret, which the cut below preserves. With a limit of 5, typing X into
    // "ab|cde" gives "abXcde" with 3 behind the caret. The first 2 and last 3 characters are kept,
    // so "abcde" remains and the caret returns to 5 - 3 = 2.
    const int afterCaret = isTyped ? std::clamp(typedLength - field.GetSelectionRange().end, 0, typedLength) : 0;

    std::string newText = requested;
    textFilters(*this, requested, newText);
    // In some scripts, several letters are typed to compose a character.
    const bool isComposing = field.IsActive() && KeyboardIPhone::GetInstance().IsComposing();
    if (charsLimitEnabled && !isComposing)
    {
        const std::u32string characters = ToCodePoints(newText);
        const auto limit = size_t(std::max(*charsLimit, 0));
        const size_t kept = std::min(size_t(afterCaret), limit);
        if (characters.size() > limit)
            newText = ToUtf8(characters.substr(0, limit - kept) + characters.substr(characters.size() - kept));
    }
    // Needed even if the field stays untouched below: after typing, it already holds the new text
    // but the layout does not.
    MarkTextDirty();
    if (newText == field.GetText())
        return;
    // Stops OnFieldChanged from calling SetText again if these writes raise textChanged.
    isSettingText = true;
    field.SetText(newText);
    field.SetSelection(std::max(int(ToCodePoints(newText).size()) - afterCaret, 0));
    isSettingText = false;
    OnTextEdited();
}

void ComponentTextInput::ClearText()
{
    SetText({});
    if (!defaultText->IsEmpty() && useFocusColours)
        colour = *unfocusColour;
    text = *defaultText;
}

void ComponentTextInput::OnFieldChanged()
{
    if (isSettingText)
        return;
    // A copy, because SetText may rewrite the field before the comparison.
    const std::string typed = field.GetText();
    SetText(typed);
    // If the text was accepted unchanged, SetText returned early without reporting the edit, so it
    // is reported here. Otherwise SetText has already done so.
    if (field.GetText() == typed)
        OnTextEdited();
}

void ComponentTextInput::OnTextEdited()
{
    MarkTextDirty();
    // No real index matches -1, so BlinkCaret starts a new period with the caret shown.
    lastCaretIndex = -1;
    UserInterfaceManager::GetInstance().textEdited(*this);
    editedEvent(*this);
}

void ComponentTextInput::OnSubmitted()
{
    // Listeners hear of the submission first; losing the focus then runs EndEditing, which raises
    // the finished event.
    submittedEvent(*this);
    ReleaseFocus();
}

void ComponentTextInput::ApplyKeyboardType()
{
    field.SetKeyboardType(KeyboardType::Text);
    for (const auto& known : KeyboardTypes)
        if (keyboardTypePreference->EqualsNoCase(known.name))
            field.SetKeyboardType(known.type);
}

// Editing

void ComponentTextInput::BeginEditing()
{
    if (!HasFocus())
        return RequestFocus(); // calls this function again
    colour = *focusColour;
    const Rectangle place = GetScreenRect();
    field.SetScreenRect({int(place.left), int(place.top), int(place.right), int(place.bottom)});
    field.Activate();
    lastCaretIndex = -1;
    MarkTextDirty();
}

void ComponentTextInput::EndEditing()
{
    // Runs the filters once more, so that the listeners below find the final text. The field is
    // deactivated only after they have been called.
    SetText(field.GetText());
    if (!unfocusAlign->IsEmpty())
        alignment = *unfocusAlign;
    if (field.GetText().empty() && useFocusColours)
        colour = *unfocusColour;
    MarkTextDirty();
    UserInterfaceManager::GetInstance().textEditFinished(*this);
    finishedEditEvent(*this);
    field.Deactivate();
}

void ComponentTextInput::OnLoaded()
{
    ComponentText::OnLoaded();
    // An input field has a single line, whatever was loaded; the caret code relies on this by
    // using only the last line.
    maxLines = 1;
    clip = AsciiString("local");
    confineToHeight = false;
    // Text that was put into the field before loading takes precedence over the `text` property.
    SetText(field.GetText().empty() ? std::string(text->View()) : field.GetText());
    if (useFocusColours)
        colour = *unfocusColour;
    // The child is optional: without it, typing works but no caret is drawn.
    caret = GameCore::Cast<ComponentVisual>(FindChild("caret"));
    if (ComponentVisual* shown = caret.Get())
        shown->visible = false;
    ApplyKeyboardType();
}

void ComponentTextInput::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentText::OnPropertyChanged(property);
    // Earlier changes need no handling, as OnLoaded applies the text, the limit and the keyboard
    // type together.
    if (!IsLoaded())
        return;
    if (&property == &defaultText || &property == &maskText)
        MarkTextDirty();
    else if (&property == &charsLimit || &property == &charsLimitEnabled)
        SetText(field.GetText());
    else if (&property == &keyboardTypePreference)
        ApplyKeyboardType();
}

// Fingers and keys

void ComponentTextInput::HoldTouch(Vector2 point)
{
    // Remembered so that ScrollTowardsCaret can place the caret again while the finger rests and
    // the text moves under it.
    lastTouch = point;
    if (isTouchHeld)
        PlaceCaretAt(point);
}

void ComponentTextInput::OnTouchDown(Vector2 point, bool& handled)
{
    handled = true;
    // Must precede RequestFocus, whose event would otherwise begin editing while the finger is
    // down.
    isTouchHeld = true;
    RequestFocus();
    HoldTouch(point);
    ComponentText::OnTouchDown(point, handled);
}

void ComponentTextInput::OnTouchUp(Vector2 point, bool& handled)
{
    handled = true;
    // Comes before the flag is cleared, as HoldTouch moves the caret only while the touch is held.
    HoldTouch(point);
    isTouchHeld = false;
    RequestFocus();
    // Covers a field that already had the focus, where no focus event starts the editing.
    if (!field.IsActive())
        BeginEditing();
    ComponentText::OnTouchUp(point, handled);
}

void ComponentTextInput::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    handled = true;
    isTouchHeld = false;
    lastTouch = point;
    // A release outside does not request the focus or move the caret; it only starts the editing
    // that a touch has prepared.
    if (HasFocus() && !field.IsActive())
        BeginEditing();
    ComponentText::OnTouchUpHeldOutside(point, handled);
}

void ComponentTextInput::OnTouchMoved(Vector2 point, bool& handled)
{
    handled = true;
    HoldTouch(point);
    ComponentText::OnTouchMoved(point, handled);
}

void ComponentTextInput::OnTouchMovedOutside(Vector2 point, bool& handled)
{
    handled = true;
    HoldTouch(point);
    ComponentText::OnTouchMovedOutside(point, handled);
}

void ComponentTextInput::OnDpadQuery(DpadInput& input)
{
    // Left and right must not move the focus away during editing. Up and down may, and they are
    // among the keys that end it.
    if (HasFocus())
        input.left = input.right = false;
}

bool ComponentTextInput::HandlesKey(int key) const
{
    return HasFocus() && std::find(std::begin(KeysThatEnd), std::end(KeysThatEnd), key) != std::end(KeysThatEnd);
}

void ComponentTextInput::OnKeyEvent(int key, bool& handled)
{
    if (HandlesKey(key))
    {
        handled = true;
        ReleaseFocus();
    }
    ComponentText::OnKeyEvent(key, handled);
}

// The caret

void ComponentTextInput::PlaceCaretAt(Vector2 point)
{
    const TextBox* box = GetTextBox();
    if (!box || box->GetLines().empty())
        return;
    const Rectangle area = GetLocalRect();
    // Relative to the start of the line. A finger outside the component counts as being at its
    // nearest edge.
    const float x = std::clamp(point.x, area.left, area.right) - GetTextOffset().x - box->GetLines().back().position.x;
    const std::vector<float> places = box->GetCaretPositions();
    int index = 0;
    // Moves on once the point is past the middle between two places. With places 0, 10 and 24, x =
    // 6 is past 5 but not past 17, which gives index 1.
    while (size_t(index) + 1 < places.size() && x > (places[size_t(index)] + places[size_t(index) + 1]) / 2)
        ++index;
    field.SetSelection(index);
}

void ComponentTextInput::Update(float seconds)
{
    BlinkCaret(seconds);
    RefreshText();
    if (ComponentVisual* shown = caret.Get())
    {
        if (shown->visible != isCaretVisible)
            shown->visible = isCaretVisible;
        // Scrolling continues while the caret is blinked off; otherwise the text would stop for
        // half of each second.
        if (isCaretVisible || isScrolling)
            MoveCaret(seconds);
    }
    if (HasFocus())
        Wake();
    ComponentText::Update(seconds);
}

void ComponentTextInput::BlinkCaret(float seconds)
{
    constexpr float Period = 1;

    if (!HasFocus() || !field.IsActive())
    {
        isCaretVisible = false;
        return;
    }
    const int index = field.GetSelectionRange().end;
    // The caret is shown in the second half of the period. A moved caret starts there, at 0.5, and
    // so stays visible for half a second before it first disappears.
    blinkSeconds = index == lastCaretIndex ? std::fmod(blinkSeconds + seconds, Period) : Period / 2;
    lastCaretIndex = index;
    isCaretVisible = blinkSeconds >= Period / 2;
}

void ComponentTextInput::MoveCaret(float seconds)
{
    ComponentVisual& shown = *caret;
    const TextBox* box = GetTextBox();
    if (!box)
        return;
    const Rectangle area = GetLocalRect();
    const float left = area.left + float(marginsLeft);
    // Leaves room for the caret itself. At least 1 unit remains, so that the clamp stays valid and
    // the division below is never by zero.
    const float right = std::max(area.right - float(marginsRight) - shown.width, left + 1);
    Vector2 place = GetTextOffset();
    if (!box->GetLines().empty())
    {
        const std::vector<float> places = box->GetCaretPositions();
        // The field may be ahead of the layout, for example while a worker still prepares the new
        // one, so the index is limited to the places that exist.
        const auto index = std::clamp<size_t>(size_t(std::max(field.GetSelectionRange().end, 0)), 0, places.size() - 1);
        place.x = std::clamp(place.x + box->GetLines().back().position.x + places[index], left, right);
        ScrollTowardsCaret((place.x - left) / (right - left), right - left, seconds);
    }
    else if (TextAlignment::Parse(*alignment) == TextAlignment())
        place.x = (left + right) / 2;

    // The font size serves as a minimum. For a line height of 20, the caret is 24 high and its
    // origin of 2 splits the extra 4 evenly.
    const auto lineHeight = float(std::max(box->GetLineHeight(), int(fontSize)));
    if (!NearlyEqual(shown.height, 1.2f * lineHeight, 1e-3f))
    {
        shown.height = 1.2f * lineHeight;
        shown.origin = Vector3{0, 0.1f * lineHeight, 0};
    }
    const Vector3 position{place.x, place.y, 0};
    if (!NearlyEqual(*shown.position, position, 1e-3f))
        shown.position = position;
}

// Near an edge, the text scrolls: faster the closer the caret is, but never beyond its ends.
void ComponentTextInput::ScrollTowardsCaret(float part, float room, float seconds)
{
    constexpr float Margin = 0.2f;
    constexpr float UnitsPerSecond = 240; // at the very edge

    // Zero in the middle, 1 at the left edge and -1 at the right. It is squared below with its
    // sign kept: at part 0.1 it is 0.5, which scrolls at 0.25 * 240 = 60 units per second.
    const float speed = (std::clamp(part, Margin, 1 - Margin) - part) / Margin;
    const IntRectangle bounds = GetTextBox()->GetBounds();
    const float wanted = scroll + seconds * speed * std::abs(speed) * UnitsPerSecond;
    const bool isTooLong = float(bounds.Width()) > room;
    // Text from 0 to 150 in a room of 100 may scroll between -50 and 0. Text that fits returns to
    // 0; without that check, the clamp's limits could be the wrong way round.
    const float allowed = isTooLong ? std::clamp(wanted, room - float(bounds.right), -float(bounds.left)) : 0;
    isScrolling = speed != 0 && allowed == wanted;
    // Only the position has changed, so the text is drawn again without a new layout.
    if (std::exchange(scroll, allowed) != allowed)
        MarkDrawingDirty();
    // The text has moved under a resting finger, so the caret is placed anew; near an edge this
    // carries the scrolling on.
    if (isTouchHeld)
        PlaceCaretAt(lastTouch);
}
}
