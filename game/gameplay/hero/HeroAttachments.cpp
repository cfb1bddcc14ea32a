/*
 * Hangs extra figures on the hero's bones and lets them fall when he dies. Add makes an entry with
 * its own sprite, Update moves it by one step according to its State, and Place carries the result
 * over to the figures for drawing. ComeLoose, Return and Attach drive the states from Attached to
 * Loose, AtRest, Returning and back to Attached. Positions have y pointing down, and speeds are in
 * world units per sixtieth of a second.
 */
#include "game/gameplay/hero/HeroAttachments.h"

#include "engine/core/MathHelpers.h"
#include "engine/core/Random.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/ScreenSettings.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/WorldSprite.h"
#include "game/profile/WornJetpack.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr std::string_view Jetpack = "jetpack";
constexpr std::string_view Weapon = "weapon";
constexpr std::string_view DieSprite = "die_sprite"; // followed by a number
}

// The worn jetpack's sprite wins over the one from the settings. With neither there is no jetpack
// entry, so methods that look it up must cope with null.
HeroAttachments::HeroAttachments(JetpackHero& hero) : hero(hero)
{
    const HeroSettings::Jetpack& settings = hero.GetSettings().jetpack;
    const DefJetpackSkin* const skin = hero.GetJetpackSkin();
    const DefSprite* const worn = GetWornJetpack(skin, hero.GetWorld().GetLoadout().jetpack);
    const DefSprite* const sprite = worn ? worn : settings.sprite.Get();
    if (!sprite)
        return;
    Attachment& jetpack = Add(Jetpack, *sprite, settings.bone);
    jetpack.offset = settings.offset;
    jetpack.shadowOffset = settings.shadowOffset;
    jetpack.height = skin ? skin->groundCollisionHeight : 0;
    // Add has copied the body's layer and depth, so the jetpack's own settings have to be written
    // after it.
    jetpack.sprite->layer = GetDefs<DefRenderLayer>().IndexOf(settings.layer.Get());
    jetpack.sprite->depth = settings.layerDepth;
    ShowIdleJetpack();
}

// The entries have only plain pointers to the world's sprites, so these must be removed by hand,
// while the hero and his world still exist.
HeroAttachments::~HeroAttachments()
{
    for (const auto& each : attachments)
    {
        hero.GetWorld().RemoveSprite(each->sprite);
        hero.GetWorld().RemoveSprite(each->shadow);
    }
}

HeroAttachments::Attachment* HeroAttachments::Find(std::string_view name) const
{
    const auto found = std::find_if(attachments.begin(), attachments.end(),
                                    [name](const auto& each) { return each->name.View() == name; });
    return found == attachments.end() ? nullptr : found->get();
}

// An entry with the same name is removed first, so names stay unique and Find has one answer.
// Entries are separate heap objects, so the returned reference stays valid when the vector grows,
// until the entry is removed.
HeroAttachments::Attachment& HeroAttachments::Add(std::string_view name, const DefSprite& sprite,
                                                  const AsciiString& bone)
{
    Remove(name);
    Attachment& attachment = *attachments.emplace_back(std::make_unique<Attachment>());
    attachment.name = name;
    attachment.bone = bone;
    attachment.sprite = hero.GetWorld().AddSprite(sprite);
    attachment.player.Bind(&attachment.sprite->figure, &sprite, 0, &hero);
    if (const WorldSprite* body = hero.GetEntity().GetSprite())
    {
        attachment.sprite->layer = body->layer;
        attachment.sprite->depth = body->depth;
    }
    return attachment;
}

void HeroAttachments::Remove(std::string_view name)
{
    if (Attachment* attachment = Find(name))
    {
        hero.GetWorld().RemoveSprite(attachment->sprite);
        hero.GetWorld().RemoveSprite(attachment->shadow);
        // This destroys the entry, so pointers and references to it, or to its name, are dead
        // afterwards.
        std::erase_if(attachments, [attachment](const auto& each) { return each.get() == attachment; });
    }
}

// The jetpack

void HeroAttachments::PlayOnJetpack(const AsciiString& anim, bool isLooping)
{
    // An empty name leaves the present animation running.
    if (Attachment* jetpack = Find(Jetpack); jetpack && jetpack->state == State::Attached && !anim.IsEmpty())
        jetpack->player.Start(anim, isLooping);
}

void HeroAttachments::ShowIdleJetpack()
{
    if (hero.GetJetpackSkin())
        PlayOnJetpack(hero.GetJetpackSkin()->animMainIdle, true);
}

void HeroAttachments::SetJetpackSpeed(float speed)
{
    if (Attachment* jetpack = Find(Jetpack))
        jetpack->player.SetSpeed(speed);
}

