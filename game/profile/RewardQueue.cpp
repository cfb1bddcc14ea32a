/*
 * Hands out rewards and keeps a record of them until Remove is called. AddBundle opens a bundle
 * for a source; AddReward drops what is empty or already owned, records the rest, changes the
 * profile at once through Grant and then calls onGranted. A bundle therefore tells what was given
 * and holds nothing back. AddLevelRewards does this for a range of levels, while
 * RegrantLevelUnlocks calls Grant directly and leaves no bundle. DescribeReward turns a reward
 * into its title, value, icon and sound without touching the profile.
 */
#include "game/profile/RewardQueue.h"

#include "engine/core/Format.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefSkin.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Translates where a reward came from into the reason that the accounts keep. Sources without a
// case of their own, LevelUp among them, count as level rewards, so a new source needs a line here
// to be told apart.
EarnReason GetEarnReason(RewardSource source)
{
    switch (source)
    {
    case RewardSource::Research: return EarnReason::GachaRoll;
    case RewardSource::Shop: return EarnReason::PurchaseWithHC;
    case RewardSource::StorePurchase: return EarnReason::PurchaseIap;
    case RewardSource::Video: return EarnReason::AdShop;
    case RewardSource::Inbox: return EarnReason::CustomerSupport;
    case RewardSource::AdResults: return EarnReason::AdResults;
    case RewardSource::Mission: return EarnReason::MissionComplete;
    case RewardSource::DailyLogin: return EarnReason::DailyLoginClaim;
    case RewardSource::FactoryBuilding: return EarnReason::FactoryBuildingCollect;
    case RewardSource::FactoryQuest: return EarnReason::FactoryQuestCollect;
    case RewardSource::FactoryEvent: return EarnReason::FactoryEventCollect;
    default: return EarnReason::LevelRewards;
    }
}

// Finds the record that a reward names.
template <typename Record>
const Record* Find(const Reward& reward)
{
    // Can be null, which GrantPowerup and LookOfRecord check for.
    return GetDefs<Record>().FindById(reward.id.View());
}
}

// Tells whether giving the reward again would be pointless. Types without a case are never owned:
// amounts can be added any number of times, and GrantJetpack and GrantPowerup cope with repetition
// themselves.
bool IsOwned(const Reward& reward)
{
    const PlayerProfile& profile = *GetProfile();
    switch (reward.type)
    {
    // A level below 0 means locked; Grant unlocks by setting level 0.
    case RewardType::Wow: return profile.wowMoments.GetLevel(Find<DefWowMoment>(reward)) >= 0;
    case RewardType::Badge: return profile.badges.IsUnlocked(Find<DefBadge>(reward));
    // The amount is the total number of slots to have, not how many to add: with two slots open,
    // an amount of 2 is owned and an amount of 3 is not.
    case RewardType::BadgeSlot: return profile.badges.CountUnlockedSlots() >= reward.amount;
    case RewardType::Section: return profile.sections.IsUnlocked(FromName<GameSection>(reward.id.View()));
    case RewardType::Building: return profile.factory.IsUnlocked(Find<DefFactoryBuilding>(reward));
    case RewardType::SkinHero: return profile.wardrobe.IsUnlocked(Find<DefHeroSkin>(reward));
    case RewardType::SkinJetpack: return profile.wardrobe.IsUnlocked(Find<DefJetpackSkin>(reward));
    case RewardType::Avatar: return profile.identity.avatars.IsUnlocked(Find<DefAvatar>(reward));
    case RewardType::Trophy: return profile.identity.trophies.IsUnlocked(Find<DefTrophy>(reward));
    case RewardType::FactoryEvent: return profile.factory.events.IsUnlocked(reward.id);
    default: return false;
    }
}

