/*
 * Changes a component's properties and enabled state so that a visible change fades instead of
 * jumping. ChangeGently chooses the way: UIModifierFade exchanges the contents when words or a
 * picture differ, fades the next change of visibility or colour, or a window's old picture is kept
 * in a child that fades out. The property itself is set through FromString on each of these paths,
 * at once or later from within the exchange. SuddenChanges objects share one counter, and while it
 * is above zero no new fade is started here.
 */
#include "engine/ui/animation/GentleChanges.h"

#include "engine/ui/components/ComponentText.h"
#include "engine/ui/components/ComponentWindow.h"
#include "engine/ui/components/UIModifierFade.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>
#include <sstream>

namespace Tavrel
{
namespace
{
// A count rather than a flag, so that these objects can be nested: when the inner one of two ends,
// 1 is left and changes stay sudden.
int suddenChanges = 0; // how many SuddenChanges exist

// Numbers count up or down, with their units and signs, so only words make a text another one. Styles such as <bold>
// don't.
std::string GetWords(std::string_view text)
{
    std::string plain;
    for (bool isInTag = false; const char c : text)
    {
        isInTag |= c == '<';
        if (!isInTag)
            plain += c;
        // Tested after the character was handled, so the closing bracket is dropped too: "<b>Hi"
        // gives "Hi".
        isInTag &= c != '>';
    }
    std::istringstream stream{plain};
    std::string words;
    bool isAfterNumber = false;
    for (std::string word; stream >> word;)
    {
        const bool isNumber = std::any_of(word.begin(), word.end(), [](char c) { return c >= '0' && c <= '9'; });
        // Drops lone characters such as "+", words with a digit, and the word right after a
        // number, which is taken for its unit. "Deals 25 gold per hit" and "Deals 30 silver per
        // hit" both give "Deals per hit ".
        if (word.size() > 1 && !isNumber && !isAfterNumber)
            words += word + ' ';
        isAfterNumber = isNumber;
    }
    return words;
}

// Keeps the present picture above the next one until it has faded out.
void FadePicture(ComponentWindow& component)
{
    constexpr const char* Name = "formerPicture";
    if (!component.IsShown() || !component.GetHandler().GetTexture() || component.GetHandler().HasGivenTexture())
        return;
    // The child is looked up by name and used again, so repeated changes don't pile up copies.
    Component* found = component.FindChild(Name);
    if (found && VelloUI::UIModifierFade::IsAboutToFadeOut(*found))
        return; // nobody has seen what came in between
    if (!found)
        found = UserInterfaceManager::GetInstance().CreateComponentOfType(&component, "ComponentWindow", Name);
    auto* former = GameCore::Cast<ComponentWindow>(found);
    if (!former)
        return;
    component.MoveChild(*former, 0);
    const Vector2 corner = -component.GetOriginOffset();
    former->position = Vector3{corner.x, corner.y, 0};
    // These values must be copied before the caller sets the new texture, or the child would show
    // the new picture as well.
    for (const char* name : {"width", "height", "textureAtlas", "texture", "componentscale", "smetafile",
                             "drawninepatch", "scaleIfTooSmall"})
        if (const UIPropertyMapEntryGeneric* property = component.FindProperty(name))
            if (UIPropertyMapEntryGeneric* copy = former->FindProperty(name))
                copy->CopyValueFrom(*property);
    // Comes after the copying, so that it works on the copied texture and not on the one the child
    // had before.
    former->FinishDeferredLoading();
    VelloUI::UIModifierFade::ShowAndFadeOut(*former);
}
}

// Properties are compared by address, so only the component's own text or texture counts. "Gold:
// 10" and "Gold: 25" have the same words and give false. Windows are left out because ChangeGently
// handles their texture with FadePicture.
bool ShowsOtherContents(const Component& component, const UIPropertyMapEntryGeneric& property, std::string_view value)
{
    if (const auto* text = GameCore::Cast<ComponentText>(&component); text && &property == &text->text)
        return GetWords(text->text.GetLiveValue().View()) != GetWords(value);
    const auto* picture = GameCore::Cast<ComponentTexture>(&component);
    return picture && &property == &picture->texture && !GameCore::Cast<ComponentWindow>(&component) &&
           picture->texture.GetLiveValue().View() != value;
}

void ChangeGently(Component& component, UIPropertyMapEntryGeneric& property, std::string_view value)
{
    // During an exchange, other properties wait for it too, even while a SuddenChanges exists;
    // otherwise they would alter the old contents before these are gone. Visibility is exempt.
    const bool isWaiting = &property != &component.visible && VelloUI::UIModifierFade::IsExchanging(component);
    // The lambda owns a copy of the text, since the view may no longer be valid when it runs. The
    // property is held by reference and must outlive the exchange.
    if (isWaiting || (suddenChanges == 0 && ShowsOtherContents(component, property, value)))
        return VelloUI::UIModifierFade::Exchange(component, [&property, text = AsciiString(value)](Component&)
                                                 { property.FromString(text); });
    // An equal value starts no fade. The preparations below have to precede FromString because
    // they need the old state.
    if (suddenChanges == 0 && !property.EqualsText(value))
    {
        const auto* visual = GameCore::Cast<ComponentVisual>(&component);
        auto* window = GameCore::Cast<ComponentWindow>(&component);
        if (visual && (&property == &visual->visible || &property == &visual->colour))
            VelloUI::UIModifierFade::FadeNextChange(component);
        else if (window && &property == &window->texture)
            FadePicture(*window);
    }
    property.FromString(value);
}

void EnableGently(Component& component, bool isEnabled)
{
    if (suddenChanges == 0)
        VelloUI::UIModifierFade::Enable(component, isEnabled);
    else
        component.SetEnabled(isEnabled);
}

SuddenChanges::SuddenChanges() { ++suddenChanges; }

SuddenChanges::~SuddenChanges() { --suddenChanges; }
}
