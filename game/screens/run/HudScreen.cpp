#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/screens/base/GameScreenManager.h"

// The display of a run. A touch anywhere is the jetpack's button.
namespace Tavrel
{
namespace
{
class HudScreen final : public ScreenBase
{
public:
    HudScreen() : ScreenBase(HudGame) {}

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        SubscribeTouches("touch_area", true);
    }
    void OnExitRunning() override { GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, false); }
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.kind == ScreenEvent::Kind::Touch && event.phase != ScreenEvent::Phase::Moved)
            GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, event.phase == ScreenEvent::Phase::Down);
    }
    void OnBack() override { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Quit); }
};

const RegisterScreen<HudScreen> registration(HudGame);
}
}
