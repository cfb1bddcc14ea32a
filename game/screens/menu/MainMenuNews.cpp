#include "engine/platform/ios/OpenedUrl.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveTrouble.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/gear/SkinPage.h"
#include "game/screens/menu/MainMenuScreen.h"
#include "game/screens/modes/GameModesScreen.h"
#include "game/screens/modes/MapScreen.h"
#include "game/screens/scripts/CommandSequenceStarter.h"
#include "game/screens/shop/ShopScreen.h"
#include "game/screens/story/DialoguePopup.h"
#include "game/services/Inbox.h"
#include "game/services/StorePurchases.h"

#include <algorithm>

// News and popups that the menu shows when the player comes back
namespace Tavrel
{
namespace
{
constexpr int HoursBetweenPrompts = 23;     // about notifications
constexpr int FirstLevelWithDailyLogin = 4; // below, the player opens it himself
constexpr int FirstDayWithPrompt = 2;

bool IsNotificationPromptDue(const PlayerProfile& profile)
{
    return !profile.prompts.allowsNotifications && profile.missions.day >= FirstDayWithPrompt &&
           profile.story.GetPrestige() == 0 && profile.prompts.HoursSinceNotificationPrompt() > HoursBetweenPrompts;
}

bool IsDailyLoginDue(const PlayerProfile& profile)
{
    return GameProperties::Get().hasDailyLogin && profile.sections.IsUnlocked(GameSection::Missions) &&
           !profile.calendar.GetLogin().isRewardClaimed && profile.experience.GetLevel() >= FirstLevelWithDailyLogin;
}

// The wheel shows the first new level before its reward, unless the player saw it after his run.
bool IsLevelUpNext(const PlayerProfile& profile)
{
    const RewardBundle* first = RewardQueue::GetInstance()->GetFirst();
    const bool isNewOnBar = profile.experience.GetLevel(true) < profile.experience.GetLevel();
    return first && first->source == RewardSource::LevelUp && isNewOnBar;
}

bool IsOfferDue(const PlayerProfile& profile)
{
    const ShopItemState* offer = profile.shop.GetItemOfType(ShopItemState::Type::Offer);
    return StorePurchases::IsOpen() && offer && offer->isPopupPending && !offer->isFinished &&
           profile.statistics.playedRaces > 0;
}

bool IsRandomSkinDue(const PlayerProfile& profile)
{
    return (!profile.wardrobe.isRandomHeroSkinDiscovered &&
            profile.wardrobe.CountHeroSkins() >= SkinPage::SkinsForRandomOne) ||
           (!profile.wardrobe.isRandomJetpackSkinDiscovered &&
            profile.wardrobe.CountJetpackSkins() >= SkinPage::SkinsForRandomOne);
}

// Once after each finished story. Later, the menu has a button for it.
bool IsPrestigeOfferDue(const PlayerProfile& profile)
{
    return profile.story.IsPrestigeAvailable() && !profile.story.isEndgamePopupShown;
}

// Popups that open by themselves, the most urgent first. Those without isDue wait for an entry in news, and only come
// once. Of the others that aren't urgent, only one opens after each run.
struct Notice
{
    ScreenId screen;
    bool isUrgent;
    bool (*isDue)(const PlayerProfile& profile);
};
constexpr Notice Notices[] = {
    {PopupNotifications, true, IsNotificationPromptDue},
    {PopupWheel, true, IsLevelUpNext},
    {PopupReward, true, [](const PlayerProfile&) { return RewardQueue::GetInstance()->GetFirst() != nullptr; }},
    {PopupDailyLogin, true, IsDailyLoginDue},
    {PopupShopOffer, false, IsOfferDue},
    {PopupEndlessUnlock, false, nullptr},
    {PopupBossRushUnlock, false, [](const PlayerProfile& profile) { return profile.bossRush.IsPopupPending(); }},
    {PopupEvent, false, [](const PlayerProfile& profile) { return profile.seasons.IsCurrentIdle(); }},
    {PopupStickersUnlock, false, nullptr},
    {PopupChallengesUnlock, false, nullptr},
    {PopupRandomSkinUnlock, false, IsRandomSkinDue},
    {PopupPrestigeUnlock, false, IsPrestigeOfferDue},
};

// Scripts that point at a door that has opened
constexpr std::pair<GameSection, const char*> DoorHints[] = {
    {GameSection::Missions, "door_missions"}, {GameSection::Powerups, "door_powerups"},
    {GameSection::Garage, "door_garage"},     {GameSection::Arcade, "door_game_modes"},
    {GameSection::Badges, "door_badges"},
};

constexpr std::string_view EventLink = "quillmere://event"; // leads to the current event

// Links that friends send each other as a challenge; they lead to a lobby.
struct ChallengeLink
{
    const char* url;
    ScreenId lobby;
    bool (*isOpen)(const PlayerProfile& profile);
    const char* lockedMessage;
};
constexpr ChallengeLink ChallengeLinks[] = {
    {"quillmere://play?a=quillmere.challenge.endless", CanvasEndless,
     [](const PlayerProfile& profile) { return profile.sections.IsUnlocked(GameSection::Endless); },
     "ENDLESS_LOCKED_CHALLENGE"},
    {"quillmere://play?a=quillmere.challenge.bossrush", CanvasBossRush,
     [](const PlayerProfile& profile) { return profile.bossRush.IsUnlocked(); }, "BOSS_RUSH_LOCKED_CHALLENGE"},
};

void ShowInfo(const AsciiString& title, const AsciiString& message, const char* button,
              InfoPopup::Visual visual = InfoPopup::Visual::Default)
{
    InfoPopup::Ask({.title = title, .message = message, .button1 = {GetGameText(button)}, .visual = visual});
}

// First of all: whether something is wrong with his save
bool ShowSaveTrouble()
{
    constexpr const char* Messages[] = {"SAVE_GOES_ON", "SAVE_BEGINS_ANEW", "SAVE_NEWER", "SAVE_IMPOSSIBLE"}; // by kind
    const std::optional<SaveTrouble> trouble = TakeSaveTrouble();
    if (trouble)
        ShowInfo(GetGameText("SAVE_TROUBLE"),
                 Format(GetGameText(Messages[size_t(trouble->kind)]), "\n" + trouble->place), "OK_BTN");
    return trouble.has_value();
}
}

// New content

void MainMenuScreen::CatchUp()
{
    if (!IsActive() && !std::exchange(hasCaughtUp, true))
        BeginVisit();
}

void MainMenuScreen::BeginVisit()
{
    Inbox::GetInstance().Take(); // drop what was meant for the last visit
    PlayerProfile& profile = *GetProfile();
    profile.calendar.AdvanceDay();
    const int races = profile.statistics.playedRaces;
    const bool hasFlown = std::exchange(lastRaces, races) != races;
    if (hasFlown)
        hasSpoken = false;
    // The daily gift is offered once a day, and other news after a run. Later, the player finds both in the menu.
    const int64_t login = profile.calendar.GetLogin().lastCheckTime;
    std::erase_if(shownNotices, [&](ScreenId notice)
                  { return notice == PopupDailyLogin ? login != lastLogin : hasFlown || notice == PopupWheel; });
    lastLogin = login;
    quietTime = 0;
    profile.shop.Refresh();
    RewardQueue::GetInstance()->RegrantLevelUnlocks();
    UnlockSections();
    DetectNewContent();
}

void MainMenuScreen::DetectNewContent()
{
    news.clear();
    GiveDefaultThings();
    DetectEndlessLabs();
    DetectAlbums();
    DetectChallenges();
}

void MainMenuScreen::GiveDefaultThings()
{
    PlayerProfile& profile = *GetProfile();
    if (GameProperties::Get().areAllPowerupsUnlocked)
        for (const PowerupMeta& row : GetMetaTables()->powerups)
            if (profile.powerups.GetLevel(row.powerup.Get()) < 0)
                profile.powerups.SetLevel(row.powerup.Get(), 0);
    if (GameProperties::Get().areAllWowsUnlocked)
        for (const WowMomentMeta& row : GetMetaTables()->wowMoments)
            if (profile.wowMoments.GetLevel(row.moment.Get()) < 0)
                profile.wowMoments.SetLevel(row.moment.Get(), 0);

    const DefAvatarsList& avatars = GetDefs<DefAvatar>();
    for (const DefAvatar& avatar : avatars)
        if (avatar.isUnlockedByDefault || avatars.defaultAvatar == &avatar)
            profile.identity.avatars.Set(&avatar, true);
}

// Endless laboratories and albums open when the player has passed the story laboratory with their number.

void MainMenuScreen::DetectEndlessLabs()
{
    PlayerProfile& profile = *GetProfile();
    const EndlessLabEntry* newest = nullptr;
    for (const EndlessLabEntry& entry : GetDefs<DefLab>().endless.labs)
    {
        if (entry.storyLabNeeded >= std::max(profile.endless.lastLabChecked, profile.story.labIndex))
            continue;
        profile.sections.SetUnlocked(GameSection::Endless, true);
        if (entry.storyLabNeeded >= profile.endless.lastLabChecked &&
            (!newest || entry.storyLabNeeded > newest->storyLabNeeded))
            newest = &entry;
    }
    if (!newest)
        return;
    if (GameProperties::Get().hasEndlessMode)
        news[PopupEndlessUnlock] = {newest->picture, newest->name};
    profile.endless.lastLabChecked = profile.story.labIndex;
    profile.endless.isNotificationPending = true;
    profile.RequestSave();
}

void MainMenuScreen::DetectAlbums()
{
    PlayerProfile& profile = *GetProfile();
    const DefAlbum* newest = nullptr;
    for (const DefAlbum& album : GetDefs<DefAlbum>())
    {
        if (!profile.album.IsAvailable(album))
            continue;
        profile.sections.SetUnlocked(GameSection::Stickers, true);
        if (album.storyLabIndex >= profile.album.lastLabChecked &&
            (!newest || album.storyLabIndex > newest->storyLabIndex))
            newest = &album;
    }
    if (!newest || profile.album.lastLabChecked >= profile.story.labIndex)
        return;
    news[PopupStickersUnlock] = {{.texture = Format("{0}.tex", GetDefs<DefAlbum>().IndexOf(newest) + 1), .atlas = {}}};
    profile.album.lastLabChecked = profile.story.labIndex;
    profile.album.isNotificationPending = true;
    profile.RequestSave();
}

void MainMenuScreen::DetectChallenges()
{
    PlayerProfile& profile = *GetProfile();
    const auto& sets = GetDefs<DefChallengeSet>();
    for (int i = profile.challenges.lastSetDiscovered + 1; i < int(sets.GetCount()); ++i)
    {
        const DefChallengeSet& set = sets[size_t(i)];
        if (!set.isEnabled || set.storyLabIndex >= profile.story.labIndex)
            continue;
        news[PopupChallengesUnlock] = {{.texture = Format("{0}.tex", i + 1), .atlas = {}}};
        profile.challenges.lastSetDiscovered = i;
        profile.challenges.isNotificationPending = true;
        profile.sections.SetUnlocked(GameSection::Challenges, true);
        profile.RequestSave();
    }
}

// Notices

// At most one per frame, and only when the last popup closes
bool MainMenuScreen::OpenNextNotice()
{
    return ShowSaveTrouble() || ShopScreen::DeliverPurchases() || GiveForgottenEventRewards() || OpenNotice(true) ||
           AskForRating() || OpenNotice(false) || OfferAnniversaryGift() || GiveAnniversaryGift() || ShowMessage() ||
           (!hasSpoken && RemindOfUpgrades());
}

// What needs the open menu: other canvases, and advice about its buttons
bool MainMenuScreen::LeadOn()
{
    return ShowLabUnlock() || FollowLink() || updates.Update(GetProfile()->Now()) || GiveAdvice();
}

// The reward screen opens until all rewards were shown, the wheel once per visit, other popups once after each run.
// Offers wait until there is nothing else to say.
bool MainMenuScreen::OpenNotice(bool isUrgent)
{
    PlayerProfile& profile = *GetProfile();
    const bool isOneShown =
        std::any_of(std::begin(Notices), std::end(Notices),
                    [this](const Notice& notice) { return !notice.isUrgent && shownNotices.contains(notice.screen); });
    for (const Notice& notice : Notices)
    {
        if (notice.isUrgent != isUrgent || (!isUrgent && notice.isDue && isOneShown) ||
            shownNotices.contains(notice.screen) || (notice.screen == PopupShopOffer && (hasSpoken || !news.empty())) ||
            !(notice.isDue ? notice.isDue(profile) : news.contains(notice.screen)))
            continue;
        if (notice.screen != PopupReward)
            shownNotices.insert(notice.screen);
        if (notice.screen == PopupPrestigeUnlock)
        {
            profile.story.isEndgamePopupShown = true;
            profile.RequestSave();
        }
        if (const auto request = news.find(notice.screen); request != news.end())
            Screens().Open(notice.screen, request->second);
        else
            Screens().Open(notice.screen);
        return true;
    }
    return false;
}

bool MainMenuScreen::AskForRating()
{
    PlayerProfile& profile = *GetProfile();
    if (!profile.prompts.IsRatingDue())
        return false;
    profile.prompts.CountRatingRequest();
    profile.prompts.SetAppRated(true); // so nobody is asked twice
    RequestStoreReview();
    return true;
}

bool MainMenuScreen::OfferAnniversaryGift()
{
    if (!GameProperties::Get().hasAnniversaryGift || GetProfile()->calendar.isAnniversaryGiftGiven || isGiftOffered)
        return false;
    isGiftOffered = true;
    ShowInfo(GetGameText("ANNIVERSARY_GIFT_TITLE"), GetGameText("ANNIVERSARY_GIFT_DESC"), "GREAT",
             InfoPopup::Visual::Anniversary);
    return true;
}

bool MainMenuScreen::GiveAnniversaryGift()
{
    constexpr const char* AvatarPrefix = "avatar_anniversary_";
    if (!std::exchange(isGiftOffered, false))
        return false;
    GetProfile()->calendar.isAnniversaryGiftGiven = true;
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& gift = queue.AddBundle(RewardSource::Anniversary);
    for (const Reward& reward :
         {Reward{RewardType::Gold, {}, 4444}, Reward{RewardType::HC, {}, 44}, Reward{RewardType::GachaToken, {}, 44}})
        queue.AddReward(gift, reward);
    for (const DefAvatar& avatar : GetDefs<DefAvatar>())
        if (avatar.GetId().StartsWith(AvatarPrefix))
            queue.AddReward(gift, {RewardType::Avatar, avatar.GetId(), 1});
    return true; // the reward screen shows it
}

// A message from the makers, and the gift that came with it
bool MainMenuScreen::ShowMessage()
{
    const std::optional<Inbox::Message> message = Inbox::GetInstance().Take();
    if (!message)
        return false;
    if (!message->rewards.empty())
    {
        RewardQueue& queue = *RewardQueue::GetInstance();
        RewardBundle& gift = queue.AddBundle(RewardSource::Inbox);
        for (const Reward& reward : message->rewards)
            queue.AddReward(gift, reward);
    }
    if (!message->title.IsEmpty())
        ShowInfo(message->title, message->body, "OK_BTN");
    return true;
}

// The results lead to the map, but the player may have ended the program before he got there.
bool MainMenuScreen::ShowLabUnlock()
{
    const StoryProgress& story = GetProfile()->story;
    if (!story.isLabDialoguePending || story.labIndex == 0) // older saved games begin with it
        return false;
    Screens().Open(CanvasMap, MapRequest{true, story.labIndex >= GetDefs<DefLab>().GetStoryLabCount()});
    return true;
}

// At most once after each run, when the player has had a look at the menu. The hints about doors in the drawer point at
// the button that opens it.
bool MainMenuScreen::GiveAdvice()
{
    constexpr float FirstLook = 0.6f; // seconds
    if (hasSpoken || quietTime < FirstLook || isDrawerOpen)
        return false;
    hasSpoken = PointAtNewDoor();
    return hasSpoken;
}

// Early in the story, players who keep losing are reminded once that they can upgrade their jetpack.
bool MainMenuScreen::RemindOfUpgrades()
{
    const GameProperties& properties = GameProperties::Get();
    PlayerProfile& profile = *GetProfile();
    if (!properties.rememberUpgradeDialogue || profile.prompts.isUpgradeReminderShown ||
        profile.story.labIndex > properties.rememberUpgradeLastStoryLab ||
        profile.prompts.upgradeReminderPlays < properties.rememberUpgradeMaxPlayCounter ||
        !profile.jetpacks.HasAffordableAction())
        return false;
    profile.prompts.isUpgradeReminderShown = true;
    profile.RequestSave();
    DialoguePopup::Play(*properties.rememberUpgradeDialogue);
    return true;
}

// The scripts run once. The player doesn't need one for a door that he has already found, or for an empty badge case.
bool MainMenuScreen::PointAtNewDoor()
{
    const PlayerProfile& profile = *GetProfile();
    return std::any_of(std::begin(DoorHints), std::end(DoorHints),
                       [&profile](const auto& hint)
                       {
                           const auto& [section, script] = hint;
                           const DefSeqTrigger* trigger = GetDefs<DefSeqTrigger>().FindById(script);
                           return trigger && profile.sections.IsUnlocked(section) &&
                                  !profile.sections.IsDiscovered(section) &&
                                  (section != GameSection::Badges || profile.badges.CountUnlocked() > 0) &&
                                  CommandSequenceStarter::TryStart(*trigger);
                       });
}

bool MainMenuScreen::FollowLink()
{
    bool& isFollowed = OpenedUrl::GetInstance().isFollowed;
    const AsciiString& url = OpenedUrl::GetInstance().GetLast();
    if (!isFollowed && url.View().find(EventLink) != url.View().npos && GetProfile()->seasons.GetCurrent())
    {
        isFollowed = true;
        OpenCurrentEvent();
        return true;
    }
    for (const ChallengeLink& link : ChallengeLinks)
    {
        if (isFollowed || url != link.url)
            continue;
        isFollowed = true;
        if (!link.isOpen(*GetProfile()))
        {
            ShowInfo(GetGameText("LOCKED"), GetGameText(link.lockedMessage, "You need to unlock Boss Rush Mode!"),
                     "OK_BTN");
            return true;
        }
        Screens().Open(CanvasGameModes, GameModesRequest{link.lobby});
        return true;
    }
    return false;
}
}
