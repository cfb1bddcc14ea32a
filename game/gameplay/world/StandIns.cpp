#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

// Functions that the run's display asks and that are still being written. Each gives way to the real one as soon as
// that is linked; then this file goes.
#define STAND_IN __attribute__((weak))

namespace Tavrel
{
STAND_IN void RunPowerups::GivePending() {}
STAND_IN void RunPowerups::Give(const DefPowerup*, bool) {}
STAND_IN const DefUpgrade* HeroUpgrades::GetChoice(int) const { return nullptr; }
STAND_IN void HeroUpgrades::Take(const DefUpgrade&) {}
STAND_IN const DefControlScheme* JetpackHero::GetControlScheme() const { return nullptr; }
STAND_IN void JetpackHero::RequestRevive() {}
STAND_IN bool WaveDirector::IsBossFight() const { return false; }
STAND_IN GameEntity* WaveDirector::GetBoss() const { return nullptr; }
STAND_IN float WaveDirector::GetWowMomentTimeLeft() const { return 0; }
STAND_IN RunScore::ChallengeScore RunScore::ComputeChallengeScore() const { return {}; }
}
