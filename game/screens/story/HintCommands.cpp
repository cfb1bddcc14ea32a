#include "game/defs/DefDialogue.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "game/screens/story/DialoguePopup.h"
#include "game/screens/story/HintBar.h"

#include <algorithm>

// The commands that talk to the player, show him something, and wait until he has done it.
namespace Tavrel
{
namespace
{
using Step = GameCommandRunner::Step;
using Type = DefAppCommand::Type;

HintBar* GetHints() { return static_cast<HintBar*>(Screens().GetOrCreateScreen(BarEffects)); }

// A popup lies over the canvas that the hint points to: the player closes it first.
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
    if (!Screens().IsOpenOrPending(BarEffects))
        Screens().Open(BarEffects);
    if (step.isFirstFrame)
        return false; // the bar begins with no hint at all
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

// Until a screen tells the game so, as a button does that is pressed; or until the screen is gone, and with it the
// chance. Without a screen, an entity of the run says that the script can go on.
bool WaitEvent(const Step& step)
{
    if (step.command.canvas.IsEmpty())
    {
        GameCommandRunner& scripts = *GameCommandRunner::GetInstance();
        if (step.isFirstFrame)
            scripts.TakeResumed(); // what was said before the script waits isn't meant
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
