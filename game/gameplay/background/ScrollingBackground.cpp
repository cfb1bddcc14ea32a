#include "game/gameplay/background/ScrollingBackground.h"

#include "game/defs/DefLab.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
ScrollingBackground::ScrollingBackground(GameplayWorld& world) : world(world) {}
ScrollingBackground::~ScrollingBackground() = default;
void ScrollingBackground::Clear() { background = nullptr; }
void ScrollingBackground::StartLab(const DefLab* lab) { background = lab ? lab->backgroundDefault.Get() : nullptr; }
void ScrollingBackground::Update(float) {}
void ScrollingBackground::DrawLayer(int, const SpineView&, float) {}
}