// Hidden on rides and before he appears.
bool HeroAttachments::IsJetpackSeen() const
{
    // This decides only whether the figure is drawn. The entry exists and its animation runs on
    // all the same.
    const DefGameMode* const mode = hero.GetWorld().GetGameMode();
    return hero.HasStarted() && hero.GetState() != JetpackHero::State::Riding && !(mode && mode->hero.vehicle);
}

SpineInstance* HeroAttachments::GetJetpackFigure() const
{
    const Attachment* const jetpack = Find(Jetpack);
    return jetpack ? &jetpack->sprite->figure : nullptr;
}

// The weapon

void HeroAttachments::ShowWeapon(const DefPowerup& weapon)
{
    if (!weapon.sprite)
        return HideWeapon();
    Attachment& shown = Add(Weapon, *weapon.sprite, weapon.spriteBone);
    // Add gave the weapon the body's depth, so one step either way puts it just in front of him or
    // just behind.
    shown.sprite->depth += weapon.isSpriteInFront ? 1 : -1;
    PlayOnWeapon(weapon.spriteAnimStart, false);
}

void HeroAttachments::HideWeapon() { Remove(Weapon); }

void HeroAttachments::PlayOnWeapon(const AsciiString& anim, bool isLooping)
{
    if (Attachment* weapon = Find(Weapon); weapon && !anim.IsEmpty())
        weapon->player.Start(anim, isLooping);
}

// Until things fall off, they are part of his figure: the slot with the same name as the bone.
void HeroAttachments::AddDieSprites()
{
    if (!hero.GetSkin())
        return;
    int number = 0;
    for (const DefHeroSkin::DieSprite& each : hero.GetSkin()->dieSprites)
    {
        if (!each.sprite)
            continue;
        // The number counts only entries with a sprite and gives each part a name of its own. With
        // a shared name, Add would remove the part added before.
        Attachment& part = Add(std::string(DieSprite) + std::to_string(number++), *each.sprite, each.bone);
        part.player.Start(each.anim, true);
        part.turn = float(each.angle) * RadiansPerDegree;
        part.height = each.collisionHeight;
        part.shadowOffset = each.shadowOffset;
        // The body's own slot is hidden, or the thing would be seen twice: on him and flying off.
        // RemoveDieSprites shows it again.
        ShowOnBody(each.bone, false);
    }
}

void HeroAttachments::ShowOnBody(const AsciiString& slot, bool isShown)
{
    if (WorldSprite* body = hero.GetEntity().GetSprite())
        body->figure.SetSlotVisible(slot.View(), isShown);
}

// Works in two passes, because Remove erases from the vector that the first loop walks. The names
// are copied, since Remove destroys the entry that owns the original.
void HeroAttachments::RemoveDieSprites()
{
    std::vector<AsciiString> names;
    for (const auto& each : attachments)
        if (each->name.View().starts_with(DieSprite))
        {
            ShowOnBody(each->bone, true);
            names.push_back(each->name);
        }
    for (const AsciiString& name : names)
        Remove(name.View());
}

// Loose

void HeroAttachments::ComeLoose()
{
    // The weapon goes before the loop so that it is not thrown. The die sprites are added before
    // the loop so that they are.
    HideWeapon();
    AddDieSprites();
    for (const auto& each : attachments)
        Throw(*each);
}

void HeroAttachments::Throw(Attachment& attachment)
{
    constexpr Vector2 FliesOff = {-1, -5};
    Random& random = Random::GetGlobal();
    // A factor of 0.75 to 0.95 or of 1.05 to 1.25, drawn separately for x and y, so that things
    // thrown together drift apart. If the hero moves at 10, a part gets 7.5 to 9.5 or 10.5 to
    // 12.5.
    const auto vary = [&random] { return 1 + random.NextBetween(0.05f, 0.25f) * (random.NextBelow(2) ? 1.0f : -1.0f); };
    attachment.position = attachment.sprite->figure.position;
    if (attachment.name.View().starts_with(DieSprite))
    {
        // A die sprite was added only just now and Place has not yet set its figure, so its start
        // comes from the bone on the hero. His own position is the starting value in case the bone
        // gives none.
        attachment.position = hero.GetEntity().GetPosition();
        hero.GetEntity().GetPoint(attachment.bone, attachment.position);
    }
    else if (!hero.GetSettings().jetpack.anim.IsEmpty())
        attachment.player.Start(hero.GetSettings().jetpack.anim, true);
    attachment.state = State::Loose;
    attachment.velocity = {hero.GetVelocity().x * vary(), hero.GetVelocity().y * vary()};
    // Parts of his body get an extra push backwards and up. The jetpack just carries on with his
    // varied speed.
    if (attachment.name.View().starts_with(DieSprite))
        attachment.velocity += FliesOff;
    attachment.spin = hero.GetSpin();
    attachment.angle = attachment.fade = 0;
    attachment.hasBounced = false;
}

