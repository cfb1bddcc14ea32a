#pragma once

#include "game/defs/DefShopItem.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"

namespace Tavrel
{
struct ShopItemMeta;

// The state of an ad or an offer in the shop.
struct ShopItemState
{
    enum class Type
    {
        Ad,
        Offer
    };
    void Bind(JsonSerializer& json);

    AsciiString id; // id of the row in the shop's table
    Type type = Type::Ad;
    int adsLeft = 0;
    int64_t lastTime = 0; // when the wait for the next ad, or the offer, began
    bool isPopupPending = true;
    bool isDiscovered = false;
    bool isFinished = false; // the offer was bought or has ended
};
template <>
inline constexpr auto NamesOf<ShopItemState::Type> = MakeNames("ad", "offer");

// Shop items that change over time: ads that come back, and offers that end.
class ShopState
{
public:
    ShopState(ProfileContext& profile, const StoryProgress& story, const Wardrobe& wardrobe);
    void ListFields(ProfileFields<ShopState>& fields);

    void Refresh();                    // adds what is new in the table; saves
    void Update();                     // by the clock; saves when something changes
    void UseAd(const AsciiString& id); // also for buying an offer; saves

    const ShopItemState* GetItem(const AsciiString& id) const;
    const ShopItemState* GetItemOfType(ShopItemState::Type type) const;
    void SetOfferDiscovered(const AsciiString& id, bool isDiscovered); // saves when it changes
    void SetOfferShown(const AsciiString& id);                         // in its own popup; saves when it changes
    int64_t SecondsUntilChange(const ShopItemState& item) const;       // until the next ad or the offer's end
    int64_t SecondsUntilOfferEnds() const;
    bool HasOwnedContent(const ShopItemMeta& row) const; // the player already has one of its skins

private:
    int64_t GetTime(const ShopItemState& item) const;
    bool MeetsAll(const std::vector<DefShopItem::Condition>& conditions) const;
    bool IsOfferAvailable(const ShopItemMeta& row) const;
    ShopItemState* Find(const AsciiString& id);

    Neighbour<ProfileContext> profile;
    Neighbour<const StoryProgress> story;
    Neighbour<const Wardrobe> wardrobe;
    std::vector<ShopItemState> items;
};
}
