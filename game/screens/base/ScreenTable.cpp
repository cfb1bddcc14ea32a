/*
 * Holds one constant table with a row for each known screen: its kind, its title, what the bar
 * shows over it and how it is treated. The whole table can be read in its order, or a single row
 * found by id. The lookups by layout name and of the kind both go through FindScreenRow, and each
 * has its own answer for a screen without a row.
 */
#include "game/screens/base/ScreenTable.h"

#include "game/screens/menu/MainBarScreen.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Short forms for the rows. Bar is a kind of screen here, whereas BarCoins and its like are flags
// for a row's bar, and BarMain is the id of a screen.
constexpr auto Canvas = ScreenKind::Canvas;
constexpr auto Bar = ScreenKind::Bar;
constexpr auto Popup = ScreenKind::Popup;

// Sets of flags that rows combine with |. They build on each other, so a change to BarPurses also
// reaches BarMoney and all rows that use either.
constexpr uint32_t BarPurses = BarCoins | BarGems;
constexpr uint32_t BarMoney = BarPurses | BarPlus;
constexpr uint32_t BarWay = BarTitle | BarBack;
// For example, the row of CanvasJetpack, BarWayWithTips | BarMoney | BarKudos, comes to BarTitle,
// BarBack, BarInfo, BarCoins, BarGems, BarPlus and BarKudos.
constexpr uint32_t BarWayWithTips = BarWay | BarInfo;

