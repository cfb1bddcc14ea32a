#pragma once

#include "engine/core/AsciiString.h"
#include "game/defs/EnumNames.h"

namespace Tavrel
{
enum class RewardType
{
    Gold,
    HC,
    GachaToken,
    Blueprint,
    Stickies,
    Energy,
    XP,
    Jetpack,
    Wow,
    Powerup,
    Badge,
    BadgeSlot,
    Section,
    Building,
    SkinHero,
    SkinJetpack,
    Avatar,
    Trophy,
    FactoryEvent,
    Prestige,
    None
};
template <>
inline constexpr auto NamesOf<RewardType> = MakeNames("gold", "hc", "gacha_token", "blueprint", "stickies", "energy",
                                                      "xp", "jetpack", "wow", "powerup", "badge", "badge_slot",
                                                      "section", "building", "skin_hero", "skin_jetpack", "avatar",
                                                      "trophy", "factory_event", "prestige");

constexpr bool IsSkin(RewardType type) { return type == RewardType::SkinHero || type == RewardType::SkinJetpack; }

// A reward for the player: an amount of something, or the one thing with the id.
struct Reward
{
    RewardType type = RewardType::None;
    AsciiString id;
    int amount = 0;
    AsciiString insteadOf = {}; // the name of what the player would have got if he didn't have it

    bool operator==(const Reward&) const = default;
};
}
