/*
 * Chooses the jetpack sprite for a skin: the jetpack's own for skins unlocked by default, if it
 * has one, and otherwise the skin's.
 */
#include "game/profile/WornJetpack.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefSprite.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"

namespace Tavrel
{
const DefSprite* GetWornJetpack(const DefJetpackSkin* skin)
{
    // Without a profile the skin's sprite is used.
    return GetWornJetpack(skin, GetProfile() ? GetProfile()->jetpacks.GetSelected() : nullptr);
}

const DefSprite* GetWornJetpack(const DefJetpackSkin* skin, const DefJetpack* jetpack)
{
    if (skin && skin->isUnlockedByDefault && jetpack && jetpack->coreSprite)
        return jetpack->coreSprite.Get();
    return skin ? skin->sprite.Get() : nullptr;
}
}
