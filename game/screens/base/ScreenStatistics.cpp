/*
 * Turns opened screens and pressed buttons into analytics events by looking them up in two
 * constant tables. A few moments of the intro and the consent screen are sent as named events,
 * straight from the code, while matching table rows are sent as discoveries. What matches no row
 * sends no discovery.
 */
#include "game/screens/base/ScreenStatistics.h"

#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
constexpr struct
{
    ScreenId screen;
    const char* name;
} Visits[] = {
    {PopupJetpack, "jetpack"},
    {PopupBadges, "badges"},
    {CanvasPowerup, "powerup"},
    {PopupSettings, "settings"},
    {PopupSettingsLanguage, "settings_language"},
    {PopupProfile, "profile"},
    {PopupProfileName, "profile_name"},
    {PopupProfileAvatar, "profile_avatar"},
    {CanvasXpRoad, "xp_road"},
    {CanvasArcade, "arcade"},
    {CanvasMission, "missions"},
    {CanvasConsent, "gdpr_privacy"},
    {CanvasFactory, "factory"},
    {CanvasGarage, "garage"},
};

// Screen and event must both match. Several rows may share a name: research_pressed and
// research_bulk_pressed of CanvasPowerup both count as powerup_research_pressed.
constexpr struct
{
    ScreenId screen;
    const char* event;
    const char* name;
} Presses[] = {
    {CanvasJetpack, "jetpack_pressed", "jetpack_pressed"},
    {CanvasJetpack, "jetpack_locked", "jetpack_locked"},
    {CanvasJetpack, "tab_badges_pressed_locked", "badges_locked"},
    {PopupJetpack, "jetpack_pressed", "jetpack_pressed"},
    {PopupJetpack, "jetpack_locked", "jetpack_locked"},
    {CanvasPowerup, "powerup_pressed", "powerup_pressed"},
    {CanvasPowerup, "powerup_pressed_locked", "powerup_pressed_locked"},
    {CanvasPowerup, "research_pressed", "powerup_research_pressed"},
    {CanvasPowerup, "research_bulk_pressed", "powerup_research_pressed"},
    {CanvasPowerup, "info_pressed", "powerup_info_pressed"},
    {CanvasMission, "tab_seasons_pressed_locked", "seasons_missions_locked"},
    {CanvasGarage, "wow_pressed", "garage_wow"},
    {CanvasGarage, "wow_pressed_locked", "garage_wow_locked"},
};
}

void CountVisit(ScreenId screen)
{
    // Comes before any event, and also for screens that no table lists.
    GetAnalytics().SetCurrentScreen(screen.GetLayoutName());
    if (screen == CanvasIntro)
        GetAnalytics().SendNamedEvent("screen_intro_start");
    else if (screen == CanvasConsent)
        GetAnalytics().SendNamedEvent("gdpr_privacy_open");
    // Runs in addition to the events above: CanvasConsent sends gdpr_privacy_open there and
    // gdpr_privacy here. The loop doesn't stop at a match, so a screen with two rows would send
    // both names.
    for (const auto& row : Visits)
        if (row.screen == screen)
            GetAnalytics().SendDiscovery(row.name);
}

void CountPress(ScreenId screen, const ScreenEvent& event)
{
    if (screen == CanvasConsent && event.Is("accept_pressed"))
        GetAnalytics().SendNamedEvent("gdpr_privacy_accept");
    for (const auto& row : Presses)
        if (row.screen == screen && event.Is(row.event))
            GetAnalytics().SendDiscovery(row.name);
}
}
