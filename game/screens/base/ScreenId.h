/*
 * Lets a screen be named by a plain string literal, and compared or sorted without a lookup. An id
 * holds just a view of its layout's name, so creating one neither allocates nor registers
 * anything, and the constants below are built at compile time. Ids with equal text are equal, so a
 * constant and a literal with the same name mean the same screen. The text isn't checked here: a
 * misspelt name is an id like any other.
 */
#pragma once

#include "engine/core/AsciiString.h"

#include <compare>
#include <string_view>

namespace Tavrel
{
// Identifies a screen, a bar or a popup by its layout's name. Everything else about it is in its class and its row in
// ScreenTable.cpp.
class ScreenId
{
public:
    constexpr ScreenId() = default; // no screen
    // Not explicit, so that a literal works wherever an id is expected. The pointer must not be
    // null, and the characters must outlive the id and its copies: those of a literal do, those of
    // a temporary string don't.
    constexpr ScreenId(const char* layout) : layout(layout) {}

    // Builds the string from the view at each call.
    AsciiString GetLayoutName() const { return layout; }
    // Compares the characters, not their addresses, and provides == as well. ScreenFlow's map of
    // slots is therefore walked in alphabetical order: "bar_main" comes before "canvas_map", then
    // "hud_game" and "popup_info".
    constexpr auto operator<=>(const ScreenId&) const = default;

private:
    std::string_view layout;
};

// Its view is empty, so it sorts before every id that has a name.
inline constexpr ScreenId NoScreen;

// Names for screens that many files open. A new screen doesn't need one: "popup_example" is an id as well, and then
// only its own files have to be compiled.
inline constexpr ScreenId CanvasLoading = "canvas_loading";
inline constexpr ScreenId CanvasIntro = "canvas_intro";
// PlayUsualTransition moves this one like a popup, even though its kind is Canvas.
inline constexpr ScreenId PopupInfoTutorial = "popup_info_vpro";
// While this one is leaving, PlayUsualTransition also brings in the next canvas differently; see
// isAfterRun there.
inline constexpr ScreenId HudGame = "hud_game";
inline constexpr ScreenId CanvasJetpack = "canvas_jetpack";
inline constexpr ScreenId CanvasResults = "canvas_results";
inline constexpr ScreenId CanvasAdResults = "canvas_ad_results";
inline constexpr ScreenId CanvasMission = "canvas_mission";
inline constexpr ScreenId CanvasFactory = "canvas_factory";
inline constexpr ScreenId CanvasArcade = "canvas_arcade";
inline constexpr ScreenId CanvasMap = "canvas_map";
inline constexpr ScreenId CanvasXpRoad = "canvas_xp_road";
inline constexpr ScreenId CanvasPowerup = "canvas_powerup";
inline constexpr ScreenId CanvasGarage = "canvas_garage";
inline constexpr ScreenId CanvasEndless = "canvas_endless";
inline constexpr ScreenId CanvasBossRush = "canvas_boss_rush";
inline constexpr ScreenId CanvasEvents = "canvas_events";
inline constexpr ScreenId CanvasMiniEvents = "canvas_minievents";
inline constexpr ScreenId CanvasStickers = "canvas_stickers";
inline constexpr ScreenId CanvasMain = "canvas_main";
inline constexpr ScreenId CanvasShop = "canvas_shop";
// The text counts, not the constant's name, which differs from it here: LoadNow passes the text to
// the manager. Renaming the constant changes nothing on screen, but changing the text asks for
// another layout.
inline constexpr ScreenId CanvasConsent = "canvas_gdpr";
inline constexpr ScreenId CanvasChallenges = "canvas_challenges";
inline constexpr ScreenId CanvasGameModes = "canvas_game_modes";
// After a press on the element that has the input lock, ScreenFlow moves the lock to
// "button_dummy" in this layout.
inline constexpr ScreenId BarEffects = "bar_effects";
inline constexpr ScreenId BarSpinningWheel = "bar_spinning_wheel";
// The only bar that PlayUsualTransition slides in by name.
inline constexpr ScreenId BarMain = "bar_main";
inline constexpr ScreenId BarMessage = "bar_message";
inline constexpr ScreenId PopupDialogue = "popup_dialogue";
inline constexpr ScreenId PopupSaveConnectionWarning = "popup_save_connection_warning";
inline constexpr ScreenId PopupInfo = "popup_info";
inline constexpr ScreenId PopupJetpack = "popup_jetpack";
inline constexpr ScreenId PopupJetpackPurchase = "popup_jetpack_purchase";
inline constexpr ScreenId PopupShopPurchase = "popup_shop_purchase";
inline constexpr ScreenId PopupShopOffer = "popup_shop_offer";
inline constexpr ScreenId PopupPowerupUpgrade = "popup_powerup_upgrade";
inline constexpr ScreenId PopupRecordMedals = "popup_record_medals";
inline constexpr ScreenId PopupPrestigeUnlock = "popup_prestige_unlock";
inline constexpr ScreenId PopupBadges = "popup_badges";
inline constexpr ScreenId PopupBadgeUpgrade = "popup_badge_upgrade";
inline constexpr ScreenId PopupSkins = "popup_skins";
inline constexpr ScreenId PopupGarageUpgrade = "popup_garage_upgrade";
inline constexpr ScreenId PopupFactoryUpgrade = "popup_factory_upgrade";
inline constexpr ScreenId PopupFactoryQuest = "popup_factory_quest";
inline constexpr ScreenId PopupSettings = "popup_settings";
inline constexpr ScreenId PopupSettingsLanguage = "popup_settings_language";
inline constexpr ScreenId PopupSaveSlots = "popup_save_slots";
inline constexpr ScreenId PopupProfile = "popup_profile";
inline constexpr ScreenId PopupProfileName = "popup_profile_name";
inline constexpr ScreenId PopupProfileAvatar = "popup_profile_avatar";
inline constexpr ScreenId PopupGachaInfo = "popup_gacha_info";
inline constexpr ScreenId PopupEndlessUnlock = "popup_endless_unlock";
inline constexpr ScreenId PopupStickersUnlock = "popup_stickers_unlock";
inline constexpr ScreenId PopupChallengesUnlock = "popup_challenges_unlock";
inline constexpr ScreenId PopupNotifications = "popup_notifications";
inline constexpr ScreenId PopupTips = "popup_tips";
inline constexpr ScreenId PopupEndgame = "popup_endgame";
inline constexpr ScreenId PopupDailyLogin = "popup_daily_login";
inline constexpr ScreenId PopupShopDirect = "popup_shop_direct";
inline constexpr ScreenId PopupCredits = "popup_credits";
inline constexpr ScreenId PopupLeaderboards = "popup_leaderboards";
inline constexpr ScreenId PopupWheel = "popup_wheel";
inline constexpr ScreenId PopupReward = "popup_reward";
inline constexpr ScreenId PopupDevNotes = "popup_dev_notes";
inline constexpr ScreenId PopupTrophies = "popup_trophies";
inline constexpr ScreenId PopupBossRushUnlock = "popup_boss_rush_unlock";
inline constexpr ScreenId PopupEvent = "popup_event";
inline constexpr ScreenId PopupCrossPromotion = "popup_xpromo";
inline constexpr ScreenId PopupRandomSkinUnlock = "popup_random_skin_unlock";
inline constexpr ScreenId PopupMoreGames = "popup_apple_arcade_games";
}
