#pragma once

#include "game/profile/RewardQueue.h"
#include "game/screens/base/CanvasManager.h"
#include "game/screens/scripts/GameCommandRunner.h"

namespace Tavrel
{
class MainBarScreen;

// What the popup with tips tells about: the groups of its layout.
enum class HelpTopic
{
    Powerups,
    Missions,
    Garage,
    Factory,
    Gadgets,
    Jetpacks,
    Skins,
    Arcade,
    Endless,
    Events,
    MiniEvents,
    BossRush,
    Stickers,
    Challenges
};

// The canvas manager with what is particular to this game: which class each screen has, where the way back ends, and
// how the bar on top looks for each screen. The scripts and the rewards that move between screens live here, too.
class GameScreenManager final : public CanvasManager
{
public:
    static GameScreenManager& GetInstance() { return static_cast<GameScreenManager&>(CanvasManager::GetInstance()); }

    GameScreenManager();
    ~GameScreenManager() override;

    void Start() { Open(CanvasIntro); }
    void Update(float seconds) override;
    bool IsIdleAtHome() const;
    bool HasScreen(ScreenId id) const override;

    void ConfigureMainBar(ScreenId id = NoScreen); // for none: what is open
    HelpTopic GetHelpTopic() const { return helpTopic; }
    void SetHelpTopic(HelpTopic topic) { helpTopic = topic; }
    void ShowMessage(const AsciiString& text); // a line that comes and goes by itself
    void GoTo(ScreenId canvas);                // and closes the popups over it
    void RecreateHud();                        // so that a run begins with nothing of the one before
    void OpenOrTell(ScreenId id);              // the player is told when the game doesn't have it yet

protected:
    std::unique_ptr<ScreenBase> CreateScreen(ScreenId id) override;
    void OnScreenOpened(ScreenId id) override;
    bool IsLinkAllowed() const override; // not before the story has shown a new player around
    void OnPopupClosed() override { ConfigureMainBar(); }
    bool IsKeptInHistory(ScreenId id) const override;
    ScreenId GetHomeScreen() const override { return CanvasMain; }
    bool HandlesBackKeyOnBar() override;

private:
    MainBarScreen* GetMainBar() const;
    void ShowRewards();
    void PauseMissionRecap(bool isPaused);
    void ShowLoading();
    void ShowRun();
    void LeaveRun(DefAppCommand::EndReason reason);
    void PrepareNextScreen();

    GameCommandRunner commands;
    RewardQueue rewards;
    HelpTopic helpTopic = HelpTopic::Powerups;
    int nextToPrepare = 0; // the id of a screen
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
