/*
 * Offers the player more rewards for watching a video, once a run is over. The offer is worked out
 * once on entry and kept, because closing it clears the pending amounts it may come from. The
 * stage then decides what each update does: count down, wait for an ad by polling the shared ad
 * state, show level rewards or leave. A refusal may still bring an interstitial, and each path
 * ends in Leave, which picks the next screen.
 */
#include "engine/platform/ios/AppEventHub.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/AdState.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Advertising.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/modes/MapScreen.h"
#include "game/services/AnalyticsRecorder.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
// After a run: an offer to watch a video for more rewards. If the player doesn't choose in time, the answer is no.
class AdResultsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    // Interrupted is entered from Decline, when the player has refused and an interstitial is due.
    // It waits for that ad to end or fail, and then leaves without a reward.
    enum class Stage
    {
        Choosing,
        Watching,
        Interrupted, // the video ended early, so there's no reward
        Rewarded,
        Leaving
    };
    struct Offer
    {
        int coins = 0;
        int gems = 0;
        int xp = 0;
        int energy = 0;
        std::array<int, 6> materials{};
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    static Offer GetOffer();
    void ShowOffer();
    void ShowMaterials();
    void CountDown(float seconds);
    void Watch();
    void CountDecision(bool isAccepted) const;
    void Decline();
    void GiveRewards();
    void CloseOffer(Stage next);
    void ShowNextLevel(float seconds);
    void Leave();

    Stage stage = Stage::Leaving;
    Offer offer;
    // Counts down twice: first the time left to choose, later the pause before the next level's
    // rewards.
    float time = 0;
    // No countdown can show -1, so the first number is always written.
    int shownSeconds = -1;
};

const RegisterScreen<AdResultsScreen> registration(CanvasAdResults);

constexpr float TimeToChoose = 10;
constexpr float TimeBetweenLevels = 0.5f;
constexpr auto Placement = InterstitialPlacement::EndGame;

// Without a game mode it was a story run.
bool IsGameMode() { return RunResults::GetInstance().gameMode.Get() != nullptr; }

void AdResultsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // A skipped ad leaves an offer of zeros, which ShowOffer hides, and the first update leaves
    // the screen.
    offer = RunResults::GetInstance().isAdSkipped ? Offer() : GetOffer();
    stage = RunResults::GetInstance().isAdSkipped ? Stage::Leaving : Stage::Choosing;
    time = TimeToChoose;
    shownSeconds = -1;
    ShowOffer();
    // Comes after GetOffer, so this offer still uses the current set and the next one gets the
    // following set. It moves on whether or not the video is watched.
    if (stage == Stage::Choosing && !IsGameMode() && GameProperties::Get().adMode == AdMode::Sequence)
        GetProfile()->advertising.NextSet();
}

AdResultsScreen::Offer AdResultsScreen::GetOffer()
{
    const PlayerProfile& profile = *GetProfile();
    const MetaTables& tables = *GetMetaTables();
    if (IsGameMode())
    {
        const RunResults& results = RunResults::GetInstance();
        const int factor = tables.arcadeRewardMultiplier;
        // In a game mode the video pays the run's own earnings times the factor: 50 coins with a
        // factor of 2 make 100. Energy isn't earned there and stays 0.
        Offer offer{results.coins * factor, results.gems * factor, results.xp * factor, 0, results.materials};
        for (int& amount : offer.materials)
            amount *= factor;
        return offer;
    }
    // An empty sequence must not get past this test, since its size is the divisor below.
    if (GameProperties::Get().adMode == AdMode::Sequence && !tables.adSequence.empty())
    {
        // The count of sets goes on growing while the sequence repeats: with 5 entries, set 7 uses
        // entry 2. The entry is itself an index into adSets.
        const size_t place = size_t(profile.advertising.GetSet()) % tables.adSequence.size();
        const auto& [coins, gems, xp, energy] = tables.adSets[tables.adSequence[place]].values;
        return {coins, gems, xp, energy, {}};
    }
    return {profile.wallet.RollPendingReward(Currency::Coins, true),
            profile.wallet.RollPendingReward(Currency::HC, true),
            profile.wallet.RollPendingReward(Currency::XP, true),
            0,
            {}};
}

