#pragma once

#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/TavrelGame.h"
#include "game/app/StartTimes.h"

#include <memory>

namespace Tavrel
{
class DevelopmentTools;
class GameContent;
struct GameObjects;
struct ProgramObjects;
class UserInterfaceManager;
struct VelloUIProjectConfiguration;

// The game, as the shell uses it: mounts the content, owns all objects of the game, and updates them once a frame.
class GameApp final : public TavrelGame
{
public:
    // With a screen's name it shows only this screen, for people who edit content.
    explicit GameApp(const AsciiString& singleScreen);
    ~GameApp() override;

    const char* GetName() const override { return "Quillmere"; }
    void SetPaths(const AsciiString& bundle, const AsciiString& documents, const AsciiString& caches) override;
    bool Init() override;
    bool PostInit() override;
    void Update(float seconds) override;
    bool HasPicture() const override { return hasPicture; }
    void Render() override;
    void Shutdown() override;
    void SetSafeArea(int left, int right, int top, int bottom) override;
    void OnResignActive() override;
    void OnBecameActive() override;

private:
    bool BeginGame();
    void EndGame();
    bool ReadProject();
    void BeginInterface();
    bool ShowFirstScreen();
    void JudgePatch();
    void OnMemoryWarning(int);

    const AsciiString singleScreen;
    bool hasPicture = false; // the first screen has opened
    AsciiString bundlePath;
    AsciiString savePath;
    std::unique_ptr<ProgramObjects> program;
    std::unique_ptr<VelloUIProjectConfiguration> project;
    std::unique_ptr<UserInterfaceManager> interface;
    std::unique_ptr<GameContent> content;
    std::unique_ptr<GameObjects> game;
    std::unique_ptr<DevelopmentTools> developmentTools; // null for players
    StartTimes startTimes;
};
}