namespace
{
// Adds experience and puts the same gain on the amount that is still to be shown.
void GrantXp(int amount, EarnReason reason)
{
    PlayerProfile& profile = *GetProfile();
    const int before = profile.experience.Get();
    profile.wallet.Add(Currency::XP, amount, reason);
    // Measured instead of taken from the amount, so only what really arrived is shown later: from
    // 100 to 150 gives 50, and a total that fell gives 0.
    const int gained = std::max(profile.experience.Get() - before, 0);
    profile.wallet.SetUnshown(Currency::XP, profile.wallet.GetUnshown(Currency::XP) + float(gained));
}

// Jetpacks open in the order of their list and only their number is kept. With 3 unlocked, a
// reward for index 4 sets the number to 5 and so opens index 3 as well; a reward for an index
// below 3 changes nothing.
void GrantJetpack(const Reward& reward)
{
    PlayerProfile& profile = *GetProfile();
    const int index = GetDefs<DefJetpack>().IndexOf(Find<DefJetpack>(reward));
    if (index >= profile.jetpacks.GetNumUnlocked())
        profile.jetpacks.SetNumUnlocked(index + 1);
}

// Unlocks the powerup at level 0 if it is still locked, then adds the cards. One that already has
// a level keeps it and gets only the cards.
void GrantPowerup(const Reward& reward)
{
    PlayerProfile& profile = *GetProfile();
    const auto* powerup = Find<DefPowerup>(reward);
    if (powerup && profile.powerups.GetLevel(powerup) < 0)
        profile.powerups.SetLevel(powerup, 0);
    profile.powerups.AddCards(powerup, reward.amount);
}

// Changes the profile without asking whether the reward is owned. Callers check IsOwned first,
// because a wow moment or badge that was upgraded would otherwise be set to level 0 again.
void Grant(const Reward& reward, EarnReason reason)
{
    PlayerProfile& profile = *GetProfile();
    switch (reward.type)
    {
    case RewardType::Gold: profile.wallet.Add(Currency::Coins, reward.amount, reason); break;
    case RewardType::HC: profile.wallet.Add(Currency::HC, reward.amount, reason); break;
    case RewardType::GachaToken: profile.research.AddTokens(reward.amount, reason); break;
    case RewardType::Blueprint: profile.materials.AddBlueprints(reward.amount); break;
    case RewardType::Stickies: profile.materials.AddStickies(reward.amount); break;
    case RewardType::Energy: profile.energy.Add(reward.amount, reason); break;
    case RewardType::XP: GrantXp(reward.amount, reason); break;
    case RewardType::Jetpack: GrantJetpack(reward); break;
    case RewardType::Wow: profile.wowMoments.SetLevel(Find<DefWowMoment>(reward), 0); break;
    case RewardType::Powerup: GrantPowerup(reward); break;
    case RewardType::Badge: profile.badges.SetLevel(Find<DefBadge>(reward), 0); break;
    case RewardType::BadgeSlot:
        // Starts from the first slot because the amount is a total: 2 unlocks slots 0 and 1,
        // whether or not slot 0 was open before.
        for (int slot = 0; slot < reward.amount; ++slot)
            profile.badges.UnlockSlot(slot);
        break;
    case RewardType::Section: profile.sections.SetUnlocked(FromName<GameSection>(reward.id.View()), true); break;
    case RewardType::Building: profile.factory.SetUnlocked(Find<DefFactoryBuilding>(reward), true); break;
    case RewardType::SkinHero: profile.wardrobe.SetUnlocked(Find<DefHeroSkin>(reward), true); break;
    case RewardType::SkinJetpack: profile.wardrobe.SetUnlocked(Find<DefJetpackSkin>(reward), true); break;
    case RewardType::Avatar: profile.identity.avatars.Set(Find<DefAvatar>(reward), true); break;
    case RewardType::Trophy: profile.identity.trophies.Set(Find<DefTrophy>(reward), true); break;
    case RewardType::FactoryEvent: profile.factory.events.SetUnlocked(reward.id, true); break;
    // Neither changes anything here; a prestige reward only has a look, which DescribeReward gives
    // it.
    case RewardType::Prestige:
    case RewardType::None: break;
    }
    profile.RequestSave();
}

// Rewards with an amount always look the same.
struct CountedLook
{
    RewardType type;
    const char* title;
    const char* icon;
    const char* atlas;
    const char* soundCue;
};
constexpr const char* RewardAtlas = "art/textures/velloui/atlas_reward.atlas";
// DescribeReward searches this table before its switch, so a type listed here needs no case there.
constexpr CountedLook CountedLooks[] = {
    {RewardType::Gold, "COINS", "icon_coin_big.tex", RewardAtlas, "uiRewardGetCoin"},
    {RewardType::HC, "HARD_CURRENCY", "icon_gems_big.tex", RewardAtlas, "uiRewardGetGem"},
    {RewardType::GachaToken, "GACHA_TOKENS", "icon_gacha_token_big.tex", RewardAtlas, "uiRewardGetToken"},
    {RewardType::Blueprint, "BLUEPRINTS", "icon_blueprint.tex", RewardAtlas, "uiRewardGetBluePrint"},
    {RewardType::Stickies, "STICKIS", "ic_sticky.tex", "art/textures/velloui/atlas_stickers.atlas",
     "uiRewardGetMarble"},
    {RewardType::Energy, "ENERGY", "icon_energy.tex", RewardAtlas, "uiRewardGetEnergy"},
    {RewardType::XP, "XP", "icon_experience_big.tex", RewardAtlas, "uiRewardGetXP"},
};

// Changes the letters a to z alone and leaves digits, underscores and capitals as they are, so
// "xp_road" becomes "XP_ROAD" whatever the locale.
AsciiString InCapitals(std::string_view id)
{
    std::string text(id);
    std::transform(text.begin(), text.end(), text.begin(),
                   [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return AsciiString(text);
}

AsciiString Capitalise(const AsciiString& word)
{
    // The test for an empty word is needed, since substr(1) throws on an empty view.
    return word.IsEmpty() ? word : InCapitals(word.View().substr(0, 1)) + word.View().substr(1);
}

// With a title given, that is the heading and the record's name is the value. Without one, the
// name itself becomes the heading and the value stays empty. An id without a record gives an empty
// look.
template <typename Record>
RewardLook LookOfRecord(const Reward& reward, const char* title, const char* soundCue)
{
    const Record* record = Find<Record>(reward);
    if (!record)
        return {};
    return {reward.type, title ? AsciiString(title) : record->name, title ? record->name : AsciiString(), record->icon,
            soundCue};
}

// Builds everything from the id, so text keys and icon files have to follow its spelling: the
// section "garage" gives "SCREEN_TITLE_GARAGE" and "icon_garage.tex". The key serves as both title
// and value.
RewardLook LookOfSection(const Reward& reward, const char* keyPrefix, const char* iconPrefix, AsciiString soundCue)
{
    const AsciiString key = AsciiString(keyPrefix) + InCapitals(reward.id.View()).View();
    return {reward.type, key, key, {Format("{0}{1}.tex", iconPrefix, reward.id), RewardAtlas}, std::move(soundCue)};
}
}

RewardLook DescribeReward(const Reward& reward)
{
    for (const CountedLook& look : CountedLooks)
        if (look.type == reward.type)
            return {reward.type, look.title, Format("{0}", reward.amount), {look.icon, look.atlas}, look.soundCue};
    switch (reward.type)
    {
    case RewardType::Jetpack: return LookOfRecord<DefJetpack>(reward, "REWARD_TITLE_JETPACK", "uiRewardGetJetpackCore");
    case RewardType::Wow: return LookOfRecord<DefWowMoment>(reward, "REWARD_TITLE_WOW", "uiRewardGetWOW");
    case RewardType::Powerup:
    {
        RewardLook look = LookOfRecord<DefPowerup>(reward, nullptr, "uiRewardGetWOW");
        if (reward.amount > 0) // a level can unlock it without cards
            look.value = Format("{0}", reward.amount);
        return look;
    }
    case RewardType::Badge: return LookOfRecord<DefBadge>(reward, "REWARD_TITLE_BADGE", "uiBadgeUnlock");
    case RewardType::BadgeSlot: // its amount is the new number of slots
        return {reward.type, "REWARD_TITLE_BADGE_SLOT", "1", {"icon_badge_slot.tex", RewardAtlas}, "uiBadgeUnlock"};
    case RewardType::Section:
        // The sound's name depends on the id too: "garage" plays "uiGarageUnlock".
        return LookOfSection(reward, "SCREEN_TITLE_", "icon_", Format("ui{0}Unlock", Capitalise(reward.id)));
    case RewardType::Building: return LookOfSection(reward, "ROOM_", "icon_room_", "uiFactoryUnlock");
    case RewardType::SkinHero: return LookOfRecord<DefHeroSkin>(reward, nullptr, "uiRewardGetJetpackSkin");
    case RewardType::SkinJetpack: return LookOfRecord<DefJetpackSkin>(reward, nullptr, "uiRewardGetJetpackSkin");
    case RewardType::Avatar: return LookOfRecord<DefAvatar>(reward, nullptr, "uiRewardGetJetpackSkin");
    case RewardType::Trophy: return LookOfRecord<DefTrophy>(reward, nullptr, "uiRewardGetJetpackSkin");
    case RewardType::Prestige:
    {
        const GameProperties& properties = GameProperties::Get();
        // With 5 icons, last is 4. An amount of 3 shows the third icon and no number; an amount of
        // 7 stays at the fifth icon and shows "7". The fifth icon has its number from the start,
        // as 5 is already above 4.
        const int last = int(properties.prestigeIcons.size()) - 1;
        return {reward.type, properties.prestigeTitle,
                reward.amount > last ? Format("{0}", reward.amount) : AsciiString(), // up to there, one star each
                properties.prestigeIcons[size_t(std::clamp(reward.amount - 1, 0, last))], "uiRewardGetJetpackSkin"};
    }
    case RewardType::FactoryEvent:
    {
        // Only a title is made from the id; the value is empty and the icon is the same for all
        // events.
        const AsciiString key = AsciiString("TROUBLE_") + InCapitals(reward.id.View()).View();
        return {
            reward.type, key, {}, {"trouble.tex", "art/textures/velloui/atlas_scenes.atlas"}, "uiRewardGetJetpackSkin"};
    }
    default: return {};
    }
}

// The new bundle begins without rewards, and callers fill it through the returned reference.
RewardBundle& RewardQueue::AddBundle(RewardSource source) { return bundles.emplace_back(RewardBundle{source, {}}); }

// Leaves the bundle as it was when there is nothing to give, so a bundle can end up empty.
// AddLevelRewards removes such bundles itself.
void RewardQueue::AddReward(RewardBundle& bundle, const Reward& reward)
{
    if (reward.type == RewardType::None || IsOwned(reward))
        return;
    GrantedReward& granted = bundle.rewards.emplace_back(GrantedReward{reward});
    // Has to be read before Grant, which adds the cards and lifts a locked powerup to level 0;
    // afterwards it would never look new.
    if (const auto* powerup = reward.type == RewardType::Powerup ? Find<DefPowerup>(reward) : nullptr)
    {
        granted.cardsBefore = GetProfile()->powerups.GetCards(powerup);
        granted.isNew = GetProfile()->powerups.GetLevel(powerup) < 0;
    }
    Grant(reward, GetEarnReason(bundle.source));
    // Comes last, so listeners find the reward already in the profile.
    onGranted(granted);
}

// Levels count from 0 here and endLevel is excluded, while bundles and listeners get them counted
// from 1: a call with 2 and 4 handles rows 2 and 3 and reports levels 3 and 4. Levels beyond the
// table are passed by without a report.
void RewardQueue::AddLevelRewards(int firstLevel, int endLevel, int prestige)
{
    const auto& levels = GetMetaTables()->xpLevels;
    for (int level = firstLevel; level < endLevel && size_t(level) < levels.size(); ++level)
    {
        RewardBundle& bundle = AddBundle(RewardSource::LevelUp);
        bundle.level = level + 1;
        const auto& rewards = levels[size_t(level)].rewards;
        AddReward(bundle, rewards[0]);
        // The second reward of a row is for players with prestige, and an amount of 0 means that
        // there is none.
        if (prestige > 0 && rewards[1].amount > 0)
            AddReward(bundle, rewards[1]);
        // Without a reward nothing was granted and no listener was called, so the last bundle is
        // still the one added above. The reference to it must not be used after this.
        if (bundle.rewards.empty()) // the level gives nothing new
            bundles.pop_back();
        // Reported even when the level gave nothing.
        onLevelReached(level + 1);
    }
}

// Only things that one owns once. The first level counts only when it has a reward for prestige.
void RewardQueue::RegrantLevelUnlocks()
{
    // Depends on the order of RewardType: whatever stands at Badge or after it counts as an
    // unlock, which is why None is ruled out separately below. Currencies must stay before Badge,
    // or they would be given again on each call.
    const auto isUnlock = [](RewardType type)
    { return type == RewardType::Jetpack || type == RewardType::Wow || type >= RewardType::Badge; };
    const auto& levels = GetMetaTables()->xpLevels;
    // Limits the level to the rows of the table. At level 3 the rows 0 to 2 are looked at, or just
    // 1 and 2 when the first row has no reward for prestige.
    const int reached = std::min(GetProfile()->experience.GetLevel(), int(levels.size()));
    const size_t perLevel = GetProfile()->story.GetPrestige() > 0 ? 2 : 1;
    for (int i = 0; i < reached; ++i)
        for (const Reward& reward : std::span(levels[size_t(i)].rewards).first(perLevel))
            if (isUnlock(reward.type) && reward.type != RewardType::None && !IsOwned(reward) &&
                (i > 0 || levels[0].rewards[1].type != RewardType::None))
                Grant(reward, EarnReason::LevelRewards);
}

int RewardQueue::CountBundles(RewardSource source) const
{
    return int(std::count_if(bundles.begin(), bundles.end(),
                             [source](const RewardBundle& bundle) { return bundle.source == source; }));
}

// The pointer leads into the queue itself and is what Remove expects; it must not be used once
// that bundle is removed.
const RewardBundle* RewardQueue::FindFirst(RewardSource source) const
{
    const auto found = std::find_if(bundles.begin(), bundles.end(),
                                    [source](const RewardBundle& bundle) { return bundle.source == source; });
    return found == bundles.end() ? nullptr : &*found;
}

// Adds up one type of reward over the bundles still in the queue. AddReward has already given
// these amounts, so the profile contains them: bundles with 50 and 20 gold give 70.
int RewardQueue::GetUnseen(RewardType currency) const
{
    int amount = 0;
    for (const RewardBundle& bundle : bundles)
        for (const GrantedReward& reward : bundle.rewards)
            amount += reward.type == currency ? reward.amount : 0;
    return amount;
}

// Compares addresses, not contents, so two bundles with equal rewards stay distinct and a copy of
// a bundle removes nothing. Null matches no bundle. The rewards themselves stay with the player.
void RewardQueue::Remove(const RewardBundle* bundle)
{
    bundles.remove_if([bundle](const RewardBundle& other) { return &other == bundle; });
}
}