void AdResultsScreen::ShowOffer()
{
    const std::pair<const char*, int> amounts[] = {
        {"ad_coins", offer.coins}, {"ad_gems", offer.gems}, {"ad_xp", offer.xp}, {"ad_energy", offer.energy}};
    for (const auto& [name, amount] : amounts)
    {
        // One name serves for the triggers and the value: "ad_coins" gives "enable_ad_coins" and
        // "ad_coins_value".
        layout.FireTrigger(Format(amount > 0 ? "enable_{0}" : "disable_{0}", name));
        layout[Format("{0}_value", name)].SetText(Format("+{0}", FormatThousands(amount)));
    }
    ShowMaterials();
}

void AdResultsScreen::ShowMaterials()
{
    const bool hasMaterials = std::any_of(offer.materials.begin(), offer.materials.end(), [](int n) { return n > 0; });
    layout.FireTrigger(hasMaterials ? "show_materials" : "hide_materials");
    for (size_t i = 0; i < offer.materials.size(); ++i)
    {
        // The layout counts materials from 1, the array from 0.
        const Element element = layout[Format("material_{0}", i + 1)];
        element.FireTrigger(offer.materials[i] > 0 ? "enable_material" : "disable_material");
        element["value_material"].SetText(Format("×{0}", offer.materials[i]));
        element["icon_material"].SetTexture(Format("icon_material_{0}.tex", i + 1),
                                            "art/textures/velloui/atlas_hero.atlas");
    }
}

void AdResultsScreen::OnUpdateRunning(float seconds, float)
{
    const AdState& ads = *GetAdState();
    const bool isOver = ads.offer == AdState::Offer::Watched || ads.offer == AdState::Offer::Failed;
    switch (stage)
    {
    case Stage::Choosing: return CountDown(seconds);
    case Stage::Watching:
        // Decline is also the way out for a video that failed. It sees from the stage that the
        // player hadn't refused.
        if (isOver)
            ads.offer == AdState::Offer::Watched ? GiveRewards() : Decline();
        return;
    case Stage::Interrupted:
        if (!isOver)
            return;
        // An ad that failed leaves the counter alone, so the interstitial stays due. Both outcomes
        // are reported.
        if (ads.offer == AdState::Offer::Watched)
            GetProfile()->advertising.ResetInterstitialCounter(Placement);
        GetAnalytics().SendInterstitial(Placement, ads.offer == AdState::Offer::Watched);
        return Leave();
    case Stage::Rewarded: return ShowNextLevel(seconds);
    case Stage::Leaving: return Leave();
    }
}

void AdResultsScreen::CountDown(float seconds)
{
    // The time stands still while the app isn't active, so the offer can't run out unseen.
    if (!GetAppEventHub().isActive)
        return;
    // Stops at exactly 0, which the comparison below depends on.
    time = std::max(time - seconds, 0.0f);
    layout["ad_ring"].SetAnimationTime("ad_ring", time);
    // Rounded up, so 9.2 seconds left show as 10, and 0 appears only when the time is over. The
    // text is written only when the number changes.
    if (const int left = int(std::ceil(time)); left != shownSeconds)
    {
        shownSeconds = left;
        layout["ad_time_value"].SetText(Format("{0}", left));
    }
    if (time == 0)
        Decline();
}

void AdResultsScreen::OnEvent(const ScreenEvent& event)
{
    // Only one choice counts. A second press, or one after the time has run out, changes nothing.
    if (stage != Stage::Choosing)
        return;
    if (event.Is("ad_pressed"))
        Watch();
    else if (event.Is("ad_cancel_pressed"))
        Decline();
}

void AdResultsScreen::Watch()
{
    CountDecision(true);
    stage = Stage::Watching;
    GetAdState()->OfferVideo();
}

void AdResultsScreen::CountDecision(bool isAccepted) const
{
    GetAnalytics().SendVideo(
        {.isAccepted = isAccepted, .coins = offer.coins, .xp = offer.xp, .hc = offer.gems, .energy = offer.energy},
        Placement);
}