// One step of free movement. Drags are raised to the number of sixtieths that have passed, so that
// longer steps give a similar path. At 60 steps a second gravity adds 0.24 per step and drag takes
// 2 percent, so a long fall settles near 11.76 units a step.
void HeroAttachments::Fall(Attachment& attachment, float seconds)
{
    constexpr float Gravity = 14.4f;
    constexpr float AirDrag = 0.98f; // speed left after a sixtieth of a second
    constexpr float FloorDrag = 0.94f;
    constexpr float SpinDrag = 0.97f;
    constexpr float HeroStands = 1.0f / 15;
    const float steps = seconds * 60;
    const WorldView& view = hero.GetWorld().GetView();
    // The y at which the attachment's middle comes to lie. A greater height means a smaller y,
    // hence the subtraction.
    const float floor =
        view.GetFloorAt(attachment.position) + hero.GetSettings().jetpack.groundOffset - attachment.height;
    const bool isOnFloor = attachment.position.y >= floor;
    // Bounce comes before gravity and drag, so that it judges the speed of the landing itself.
    if (isOnFloor && attachment.velocity.y > 0)
        Bounce(attachment, seconds);
    attachment.spin *= std::pow(SpinDrag, steps);
    attachment.angle += attachment.spin * steps;
    attachment.velocity.y = (attachment.velocity.y + Gravity * seconds) * std::pow(AirDrag, steps);
    if (isOnFloor)
    {
        attachment.velocity.x *= std::pow(FloorDrag, steps);
        attachment.spin *= std::pow(FloorDrag, steps);
        // It keeps sliding while the hero himself still moves. Once he stands, AtRest ends the
        // calls to Fall.
        if (hero.GetVelocity().x <= HeroStands)
            attachment.state = State::AtRest;
    }
    attachment.position += attachment.velocity * steps;
    // Clamping to the floor lets the next step find the attachment on it. The inner min keeps the
    // lower bound from exceeding the upper one, which std::clamp requires.
    attachment.position.y =
        std::clamp(attachment.position.y, std::min(view.GetCeilingAt(attachment.position), floor), floor);
}

// Landings faster than 4 spring back with 96 percent of the speed: 10 becomes -9.6. Slower ones
// lose their downward speed, and the attachment only slides. Spin grows with the speed: at 60
// steps a second a fall of 10 gives a strength of 1.25, so 10 to 22.5 degrees a step before drag.
void HeroAttachments::Bounce(Attachment& attachment, float seconds)
{
    constexpr float Hard = 4;
    const DefJetpackSkin* const skin = hero.GetJetpackSkin();
    const bool isJetpack = attachment.name.View() == Jetpack && skin;
    const float fall = attachment.velocity.y;
    EntityAttachments& sounds = hero.GetEntity().attachments;
    // Hard landings sound each time. The slide sounds only at the first soft landing after Throw,
    // because hard ones do not touch hasBounced.
    if (isJetpack && fall > Hard)
        sounds.PlaySound(skin->sounds.bounce.Get());
    else if (isJetpack && !std::exchange(attachment.hasBounced, true))
        sounds.PlaySound(skin->sounds.jetpackSlide.Get());
    const float strength = std::min(seconds * 60 * fall * 0.125f, 4.0f);
    attachment.spin = strength * Random::GetGlobal().NextBetween(8 * RadiansPerDegree, 18 * RadiansPerDegree);
    attachment.velocity.y = fall > Hard ? fall * -0.96f : 0;
}

// Back

void HeroAttachments::Return()
{
    // From here on fade is also the share of the way still to go, which Approach takes from 1 to
    // 0.
    for (const auto& each : attachments)
    {
        each->state = State::Returning;
        each->fade = 1;
        each->fadeStep = 0.0005f;
    }
}

// The bone is looked up anew in each call, so the attachment homes in on a hero who moves. The
// fade first falls by 0.0005, then by 14 percent more each time, for a slow start and a rapid end.
// It counts calls, not seconds: after about 44 it is 0, and the attachment then follows the bone
// until Attach is called.
void HeroAttachments::Approach(Attachment& attachment)
{
    Vector2 goal = hero.GetEntity().GetPosition();
    hero.GetEntity().GetPoint(attachment.bone, goal);
    attachment.position += (goal - attachment.position) * (1 - attachment.fade);
    attachment.angle *= attachment.fade;
    attachment.fade = std::clamp(attachment.fade - attachment.fadeStep, 0.0f, 1.0f);
    attachment.fadeStep *= 1.14f;
}

