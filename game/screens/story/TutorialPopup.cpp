/*
 * Runs two pages in turn and then goes back to the settings. OnEvent moves on when a page ends or
 * is skipped; after the second, OnUpdateRunning waits until finishedTime reaches LastLook, sets
 * isDone and leaves. OnBack leaves directly and doesn't set isDone.
 */
#include "game/screens/story/TutorialPopup.h"

#include "game/gameplay/sound/GameSoundManager.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/SettingsPopup.h"

namespace Tavrel
{
namespace
{
const RegisterScreen<TutorialPopup> registration(PopupInfoTutorial);

constexpr float LastLook = 1; // seconds to look at the second page, if it ended by itself

bool isDone = false;
}

bool TutorialPopup::IsDone() { return isDone; }

void TutorialPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    isSecondPage = isFinished = false;
    finishedTime = 0;
    layout.FireTrigger("tuto_01_start");
}

void TutorialPopup::OnEvent(const ScreenEvent& event)
{
    const bool isSkipped = event.Is("skip_pressed");
    // Only the end of the current page counts, so a late tuto_01_end can't finish the second page.
    if (isFinished || (!isSkipped && !event.Is(isSecondPage ? "tuto_02_end" : "tuto_01_end")))
        return;
    if (!std::exchange(isSecondPage, true))
        return layout.FireTrigger("tuto_02_start");
    isFinished = true;
    // Starting at LastLook makes the next update leave without a wait.
    finishedTime = isSkipped ? LastLook : 0; // the player has seen enough
}

void TutorialPopup::OnUpdateRunning(float seconds, float)
{
    if (!isFinished)
        return;
    if (finishedTime >= LastLook)
    {
        isDone = true;
        isFinished = false;
        Leave();
    }
    finishedTime += seconds;
}

void TutorialPopup::OnBack()
{
    GameSoundManager::GetInstance()->PlaySound("uiBack");
    Leave();
}

void TutorialPopup::Leave()
{
    // OnBack and the update can both get here, but the settings must open only once.
    if (!LockTriggers())
        return; // leaving already
    GameScreenManager& screens = GameScreenManager::GetInstance();
    screens.LeaveCanvas();
    screens.Open(PopupSettings, SettingsRequest{.isAfterControls = true});
}
}
