#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Every screen, bar and popup of the game. Content opens them by the names of their layouts.
enum ScreenId : int
{
    NoScreen = -1,
    CanvasLoading,
    CanvasIntro,
    PopupInfoTutorial,
    PopupDialogue,
    PopupSaveConnectionWarning,
    PopupInfo,
    BarEffects,
    BarSpinningWheel,
    HudGame,
    BarMain,
    BarMessage,
    CanvasJetpack,
    CanvasHero,
    CanvasResults,
    CanvasAdResults,
    CanvasMission,
    CanvasFactory,
    CanvasArcade,
    CanvasMap,
    CanvasXpRoad,
    CanvasPowerup,
    CanvasGarage,
    CanvasEndless,
    CanvasBossRush,
    CanvasEvents,
    CanvasMiniEvents,
    CanvasStickers,
    CanvasMain,
    CanvasPlaytest,
    CanvasShop,
    CanvasConsent,
    CanvasChallenges,
    CanvasGameModes,
    PopupJetpack,
    PopupJetpackPurchase,
    PopupShopPurchase,
    PopupShopOffer,
    PopupPowerupUpgrade,
    PopupRecordMedals,
    PopupPrestigeUnlock,
    PopupBadges,
    PopupBadgeUpgrade,
    PopupSkins,
    PopupGarageUpgrade,
    PopupFactoryUpgrade,
    PopupFactoryQuest,
    PopupSettings,
    PopupSettingsLanguage,
    PopupSaveSlots,
    PopupProfile,
    PopupProfileName,
    PopupProfileAvatar,
    PopupGachaInfo,
    PopupEndlessUnlock,
    PopupStickersUnlock,
    PopupChallengesUnlock,
    PopupNotifications,
    PopupTips,
    PopupEndgame,
    PopupDailyLogin,
    PopupShopDirect,
    PopupCredits,
    PopupLeaderboards,
    PopupWheel,
    PopupReward,
    PopupDevNotes,
    PopupTrophies,
    PopupBossRushUnlock,
    PopupEvent,
    PopupCrossPromotion,
    PopupRandomSkinUnlock,
    PopupMoreGames,
    PopupSecret,
    ScreenCount
};

enum class ScreenKind
{
    Canvas, // fills the display; one at a time
    Bar,    // stays over the canvases
    Popup
};

const AsciiString& GetLayoutName(ScreenId id); // empty for an id that there isn't
ScreenId FindScreenId(const AsciiString& layoutName);
ScreenKind GetScreenKind(ScreenId id);
}
