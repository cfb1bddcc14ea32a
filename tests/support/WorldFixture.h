#pragma once

#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/support/TestGame.h"

// A run with the project's records; all parts of figures are squares. Each step takes a sixtieth of a second.
class WorldFixture : public RendererFixture
{
protected:
    struct Objects // without a player's game: a run needs none
    {
        TestDevice device;
        const std::unique_ptr<Tavrel::GameContent> content = LoadProjectContent();
        Tavrel::GameSoundManager sound;
        Tavrel::ParticleSystem particles{"particles/particles.ptc"};
        Tavrel::InputManager devices;
        Tavrel::GameInput input;
    };

    void SetUp() override;
    void TearDown() override;

    // Starts a run where the hero only meets what the test adds.
    void StartRun(const Tavrel::RunRequest& request = {});
    void Step(int count = 1);
    // Runs until the condition is true, for at most a minute. Returns the number of steps, or -1.
    int StepUntil(const std::function<bool()>& condition);
    void Hold(bool isDown); // the button that makes the hero fly

    Tavrel::JetpackHero& Hero() const { return *world->GetHeroController(); }
    Tavrel::GameEntity& Body() const { return *world->GetHero(); }

    std::unique_ptr<Objects> objects;
    Tavrel::Loadout loadout; // a new player's; change it before a run
    std::unique_ptr<Tavrel::GameplayWorld> world;
};
