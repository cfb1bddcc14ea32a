#pragma once

#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/support/TestGame.h"

// A run with the project's records, and figures whose parts are squares. Steps are a sixtieth of a second.
class WorldFixture : public RendererFixture
{
protected:
    struct Objects : TestGame
    {
        Tavrel::GameSoundManager sound;
        Tavrel::ParticleSystem particles{"particles/particles.ptc"};
        Tavrel::InputManager devices;
        Tavrel::GameInput input;
    };

    void SetUp() override;
    void TearDown() override;

    // Where nothing comes towards the hero but what the test brings in.
    void StartRun(const Tavrel::RunRequest& request = {});
    void Step(int count = 1);
    // Until it holds, for a minute at most; the steps that it took, or -1.
    int StepUntil(const std::function<bool()>& condition);
    void Hold(bool isDown); // the button with which the hero flies

    Tavrel::JetpackHero& Hero() const { return *world->GetHeroController(); }
    Tavrel::GameEntity& Body() const { return *world->GetHero(); }

    std::unique_ptr<Objects> objects;
    std::unique_ptr<Tavrel::GameplayWorld> world;
};
