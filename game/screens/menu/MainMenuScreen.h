#pragma once

#include "game/profile/PlayerProfile.h"
#include "game/screens/base/ScreenBase.h"
#include "game/screens/menu/NewsPopups.h"
#include "game/screens/menu/UpdateNotice.h"

#include <map>
#include <set>

namespace Tavrel
{
// The hub between runs: the hero as he will fly, the way into the next run, and the doors to all other screens, each
// with a mark when there is something to take.
class MainMenuScreen final : public ScreenBase
{
public:
    // What the jetpack does on its own in the menu
    enum class JetpackMove
    {
        Idle,
        UpgradeIdle,
        UpgradeStat,
        UpgradeCore
    };

    using ScreenBase::ScreenBase;

    // The skins, badges and jetpack screens show here what they offer; null or -1 means what the player has.
    void RefreshSkins(const DefHeroSkin* heroSkin = nullptr, const DefJetpackSkin* jetpackSkin = nullptr);
    void RefreshJetpackAnimation(JetpackMove move, const DefJetpackSkin* jetpackSkin = nullptr);
    void RefreshJetpackStats(int healthLevel = -1, int attackLevel = -1);
    void RefreshCore();
    void ShowDoor(const AsciiString& element); // opens the drawer if it lies in there
    void RefreshBadges();

    void OnBack() override { OpenDrawer(false); }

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
    void RefreshDrawerHeight();
    void RefreshPlay();
    void RefreshNextRun();
    void Switch(const Element& element, bool isOn, const char* onTrigger, const char* offTrigger);

    // The event
    void RefreshEvent();
    void ShowCurrentEvent(const DefEvent& event);
    void ShowNextEvent(const DefEvent& event);
    void ShowNextBoss();
    void ShowEventTime(int64_t seconds);
    void ShowBackground(const DefEvent* event);

    // Offers of the shop, one at a time
    void RefreshOffers();
    void TurnOffers(float seconds);

    // What is new since the last visit
    void DetectNewContent();
    void GiveDefaultThings();
    void DetectEndlessLabs();
    void DetectAlbums();
    void DetectChallenges();

    // What the menu tells by itself
    void TellNext();
    bool OpenNotice(bool isUrgent);
    bool AskForRating();
    bool ShowMessage();
    bool OfferAnniversaryGift();
    bool GiveAnniversaryGift();
    bool ShowLabUnlock();
    bool RemindOfUpgrades();
    bool FollowLink();
    void ShowNewExperience();

    // What the player does
    void GoTo(ScreenId screen);
    void OpenDrawer(bool isOpen);
    void OpenSkins(bool areForJetpacks);
    void OpenOffer(const AsciiString& offer);
    void OpenNote(const char* picture);
    void StartRun();

    std::map<AsciiString, bool> shownSwitches; // a trigger is fired only when its state changes
    std::map<ScreenId, NewsRequest> news;      // popups that tell of something new
    std::set<ScreenId> shownNotices;           // in this visit
    int64_t shownSecond = -1;                  // of the clock, by which some things change
    int shownEnergy = -1;
    int shownMoney = -1; // coins, gems and experience together: any change may open or close something

    const DefEvent* shownEvent = nullptr;
    const DefEvent* shownNextEvent = nullptr;
    int64_t shownEventTime = -1; // before the event's panel was filled

    std::vector<AsciiString> shownOffers;
    bool isPrestigeShown = false;
    float offerTime = 0; // seconds until the next one
    bool isOfferHeld = false;
    bool isDrawerOpen = false;

    bool isGiftOffered = false;
    UpdateNotice updates;
};
}
