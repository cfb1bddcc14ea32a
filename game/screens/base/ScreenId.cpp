/*
 * Keeps layout names and kinds of screens in one table and looks them up in both directions. An id
 * is used as the index of its row, so the order of the rows decides which id belongs to which
 * layout. Ids outside the table get an empty name and count as canvases, while a name without a
 * row gives NoScreen.
 */
#include "game/screens/base/ScreenId.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
struct Row
{
    AsciiString layout;
    ScreenKind kind;
};

// Builds the table on the first call and never frees it, so references to its names stay valid
// until the program ends. More rows than ScreenCount don't compile, but fewer do, and the
// remaining ones would then have an empty layout name.
const std::array<Row, ScreenCount>& GetRows()
{
    constexpr auto Canvas = ScreenKind::Canvas;
    constexpr auto Bar = ScreenKind::Bar;
    constexpr auto Popup = ScreenKind::Popup;
    // The kind doesn't follow from the name's prefix: popup_info_vpro is a Canvas. A row inserted
    // in the middle shifts the index of those after it; hud_game, for example, is at 8.
    static const auto* const rows = new std::array<Row, ScreenCount>{{
        {"canvas_loading", Canvas},
        {"canvas_intro", Canvas},
        {"popup_info_vpro", Canvas},
        {"popup_dialogue", Popup},
        {"popup_save_connection_warning", Popup},
        {"popup_info", Popup},
        {"bar_effects", Bar},
        {"bar_spinning_wheel", Bar},
        {"hud_game", Canvas},
        {"bar_main", Bar},
        {"bar_message", Bar},
        {"canvas_jetpack", Canvas},
        {"canvas_hero", Canvas},
        {"canvas_results", Canvas},
        {"canvas_ad_results", Canvas},
        {"canvas_mission", Canvas},
        {"canvas_factory", Canvas},
        {"canvas_arcade", Canvas},
        {"canvas_map", Canvas},
        {"canvas_xp_road", Canvas},
        {"canvas_powerup", Canvas},
        {"canvas_garage", Canvas},
        {"canvas_endless", Canvas},
        {"canvas_boss_rush", Canvas},
        {"canvas_events", Canvas},
        {"canvas_minievents", Canvas},
        {"canvas_stickers", Canvas},
        {"canvas_main", Canvas},
        {"canvas_playtest", Canvas},
        {"canvas_shop", Canvas},
        {"canvas_gdpr", Canvas},
        {"canvas_challenges", Canvas},
        {"canvas_game_modes", Canvas},
        {"popup_jetpack", Popup},
        {"popup_jetpack_purchase", Popup},
        {"popup_shop_purchase", Popup},
        {"popup_shop_offer", Popup},
        {"popup_powerup_upgrade", Popup},
        {"popup_record_medals", Popup},
        {"popup_prestige_unlock", Popup},
        {"popup_badges", Popup},
        {"popup_badge_upgrade", Popup},
        {"popup_skins", Popup},
        {"popup_garage_upgrade", Popup},
        {"popup_factory_upgrade", Popup},
        {"popup_factory_quest", Popup},
        {"popup_settings", Popup},
        {"popup_settings_language", Popup},
        {"popup_save_slots", Popup},
        {"popup_profile", Popup},
        {"popup_profile_name", Popup},
        {"popup_profile_avatar", Popup},
        {"popup_gacha_info", Popup},
        {"popup_endless_unlock", Popup},
        {"popup_stickers_unlock", Popup},
        {"popup_challenges_unlock", Popup},
        {"popup_notifications", Popup},
        {"popup_tips", Popup},
        {"popup_endgame", Popup},
        {"popup_daily_login", Popup},
        {"popup_shop_direct", Popup},
        {"popup_credits", Popup},
        {"popup_leaderboards", Popup},
        {"popup_wheel", Popup},
        {"popup_reward", Popup},
        {"popup_dev_notes", Popup},
        {"popup_trophies", Popup},
        {"popup_boss_rush_unlock", Popup},
        {"popup_event", Popup},
        {"popup_xpromo", Popup},
        {"popup_random_skin_unlock", Popup},
        {"popup_apple_arcade_games", Popup},
        {"popup_secret", Popup},
    }};
    return *rows;
}

// Needed before each access by id, since operator[] of std::array doesn't have to check its index.
bool IsScreen(ScreenId id) { return id >= 0 && id < ScreenCount; }
}

const AsciiString& GetLayoutName(ScreenId id)
{
    return IsScreen(id) ? GetRows()[size_t(id)].layout : AsciiString::Empty();
}

ScreenId FindScreenId(const AsciiString& layoutName)
{
    const auto& rows = GetRows();
    // The distance from the first row becomes the id: "canvas_intro" is one row after it and gives
    // 1. Of two rows with the same name, the first would win.
    const auto found = std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return row.layout == layoutName; });
    return found == rows.end() ? NoScreen : ScreenId(found - rows.begin());
}

// Canvas as the answer doesn't prove that the id has a row.
ScreenKind GetScreenKind(ScreenId id) { return IsScreen(id) ? GetRows()[size_t(id)].kind : ScreenKind::Canvas; }
}
