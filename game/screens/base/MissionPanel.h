#pragma once

#include "game/defs/DefBlocks.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// A strip on top of everything that comes and goes by itself: the missions at the start of a run, their progress, and
// short messages in the menus.
class MissionPanel final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void PlayMessage(const AsciiString& text, const Picture& picture); // replaces the last one

    // A run begins with a recap of its missions, once its own first message is over. Scripts can pause it; it then ends
    // after the current mission.
    void StartRecap() { isRecapAwaited = false; }
    void SetPaused(bool newIsPaused);
    bool IsInUpperRow() const;    // the strip covers the middle of the run's upper row
    void SetPale(bool newIsPale); // lets the hero be seen behind the strip

    void OnBack() override;

private:
    enum class Phase
    {
        Idle,
        Arriving,
        Filling,
        Filled,
        Presenting, // only in the recap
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

    void ShowMessage();
    void Reset();
    void ChangeRun();
    void Enter(Phase newPhase);
    void HideStrip();
    void Leave();
    void MakeWay();
    void KeepForLater();
    void UpdateRecap(float seconds);
    void PresentNext();
    void UpdateProgress(float seconds);
    void ShowChangedMission();
    void CatchUp();

    void TakeBar(int slot);
    void AppearWith(int slot);
    void ShowMission(int slot);
    void ShowBar();

    Phase phase = Phase::Idle;
    float phaseTime = 0;
    bool isStripShown = false; // stays true between two missions
    bool isOnFloor = false;    // where the strip is
    bool isPale = false;
    Bar bar;
    bool isInRun = false;
    bool isRecap = false; // otherwise it shows progress
    bool isRecapAwaited = true;
    float recapDelay = 0;
    int nextSlot = 0;    // the next mission in the recap
    int changedSlot = 0; // whose progress the strip shows
    bool isFirst = true;
    bool isPaused = false;
    bool endsAfterFirst = false;
    AsciiString message;                       // waits until the popup that sent it has gone
    Picture messagePicture;                    // of what the message names; mostly without a texture
    float touchHeight = 1;                     // height of the last touch: 0 is the top of the display, 1 the bottom
    const ScreenBase* messageScreen = nullptr; // the canvas or popup that the message belongs to, while it's shown
    float messageTime = 0;
};
}