// Rows without field names fill the fields in the order in which ScreenRow declares them, so
// moving a field there would break them. Fields left out keep the defaults of ScreenRow. The kind
// is set by hand and needn't agree with the id's prefix: PopupInfoTutorial is a Canvas. Each id
// should have one row only, since a search stops at the first.
constexpr ScreenRow Rows[] = {
    // Start of the game, and runs
    {.id = CanvasLoading, .kind = Canvas, .isRemembered = false, .isSudden = true},
    {.id = CanvasIntro, .kind = Canvas, .isRemembered = false, .isSudden = true},
    {.id = HudGame, .kind = Canvas, .isSudden = true},
    {.id = CanvasResults, .kind = Canvas, .bar = BarProgress | BarPurses, .isRemembered = false, .isSudden = true},
    {.id = CanvasAdResults, .kind = Canvas, .bar = BarProgress | BarPurses, .isRemembered = false, .isSudden = true},

    // Menus. Their pictures are loaded in this order while the player looks at the main menu.
    {CanvasJetpack, Canvas, "SCREEN_TITLE_GEAR", BarWayWithTips | BarMoney | BarKudos, "info_jetpacks"},
    {CanvasMission, Canvas, "SCREEN_TITLE_MISSIONS", BarProgress | BarWayWithTips | BarMoney | BarBlueprints,
     "info_missions"},
    {CanvasFactory, Canvas, "SCREEN_TITLE_FACTORY", BarWayWithTips | BarPurses | BarTubes | BarBlueprints | BarXp,
     "info_factory"},
    {CanvasArcade, Canvas, "SCREEN_TITLE_ARCADE", BarWayWithTips | BarEnergy | BarMoney, "info_arcade"},
    {CanvasMap, Canvas, "SCREEN_TITLE_MAP", BarWay | BarKudos},
    {CanvasXpRoad, Canvas, "SCREEN_TITLE_XPROAD", BarWay},
    {CanvasPowerup, Canvas, "SCREEN_TITLE_POWERUPS", BarWayWithTips | BarMoney | BarTubes, "info_powerups"},
    {CanvasGarage, Canvas, "SCREEN_TITLE_GARAGE", BarWayWithTips | BarMoney | BarBlueprints, "info_garage"},
    {CanvasEndless, Canvas, "SCREEN_TITLE_ENDLESS", BarWayWithTips | BarMoney | BarStickies, "info_endless"},
    {CanvasBossRush, Canvas, "BR_TITLE", BarWayWithTips | BarMoney, "info_boss_rush"},
    {CanvasEvents, Canvas, "EVENT_SCREEN_TITLE", BarWayWithTips | BarMoney, "info_events"},
    {CanvasMiniEvents, Canvas, "SCREEN_TITLE_MINIEVENT", BarWayWithTips | BarEnergy | BarMoney, "info_minievents"},
    {CanvasStickers, Canvas, "SCREEN_TITLE_STICKERS", BarWayWithTips | BarStickies, "info_stickers"},
    {CanvasMain, Canvas, "",
     BarProfile | BarProgress | BarProgressInput | BarSettings | BarGameCenter | BarEnergy | BarMoney},
    {CanvasShop, Canvas, "SCREEN_TITLE_SHOP", BarWay | BarPurses | BarTubes},
    {.id = CanvasConsent, .kind = Canvas, .bar = 0u, .isRemembered = false},
    {CanvasChallenges, Canvas, "SCREEN_TITLE_CHALLENGES", BarWayWithTips | BarMoney, "info_challenges"},
    {CanvasGameModes, Canvas, "GAME_MODES", BarWay | BarEnergy | BarMoney},
    {.id = PopupInfoTutorial, .kind = Canvas, .bar = 0u, .isRemembered = false},

    // Bars
    {BarEffects, Bar},
    {BarSpinningWheel, Bar},
    {BarMain, Bar},
    {BarMessage, Bar},

    // Popups
    {PopupDialogue, Popup},
    {PopupSaveConnectionWarning, Popup},
    {PopupInfo, Popup},
    {PopupJetpack, Popup, "SCREEN_TITLE_JETPACK", BarWayWithTips | BarMoney | BarKudos, "info_jetpacks"},
    {PopupJetpackPurchase, Popup},
    {PopupShopPurchase, Popup},
    {PopupShopOffer, Popup},
    {PopupPowerupUpgrade, Popup},
    {PopupRecordMedals, Popup},
    {PopupPrestigeUnlock, Popup},
    {PopupBadges, Popup, "SCREEN_TITLE_BADGES", BarWayWithTips | BarCoins | BarMaterials, "info_gadgets"},
    {PopupBadgeUpgrade, Popup},
    {PopupSkins, Popup, "SCREEN_TITLE_SKINS", BarWayWithTips | BarMoney, "info_skins"},
    {PopupGarageUpgrade, Popup},
    {PopupFactoryUpgrade, Popup},
    {PopupFactoryQuest, Popup},
    {PopupSettings, Popup},
    {PopupSettingsLanguage, Popup},
    {PopupSaveSlots, Popup},
    {PopupProfile, Popup},
    {PopupProfileName, Popup},
    {PopupProfileAvatar, Popup},
    {PopupGachaInfo, Popup},
    {PopupEndlessUnlock, Popup},
    {PopupStickersUnlock, Popup},
    {PopupChallengesUnlock, Popup},
    {PopupNotifications, Popup},
    {PopupTips, Popup},
    {PopupEndgame, Popup},
    {PopupDailyLogin, Popup, "SCREEN_TITLE_DAILY_LOGIN", BarWay | BarPurses},
    {PopupShopDirect, Popup},
    {PopupCredits, Popup},
    {PopupLeaderboards, Popup},
    {PopupWheel, Popup},
    {PopupReward, Popup},
    {PopupDevNotes, Popup},
    {PopupTrophies, Popup},
    {PopupBossRushUnlock, Popup},
    {PopupEvent, Popup},
    {PopupCrossPromotion, Popup},
    {PopupRandomSkinUnlock, Popup},
    {PopupMoreGames, Popup},
};
}

// The rows are constants that last as long as the program, so callers may keep the span, or a
// pointer from FindScreenRow.
std::span<const ScreenRow> GetScreenTable() { return Rows; }

// Gives null for an id without a row, which callers have to check. It goes through the rows one by
// one from the top.
const ScreenRow* FindScreenRow(ScreenId id)
{
    const auto* row =
        std::find_if(std::begin(Rows), std::end(Rows), [id](const ScreenRow& each) { return each.id == id; });
    return row == std::end(Rows) ? nullptr : row;
}

ScreenId FindScreenId(const AsciiString& layoutName)
{
    // The text becomes a ScreenId just for the comparison. The id returned is the one from the
    // table, so a name that matches no row gives NoScreen rather than an id made from unknown
    // text.
    const ScreenRow* row = FindScreenRow(layoutName.CString());
    return row ? row->id : NoScreen;
}

ScreenKind GetScreenKind(ScreenId id)
{
    const ScreenRow* row = FindScreenRow(id);
    // A screen without a row counts as a canvas, so a new popup or bar needs its row here to be
    // treated as one.
    return row ? row->kind : ScreenKind::Canvas;
}
}
