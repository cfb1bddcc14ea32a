#include "engine/ui/input/InputManager.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "game/screens/story/DialoguePopup.h"
#include "game/screens/story/HintBar.h"

#include <algorithm>

// Commands that talk to the player, show him something and wait until he has done it
namespace Tavrel
{
namespace
{
using Step = GameCommandRunner::Step;
using Type = DefAppCommand::Type;

HintBar* GetHints() { return static_cast<HintBar*>(Screens().GetOrCreateScreen(BarEffects)); }

// Hints point to the canvas, so the player has to close popups first.
bool IsCovered(const DefUIFX& hint)
{
    const ScreenId screen = FindScreenId(hint.shadow.place.screen);
    return screen != NoScreen && GetScreenKind(screen) == ScreenKind::Canvas && Screens().HasOpen(ScreenKind::Popup);
}

bool PlayDialogue(const Step& step)
{
    if (!step.command.dialogue)
        return true;
    if (step.isFirstFrame)
        DialoguePopup::Play(*step.command.dialogue);
    return !Screens().IsOpenOrPending(PopupDialogue);
}

bool ShowHint(const Step& step)
{
    if (step.command.isSkippedWithController && InputManager::GetInstance().IsControllerActive())
        return true; // there's nothing to touch
    if (!Screens().IsOpenOrPending(BarEffects))
        Screens().Open(BarEffects);
    if (step.isFirstFrame)
        return false; // at the start, the bar has no hint
    if (step.command.hint && IsCovered(*step.command.hint))
        return false;
    if (HintBar* hints = GetHints(); hints && step.command.hint)
        hints->ShowHint(*step.command.hint, step.command.hintVariant);
    return true;
}

bool HideHint(const Step&)
{
    if (HintBar* hints = GetHints())
        hints->HideHint();
    return true;
}

// Waits for an event of a screen, such as a pressed button. If the screen closes, the script goes on. Without a screen,
// it waits for a signal from the run.
bool WaitEvent(const Step& step)
{
    if (step.command.canvas.IsEmpty())
    {
        GameCommandRunner& scripts = *GameCommandRunner::GetInstance();
        if (step.isFirstFrame)
            scripts.TakeResumed(); // ignore earlier signals
        return scripts.TakeResumed();
    }
    const ScreenId screen = FindScreenId(step.command.canvas);
    if (screen == NoScreen || (!step.isFirstFrame && !Screens().IsOpenOrPending(screen)))
        return true;
    const auto& events = ScreenFlow::GetInstance().GetEvents(screen);
    return std::any_of(events.begin(), events.end(),
                       [&](const ScreenEvent& event)
                       { return event.kind == ScreenEvent::Kind::Trigger && event.name == step.command.trigger; });
}

const RegisterCommand commands[] = {
    {Type::PlayDialogue, PlayDialogue},
    {Type::ShowHint, ShowHint},
    {Type::HideHint, HideHint},
    {Type::WaitEvent, WaitEvent},
};
}
}
