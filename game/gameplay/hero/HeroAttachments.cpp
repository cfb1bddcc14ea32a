#include "game/gameplay/hero/HeroAttachments.h"

#include "game/defs/DefDatabase.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/WorldSprite.h"

#include <algorithm>

namespace Tavrel
{
HeroAttachments::HeroAttachments(JetpackHero& hero) : hero(hero)
{
    const HeroSettings::Jetpack& settings = hero.GetSettings().jetpack;
    const DefJetpackSkin* skin = hero.GetJetpackSkin();
    const DefSprite* sprite = skin && skin->sprite ? skin->sprite.Get() : settings.sprite.Get();
    if (!sprite)
        return;
    Attachment& jetpack = Add("jetpack", *sprite, settings.bone, false);
    jetpack.offset = settings.offset;
    jetpack.sprite->layer = GetDefs<DefRenderLayer>().IndexOf(settings.layer.Get());
    jetpack.sprite->depth = settings.layerDepth;
    PlayOnJetpack(settings.anim, true);
}

HeroAttachments::~HeroAttachments()
{
    for (const auto& each : attachments)
    {
        hero.GetWorld().RemoveSprite(each->sprite);
        hero.GetWorld().RemoveSprite(each->shadow);
    }
}

HeroAttachments::Attachment* HeroAttachments::Find(std::string_view name)
{
    const auto found = std::find_if(attachments.begin(), attachments.end(),
                                    [name](const auto& each) { return each->name.View() == name; });
    return found == attachments.end() ? nullptr : found->get();
}

HeroAttachments::Attachment& HeroAttachments::Add(std::string_view name, const DefSprite& sprite,
                                                  const AsciiString& bone, bool)
{
    Attachment* attachment = Find(name);
    if (!attachment)
        attachment = attachments.emplace_back(std::make_unique<Attachment>()).get();
    attachment->name = name;
    attachment->bone = bone;
    hero.GetWorld().RemoveSprite(attachment->sprite);
    attachment->sprite = hero.GetWorld().AddSprite(sprite);
    return *attachment;
}

void HeroAttachments::PlayOnJetpack(const AsciiString& anim, bool isLooping, int track)
{
    if (Attachment* jetpack = Find("jetpack"); jetpack && !anim.IsEmpty())
        jetpack->sprite->figure.SetAnimation({anim, isLooping, track});
}

void HeroAttachments::Update(float) {}

void HeroAttachments::Place()
{
    const WorldSprite* body = hero.GetEntity().GetSprite();
    if (!body)
        return;
    for (const auto& each : attachments)
    {
        SpineInstance& figure = each->sprite->figure;
        Vector2 offset;
        body->figure.GetBonePosition(each->bone, offset);
        figure.position = body->figure.position + offset + each->offset;
        figure.rotation = body->figure.GetBoneRotation(each->bone) + body->figure.rotation;
        figure.scale = body->figure.scale;
        figure.visible = body->figure.visible;
        figure.SetSlotVisible("propeller_effect", hero.IsThrusting());
        figure.SetSlotVisible("flash_white", hero.IsThrusting());
    }
}
}
