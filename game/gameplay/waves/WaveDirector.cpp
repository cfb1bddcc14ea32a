#include "game/gameplay/waves/WaveDirector.h"

#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
WaveDirector::WaveDirector(GameplayWorld& world) : world(world) {}
WaveDirector::~WaveDirector() = default;

void WaveDirector::SetLab(const DefLab* newLab)
{
    lab = newLab;
    AbortWave();
    completedWaves = 0;
    world.GetBackground().StartLab(newLab);
}

void WaveDirector::AbortWave()
{
    queue.clear();
    current.reset();
}

void WaveDirector::Update(float) {}

void WaveDirector::StartMusic()
{
    if (lab)
        GameSoundManager::GetInstance()->PlayMusicDef(lab->music.Get());
}

void WaveDirector::QueueWave(const DefWave& wave, std::optional<WavesType> kind, bool replacesOthers)
{
    if (replacesOthers)
        queue.clear();
    auto instance = std::make_unique<WaveInstance>();
    instance->wave = &wave;
    instance->kind = kind;
    queue.push_back(std::move(instance));
}
}