void HeroAttachments::Attach()
{
    // Die sprites go first and the body's slots come back, so that the loop attaches only what he
    // really carries.
    RemoveDieSprites();
    for (const auto& each : attachments)
    {
        each->state = State::Attached;
        each->fade = 0;
        hero.GetWorld().RemoveSprite(each->shadow);
    }
}

void HeroAttachments::Update(float seconds)
{
    constexpr float FadeIn = 0.01f;
    for (size_t i = 0; i < attachments.size(); ++i) // an event may change the weapon
    {
        Attachment& each = *attachments[i];
        // The shadow takes about 100 steps to reach its full opacity.
        if (each.state == State::Loose || each.state == State::AtRest)
            each.fade = std::min(each.fade + FadeIn, 1.0f);
        if (each.state == State::Loose)
            Fall(each, seconds);
        else if (each.state == State::Returning)
            Approach(each);
        each.player.Update();
    }
}

// Drawing

void HeroAttachments::Place()
{
    const WorldSprite* const body = hero.GetEntity().GetSprite();
    if (!body)
        return;
    for (const auto& each : attachments)
    {
        SpineInstance& figure = each->sprite->figure;
        // Copied every frame, so that a tint, a flip or hiding the hero takes his attachments
        // along.
        figure.scale = body->figure.scale;
        figure.flipY = body->figure.flipY;
        figure.tint = body->figure.tint;
        figure.darkTint = body->figure.darkTint;
        figure.visible = body->figure.visible && (each->name.View() != Jetpack || IsJetpackSeen());
        figure.SetSlotVisible("propeller_effect", hero.IsThrusting());
        figure.SetSlotVisible("flash_white", hero.IsThrusting());
        if (each->state != State::Attached)
        {
            // A detached figure follows its own path from Fall or Approach and no longer the
            // body's rotation.
            figure.position = each->position;
            figure.rotation = each->angle + each->turn;
            PlaceShadow(*each);
            continue;
        }
        Vector2 offset;
        body->figure.GetBonePosition(each->bone.View(), offset);
        // The offset is meant for an upright figure, so its y is mirrored with him: 3 becomes -3
        // when flipY is set.
        figure.position =
            body->figure.position + offset + Vector2{each->offset.x, figure.flipY ? -each->offset.y : each->offset.y};
        figure.rotation = body->figure.rotation + each->turn;
    }
}

void HeroAttachments::PlaceShadow(Attachment& attachment)
{
    const ShadowSettings& settings = ShadowSettings::Get();
    if (!settings.sprite)
        return;
    // The first detached frame makes the shadow, and later ones only move it.
    if (!attachment.shadow)
    {
        attachment.shadow = hero.GetWorld().AddSprite(*settings.sprite);
        attachment.shadow->layer = GetDefs<DefRenderLayer>().IndexOf(settings.renderLayer.Get());
        attachment.shadow->figure.SetAnimation({settings.spriteAnim, true});
    }
    const HeroSettings::Jetpack& own = hero.GetSettings().jetpack;
    const float floor = hero.GetWorld().GetView().GetFloorAt(attachment.position);
    const float height = std::clamp(floor - attachment.position.y, 0.0f, WorldView::GetLogicSize().y);
    // This is 1 on the floor and 0 a whole screen height above it, so 0.75 at a quarter of that
    // height. It sets size and opacity, and fade scales the opacity on top.
    const float nearness = 1 - height / WorldView::GetLogicSize().y;
    SpineInstance& figure = attachment.shadow->figure;
    figure.position = Vector2{attachment.position.x, floor + settings.groundOffset} + attachment.shadowOffset;
    figure.scale = own.shadowScale * std::lerp(settings.minSize, 1.0f, nearness);
    const float opacity = attachment.fade * std::lerp(settings.minOpacity, settings.maxOpacity, nearness);
    figure.tint = Colour::FromBytes(255, 255, 255, uint8_t(opacity * 255));
}

// Searches in the order in which things were added and takes the first visible figure that has the
// bone, passing over die sprites. If it returns false, point is unchanged.
bool HeroAttachments::GetPoint(const AsciiString& bone, Vector2& point) const
{
    for (const auto& each : attachments)
    {
        Vector2 offset;
        if (each->name.View().starts_with(DieSprite) || !each->sprite->figure.visible ||
            !each->sprite->figure.GetBonePosition(bone.View(), offset))
            continue;
        point = each->sprite->figure.position + offset;
        if (const WorldSprite* body = hero.GetEntity().GetSprite(); body && each->state == State::Attached)
            point += hero.GetEntity().GetAnchor() - body->figure.position; // he has moved since the figure was placed
        return true;
    }
    return false;
}
}
