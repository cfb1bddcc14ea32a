/*
 * Keeps the saved state of shop rows that change by themselves: ad rows regain uses as hours pass,
 * and offers run out. Refresh creates an entry for a table row that has none yet, Update moves the
 * entries along with time, and UseAd takes one use of an ad or closes an offer. A finished offer
 * keeps its entry, and this is what stops Refresh from starting it again. The story, the wardrobe
 * and other offers decide through their conditions when an offer may begin and when it ends early.
 */
#include "game/profile/parts/ShopState.h"

#include "engine/core/Duration.h"
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
void ShopItemState::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("type", type);
    json.Field("ad_amount_available", adsLeft);
    json.Field("last_time", lastTime);
    json.Field("offer_popup_pending", isPopupPending);
    json.Field("offer_discovered", isDiscovered);
    json.Field("offer_finished", isFinished);
}

ShopState::ShopState(ProfileContext& profile, const StoryProgress& story, const Wardrobe& wardrobe)
    : profile(profile), story(story), wardrobe(wardrobe)
{
}

void ShopState::ListFields(ProfileFields<ShopState>& fields)
{
    fields.Add("shop_items_info", &ShopState::items, Merge::Local);
    if (!fields.IsReading())
        return;
    // Only offers are dropped when their row has left the table. Ad entries stay, so the other
    // methods have to cope with a row that isn't found.
    std::erase_if(items, [](const ShopItemState& item)
                  { return item.type == ShopItemState::Type::Offer && !GetMetaTables()->FindShopItem(item.id); });
    // An offer with isShownOnAppLaunch gets its popup back at each load, even if SetOfferShown had
    // cleared it. For other offers the saved value stands.
    for (ShopItemState& item : items)
        if (const DefShopItem* shown = GetDefs<DefShopItem>().FindById(item.id);
            shown && item.type == ShopItemState::Type::Offer)
            item.isPopupPending |= shown->isShownOnAppLaunch;
}

// Offers have a date, but ads come back after some hours.
int64_t ShopState::GetTime(const ShopItemState& item) const
{
    // The two types run on different clocks, so compare an item's lastTime only with the GetTime
    // of that same item.
    return item.type == ShopItemState::Type::Offer ? profile->Now() : profile->SteadyNow();
}

bool ShopState::MeetsAll(const std::vector<DefShopItem::Condition>& conditions) const
{
    const auto isMet = [this](const DefShopItem::Condition& condition)
    {
        if (condition.type == DefShopItem::Condition::Type::StoryLabReached)
            return condition.lab && story->labIndex >= GetDefs<DefLab>().IndexOfStoryLab(condition.lab.Get());
        // An offer that ran out undiscovered doesn't meet the condition, since both flags are
        // needed. UseAd sets both.
        const ShopItemState* offer = condition.offer ? GetItem(condition.offer->GetId()) : nullptr;
        return offer && offer->isFinished && offer->isDiscovered;
    };
    return std::all_of(conditions.begin(), conditions.end(), isMet);
}

bool ShopState::HasOwnedContent(const ShopItemMeta& row) const
{
    const auto isOwned = [this](const OfferContent& content)
    {
        const DefHeroSkin* hero = GetDefs<DefHeroSkin>().FindById(content.id);
        const DefJetpackSkin* jetpack = GetDefs<DefJetpackSkin>().FindById(content.id);
        return (content.kind == OfferContent::Kind::HeroSkin && wardrobe->IsUnlocked(hero)) ||
               (content.kind == OfferContent::Kind::JetpackSkin && wardrobe->IsUnlocked(jetpack));
    };
    return std::any_of(row.contents.begin(), row.contents.end(), isOwned);
}

bool ShopState::IsOfferAvailable(const ShopItemMeta& row) const
{
    const DefShopItem* offer = GetDefs<DefShopItem>().FindById(row.id);
    if (!offer || !MeetsAll(offer->enableOfferConditions))
        return false;
    // all_of is true for an empty list. That suits the enabling conditions, but here it would end
    // an offer that has no disabling ones, hence the check for empty.
    const bool isOver = !offer->disableOfferConditions.empty() && MeetsAll(offer->disableOfferConditions);
    return !isOver && !HasOwnedContent(row);
}