void AdResultsScreen::Decline()
{
    // Must be read before CloseOffer, which changes the stage.
    const bool hasRefused = stage == Stage::Choosing; // otherwise the video has failed
    if (hasRefused)
        CountDecision(false);
    CloseOffer(Stage::Leaving);
    // After a failed video no interstitial follows, since the player had agreed to watch.
    if (!hasRefused || !GetProfile()->advertising.IsInterstitialDue(Placement))
        return;
    GetAdState()->OfferVideo();
    // Replaces the Leaving that CloseOffer has just set, so that the screen stays until the
    // interstitial is over.
    stage = Stage::Interrupted;
}

void AdResultsScreen::GiveRewards()
{
    PlayerProfile& profile = *GetProfile();
    RewardQueue& queue = *RewardQueue::GetInstance();
    MissionsService::GetInstance()->ReportEvent(MissionType::WatchAds);
    if (GetMetaTables()->resetsInterstitialsAfterAd)
        profile.advertising.ResetAllInterstitialCounters();

    RewardBundle& bundle = queue.AddBundle(RewardSource::AdResults);
    for (const auto& [type, amount] : {std::pair(RewardType::Gold, offer.coins),
                                       {RewardType::HC, offer.gems},
                                       {RewardType::XP, offer.xp},
                                       {RewardType::Energy, offer.energy}})
        if (amount > 0)
        {
            // The level is read before and after the reward. If experience lifts it from 4 to 5,
            // AddLevelRewards gets both numbers and can queue what lies between.
            const int level = profile.experience.GetLevel();
            queue.AddReward(bundle, {type, {}, amount});
            queue.AddLevelRewards(level, profile.experience.GetLevel(), profile.story.GetPrestige());
        }
    for (int i = 0; i < int(offer.materials.size()); ++i)
        if (offer.materials[size_t(i)] > 0)
            profile.materials.Add(i, offer.materials[size_t(i)], EarnReason::AdResults);
    // Comes after the rewards, so that the save it requests is asked for with them in the profile.
    CloseOffer(Stage::Rewarded);

    time = TimeBetweenLevels;
    // Happens when the offer held nothing but materials. The bundle is taken out again so that no
    // empty popup opens.
    if (bundle.rewards.empty())
        queue.Remove(&bundle);
    else
        Screens().Open(PopupReward);
}

// The reward for a video grows with each story run until it is offered. Then it starts from zero, watched or not.
void AdResultsScreen::CloseOffer(Stage next)
{
    PlayerProfile& profile = *GetProfile();
    // In a game mode the offer came from the run's results, so what the story runs have gathered
    // is kept for a later offer.
    if (!IsGameMode())
        for (const Currency currency : {Currency::Coins, Currency::HC, Currency::XP})
            profile.wallet.ClearPending(currency);
    profile.RequestSave();
    layout.FireTrigger("hide_buttons");
    stage = next;
}

// Shows the rewards of each new level.
void AdResultsScreen::ShowNextLevel(float seconds)
{
    // The pause runs only while no reward is on screen, so each popup is followed by the full half
    // second.
    if (Screens().IsOpenOrPending(PopupReward))
        return;
    // Checked before the pause, so the screen leaves at once when no level rewards remain.
    if (RewardQueue::GetInstance()->CountBundles(RewardSource::LevelUp) == 0)
        return Leave();
    time -= seconds;
    if (time > 0)
        return;
    time = TimeBetweenLevels;
    Screens().Open(PopupReward);
}

void AdResultsScreen::Leave()
{
    // Leave is called again on each update in the Leaving stage, so the lock decides whether the
    // move to another screen is made.
    if (!LockTriggers())
        return;
    const RunResults& results = RunResults::GetInstance();
    // News on the map comes first, whatever kind of run it was. Otherwise the player returns to
    // where the run was started: the main screen, the mini events or the arcade.
    if (results.isNextLabUnlocked || results.areAllLabsCompleted)
        return Screens().GoTo(CanvasMap, MapRequest{true, results.areAllLabsCompleted});
    Screens().GoTo(!IsGameMode() ? CanvasMain : results.isMiniEvent ? CanvasMiniEvents : CanvasArcade);
}
}
}
