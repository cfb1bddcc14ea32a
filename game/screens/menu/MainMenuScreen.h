#pragma once

#include "game/profile/PlayerProfile.h"
#include "game/screens/base/ScreenBase.h"
#include "game/screens/menu/NewsPopups.h"
#include "game/screens/menu/UpdateNotice.h"

#include <map>
#include <set>

namespace Tavrel
{
// The main menu: the hero as he will fly, the next run, and doors to all other screens, with marks where there's
// something to take
class MainMenuScreen final : public ScreenBase
{
public:
    // The jetpack's own animations in the menu
    enum class JetpackMove
    {
        Idle,
        UpgradeIdle,
        UpgradeStat,
        UpgradeCore
    };

    using ScreenBase::ScreenBase;

    // Previews for the skins, badges and jetpack screens; null or -1 means what the player has.
    void RefreshSkins(const DefHeroSkin* heroSkin = nullptr, const DefJetpackSkin* jetpackSkin = nullptr);
    void RefreshJetpackAnimation(JetpackMove move, const DefJetpackSkin* jetpackSkin = nullptr);
    void RefreshJetpackStats(int healthLevel = -1, int attackLevel = -1);
    void RefreshCore();
    void RefreshBadges();

    bool IsDrawerOpen() const { return isDrawerOpen; }

    void CatchUp();        // before it opens: the bar on top and the news depend on what has changed
    bool OpenNextNotice(); // false if there is nothing new
    void StartRun();       // the next one of the story; says so if he lacks energy
    void OnBack() override;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    uint32_t GetBarPartsInTheWay() const override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    // Doors and marks
    void UnlockSections();
    void RefreshDoors();
    void RefreshLocks();
    void RefreshNotifications();
    void RefreshDailyLogin();
    void RefreshPrestige();
    void RefreshRanks();
    void RefreshPlay();
    void RefreshNextRun();
    void Switch(const Element& element, bool isOn, const char* onTrigger, const char* offTrigger);

    // The event
    void RefreshEvent();
    void ShowCurrentEvent(const DefEvent& event);
    void ShowNextEvent(const DefEvent& event);
    void ShowNextBoss();
    void ShowEventTime(int64_t seconds);

    // Offers of the shop, one at a time
    void RefreshOffers();
    void TurnOffers(float seconds);

    // What has changed since the last visit
    void BeginVisit();
    void DetectNewContent();
    void GiveDefaultThings();
    void DetectEndlessLabs();
    void DetectAlbums();
    void DetectChallenges();

    // Popups that open by themselves, see MainMenuNews.cpp
    bool LeadOn();
    bool OpenNotice(bool isUrgent);
    bool AskForRating();
    bool ShowMessage();
    bool OfferAnniversaryGift();
    bool GiveAnniversaryGift();
    bool ShowLabUnlock();
    bool FollowLink();
    bool GiveAdvice();
    bool RemindOfUpgrades();
    bool PointAtNewDoor();
    void ShowNewExperience();

    // What the player does
    void GoTo(ScreenId screen);
    bool WasMeantForPopup() const; // what was just pressed
    void OpenDrawer(bool isOpen);
    void OpenSkins(bool areForJetpacks);
    void OpenOffer(const AsciiString& offer);

    std::map<AsciiString, bool> shownSwitches; // so that triggers are only fired on changes
    std::map<ScreenId, NewsRequest> news;      // popups about new content
    std::set<ScreenId> shownNotices;           // since the last run
    bool hasCaughtUp = false;                  // before it opens
    int64_t lastLogin = 0;                     // the one whose gift was offered
    int lastRaces = -1;                        // how many runs there were at the last visit
    bool hasSpoken = false;                    // something came up since the last run: advice and offers have to wait
    float quietTime = 0;                       // seconds since the last popup
    int64_t shownSecond = -1;                  // some things change with the clock
    int shownEnergy = -1;
    int64_t shownMoney = -1; // coins, gems and experience together; if it changes, doors may open or close

    const DefEvent* shownEvent = nullptr;
    const DefEvent* shownNextEvent = nullptr;
    int64_t shownEventTime = -1; // -1 until the event's panel is filled

    std::vector<AsciiString> shownOffers;
    bool isPrestigeShown = false;
    float offerTime = 0; // seconds until the next offer
    bool isOfferHeld = false;
    bool isDrawerOpen = false;

    bool isGiftOffered = false;
    UpdateNotice updates;
};
}
