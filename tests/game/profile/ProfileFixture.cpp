/*
 * Puts something into many parts of a profile, so that tests of saving or resetting have something
 * to lose. It starts from a ready-made definition, unlocks the rest and then sets single values on
 * top. Most of those values point to records in the loaded tables, so the content has to be loaded
 * before this is called.
 */
#include "tests/game/profile/ProfileFixture.h"

#include "game/defs/DefBadge.h"
#include "game/defs/DefProfile.h"
#include "game/defs/DefTag.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/ControlTunings.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/SavedBags.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

namespace Tavrel
{
void FillProfile(PlayerProfile& profile)
{
    profile.ApplyProfileDef(*GetDefs<DefProfile>().FindById("everything"));
    profile.UnlockEverything();
    profile.AddAchievedCheckpoint(&GetDefs<DefSeqTrigger>()[0]);
    profile.SetCheckpoint(&GetDefs<DefSeqTrigger>()[0]);
    profile.wowMoments.SetLevel(&GetDefs<DefWowMoment>()[0], 3);
    profile.badges.SetLevel(&GetDefs<DefBadge>()[0], 3);
    // Equipping alone doesn't make a badge owned; the level set just before does.
    profile.badges.Equip(1, &GetDefs<DefBadge>()[0], true);
    profile.factory.SetLevel(&GetDefs<DefFactoryBuilding>()[0], 1);
    profile.factory.quests.Roll();
    profile.factory.events.SetUnlocked("flood", true);
    profile.factory.events.TryStart();
    profile.shop.Refresh();
    profile.seasons.SetCurrency(&GetDefs<DefEvent>()[0], 7);
    profile.album.AddEnemyKills(&GetDefs<DefEnemyTag>()[0], 9);
    // The chosen skin is record 1 and the last random one record 0, so a mix-up of the two would
    // show. The jetpack skins follow the same pattern.
    profile.wardrobe.SetHeroSkin(&GetDefs<DefHeroSkin>()[1]);
    profile.wardrobe.SetLastRandomHeroSkin(&GetDefs<DefHeroSkin>()[0]);
    profile.wardrobe.SetJetpackSkin(&GetDefs<DefJetpackSkin>()[1]);
    profile.wardrobe.SetLastRandomJetpackSkin(&GetDefs<DefJetpackSkin>()[0]);
    profile.identity.SetAvatar(&GetDefs<DefAvatar>()[1]);
    profile.arcade.SetPanel(1, &GetDefs<DefGameMode>()[1], Noon);
    profile.calendar.AddSpecialReward("cap", RewardType::SkinHero);
    profile.bags.Get("powerup", "0").push_back({"magnet", 1, 0.5f, true, false});
    profile.controls.Set({&GetDefs<DefControlScheme>()[0], 2, 0.5f});
    for (size_t i = 0; i < 3; ++i)
        profile.missions.slots[i].mission = &GetDefs<DefMission>()[i];
    profile.missions.bag.Draw();
    // The bag is saved after the draw, so that savedBag holds the state that the draw has left.
    profile.missions.savedBag = profile.missions.bag.Save();
    profile.identity.countryCode = "MX";
}
}
