/*
 * Fills the profile popup from the player's profile. Two tables pair layout elements with
 * functions that read a number or a share, and two loops write them out. Everything is filled on
 * entry; later updates rewrite only the experience, when it has changed, and a change of language
 * rewrites the texts. The buttons lead to the popups for name and avatar, or to the experience
 * road.
 */
#include "game/screens/profile/ProfileScreen.h"

#include "game/defs/DefBossRush.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/GameScreenManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<ProfileScreen> registration(PopupProfile);

// What the player has done; each number has its own element
struct Count
{
    const char* element;
    // A plain function pointer, so the lambdas in the table can't capture anything and must take
    // all they need from the profile.
    int (*read)(const PlayerProfile& profile);
};
constexpr Count Counts[] = {
    {"runs", [](const PlayerProfile& profile) { return profile.statistics.playedRaces; }},
    {"arcade_runs", [](const PlayerProfile& profile) { return profile.arcade.GetTotalPlays(); }},
    {"endless_plays", [](const PlayerProfile& profile) { return profile.endless.played; }},
    {"missions", [](const PlayerProfile& profile) { return profile.missions.totalCompleted; }},
    {"powerups_used", [](const PlayerProfile& profile) { return profile.statistics.powerupsUsed; }},
    {"wow_used", [](const PlayerProfile& profile) { return profile.statistics.wowsUsed; }},
    {"catastrophes", [](const PlayerProfile& profile) { return profile.factory.events.timesDone; }},
};

// How much he has collected; the layout also has a bar for each
struct Part
{
    // May be greater than the total, depending on how a collection counts. ShowCollections caps it
    // before anything is shown.
    int owned = 0;
    int total = 0;
};
struct Collection
{
    const char* element;
    Part (*count)(const PlayerProfile& profile);
};

// Only skins that players have to earn count.
template <typename Skin>
Part CountSkins(const PlayerProfile& profile)
{
    Part part;
    for (const Skin& skin : GetDefs<Skin>())
    {
        if (skin.isUnlockedByDefault)
            continue;
        // Release counts only for the total, and unlocking only for the owned ones. With three
        // released skins and an unreleased one, all unlocked, this gives 4 of 3, which is shown as
        // 3/3.
        part.total += skin.isReleased;
        part.owned += profile.wardrobe.IsUnlocked(&skin);
    }
    return part;
}

Part CountAvatars(const PlayerProfile& profile)
{
    Part part;
    for (const DefAvatar& avatar : GetDefs<DefAvatar>())
    {
        const bool isOwned = profile.identity.avatars.IsUnlocked(&avatar);
        part.owned += isOwned;
        // A hidden avatar joins the total once it is owned, so the total can't give away that
        // there are more. With ten visible avatars and two hidden ones, one of them owned, the
        // total is 11. Owned can't exceed total here.
        part.total += isOwned || !avatar.isHiddenUntilOwned;
    }
    return part;
}

Part CountStickers(const PlayerProfile& profile)
{
    Part part;
    for (const DefAlbum& album : GetDefs<DefAlbum>())
    {
        const AlbumCount count = profile.album.Count(album);
        part.owned += count.unlocked;
        part.total += count.total;
    }
    return part;
}

Part CountChallenges(const PlayerProfile& profile)
{
    Part part{profile.challenges.CountCompleted(), 0};
    // Sets that are switched off add nothing to the total, while the completed challenges come
    // from the profile as one number.
    for (const DefChallengeSet& set : GetDefs<DefChallengeSet>())
        part.total += set.isEnabled ? int(DefChallengeSet::ChallengesPerSet) : 0;
    return part;
}

// Each name is used twice: as it stands for the text, and with "_fill" added for the bar. A new
// entry needs both elements in the layout.
constexpr Collection Collections[] = {
    {"powerups_unlocked",
     [](const PlayerProfile& profile) {
         return Part{profile.powerups.CountUnlocked(), int(GetMetaTables()->powerups.size())};
     }},
    {"wow_unlocked",
     [](const PlayerProfile& profile) {
         return Part{profile.wowMoments.CountUnlocked(), int(GetMetaTables()->wowMoments.size())};
     }},
    {"hero_skins", [](const PlayerProfile& profile) { return CountSkins<DefHeroSkin>(profile); }},
    {"jetpack_skins", [](const PlayerProfile& profile) { return CountSkins<DefJetpackSkin>(profile); }},
    {"badges",
     [](const PlayerProfile& profile) {
         return Part{profile.badges.CountUnlocked(), int(GetMetaTables()->badges.size())};
     }},
    {"avatars", CountAvatars},
    {"stickers", CountStickers},
    {"completed_challenges", CountChallenges},
    {"br_progress",
     [](const PlayerProfile& profile) {
         // The best score is set against the number of bosses, so the bar is full once the score
         // reaches that number.
         return Part{profile.bossRush.bestScore, int(GetDefs<DefBossRushBoss>().GetCount())};
     }},
};
}

void ProfileScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    RefreshNameAndAvatar();
    ShowPrestige(layout, *GetProfile());
    ShowExperience();
    ShowCounts();
    ShowCollections();
}

// New experience may still be running into the bar.
void ProfileScreen::OnUpdateRunning(float, float)
{
    // Must read the experience with the same argument as ShowExperience, which stores it in
    // shownXp. Otherwise the two could differ for good and the bar would be rewritten on every
    // update.
    if (GetProfile()->experience.Get(true) != shownXp)
        ShowExperience();
}

void ProfileScreen::OnLanguageChanged()
{
    // The collections are left out because they consist of digits and a slash. The counts are
    // written again for the sake of the sector's name, which ShowCounts also sets.
    RefreshNameAndAvatar();
    ShowExperience();
    ShowCounts();
}

void ProfileScreen::RefreshNameAndAvatar()
{
    layout["user_name"].SetText(GetPlayerName(*GetProfile()));
    // Without an avatar the picture stays as it is.
    if (const DefAvatar* avatar = GetProfile()->identity.GetAvatar())
        layout["avatar_icon"].SetPicture(avatar->icon);
}

void ProfileScreen::ShowExperience()
{
    shownXp = GetProfile()->experience.Get(true);
    const int level = ShowXpBar(*GetProfile());
    // The table's size is the highest level. With 50 entries, level 49 announces 50, and level 50
    // shows "MAX".
    const bool hasNext = level < int(GetMetaTables()->xpLevels.size());
    layout["next_level_value"].SetText(hasNext ? Format("{0}", level + 1) : AsciiString("MAX"));
    const AsciiString reward = ShowXpReward(*GetProfile(), level);
    // An empty reward text means there is nothing to name, so the general wording is used instead.
    layout["next_reward"].SetText(reward.IsEmpty() ? GetGameText("NEXT_REWARD")
                                                   : Format(GetGameText("NEXT_REWARD_NAMED"), reward));
}

void ProfileScreen::ShowCounts()
{
    const PlayerProfile& profile = *GetProfile();
    for (const Count& count : Counts)
        layout[count.element].SetText(Format("{0}", count.read(profile)));
    const DefLabsList& labs = GetDefs<DefLab>();
    // The index is held at the last story lab: with 8 labs, an index of 8 still reads lab 7. If no
    // lab is found, the old text stays.
    if (const DefLab* lab = labs.GetStoryLab(std::min(profile.story.labIndex, labs.GetStoryLabCount() - 1)))
        layout["sector_name"].SetText(lab->name);
}

void ProfileScreen::ShowCollections()
{
    for (const Collection& collection : Collections)
    {
        const Part part = collection.count(*GetProfile());
        // From here on the share lies between nothing and all, so neither the text nor the bar can
        // run past its end.
        const int owned = std::min(part.owned, part.total);
        layout[collection.element].SetText(Format("{0}/{1}", owned, part.total));
        // The animation's time is the share itself: 5 of 20 gives 0.25. An empty collection is
        // divided by 1 instead of 0 and leaves the bar at 0.
        layout[Format("{0}_fill", collection.element)].SetAnimationTime("fill",
                                                                        float(owned) / float(std::max(part.total, 1)));
    }
}

void ProfileScreen::OnEvent(const ScreenEvent& event)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // The popups for name and avatar open while this one stays, so that the name popup can find it
    // and refresh it. The experience road replaces it.
    if (event.Is("edit_name_pressed"))
        screens.Open(PopupProfileName);
    else if (event.Is("edit_avatar_pressed"))
        screens.Open(PopupProfileAvatar);
    else if (event.Is("user_progress_pressed"))
    {
        Close();
        screens.Open(CanvasXpRoad);
    }
}
}
