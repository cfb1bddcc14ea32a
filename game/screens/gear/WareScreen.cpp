/*
 * Fills in what the shop's screens have in common, inside the element they pass: picture, tag and
 * price. GetContents turns a ware into the rewards it stands for. The looks come from a
 * DefShopItem, the amounts and the product's id from a ShopItemMeta. Nothing is remembered between
 * calls.
 */
#include "game/screens/gear/WareScreen.h"

#include "game/defs/DefShopItem.h"
#include "game/defs/DefSprite.h"
#include "game/defs/MetaTables.h"
#include "game/services/StorePurchases.h"

namespace Tavrel
{
void WareScreen::ShowOfferPicture(const Element& where, const DefShopItem& look, const AsciiString& animation)
{
    const Element spine = where["offer_spine"];
    where["text_pack_title"].SetText(GetGameText(look.title));
    where["offer_pack"].SetPicture(look.icon);
    // Cleared first, so that a look without a sprite leaves no skeleton from the ware shown
    // before.
    spine.SetSkeleton({}, {});
    if (!look.sprite)
        return;
    spine.SetSkeleton(look.sprite->filename, look.sprite->filenameSkel);
    spine.SetSkeletonSkin(look.sprite->skin);
    spine.SetSkeletonAnimation(animation);
}

void WareScreen::ShowTag(const Element& where, const DefShopItem& look)
{
    constexpr const char* Colours[] = {nullptr, "set_color_red", "set_color_yellow", "set_color_green"}; // by TagType
    // Null for the first tag type, which only switches the tag off and doesn't touch its text.
    const char* colour = Colours[size_t(look.tagType)];
    where.FireTrigger(colour ? "enable_tag" : "disable_tag");
    if (!colour)
        return;
    where.FireTrigger(colour);
    where["tag_text"].SetTextByKey(look.tagText, look.tagValue);
}

bool WareScreen::ShowStorePrice(const Element& where, const char* element, const ShopItemMeta& ware)
{
    if (!StorePurchases::IsOpen())
    {
        where[element].SetTextByKey("STORE_CLOSED");
        where.FireTrigger("price_locked");
        return true;
    }
    // While this is empty, a dash holds its place and the result is false.
    const AsciiString& price = StorePurchases::GetInstance().GetPriceText(ware.productId);
    where[element].SetText(price.IsEmpty() ? AsciiString("-") : price);
    return !price.IsEmpty();
}

std::vector<Reward> WareScreen::GetContents(const ShopItemMeta& ware)
{
    // Indexed both by a ware's category and by the kind of an offer's content, so the order here
    // has to match both enums.
    constexpr RewardType Types[] = {RewardType::Gold,   RewardType::HC,       RewardType::GachaToken,
                                    RewardType::Energy, RewardType::SkinHero, RewardType::SkinJetpack};
    if (ware.category != ShopCategory::Offer)
        return {{Types[size_t(ware.category)], {}, int(ware.amount)}};
    std::vector<Reward> contents;
    for (const OfferContent& content : ware.contents)
        contents.push_back({Types[size_t(content.kind)], content.id, int(content.amount)});
    return contents;
}
}
