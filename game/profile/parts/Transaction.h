/*
 * Names the reasons for which currency is earned or spent, and describes one such movement as a
 * record of texts and an amount. The enums serve the code, while their names in snake case give
 * each reason a text form.
 */
#pragma once

#include "game/defs/EnumNames.h"

namespace Tavrel
{
// Values and names are paired by position: EndBossRush is the third value and "end_boss_rush" the
// third name. A new reason must go into the same place in both lists, or those after it get the
// wrong text.
enum class EarnReason
{
    EndRace,
    EndArcade,
    EndBossRush,
    LevelRewards,
    AdResults,
    GachaRoll,
    DebugReason,
    CustomerSupport,
    AdShop,
    PurchaseWithHC,
    PurchaseIap,
    MissionComplete,
    DailyLoginClaim,
    ArcadeModeClaim,
    FactoryBuildingCollect,
    FactoryQuestCollect,
    FactoryEventCollect
};
template <>
inline constexpr auto
    NamesOf<EarnReason> = MakeNames("end_race", "end_arcade", "end_boss_rush", "level_rewards", "ad_results",
                                    "gacha_roll", "debug_reason", "customer_support", "ad_shop", "purchase_with_hc",
                                    "purchase_iap", "mission_complete", "daily_login_claim", "arcade_mode_claim",
                                    "factory_building_collect", "factory_quest_collect", "factory_event_collect");

enum class SpendReason
{
    PowerupUpgrade,
    UpgradeWowMoment,
    BadgeUpgrade,
    JetpackPurchase,
    JetpackUpgrade,
    Revive,
    ShopPurchase,
    StartRun,
    StartRunArcade,
    PlayGacha,
    UpgradeFactoryBuilding,
    SkinHero,
    SkinJetpack
};
template <>
inline constexpr auto NamesOf<SpendReason> = MakeNames("powerup_upgrade", "upgrade_wow_moment", "badge_upgrade",
                                                       "jetpack_purchase", "jetpack_upgrade", "revive", "shop_purchase",
                                                       "start_run", "start_run_arcade", "play_gacha",
                                                       "upgrade_factory_building", "skin_hero", "skin_jetpack");

// Something earned or spent
struct Transaction
{
    // Both texts are views and own nothing, so what they point to must outlive the transaction.
    std::string_view currency; // "coins", "energy", "gacha_token"; badge materials are "A" to "F"
    bool isSpent = false;
    int amount = 0;
    std::string_view reason;
};
}
