/*
 * Places, shows and removes one hint at a time, made of up to three parts. ShowHint positions and
 * fills the enabled parts and then switches them on together; HideHint switches them off and
 * releases the input lock of a spotlight. hint is null while there is nothing to show, and
 * GetParts, SetPartsShown and the placing methods need it set. OnUpdateRunning keeps parts on
 * their targets and decides when a hint is over. Skip also tells the command runner, while
 * HideHint alone doesn't.
 */
#include "game/screens/story/HintBar.h"

#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputManager.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/scripts/GameCommandRunner.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
const RegisterScreen<HintBar> registration(BarEffects);

constexpr float SettleTime = 1; // seconds in which the elements may still move

using Mode = DefUIFX::Place::Mode;

// With several entities of the same definition, the first in the list is taken. Null if there is
// none.
const GameEntity* FindEntity(const GameplayWorld& world, const DefEntity* definition)
{
    const auto entities = world.GetEntities();
    const auto found = std::find_if(entities.begin(), entities.end(),
                                    [definition](const auto& entity) { return entity->GetDefinition() == definition; });
    return found == entities.end() ? nullptr : found->get();
}

bool Is3DViewOn() { return GameProperties::Get().has3DSettings && GetProfile()->has3DLayers; }

Vector2 GetOffset(const DefUIFX::Place& place) { return Is3DViewOn() ? place.offset3D : place.offset; }

// There, the display would cut off a hand that points up.
bool IsNearLowerEdge(ScreenId screen, const AsciiString& element)
{
    constexpr float Edge = 0.85f; // of the display's height
    const Component* found = ScreenFlow::GetInstance().FindElement(screen, element);
    // On a display 1000 high, an element counts if its origin is below 850. One that isn't found
    // doesn't count.
    return found && found->LocalToScreen({}).y > Edge * UserInterfaceManager::GetInstance().GetScreenSize().y;
}
}

// name is the element that takes the position, and it also prefixes the triggers; inner takes the
// offset. The place pointers lead into the hint and are compared by address to tell the parts
// apart, so hint must not be null here.
std::array<HintBar::Part, 3> HintBar::GetParts() const
{
    return {{{"shadow", "texture_shadow", &hint->shadow.place, hint->shadow.isEnabled},
             {"hand", "hand_spine", &hint->hand.place, hint->hand.isEnabled},
             {"text", "text_string", &hint->text.place, hint->text.isEnabled}}};
}

void HintBar::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    layout.FireTrigger(GetRemoteConfigString("is_developer") == "1" ? "enable_is_dev" : "disable_is_dev");
    HideHint();
}

void HintBar::ShowHint(const DefUIFX& newHint, int variant)
{
    constexpr int Layers = 3;

    HideHint();
    // An earlier hint near the lower edge may have flipped the hand, and apart from this only
    // PlaceOnElement sets the property.
    layout["hand_spine"].SetProperty("flipVertical", false);
    hint = &newHint;
    shownTime = 0;
    // Variants out of range are clamped: -1 and 0 give layer 1, while 2 and more give layer 3.
    const AsciiString layer = Format(".set_render_layer_{0}", std::clamp(variant, 0, Layers - 1) + 1);
    for (const Part& part : GetParts())
    {
        if (!part.isEnabled)
            continue;
        Place(part);
        if (part.place != &hint->text.place)
            layout.FireTrigger(AsciiString(part.name) + layer);
    }
    if (hint->hand.isEnabled)
        ShowHand();
    if (hint->text.isEnabled)
        ShowText();
    if (hint->shadow.isEnabled)
        ShowShadow();
    // Comes after placing and filling, so that no part appears with the place or content of the
    // last hint. While the run counts as paused, the new hint stays off.
    SetPartsShown(!isRunPaused);
}