void ShopState::Refresh()
{
    for (const auto& category : GetMetaTables()->shop)
        for (const ShopItemMeta& row : category)
        {
            const bool isOffer = row.category == ShopCategory::Offer;
            // A row that has an entry is skipped, so calling this again neither refills an ad nor
            // restarts an offer.
            if (GetItem(row.id) || !(isOffer ? IsOfferAvailable(row) : row.currency == ShopCurrency::Ad))
                continue;
            // This can move the vector's storage: pointers from GetItem or GetItemOfType must not
            // be kept across a Refresh.
            ShopItemState& item = items.emplace_back();
            item.id = row.id;
            item.type = isOffer ? ShopItemState::Type::Offer : ShopItemState::Type::Ad;
            item.adsLeft = row.count;
            // The type has to be set before this, because GetTime chooses the clock by it.
            item.lastTime = GetTime(item);
        }
    profile->RequestSave();
}

void ShopState::Update()
{
    bool hasChanged = false;
    for (ShopItemState& item : items)
    {
        const ShopItemMeta* row = GetMetaTables()->FindShopItem(item.id);
        if (!row)
            continue;
        const int64_t period = HoursToSeconds(row->hours);
        const int64_t now = GetTime(item);
        if (item.lastTime > now) // saved while the clock was wrong
        {
            item.lastTime = now;
            hasChanged = true;
        }
        const int64_t age = now - item.lastTime;
        if (item.type == ShopItemState::Type::Offer)
        {
            // Conditions are checked again at each update, so unlocking a skin from the offer ends
            // it before its time. With hours at 0 there is no time limit, and only the conditions
            // or UseAd end it.
            if (item.isFinished || (IsOfferAvailable(*row) && (period <= 0 || age <= period)))
                continue;
            item.isFinished = true;
            item.isPopupPending = false;
            hasChanged = true;
        }
        else if (item.adsLeft < row->count && period > 0 && age >= period)
        {
            // Only whole periods are taken off, so the rest counts towards the next ad. With a
            // period of 4 hours and an age of 9, lastTime moves by 8 hours and two ads come back,
            // up to the row's count.
            item.lastTime += age / period * period;
            item.adsLeft = int(std::min<int64_t>(item.adsLeft + age / period, row->count));
            hasChanged = true;
        }
    }
    if (hasChanged)
        profile->RequestSave();
}

void ShopState::UseAd(const AsciiString& id)
{
    ShopItemState* item = Find(id);
    if (!item)
        return;
    if (item->type == ShopItemState::Type::Offer)
    {
        item->isFinished = item->isDiscovered = true;
        item->isPopupPending = false;
    }
    else
    {
        // The wait starts with the first use from a full stock; later uses leave it running and
        // don't delay the next ad. This must be checked before adsLeft goes down.
        const ShopItemMeta* row = GetMetaTables()->FindShopItem(id);
        if (row && item->adsLeft >= row->count)
            item->lastTime = profile->SteadyNow();
        item->adsLeft = std::max(item->adsLeft, 1) - 1;
    }
    profile->RequestSave();
}

ShopItemState* ShopState::Find(const AsciiString& id)
{
    for (ShopItemState& item : items)
        if (item.id == id)
            return &item;
    return nullptr;
}

const ShopItemState* ShopState::GetItem(const AsciiString& id) const { return const_cast<ShopState*>(this)->Find(id); }

const ShopItemState* ShopState::GetItemOfType(ShopItemState::Type type) const
{
    for (const ShopItemState& item : items)
        if (item.type == type)
            return &item;
    return nullptr;
}

void ShopState::SetOfferDiscovered(const AsciiString& id, bool isDiscovered)
{
    if (ShopItemState* item = Find(id); item && item->isDiscovered != isDiscovered)
    {
        item->isDiscovered = isDiscovered;
        profile->RequestSave();
    }
}

void ShopState::SetOfferShown(const AsciiString& id)
{
    if (ShopItemState* item = Find(id); item && std::exchange(item->isPopupPending, false))
        profile->RequestSave();
}

// Not limited at 0: the result is negative once the time is over, and stays so for an ad row with
// a full stock, as Update leaves its lastTime alone.
int64_t ShopState::SecondsUntilChange(const ShopItemState& item) const
{
    const ShopItemMeta* row = GetMetaTables()->FindShopItem(item.id);
    return row ? item.lastTime + HoursToSeconds(row->hours) - GetTime(item) : 0;
}

int64_t ShopState::SecondsUntilOfferEnds() const
{
    const ShopItemState* offer = GetItemOfType(ShopItemState::Type::Offer);
    return offer && !offer->isFinished ? SecondsUntilChange(*offer) : 0;
}
}
