#pragma once

#include "game/defs/MetaRows.h"

#include <optional>

namespace Tavrel
{
// What the shop is to show when it opens, and who sent the player there. The shop takes it and resets it.
struct ShopRequest
{
    enum class Source
    {
        MainMenu,
        Popup,
        Offer,
        PlusButton
    };

    static ShopRequest& GetInstance()
    {
        static ShopRequest request;
        return request;
    }

    Source source = Source::MainMenu;
    std::optional<ShopCategory> section; // none: from the top
    std::optional<ShopCategory> missing; // what the player hasn't enough of, for the popup that sends him to the shop
    int price = 0;                       // for which it doesn't suffice; 0 when nothing was to be bought
};
template <>
inline constexpr auto NamesOf<ShopRequest::Source> = MakeNames("source_canvas_main", "source_popup_direct",
                                                               "source_popup_offer", "source_plus_button");
}
