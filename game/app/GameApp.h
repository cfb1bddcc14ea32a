#pragma once

#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/TavrelGame.h"
#include "game/app/StartTimes.h"

#include <memory>

namespace Tavrel
{
class DevelopmentTools;
class GameScreenManager;
class GameServices;
class GameplayController;
class MissionsService;
class ScreenFlow;

// The game itself, as the shell drives it: it mounts the content, brings up what the game consists of in a fixed order,
// and moves all of it once a frame.
class GameApp final : public TavrelGame
{
public:
    static GameApp& GetInstance();

    // With a screen's name only that screen is shown, for whoever edits content.
    explicit GameApp(const AsciiString& singleScreen);
    ~GameApp() override;

    const char* GetName() const override { return "Quillmere"; }
    void SetPaths(const AsciiString& bundle, const AsciiString& documents, const AsciiString& caches) override;
    bool Init() override;
    bool PostInit() override;
    void Update(float seconds) override;
    void Render() override;
    void Shutdown() override;
    void SetSafeArea(int left, int right, int top, int bottom) override;
    void OnResignActive() override;
    void OnBecameActive() override;

    int64_t GetNowSeconds() const { return nowSeconds; } // on the calendar
    const AsciiString& GetSavePath() const { return savePath; }

private:
    void CreateGameData();
    void LoadProfile();
    void DestroyGameData();
    void Restart();

    const AsciiString singleScreen;
    AsciiString bundlePath;
    AsciiString savePath;
    std::unique_ptr<GameServices> services;
    std::unique_ptr<MissionsService> missions;
    std::unique_ptr<GameplayController> gameplay;
    std::unique_ptr<ScreenFlow> flow;
    std::unique_ptr<GameScreenManager> screens;
    std::unique_ptr<DevelopmentTools> developmentTools; // players have none
    StartTimes startTimes;
    int64_t nowSeconds = 0;
};
}
