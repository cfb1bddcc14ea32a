/*
 * Runs particle emitters by hand, inside a screen component and from the game's real content. The
 * fixture writes a small particle file and its atlas and then builds the ParticleSystem that reads
 * them. Tests that change the files build the system again with emplace.
 */
#include "game/gameplay/particles/ParticleSystem.h"

#include "game/defs/DefEffect.h"
#include "game/defs/GameContent.h"
#include "game/gameplay/particles/ComponentMagicParticle.h"
#include "tests/engine/ui/InterfacePicture.h"
#include "tests/support/CompiledRecords.h"

using namespace Tavrel;

namespace
{
// A white square of 10 units that lives for half a second
constexpr std::string_view Square = "emitter folder/square\nspray square\n  life 0.5\n  burst 1\n";

// Holds its emitters at a fixed place and counts how often it is told that one is finished.
struct Follower final : ParticleOwner
{
    Vector2 GetElementPlacement(const ParticleEmitter&, Colour&) override { return {7, 8}; }
    void ForgetEmitter(const ParticleEmitter&) override { ++forgotten; }

    int forgotten = 0;
};
}

class ParticleSystemTest : public InterfacePicture
{
protected:
    void SetUp() override
    {
        InterfacePicture::SetUp();
        AddFile("particles/particles.ptc", Square);
        AddFile("particles/particles.atlas", "page page.tex 10 10\npart square 0 0 10 10 -5 -5 1\nend\n");
        particles.emplace("particles/particles.ptc");
    }

    // Optional, because it can only be built once the files exist and is replaced when they
    // change.
    std::optional<ParticleSystem> particles;
};

TEST_F(ParticleSystemTest, RunsEmittersForTheirOwners)
{
    // Declared before the emitter, so it is destroyed after it and the emitter's pointer to it
    // stays valid.
    Follower owner;
    // The name without its folder finds nothing.
    EXPECT_FALSE(particles->CreateEmitter("square"));
    const SmartPtr<ParticleEmitter> emitter = particles->CreateEmitter("folder/square", &owner);
    emitter->SetState(ParticleEmitter::State::Playing);
    emitter->Update(0.3f);
    EXPECT_TRUE(emitter->GetBounds().Intersects({7, 8, 8, 9}));

    emitter->SetState(ParticleEmitter::State::Paused);
    // A full second is longer than the square lives, but a paused emitter doesn't age.
    emitter->Update(1);
    EXPECT_EQ(owner.forgotten, 0);
    emitter->SetState(ParticleEmitter::State::Playing);
    // 0.3 + 0.3 = 0.6 seconds are more than the life of 0.5, so it ends and tells its owner once.
    emitter->Update(0.3f);
    EXPECT_EQ(owner.forgotten, 1);
    EXPECT_EQ(emitter->GetState(), ParticleEmitter::State::Stopped);

    AddFile("particles/particles.ptc", "emitter"); // playing emitters keep their data
    particles.emplace("particles/particles.ptc");
    EXPECT_FALSE(particles->CreateEmitter("folder/square"));
    // A stopped emitter can be played again, even after its system has been replaced.
    emitter->SetState(ParticleEmitter::State::Playing);
    emitter->Update(0.1f);
    EXPECT_FALSE(emitter->GetBounds().IsEmpty());
}

TEST_F(ParticleSystemTest, PlaysOnScreens)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentMagicParticle' Id='square'>"
                                           "<property name='emitter' value='folder/square'/></component>");
    auto* square = screen.FindComponent<ComponentMagicParticle>("square");
    ASSERT_TRUE(square);
    int finished = 0;
    square->finishedEvent.Add([&](Component&) { ++finished; });
    RunFrames(60);
    EXPECT_EQ(finished, 1);
    // While it loops it begins again without reporting an end, so the count stays at 1.
    square->loop = true;
    RunFrames(200);
    EXPECT_EQ(finished, 1);
    // Stopping lets the last square live out its time, and only then comes the second report.
    square->playing = false;
    RunFrames(60);
    EXPECT_EQ(finished, 2);
}

// Every emitter of the game on one screen. To look at it, run with PICTURE=file.png
TEST_F(ParticleSystemTest, HasEveryEmitterThatEffectsName)
{
    const CompiledRecords content(PROJECT_FOLDER "/content", {"records", "particles"});
    // The fixture's small files have the same names as the real ones and have to go before the
    // system is built again.
    files->Remove("particles/particles.ptc");
    files->Remove("particles/particles.atlas");
    particles.emplace("particles/particles.ptc");
    const GameContent records;
    for (const DefEffect& effect : GetDefs<DefEffect>())
        for (const EffectElement& element : effect.elements)
            if (element.type == EffectElement::Type::Particles)
                EXPECT_TRUE(particles->CreateEmitter(element.particles)) << effect.GetId().CString();

    const auto gallery = MakeFolderRoot(PROJECT_FOLDER "/content/ui/screens", true)->Load("preview_particles.xml");
    ASSERT_TRUE(gallery);
    AddFile("interfacetest/screens/particles.uiscreen", AsText(*gallery));
    Show("particles");
    RunFrames(14);
    Draw();
    int drawn = 0; // in the gallery's last row
    // Looks at 159 points of the row, four pixels apart, and compares them with a point near the
    // corner that must show plain background.
    for (int x = 4; x < 640; x += 4)
        drawn += At(x, 395) != At(4, 4);
    EXPECT_GT(drawn, 5);
}
