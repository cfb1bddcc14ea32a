/*
 * Keeps the list of shop items in own.shopItems in step with the shop table and resets the profile
 * for a prestige. RefreshShopItems adds items that have become available, UpdateShopItems lets
 * time act on those already there, and UseShopAd records a purchase or a watched ad. All three
 * share lastTime: for ads it is the start of the current waiting period, for offers the start of
 * their run or the mark Bought. Offers depend on conditions about story labs and other offers,
 * which MeetsAll answers.
 */
#include "game/defs/DefFactory.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefShopItem.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

#include <cmath>

// The shop's advertisements and offers, and prestige.

namespace Tavrel
{
namespace
{
// Hours may be fractions, so the seconds are rounded and not cut off: half an hour gives 1800.
int64_t GetPeriod(const ShopItemMeta& row) { return std::llround(double(row.hours) * 3600); }
}

// An empty list counts as met. A condition that names no lab or offer, or an offer not in the list
// yet, counts as not met.
bool PlayerProfile::MeetsAll(const std::vector<DefShopItem::Condition>& conditions) const
{
    const auto isMet = [this](const DefShopItem::Condition& condition)
    {
        if (condition.type == DefShopItem::Condition::Type::StoryLabReached)
            return condition.lab && facts.storyLabIndex >= GetDefs<DefLab>().IndexOfStoryLab(condition.lab.Get());
        const ShopItemState* offer = condition.offer ? GetShopItem(condition.offer->GetId()) : nullptr;
        // The earlier offer must have ended, by purchase or by time, and the player must have seen
        // it.
        return offer && offer->isFinished && offer->isDiscovered;
    };
    return std::all_of(conditions.begin(), conditions.end(), isMet);
}

bool PlayerProfile::HasOwnedContent(const ShopItemMeta& row) const
{
    // A single owned skin is enough to rule out the whole offer, even if its other contents are
    // new. The kind is tested first, so each lookup result is used only for its own kind.
    const auto isOwned = [this](const OfferContent& content)
    {
        const DefHeroSkin* hero = GetDefs<DefHeroSkin>().FindById(content.id);
        const DefJetpackSkin* jetpack = GetDefs<DefJetpackSkin>().FindById(content.id);
        return (content.kind == OfferContent::Kind::HeroSkin && IsHeroSkinUnlocked(hero)) ||
               (content.kind == OfferContent::Kind::JetpackSkin && IsJetpackSkinUnlocked(jetpack));
    };
    return std::any_of(row.contents.begin(), row.contents.end(), isOwned);
}

bool PlayerProfile::IsOfferAvailable(const ShopItemMeta& row) const
{
    const DefShopItem* offer = GetDefs<DefShopItem>().FindById(row.id);
    if (!offer || !MeetsAll(offer->enableOfferConditions))
        return false;
    // The check for an empty list is needed because MeetsAll is true for one; without it, offers
    // that have no ending conditions would be over at once.
    const bool isOver = !offer->disableOfferConditions.empty() && MeetsAll(offer->disableOfferConditions);
    return !isOver && !HasOwnedContent(row);
}

void PlayerProfile::RefreshShopItems()
{
    for (const auto& category : GetMetaTables()->shop)
        for (const ShopItemMeta& row : category)
        {
            const bool isOffer = row.category == ShopCategory::Offer;
            // Known items are skipped, so calling this again neither refills ads nor restarts an
            // offer. Of the rows that aren't offers, only those paid for with an ad are tracked.
            if (GetShopItem(row.id) || !(isOffer ? IsOfferAvailable(row) : row.currency == ShopCurrency::Ad))
                continue;
            ShopItemState& item = own.shopItems.emplace_back();
            item.id = row.id;
            item.type = isOffer ? ShopItemState::Type::Offer : ShopItemState::Type::Ad;
            item.adsLeft = row.count;
            item.lastTime = Now();
        }
    RequestSave();
}

void PlayerProfile::UpdateShopItems()
{
    bool hasChanged = false;
    for (ShopItemState& item : own.shopItems)
    {
        const ShopItemMeta* row = GetMetaTables()->FindShopItem(item.id);
        if (!row)
            continue;
        const int64_t period = GetPeriod(*row);
        if (item.lastTime > Now()) // noted while the clock was wrong
        {
            item.lastTime = Now();
            hasChanged = true;
        }
        const int64_t age = Now() - item.lastTime;
        if (item.type == ShopItemState::Type::Offer)
        {
            // One that only a wrong clock had ended goes on; one that was bought is too old for that.
            const bool isOver = !IsOfferAvailable(*row) || (period > 0 && age > period);
            // Nothing to do if the state already fits. Bought offers are left out as well, so they
            // stay finished whatever the conditions say.
            if (item.isFinished == isOver || item.lastTime == ShopItemState::Bought)
                continue;
            item.isFinished = isOver;
            item.isPopupPending = false;
            hasChanged = true;
        }
        else if (item.adsLeft < row->count && period > 0 && age >= period)
        {
            // Moves on by whole periods only, so time already waited isn't lost. With a period of
            // 3600 and an age of 9000, two ads come back and lastTime advances by 7200, which
            // leaves 1800 towards the next.
            item.lastTime += age / period * period;
            // Capped at the row's count: 2 left plus 2 regained with a count of 3 gives 3.
            item.adsLeft = int(std::min<int64_t>(item.adsLeft + age / period, row->count));
            hasChanged = true;
        }
    }
    if (hasChanged)
        RequestSave();
}

void PlayerProfile::UseShopAd(const AsciiString& id)
{
    ShopItemState* item = FindShopItem(id);
    if (!item)
        return;
    if (item->type == ShopItemState::Type::Offer)
    {
        // Marked as discovered too, because conditions of other offers ask for both flags.
        item->isFinished = item->isDiscovered = true;
        item->isPopupPending = false;
        item->lastTime = ShopItemState::Bought;
    }
    else
    {
        const ShopItemMeta* row = GetMetaTables()->FindShopItem(id);
        // Waiting starts with the first ad taken from a full stock, so this must come before the
        // decrement. While the stock is full lastTime isn't moved on, and an old one would give
        // the ad back at once. Later ads leave the running wait alone.
        if (row && item->adsLeft >= row->count)
            item->lastTime = Now();
        item->adsLeft = std::max(item->adsLeft - 1, 0);
    }
    RequestSave();
}

ShopItemState* PlayerProfile::FindShopItem(const AsciiString& id)
{
    for (ShopItemState& item : own.shopItems)
        if (item.id == id)
            return &item;
    return nullptr;
}

const ShopItemState* PlayerProfile::GetShopItem(const AsciiString& id) const
{
    return const_cast<PlayerProfile*>(this)->FindShopItem(id);
}

const ShopItemState* PlayerProfile::GetShopItemOfType(ShopItemState::Type type) const
{
    for (const ShopItemState& item : own.shopItems)
        if (item.type == type)
            return &item;
    return nullptr;
}

void PlayerProfile::SetShopOfferDiscovered(const AsciiString& id, bool isDiscovered)
{
    if (ShopItemState* item = FindShopItem(id); item && item->isDiscovered != isDiscovered)
    {
        item->isDiscovered = isDiscovered;
        RequestSave();
    }
}

void PlayerProfile::SetShopOfferShown(const AsciiString& id)
{
    if (ShopItemState* item = FindShopItem(id); item && std::exchange(item->isPopupPending, false))
        RequestSave();
}

int64_t PlayerProfile::SecondsUntilChange(const ShopItemState& item) const
{
    const ShopItemMeta* row = GetMetaTables()->FindShopItem(item.id);
    // Becomes negative once the period has passed and no update has run yet. An item without a row
    // gives 0.
    return row ? item.lastTime + GetPeriod(*row) - Now() : 0;
}

int64_t PlayerProfile::SecondsUntilOfferEnds() const
{
    // Looks at the first offer in the list only.
    const ShopItemState* offer = GetShopItemOfType(ShopItemState::Type::Offer);
    return offer && !offer->isFinished ? SecondsUntilChange(*offer) : 0;
}

// The stored number stays in the profile while the feature is switched off; callers just see 0.
int PlayerProfile::GetPrestige() const { return GameProperties::Get().hasPrestige ? own.prestige : 0; }

bool PlayerProfile::IsPrestigeAvailable() const
{
    return GameProperties::Get().hasPrestige && facts.storyLabIndex >= GetDefs<DefLab>().GetStoryLabCount();
}

// Starts the story, jetpack, balances and factory over and leaves collections such as skins and
// stickers alone. What is set back here has to follow the higher prestige when two copies are
// merged.
void PlayerProfile::PrestigeReset()
{
    ++own.prestige;
    own.jetpack = {};
    SetNumUnlocked(1);
    SetNumPurchased(1);
    SelectJetpack(GetDefs<DefJetpack>().GetNearest(0));

    // The third balance begins at the first XP threshold, but not below zero.
    own.currencies = {0, 0, std::max(GetXpThreshold(0), 0)};
    own.displayPending = {};
    own.energy = 0;
    own.energyTime = Now();
    own.kudos = 300;
    own.gachaTokens = own.gachaPlays = own.blueprints = own.stickies = own.dailyStickies = 0;
    own.materials = {};
    haveMaterialsChanged = true;

    own.buildings.Clear();
    own.factoryEvent.Clear();
    own.factoryEventTime = 0;
    own.questSlots = {};
    own.sections[size_t(GameSection::Factory)].isUnlocked = false;
    FillFactoryEventBag();

    // The lifetime count is carried over the reset. The bag is filled only afterwards, since
    // clearing the missions would empty it again.
    const int totalCompleted = missions.totalCompleted;
    missions = {};
    missions.totalCompleted = totalCompleted;
    FillMissionBag();

    facts.storyLabIndex = 1;
    facts.dropsHC = true;
    facts.isEndgamePopupShown = false;
    own.controlTunings.clear();
    // Only wow moments without an entry get level 0; those the player already has keep theirs.
    for (const DefWowMoment& moment : GetDefs<DefWowMoment>())
        if (!own.wowMoments.Find(&moment) && moment.name != "WOW_VOID_JUMPER_NAME") // that one is a reward
            SetWowMomentLevel(&moment, 0);
    RequestSave(true);
}
}
