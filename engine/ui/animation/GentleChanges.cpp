#include "engine/ui/animation/GentleChanges.h"

#include "engine/ui/components/ComponentWindow.h"
#include "engine/ui/components/UIModifierFade.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
int suddenChanges = 0; // how many SuddenChanges exist

// Keeps the present picture above the next one until it has faded out.
void FadePicture(ComponentTexture& component)
{
    constexpr const char* Name = "formerPicture";
    if (!component.IsShown() || !component.GetHandler().GetTexture() || component.GetHandler().HasGivenTexture())
        return;
    const auto* window = GameCore::Cast<ComponentWindow>(&component);
    Component* found = component.FindChild(Name);
    if (!found)
        found = UserInterfaceManager::GetInstance().CreateComponentOfType(
            &component, window ? "ComponentWindow" : "ComponentTexture", Name);
    auto* former = GameCore::Cast<ComponentTexture>(found);
    if (!former)
        return;
    component.MoveChild(*former, 0);
    const Vector2 corner = -component.GetOriginOffset();
    former->position = Vector3{corner.x, corner.y, 0};
    for (const char* name : {"width", "height", "textureAtlas", "texture", "blendMode", "texCoordRange", "texCoordPos",
                             "texCoordSize", "componentscale", "smetafile", "drawninepatch", "scaleIfTooSmall"})
        if (const UIPropertyMapEntryGeneric* property = component.FindProperty(name))
            if (UIPropertyMapEntryGeneric* copy = former->FindProperty(name))
                copy->CopyValueFrom(*property);
    former->FinishDeferredLoading();
    VelloUI::UIModifierFade::ShowAndFadeOut(*former);
}
}

void ChangeGently(Component& component, UIPropertyMapEntryGeneric& property, std::string_view value)
{
    auto* picture = GameCore::Cast<ComponentTexture>(&component);
    const auto* visual = GameCore::Cast<ComponentVisual>(&component);
    if (visual && suddenChanges == 0 && !property.EqualsText(value))
    {
        if (&property == &visual->visible || &property == &visual->colour)
            VelloUI::UIModifierFade::AddTo(component);
        else if (picture && &property == &picture->texture)
            FadePicture(*picture);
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
