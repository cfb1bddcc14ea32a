#pragma once

#include "game/defs/MetaRows.h"

#include <optional>

// With what the shop and its popups open
namespace Tavrel
{
struct ShopRequest
{
    enum class Source // what has sent the player there
    {
        MainMenu,
        Popup,
        Offer,
        PlusButton
    };
    Source source = Source::MainMenu;
    std::optional<ShopCategory> section{}; // none: from the top
};
template <>
inline constexpr auto NamesOf<ShopRequest::Source> = MakeNames("source_canvas_main", "source_popup_direct",
                                                               "source_popup_offer", "source_plus_button");

// The player hasn't enough of something.
struct ShopDirectRequest
{
    std::optional<ShopCategory> missing{};
    int price = 0; // for which it doesn't suffice; 0 when nothing was to be bought
};

struct ShopOfferRequest
{
    AsciiString offer; // by its id; empty: the first that there is
};

struct ShopPurchaseRequest
{
    bool isForSkin = false; // the one that is tried on; else what was chosen in the shop
};
}
