#pragma once

#include "game/defs/Reward.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
class DefShopItem;
struct ShopItemMeta;

// What the shop's screens show alike of a ware. Its elements are found within "where".
class WareScreen : public ScreenBase
{
protected:
    using ScreenBase::ScreenBase;

    void ShowOfferPicture(const AsciiString& where, const DefShopItem& look, const AsciiString& animation);
    void ShowTag(const AsciiString& where, const DefShopItem& look);
    bool ShowStorePrice(const AsciiString& element, const ShopItemMeta& ware); // true once the store knows it

    static std::vector<Reward> GetContents(const ShopItemMeta& ware); // what the player gets
};
}
