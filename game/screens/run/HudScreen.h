#pragma once

#include "game/gameplay/world/RunControl.h"
#include "game/screens/base/ScreenBase.h"
#include "game/screens/run/HudControls.h"
#include "game/screens/run/HudPanels.h"

namespace Tavrel
{
class DefControlScheme;
class GameplayWorld;
class JetpackHero;
class RunRevival;

// The display of a run, with its panels and controls. The screen itself does the rest: the pause, questions to the
// player, and the end.
class HudScreen final : public ScreenBase, public HudControl
{
public:
    explicit HudScreen(ScreenId id);
    ~HudScreen() override;

    void OnBack() override; // pauses the run, or resumes it
    void OnLanguageChanged() override;

    // For scripts
    void ShowMessage(const AsciiString& text, bool hasCounter, int counterEnd) override
    {
        panels.ShowMessage(text, hasCounter, counterEnd);
    }
    void AddMessageProgress(int amount) override { panels.AddMessageProgress(amount); }
    void HideMessage() override { panels.HideMessage(); }
    void ShowPauseButton(bool isShown) override;
    void SetReviveFree(bool isFree) override;

    // For the run
    void ShowStart() override;
    void ShowEnd() override { panels.AnnounceEnd(); }
    void Blink() override;
    void ShowEffect(const AsciiString& trigger) override { layout.FireTrigger(trigger); }
    void StartRoulette() override { controls.StartRoulette(GetControlScheme()); }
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
    static const DefControlScheme* GetControlScheme();
    bool IsChoosing() const { return powerupChoice.isOpen || upgradeChoice.isOpen; }
    bool IsAsking() const { return phase == Phase::Down || IsChoosing(); }
    void HearTouch(const ScreenEvent& event); // at once, so that the hero reacts in the same frame
    void ListenForAnswer(float seconds);
    void FollowHand(uint32_t touch, bool isDown, float x, float y);
    static bool IsPointing();  // instead of pressing keys
    bool HasHandMoved() const; // away from where it flew
    bool TakesAnswerAfterFall() const;
    void EndRun(DefAppCommand::EndReason reason);

    // The pause (HudScreenPause.cpp)
    void SetPaused(bool isPaused);
    void PauseByItself();
    void EnablePause(bool isEnabled);
    void ShowMissions();
    void UpdatePause(float seconds);
    void AskToLeave();
    void ToggleSound(bool isMusic);
    void ShowSoundSwitches();

    // Choices between three things (HudScreenChoices.cpp)
    struct Choice
    {
        bool isOpen = false;
        float timeLeft = 0;
        float time = 0; // 0: there is no limit
        std::vector<Element> cards{};
        size_t arrived = 0; // they appear one after the other
        float untilNext = 0;
    };
    void UpdateChoice(Choice& choice, const char* bar, float seconds, void (HudScreen::*take)(int));
    void OpenChoice(Choice& choice, const char* kind, float time);
    static void MarkTaken(const Choice& choice, int index);
    void TakePowerup(int index);
    void TakeUpgrade(int index);

    // After the hero's fall (HudScreenRevive.cpp)
    static RunRevival& GetRevival();
    bool IsDown() const;
    void BeginRevive();
    void UpdateRevive();
    void ShowReviveTime();
    void Revive();
    void ShowGems();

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
    Vector2 hand; // the last touch; 0 to 1 across the display
    Vector2 flyingHand;

    bool isPauseEnabled = true;
    bool isPauseChanged = false; // changed in this frame
    float pageDelay = 0;
    bool arePagesHeld = false;

    HudPanels panels;
    HudControls controls;

    Choice powerupChoice;
    Choice upgradeChoice;

    struct Shown
    {
        LastShown<int> reviveSecond;
        LastShown<float> reviveTime;
        LastShown<int> gems;
    } shown;

    struct Clip
    {
        bool isOn = false;
        bool isOver = false;
        float lessonDelay = 0;
    } clip;
};
}