void HintBar::SetPartsShown(bool areShown)
{
    // Triggers fire only on a change, so a repeated call does nothing.
    if (std::exchange(arePartsShown, areShown) == areShown)
        return;
    for (const Part& part : GetParts())
        layout.FireTrigger(AsciiString(part.name) + (areShown && part.isEnabled ? ".enable" : ".disable"));
    if (areShown)
    {
        layout.FireTrigger(isInRun ? "button.set_in_run" : "button.set_in_menu");
        layout["skip_word"].SetText(GetGameText(isInRun ? "SKIP" : "HINT_SKIP"));
    }
    // In a run, every hint that is shown has the button; in the menus, only a spotlight does.
    const bool hasButton = areShown && (isInRun || hint->shadow.isSpotlight);
    layout.FireTrigger(hasButton ? "button.enable" : "button.disable");
}

void HintBar::HideHint()
{
    if (!hint)
        return;
    // Has to come before hint is cleared, since GetParts reads it.
    SetPartsShown(false);
    if (hint->shadow.isSpotlight)
        flow.ReleaseInputLock();
    hint = nullptr;
}

void HintBar::ShowHand()
{
    if (const DefSprite* sprite = GetDefs<DefUIFX>().handSprite.Get())
    {
        layout["hand_spine"].SetSkeleton(sprite->filename, sprite->filenameSkel);
        // The 3D animation is optional; if it is empty, the normal one plays in the 3D view too.
        layout["hand_spine"].SetSkeletonAnimation(
            Is3DViewOn() && !hint->hand.animation3D.IsEmpty() ? hint->hand.animation3D : hint->hand.animation);
    }
    layout.FireTrigger(hint->hand.isFlipped ? "hand.flip_horizontal_enable" : "hand.flip_horizontal_disable");
}

void HintBar::ShowText()
{
    const DefUIFX::Text& text = hint->text;
    layout["text_string"].SetText(GetGameText(text.text));
    layout["text_string"].SetFontSize(text.usesDefaultFontSize ? GetDefs<DefUIFX>().defaultFontSize : text.fontSize);
    layout["text_string"].SetWidth(text.width);
    layout["text_paper"].SetWidth(text.width);
    layout["text_string"].SetProperty("alignment", AsciiString(NameOf(text.alignment)));
}

void HintBar::ShowShadow()
{
    const DefUIFX::Shadow& shadow = hint->shadow;
    layout["shadow"].SetScale({shadow.scale.x, shadow.scale.y, 1});
    layout.FireTrigger(shadow.isSpotlight ? "set_type_spotlight" : "set_type_flat");
    layout["texture_shadow"].SetColour(shadow.usesDefaultColour ? GetDefs<DefUIFX>().defaultShadowColour
                                                                : shadow.colour);
    // Only a spotlight on an element of a known screen locks input. At a fixed place or on an
    // entity, there is no element to leave open.
    if (const ScreenId screen = FindScreenId(shadow.place.screen);
        shadow.isSpotlight && shadow.place.mode == Mode::Component && screen != NoScreen)
        flow.SetInputLock(screen, shadow.place.component, true);
}

// Places

void HintBar::Place(const Part& part)
{
    const AsciiString name = part.name;
    switch (part.place->mode)
    {
    case Mode::TopLeft:
    case Mode::Center:
        layout.FireTrigger(name + (part.place->mode == Mode::Center ? ".set_origin_center" : ".set_origin_top_left"));
        layout[name].SetPosition(part.place->position);
        // Clears the offset that an earlier hint on an element may have left.
        return PlaceInner(part, {});
    case Mode::Component: layout.FireTrigger(name + ".set_origin_top_left"); return PlaceOnElement(part);
    case Mode::Entity: layout.FireTrigger(name + ".set_origin_center_no_stretch_x"); return PlaceOnEntity(part);
    }
}

void HintBar::PlaceOnElement(const Part& part)
{
    const ScreenId screen = FindScreenId(part.place->screen);
    if (screen == NoScreen || !Screens().IsOpenOrPending(screen))
        return;
    flow.PlaceAt(BarEffects, part.name, screen, part.place->component, {});
    Vector2 offset = GetOffset(*part.place);
    if (part.place == &hint->hand.place)
    {
        const bool pointsDown = IsNearLowerEdge(screen, part.place->component);
        layout[part.inner].SetProperty("flipVertical", pointsDown);
        // The offset is mirrored with the hand: 40 becomes -40, so the hand keeps its distance on
        // the other side of the element.
        offset.y *= pointsDown ? -1 : 1;
    }
    PlaceInner(part, offset);
}

