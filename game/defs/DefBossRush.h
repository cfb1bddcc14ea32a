#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
class DefBossRushBoss : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    DefRef<DefWave> wave;
    DefRef<DefMusicTrack> music;
    DefRef<DefBackground> backgroundTransitionIn;
    DefRef<DefBackground> background;
    bool hasBigLifeBar = true;
    Picture icon;
    Picture face; // beside his health bar; laboratories have those of their bosses
};

// A skin as a reward for something great.
struct LookReward
{
    void Bind(JsonSerializer& json);

    std::vector<DefRef<DefHeroSkin>> heroSkins;
    std::vector<DefRef<DefJetpackSkin>> jetpackSkins;
    std::vector<DefRef<DefAvatar>> avatars;
};

// The bosses of boss rush in their order, with the rules.
class DefBossRushList : public DefList<DefBossRushBoss>
{
public:
    int initialLives = 3;
    int maxLives = 3;
    int numWavesRecoverLife = 3;
    bool shufflesOrder = true;
    float healthGrowth = 1; // factor for the enemies' health from one round to the next
    DefRef<DefEntity> startEntity;
    DefRef<DefEntity> winEntity;
    DefRef<DefEntity> loseEntity;
    std::array<LookReward, 3> rewards; // for each round
    DefRef<DefBackground> backgroundDefault;
    DefRef<DefBackground> backgroundIntro;
    VelocityRamp velocity;
    float invulnerabilityFactor = 1;
    DefRef<DefMusicTrack> startMusic;
    AsciiString title;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefBossRushBoss>
{
    using Type = DefBossRushList;
};
}
