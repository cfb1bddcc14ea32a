#pragma once

#include "game/screens/CanvasManager.h"

namespace Tavrel
{
// The canvas manager with what is particular to this game: which class each screen has, where the way back ends, and
// how the bar on top looks for each screen.
class GameScreenManager final : public CanvasManager
{
public:
    static GameScreenManager& GetInstance() { return static_cast<GameScreenManager&>(CanvasManager::GetInstance()); }

    void Start() { Open(CanvasIntro); }
    bool IsIdleAtHome() const { return IsOpenOrPending(CanvasMain) && !HasOpen(ScreenKind::Popup); }

protected:
    std::unique_ptr<ScreenBase> CreateScreen(ScreenId id) override;
    bool IsKeptInHistory(ScreenId id) const override;
    ScreenId GetHomeScreen() const override { return CanvasMain; }
};

// A screen's class enters itself here, beside its own code:
//
//     const RegisterScreen<IntroScreen> registration(CanvasIntro);
template <typename T>
struct RegisterScreen
{
    explicit RegisterScreen(ScreenId id);
};

void AddScreenClass(ScreenId id, std::unique_ptr<ScreenBase> (*create)());

template <typename T>
RegisterScreen<T>::RegisterScreen(ScreenId id)
{
    AddScreenClass(id, []() -> std::unique_ptr<ScreenBase> { return std::make_unique<T>(); });
}
}
