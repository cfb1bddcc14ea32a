/*
 * Helpers with which the shop's screens turn an item's data into pictures, tags, bullets and
 * prices. GetContents translates an item into rewards, ShowContents sorts and trims them, and
 * Describe words each one. Whether an item can be had at all is decided by IsSold and, for offers,
 * FindLiveOffer, which also looks at the state in the profile.
 */
#include "game/screens/shop/ShopItemScreen.h"

#include "game/defs/DefShopItem.h"
#include "game/defs/DefSprite.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/ShopState.h"
#include "game/screens/base/NumberFormat.h"
#include "game/services/StorePurchases.h"

#include <algorithm>

namespace Tavrel
{
bool IsSold(const ShopItemMeta& item) { return item.currency != ShopCurrency::RealMoney || StorePurchases::IsOpen(); }

// Null as well if the profile has no state for the offer yet.
const ShopItemState* FindLiveOffer(const ShopItemMeta& offer)
{
    const ShopItemState* state = GetProfile()->shop.GetItem(offer.id);
    return state && !state->isFinished && IsSold(offer) ? state : nullptr;
}

void ShopItemScreen::ShowOfferPicture(const Element& where, const DefShopItem& look, const AsciiString& animation)
{
    const Element spine = where["offer_spine"];
    where["text_pack_title"].SetText(look.title);
    where["offer_pack"].SetPicture(look.icon);
    // Cleared first, because a look without a sprite returns early and would otherwise leave an
    // earlier skeleton on the element.
    spine.SetSkeleton({}, {});
    if (!look.sprite)
        return;
    spine.SetSkeleton(look.sprite->filename, look.sprite->filenameSkel);
    // Skin and animation belong to a skeleton, so they are set after it.
    spine.SetSkeletonSkin(look.sprite->skin);
    spine.SetSkeletonAnimation(animation);
}

void ShopItemScreen::ShowTag(const Element& where, const DefShopItem& look)
{
    // The order must follow the enum, and a new TagType needs an entry here. The first entry,
    // null, means no tag.
    constexpr const char* Colours[] = {nullptr, "set_color_red", "set_color_yellow", "set_color_green"}; // by TagType
    const char* colour = Colours[size_t(look.tagType)];
    where.FireTrigger(colour ? "enable_tag" : "disable_tag");
    if (!colour)
        return;
    where.FireTrigger(colour);
    where["tag_text"].SetTextByKey(look.tagText, look.tagValue);
}

// Skins come first, since they are what makes the offer interesting.
void ShopItemScreen::ShowContents(const Element& where, const ShopItemMeta& offer, size_t maxBullets)
{
    std::vector<Reward> contents = GetContents(offer);
    // Stable, so that the order of the content is kept within both groups: coins, skin, energy
    // with room for two bullets becomes skin, coins.
    std::stable_partition(contents.begin(), contents.end(), [](const Reward& reward) { return IsSkin(reward.type); });
    contents.resize(std::min(contents.size(), maxBullets));
    for (size_t i = 0; i < contents.size(); ++i)
    {
        // The elements of the layout count from 1.
        const Element bullet = where[Format("bullet_{0}", i + 1)];
        bullet["text_desc"].SetText(Describe(contents[i]));
        bullet["icon"].SetPicture(DescribeReward(contents[i]).icon);
    }
    where.FireTrigger(Format("set_bullets_{0}", contents.size()));
}

AsciiString ShopItemScreen::Describe(const Reward& thing)
{
    const RewardLook look = DescribeReward(thing);
    const AsciiString name = look.title.IsEmpty() ? AsciiString() : GetGameText(look.title);
    // A skin is a single thing, so its amount isn't mentioned.
    return IsSkin(thing.type) ? name : Format(GetGameText("SHOP_OFFER_PACK"), FormatThousands(thing.amount), name);
}

bool ShopItemScreen::ShowStorePrice(const Element& where, const char* element, const ShopItemMeta& item)
{
    const AsciiString& price = StorePurchases::GetInstance().GetPriceText(item.productId);
    // Until the price has arrived, the element keeps its text and the caller can ask again in a
    // later frame.
    if (!price.IsEmpty())
        where[element].SetText(price);
    return !price.IsEmpty();
}

std::vector<Reward> ShopItemScreen::GetContents(const ShopItemMeta& item)
{
    // Indexed both by the category of a plain item and by the kind of an offer's content, so the
    // order must fit both enums.
    constexpr RewardType Types[] = {RewardType::Gold,   RewardType::HC,       RewardType::GachaToken,
                                    RewardType::Energy, RewardType::SkinHero, RewardType::SkinJetpack};
    // A plain item is one reward without an id: an energy item with an amount of 10 gives a list
    // with just 10 energy.
    if (item.category != ShopCategory::Offer)
        return {{Types[size_t(item.category)], {}, int(item.amount)}};
    std::vector<Reward> contents;
    for (const OfferContent& content : item.contents)
        contents.push_back({Types[size_t(content.kind)], content.id, int(content.amount)});
    return contents;
}
}
