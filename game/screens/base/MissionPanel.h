#pragma once

#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// A strip over everything that comes and goes by itself: it tells which missions a run begins with, how they get on,
// and short remarks of the menus.
class MissionPanel final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void PlayMessage(const AsciiString& text); // in place of the last one

    // A run begins with a recap of its missions, as soon as its own first message is over. Scripts can hold it; it then
    // ends with the mission that it shows.
    void StartRecap() { isRecapAwaited = false; }
    void SetPaused(bool newIsPaused);

    void OnBack() override;

private:
    enum class Phase
    {
        Idle,
        Arriving,
        Filling,
        Filled,
        Presenting, // in the recap alone
        Leaving
    };
    struct Bar
    {
        float start = 0;
        float shown = 0;
        float end = 0;
        float target = 0;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void Reset();
    void Enter(Phase newPhase);
    void Leave();
    void UpdateRecap(float seconds);
    void PresentNext();
    void UpdateProgress(float seconds);
    void ShowChangedMission();

    void TakeBar(int slot);
    void AppearWith(int slot);
    void ShowMission(int slot);
    void ShowBar();

    Phase phase = Phase::Idle;
    float phaseTime = 0;
    bool isStripShown = false; // also between two missions
    Bar bar;
    bool isInRun = false;
    bool isRecap = false; // else it tells of progress
    bool isRecapAwaited = true;
    float recapDelay = 0;
    int nextSlot = 0; // of the recap
    bool isFirst = true;
    bool isPaused = false;
    bool endsAfterFirst = false;
    float touchHeight = 1;                     // of the last finger, in parts of the screen
    const ScreenBase* messageCanvas = nullptr; // on which the message is shown
};
}
