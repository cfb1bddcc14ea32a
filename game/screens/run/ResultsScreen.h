#pragma once

#include "game/gameplay/world/RunControl.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// The results of a run. The points count up past the old record towards the goal; then come the earnings, the
// experience and the rewards of new levels. A tap speeds this up. At the end, the player chooses where to go.
class ResultsScreen final : public ScreenBase, public ResultsControl
{
public:
    using ScreenBase::ScreenBase;
    ~ResultsScreen() override;

    // For scripts
    void Continue() override { isContinued = true; }
    void StopAdvancing() override { isAutomatic = false; }
    bool TakeFinishedStep() override { return std::exchange(isStepFinished, false); }

    bool IsCountingPoints() const { return step <= Step::Score; }

private:
    enum class Step
    {
        Arriving,
        Score,
        Earnings,
        Rewards,
        Done
    };
    enum class Kind
    {
        Story,
        Endless,
        Arcade,
        Challenge,
        BossRush
    };
    struct Look;
    static const Look Looks[]; // by Kind

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;
    void OnBack() override; // as OK, or as a tap while it counts

    // At the start
    void Fill();
    void FillEarnings();
    void FillWay();
    void FillMaterials();
    void FillBossRush();
    void FillPlace();
    bool ShowsEvent() const;
    AsciiString FormatScore(int value) const;
    Element GetPanel() const;

    // Steps
    void GoOn();
    void ShowScore();
    void ShowEarnings();
    void UpdateScore(float seconds);
    void FinishScore();
    bool IsRecord() const;
    void ShowMedal(float value);
    void ShowNextMedal();
    void ShowChallengeTime(float part); // of what the player has held out
    void UpdateEarnings(float seconds);
    void UpdateRewards();
    void Finish();
    void StopSounds();

    // Where to go next
    void Leave();
    static int GetPriceOfAnotherRun();
    void TryAgain();
    void Skip();
    void SetHurried(bool isHurried);

    Kind kind = Kind::Story;
    Step step = Step::Arriving;
    float stepTime = 0; // seconds left
    int score = 0;
    int goal = 0;
    int best = 0;
    int previousBest = 0;

    bool isCounting = false;
    bool isCounted = false;
    float countTime = 0;
    int shownScore = -1;
    int medal = -1;
    float earningsTime = -1; // seconds since they started counting up; negative before that
    std::array<int, 4> shownEarnings{};
    int countSound = 0;
    int recordSound = 0;

    bool areRewardsStarted = false;
    bool isAutomatic = true;
    bool isContinued = false;
    bool isStepFinished = false;
};
}