void HintBar::PlaceInner(const Part& part, Vector2 position)
{
    layout[part.inner].SetPosition(position);
    if (part.place == &hint->text.place)
        layout["text_paper"].SetPosition(position);
}

void HintBar::PlaceOnEntity(const Part& part)
{
    const GameplayWorld* world = GameplayController::FindWorld();
    const GameEntity* entity = world ? FindEntity(*world, part.place->entity.Get()) : nullptr;
    if (!entity)
        return;
    // The offset is added before the projection, so for an entity it is in units of the world, not
    // of the layout.
    const Vector2 partOfScreen = world->GetView().ToScreen(entity->GetPosition() + GetOffset(*part.place));
    flow.Change(BarEffects, part.name,
                [partOfScreen](Component& moved)
                {
                    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
                    // partOfScreen is a fraction of the display: 0.5, 0.25 on 2000 x 1000 is the
                    // point 1000, 250. The position is relative to the parent, hence the
                    // conversion.
                    const Vector2 point = moved.GetUIParent()->ScreenToLocal(partOfScreen * size);
                    static_cast<ComponentVisual&>(moved).position = Vector3{point.x, point.y, 0};
                });
}

// Removes hints about screens that have closed, and about a run that is over. During a break of the run, they are out
// of sight.
void HintBar::OnUpdateRunning(float seconds, float)
{
    const GameplayWorld* world = GameplayController::FindWorld();
    if (std::exchange(isRunPaused, world && world->IsPaused()) != isRunPaused && hint)
        SetPartsShown(!isRunPaused);
    // isInRun still has its value from the last update, so this is true just once after a run
    // ends. It has to stay before the assignment below.
    if (isInRun && !world)
        HideHint();
    isInRun = world != nullptr;
    if (!hint)
        return;
    // shownTime is 0 only until time is added below, so an element that is hidden later doesn't
    // end the hint.
    if (shownTime == 0 && PointsAtNothing())
        return Skip();
    const bool isSettling = shownTime < SettleTime;
    shownTime += seconds;
    if (!isInRun && IsAnswered())
        return Skip();
    for (const Part& part : GetParts())
    {
        if (!part.isEnabled)
            continue;
        if (part.place->mode == Mode::Entity)
            PlaceOnEntity(part);
        if (part.place->mode != Mode::Component)
            continue;
        const ScreenId screen = FindScreenId(part.place->screen);
        // Returns at once, since the rest of the loop needs hint, which is null now.
        if (screen != NoScreen && !Screens().IsOpenOrPending(screen))
            return HideHint();
        // Elements are followed for the first second only, entities in every update.
        if (isSettling)
            PlaceOnElement(part);
    }
}

// Who has bought all upgrades, for example, has no button for them. The spotlight would only keep touches away.
bool HintBar::PointsAtNothing() const
{
    const DefUIFX::Place& place = hint->shadow.place;
    if (!hint->shadow.isSpotlight || place.mode != Mode::Component)
        return false;
    const Component* element = flow.FindElement(FindScreenId(place.screen), place.component);
    return !element || !element->IsShown();
}

// Keys and controllers can't reach "Skip", so the key for the way back does the same.
bool HintBar::IsAnswered() const
{
    const GameInput* input = GameInput::GetInstance();
    // Without a spotlight, input counts if it is younger than the hint: when the hint is 2 seconds
    // old, input 0.5 seconds ago answers it, input 5 seconds ago doesn't.
    return hint->shadow.isSpotlight ? input && input->WasPressed(GameInputButton::Pause)
                                    : InputManager::GetInstance().GetRestTime() < shownTime;
}

void HintBar::OnEvent(const ScreenEvent& event)
{
    if (event.Is("skip_pressed"))
        Skip();
}

// The menu mustn't flash if a popup follows.
void HintBar::Skip()
{
    // Read first, because HideHint clears the hint.
    const bool isMenuDark = hint && hint->shadow.isEnabled && !isInRun;
    HideHint();
    if (isMenuDark)
        layout.FireTrigger("shadow.disable_late");
    GameCommandRunner::GetInstance()->Skip();
}
}
