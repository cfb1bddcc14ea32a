#pragma once

#include "game/defs/Reward.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
class DefShopItem;
struct ShopItemMeta;
struct ShopItemState;

bool IsSold(const ShopItemMeta& item);                         // false if it costs real money and there's no store
const ShopItemState* FindLiveOffer(const ShopItemMeta& offer); // null if it's over or isn't sold here

// What the shop's screens have in common. "where" is the element that shows the item.
class ShopItemScreen : public ScreenBase
{
protected:
    using ScreenBase::ScreenBase;

    void ShowOfferPicture(const Element& where, const DefShopItem& look, const AsciiString& animation);
    void ShowTag(const Element& where, const DefShopItem& look);
    void ShowContents(const Element& where, const ShopItemMeta& offer, size_t maxBullets); // one bullet for each thing
    // True once the store has sent the price
    bool ShowStorePrice(const Element& where, const char* element, const ShopItemMeta& item);

    static std::vector<Reward> GetContents(const ShopItemMeta& item); // what the player gets
    static AsciiString Describe(const Reward& thing);                 // "4,500 coins", or the skin's name
};
}
