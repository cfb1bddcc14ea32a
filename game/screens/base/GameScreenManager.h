#pragma once

#include "engine/assets/AssetUse.h"
#include "game/defs/DefBlocks.h"
#include "game/profile/RewardQueue.h"
#include "game/screens/base/CanvasManager.h"
#include "game/screens/scripts/GameCommandRunner.h"

namespace Tavrel
{
void AddScreenClass(ScreenId id, std::unique_ptr<ScreenBase> (*create)(ScreenId id));

// Ties a class to its layout, in the class's own file:
//
//     const RegisterScreen<IntroScreen> registration(CanvasIntro);
template <typename T>
struct RegisterScreen
{
    explicit RegisterScreen(ScreenId newId)
    {
        id = newId;
        AddScreenClass(newId, [](ScreenId own) -> std::unique_ptr<ScreenBase> { return std::make_unique<T>(own); });
    }

    static inline ScreenId id;
};

// The canvas manager with all that is particular to this game: the screens' classes, the main menu, the bar on top. It
// also owns the scripts and the rewards that lead from screen to screen.
class GameScreenManager final : public CanvasManager
{
public:
    static GameScreenManager& GetInstance() { return static_cast<GameScreenManager&>(CanvasManager::GetInstance()); }

    GameScreenManager();
    ~GameScreenManager() override;

    void Start() { Open(CanvasIntro); }
    void Update(float seconds) override;
    bool IsIdleAtHome() const;
    template <typename T> // the screen of this class; null until it's first needed
    T* Find() const
    {
        return static_cast<T*>(GetScreen(RegisterScreen<T>::id));
    }
    bool HasScreen(ScreenId id) const override;

    void GoTo(ScreenId canvas, std::any request = {}); // also closes all popups
    // A line that comes and goes by itself, beside the picture of what it names
    void ShowMessage(const AsciiString& text, const Picture& picture = {});
    void ConfigureMainBar(ScreenId id = NoScreen); // the bar on top; for what is open if there is no id
    void RecreateHud();                            // so that nothing of the last run is left on it

protected:
    std::unique_ptr<ScreenBase> CreateScreen(ScreenId id) override;
    void OnScreenOpened(ScreenId id) override;
    bool CompleteRequests() override;
    bool IsLinkAllowed() const override; // false until the story has shown a new player around
    void OnPopupClosed() override { ConfigureMainBar(); }
    ScreenId GetHomeScreen() const override { return CanvasMain; }
    bool HandlesBackKeyOnBar() override;

private:
    void ShowRewards();
    void PauseMissionRecap(bool isPaused);
    void ShowLoading();
    void ShowRun();
    void LeaveRun(DefAppCommand::EndReason reason);
    void PrepareNextScreen();
    bool HoldsScript();
    void KeepHeroLoaded();

    GameCommandRunner commands;
    bool isScriptHeld = false;
    RewardQueue rewards;
    ScreenId barOwner;                    // the screen for which the bar on top is set up
    size_t nextToPrepare = 0;             // a row of the table
    std::optional<Bundle::AssetUse> hero; // as he is dressed
};

inline GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }
}
