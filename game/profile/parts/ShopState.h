#pragma once

#include "game/defs/DefShopItem.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"

namespace Tavrel
{
struct ShopItemMeta;

// How often an advertisement of the shop may still be watched, or how far an offer has come.
struct ShopItemState
{
    enum class Type
    {
        Ad,
        Offer
    };
    static constexpr int64_t Bought = 0; // the time of an offer that is over for good
    void Bind(JsonSerializer& json);

    AsciiString id; // of the row in the shop's table
    Type type = Type::Ad;
    int adsLeft = 0;
    int64_t lastTime = 0; // from which the next advertisement, or the offer's end, is counted
    bool isPopupPending = true;
    bool isDiscovered = false;
    bool isFinished = false;
};
template <>
inline constexpr auto NamesOf<ShopItemState::Type> = MakeNames("ad", "offer");

// The shop's wares that change with time: advertisements that come back, and offers that end.
class ShopState
{
public:
    ShopState(ProfileContext& profile, const StoryProgress& story, const Wardrobe& wardrobe);
    void ListFields(ProfileFields<ShopState>& fields);

    void Refresh();                    // adds what is new in the table; saves
    void Update();                     // by the clock; saves when something changes
    void UseAd(const AsciiString& id); // or buys the offer; saves

    const ShopItemState* GetItem(const AsciiString& id) const;
    const ShopItemState* GetItemOfType(ShopItemState::Type type) const;
    void SetOfferDiscovered(const AsciiString& id, bool isDiscovered); // saves when it changes
    void SetOfferShown(const AsciiString& id);                         // by itself, in its popup; saves when it changes
    int64_t SecondsUntilChange(const ShopItemState& item) const;       // the offer's end, or another advertisement
    int64_t SecondsUntilOfferEnds() const;
    bool HasOwnedContent(const ShopItemMeta& row) const; // a skin that the player already has

private:
    bool MeetsAll(const std::vector<DefShopItem::Condition>& conditions) const;
    bool IsOfferAvailable(const ShopItemMeta& row) const;
    ShopItemState* Find(const AsciiString& id);

    Neighbour<ProfileContext> profile;
    Neighbour<const StoryProgress> story;
    Neighbour<const Wardrobe> wardrobe;
    std::vector<ShopItemState> items;
};
}
