#include "game/screens/gear/WareScreen.h"

#include "game/defs/DefShopItem.h"
#include "game/defs/DefSprite.h"
#include "game/defs/MetaTables.h"
#include "game/services/StorePurchases.h"

namespace Tavrel
{
void WareScreen::ShowOfferPicture(const AsciiString& where, const DefShopItem& look, const AsciiString& animation)
{
    const AsciiString spine = JoinElementPath(where, "offer_spine");
    SetText(JoinElementPath(where, "text_pack_title"), GetGameText(look.title));
    SetTexture(JoinElementPath(where, "offer_pack"), look.icon.texture, look.icon.atlas);
    SetSkeleton(spine, {}, {});
    if (!look.sprite)
        return;
    SetSkeleton(spine, look.sprite->filename, look.sprite->filenameSkel);
    SetSkeletonSkin(spine, look.sprite->skin);
    SetSkeletonAnimation(spine, animation);
}

void WareScreen::ShowTag(const AsciiString& where, const DefShopItem& look)
{
    constexpr const char* Colours[] = {nullptr, "set_color_red", "set_color_yellow", "set_color_green"}; // by TagType
    const char* colour = Colours[size_t(look.tagType)];
    FireTrigger(JoinElementPath(where, colour ? "enable_tag" : "disable_tag"));
    if (!colour)
        return;
    FireTrigger(JoinElementPath(where, colour));
    SetTextByKey(JoinElementPath(where, "tag_text"), look.tagText, look.tagValue);
}

bool WareScreen::ShowStorePrice(const AsciiString& where, const char* element, const ShopItemMeta& ware)
{
    if (!StorePurchases::IsOpen())
    {
        SetTextByKey(JoinElementPath(where, element), "STORE_CLOSED");
        FireTrigger(JoinElementPath(where, "price_locked"));
        return true;
    }
    const AsciiString& price = StorePurchases::GetInstance().GetPriceText(ware.productId);
    SetText(JoinElementPath(where, element), price.IsEmpty() ? AsciiString("-") : price);
    return !price.IsEmpty();
}

std::vector<Reward> WareScreen::GetContents(const ShopItemMeta& ware)
{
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
