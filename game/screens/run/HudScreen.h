#pragma once

#include "game/gameplay/world/RunControl.h"
#include "game/screens/base/ScreenBase.h"
#include "game/screens/run/HudValue.h"

namespace Tavrel
{
class DefEvent;
class DefGameMode;
class DefPowerup;
class GameEntity;
class GameplayWorld;
class JetpackHero;
struct Picture;

// The display of a run: health, points and whatever else the mode counts, the controls on the screen, the pause, and
// questions to the player. It reads the run in every frame and passes changes on to its layout.
class HudScreen final : public ScreenBase, public HudControl
{
public:
    explicit HudScreen(ScreenId id);
    ~HudScreen() override;

    void OnBack() override; // pauses the run, or resumes it
    void OnLanguageChanged() override;

    // For scripts
    void ShowMessage(const AsciiString& text, bool hasCounter, int counterEnd) override;
    void AddMessageProgress(int amount) override;
    void HideMessage() override;
    void ShowPauseButton(bool isShown) override;
    void SetReviveFree(bool isFree) override { isReviveFree = isFree; }

    // For the run
    void ShowStart() override;
    void ShowEnd() override;
    void Blink() override;
    void ShowEffect(const AsciiString& trigger) override { layout.FireTrigger(trigger); }
    void StartRoulette() override;
    void AskForPowerup() override;
    void AskForUpgrade() override;
    void ShowDialogue(const DefDialogue& dialogue) override;
    bool IsDialogueShown() const override;
    bool HasPanel() const override;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    static GameplayWorld* GetWorld();
    static JetpackHero* GetHero();
    void SetPanel(LastTold<bool>& told, bool isOn, const char* on, const char* off);
    static void ShowPicture(const Element& element, const Picture& picture);
    bool IsAsking() const { return phase == Phase::Down || powerupChoice.isOpen || upgradeChoice.isOpen; }
    void ListenForAnswer(float seconds);
    void EndRun(DefAppCommand::EndReason reason);
    void EndFinishedRun(GameplayWorld& world);

    // The pause (HudScreenPause.cpp)
    void SetPaused(bool isPaused);
    void PauseByItself();
    void EnablePause(bool isEnabled);
    void ShowMissions();
    void UpdatePause(float seconds);
    void AskToLeave();
    void TakeLeave();
    void ToggleSound(bool isMusic);
    void ShowSoundSwitches();

    // Numbers (HudScreenValues.cpp)
    void UpdateValues(GameplayWorld& world, float seconds);
    void ShowHealth(GameplayWorld& world, float seconds);
    void ShowPoints(GameplayWorld& world);
    void ShowRide(GameplayWorld& world);
    void ShowPowerup(GameplayWorld& world);
    void ShowTaken(const AsciiString& name, const Picture& icon); // disappears by itself
    void ShowBoss(GameplayWorld& world, float seconds);
    static bool HasBossBar(GameplayWorld& world);
    void ShowMiddle(GameplayWorld& world);
    void WarnOfBoss(const DefLab& lab);
    void ShowAnnouncements(float seconds);

    // Parts for the modes (HudScreenModes.cpp)
    void ShowHeads(GameplayWorld& world);
    void ShowMode(GameplayWorld& world);
    void ShowLives(int lives, int most);
    void ShowGameMode(GameplayWorld& world, const DefGameMode& mode);
    void ShowTimer(GameplayWorld& world, const DefGameMode& mode);
    void ShowBossRush(GameplayWorld& world);
    void ShowDefeatedBoss(int defeated);
    void ShowEndless(GameplayWorld& world);
    void ShowEvent(GameplayWorld& world);

    // Choices between three things (HudScreenChoices.cpp)
    struct Choice
    {
        bool isOpen = false;
        float timeLeft = 0;
        float time = 0; // 0: there is no limit
    };
    void UpdateChoice(Choice& choice, const char* bar, float seconds, void (HudScreen::*take)(int));
    void OpenChoice(Choice& choice, const char* kind, float time);
    void TakePowerup(int index);
    void TakeUpgrade(int index);
    void StepRoulette();

    // After the hero's fall (HudScreenRevive.cpp)
    bool MayRevive() const;
    int GetRevivePrice() const;
    void BeginRevive();
    void UpdateRevive(float seconds);
    void Revive();
    void EndRevive();
    void ShowGems();

    // Controls on the screen (HudScreenControls.cpp)
    void ReleaseControls();
    void HearTouch(const ScreenEvent& event); // called at once, not with the other events
    void OnTouch(const ScreenEvent& event);
    void UpdateControls();
    void UpdateButtons(const JetpackHero& hero);
    void ShowPendingPowerup(GameplayWorld& world);
    void UpdateStick(JetpackHero& hero);
    bool HoldStick(const ScreenEvent& event);
    void MoveStick(Vector2 point);

