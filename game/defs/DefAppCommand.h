#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/Reward.h"

namespace Tavrel
{
// One step of a scripted sequence, such as the introduction for new players. Each type uses some of the fields.
class DefAppCommand : public DefRecord
{
public:
    enum class Type
    {
        None = -1,
        Wait,
        OpenCanvas,
        CloseCanvas,
        WaitCanvasOpened,
        WaitCanvasClosed,
        PlayDialogue,
        ShowHint,
        HideHint,
        OnboardingFinished,
        UnlockSection,
        SetJetpack,
        FireTrigger,
        WaitEvent,
        ClaimMission,
        PlaySoundCue,
        QueueWave,
        StartRun,
        EndRun,
        OpenMainMenu,
        SetHeroShootMode,
        SetHeroVelocity,
        ResetWaves,
        GiveReward,
        GiveGacha,
        ForceUpgrades,
        MessageSequence,
        IgnoreKudos,
        IgnoreXpMeta,
        IgnoreResultsAd,
        SetReviveFree,
        SetResultsAction,
        HidePauseButton,
        SendAnalytics,
        StartFactoryEvent,
        RefreshMainMenu,
        UnlockMissions,
        PauseMissionRecap,
        ForceMission
    };
    enum class EndReason
    {
        Win,
        Die,
        Quit
    };
    enum class ShootMode
    {
        Default,
        Never,
        Always
    };
    enum class MessageMode
    {
        Play,
        Stop
    };
    enum class ResultsAction
    {
        AutoOff,
        WaitNextStep,
        Continue
    };
    struct GachaCard
    {
        void Bind(JsonSerializer& json);

        DefRef<DefPowerup> powerup;
        int amount = 1;
    };

    void Bind(JsonSerializer& json) override;

    Type type = Type::None;
    bool flag = false; // for types that switch something on or off

    // Screens
    float time = 0; // seconds
    AsciiString canvas;
    AsciiString trigger;
    DefRef<DefDialogue> dialogue;
    DefRef<DefUIFX> hint;
    int hintVariant = 0;
    bool isSkippedWithController = false;
    DefRef<DefSoundCue> soundCue;
    MessageMode messageMode = MessageMode::Play;
    AsciiString label; // key in the text tables
    bool hasCounter = false;
    int maxValue = 1;
    ResultsAction resultsAction = ResultsAction::AutoOff;

    // Runs
    DefRef<DefWave> wave;
    WavesType sectionType = WavesType::Dodge;
    bool clearsQueue = false;
    DefRef<DefGameMode> gameMode;
    DefRef<DefLab> lab;
    EndReason endReason = EndReason::Win;
    ShootMode shootMode = ShootMode::Default;
    float velocity = 0;
    std::array<DefRef<DefUpgrade>, 3> upgrades;

    // The player's possessions
    DefRef<DefJetpack> jetpack;
    AsciiString section;
    int missionSlot = 0;
    DefRef<DefMission> mission;
    RewardType rewardType = RewardType::Gold;
    AsciiString rewardValue;
    int gachaCoins = 0;
    std::vector<GachaCard> gachaCards;
    AsciiString analyticName;
    AsciiString factoryEvent;
};

class DefAppCommandSeq : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override { commands.Bind(json, "commands"); }

    DefList<DefAppCommand> commands;
};

// Decides when a sequence starts. It can also be a checkpoint, which the player passes only once.
class DefSeqTrigger : public DefRecord
{
public:
    enum class CheckpointType
    {
        None,
        AtStart,
        AtEnd
    };
    struct Condition
    {
        enum class Type
        {
            CheckpointAchieved,
            CheckpointUnachieved
        };
        void Bind(JsonSerializer& json);

        Type type = Type::CheckpointAchieved;
        DefRef<DefSeqTrigger> checkpoint;
    };

    void Bind(JsonSerializer& json) override;

    DefRef<DefAppCommandSeq> sequence;
    CheckpointType checkpointType = CheckpointType::None;
    bool isCheckpointStart = false; // the next start of the game continues here
    int mergePriority = 0;          // when saves are merged, the higher one wins
    DefRef<DefSeqTrigger> next;
    std::vector<Condition> startConditions;
};

class DefSeqTriggersList : public DefList<DefSeqTrigger>
{
public:
    DefRef<DefSeqTrigger> appStart; // starts the game; without it nothing follows the title
    DefRef<DefSeqTrigger> testLoop;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefSeqTrigger>
{
    using Type = DefSeqTriggersList;
};
}
