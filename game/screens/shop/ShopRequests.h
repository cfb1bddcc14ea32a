#pragma once

#include "game/defs/MetaRows.h"

#include <optional>

// Requests for the shop and its popups
namespace Tavrel
{
struct ShopRequest
{
    enum class Source // how the player got there
    {
        MainMenu,
        Popup,
        Offer,
        PlusButton
    };
    Source source = Source::MainMenu;
    std::optional<ShopCategory> section{}; // opens there; by default at the beginning
};
template <>
inline constexpr auto NamesOf<ShopRequest::Source> = MakeNames("source_canvas_main", "source_popup_direct",
                                                               "source_popup_offer", "source_plus_button");

// The player has too little of something.
struct ShopDirectRequest
{
    std::optional<ShopCategory> missing{};
    int price = 0; // price of what he wanted to buy; 0 if it was nothing in particular
};

struct ShopOfferRequest
{
    AsciiString offer; // its id; if empty, the first available one
};

struct ShopPurchaseRequest
{
    bool isForSkin = false; // for the skin that is being tried on, not for an item in the shop
};
}