    // The clip: a run without menus (HudScreenClip.cpp)
    void BeginClip();
    void StartClipRun();
    void UpdateClip(float seconds);
    void ShowClipEnd();
    void RetryClip();

    enum class Phase
    {
        Flying,
        Down // asking whether the player wants to continue
    };
    Phase phase = Phase::Flying;
    bool isRunEnded = false;
    bool isRunLeft = false; // the player went from the pause to another canvas and will come back

    float questionTime = 0; // seconds since the player was asked something
    bool takesAnswer = false;

    bool isPauseEnabled = true;
    bool isPauseChanged = false; // changed in this frame
    bool isLeaveAsked = false;
    float pageDelay = 0;
    bool arePagesHeld = false;

    struct Values
    {
        HudValue health = HudValue::WithDuration(0.2, 0.2);
        HudValue timePoints = HudValue::WithDuration(5, 1); // rises steadily, although waves pay in bursts
        HudValue killPoints = HudValue::WithDuration(0, 0);
        HudValue coins = HudValue::WithRate(200);
        HudValue stickers = HudValue::WithRate(200);
        HudValue boss = HudValue::WithDuration(0.2, 0.2);
        HudValue message = HudValue::WithRate(200);
        HudTrail healthTrail;
        HudTrail bossTrail;
        bool wasHeroDown = true; // true at the start, so that the first values appear at once
    } values;

    enum class MiddleLook // of the upper row
    {
        Full,
        Pale, // the hero is behind it
        Gone  // the missions' strip is in its place
    };
    MiddleLook middle = MiddleLook::Full;
    bool isHeroBehind = false; // the middle of the upper row, or the missions' strip there

    // What the layout currently shows
    struct Shown
    {
        LastTold<float> health;
        LastTold<float> healthTrail;
        LastTold<bool> isHealthLow;
        LastTold<int> points;
        LastTold<float> way;
        LastTold<bool> isBossNear;
        LastTold<float> miniboss;
        LastTold<int> coins;
        LastTold<int> stickers;
        LastTold<bool> ride;
        LastTold<float> rideTime;
        LastTold<bool> healthBar;
        LastTold<const DefPowerup*> powerup;
        LastTold<float> powerupTime;
        LastTold<bool> isPowerupEnding;
        LastTold<bool> boss;
        LastTold<AsciiString> bossFace;
        LastTold<bool> bossWarning;
        LastTold<float> bossHealth;
        LastTold<float> bossTrail;
        LastTold<bool> pointsInfo;
        LastTold<int> message;

        LastTold<bool> mode;
        std::array<LastTold<bool>, 5> hearts;
        std::array<LastTold<int>, 3> counters;
        LastTold<int> score;
        LastTold<bool> timer;
        LastTold<int> time;
        LastTold<bool> isTimeShort;
        LastTold<int> defeated;
        LastTold<bool> endless;
        LastTold<bool> endlessBoss;
        LastTold<bool> record;
        LastTold<const DefEvent*> event;
        LastTold<int> eventValue;

        LastTold<bool> boostButton;
        LastTold<bool> shootButton;
        LastTold<bool> powerupButton;
        LastTold<const DefPowerup*> pendingPowerup;
        LastTold<bool> stick;
        LastTold<Vector2> stickBase;
        LastTold<Vector2> stickHead;
        LastTold<bool> boostPressed;
        LastTold<bool> shootPressed;

        LastTold<int> reviveSecond;
        LastTold<float> reviveTime;
        LastTold<int> gems;
    } shown;

    int messageValue = 0;
    int messageEnd = 0;
    float startDelay = 0; // until the run's first message; 0 if there is none
    float endDelay = 0;
    float shownExtraTime = 0;
    bool isTimeAdded = false; // its animation is playing

    Choice powerupChoice;
    Choice upgradeChoice;
    int rouletteSteps = 0;

    bool isReviveFree = false; // set by scripts, for future offers
    bool isOfferFree = false;  // the current offer
    bool isRevivePaid = false;
    float reviveTime = 0;
    int revivesUsed = 0;

    struct Controls
    {
        bool isBoostHeld = false;
        uint32_t boostTouch = 0;
        Vector2 boostPoint; // from 0 to 1 across the display
        bool isShootHeld = false;
        uint32_t shootTouch = 0;
        bool isStickHeld = false;
        uint32_t stickTouch = 0;
        Vector2 stickBase; // in units of the screen
        Vector2 stickHead;
    } controls;

    struct Clip
    {
        bool isOn = false;
        bool isStartAwaited = false; // waiting for the first touch
        bool isOver = false;
        float lessonDelay = 0;
    } clip;
};
}
