#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"

// Stands in for parts of the hero that aren't merged yet. His own take their place as soon as they are there; then this
// file can go.
namespace Tavrel
{
#define AWAITED __attribute__((weak))
AWAITED void HeroUpgrades::DrawChoices() {}
AWAITED const DefUpgrade::Level* HeroUpgrades::GetSettings(DefUpgrade::Type) const { return nullptr; }
AWAITED void JetpackHero::MountVehicle(const DefEntity*) {}
AWAITED void JetpackHero::Freeze() {}
AWAITED int JetpackHero::FireEvent(HeroEvent) { return 0; }
AWAITED void JetpackHero::PlayEffectThrottled(const EntityEffectAttachment&) {}
}
