#include "game/screens/run/HudHero.h"

#include "engine/core/LerpModes.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/screens/base/ScreenFlow.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
// He moves at once instead of by a command, since the world hides its hero in the same frame.
float HudHero::Update(const GameplayWorld& world, bool isPanelOpen, float seconds)
{
    static const int arrivalCurve = LerpModes::FromName("EaseOutBack");
    static const int returnCurve = LerpModes::FromName("EaseOutCubic");
    constexpr float Arrival = 0.25f;
    constexpr float Return = 0.065f; // before the panel that he is part of has faded much

    auto* figure = GameCore::Cast<ComponentVisual>(ScreenFlow::GetInstance().FindElement(HudGame, element));
    if (!figure || !figure->IsShown() || !world.GetHero())
        return time = start = out = 0;
    if (std::exchange(isComing, isPanelOpen) != isPanelOpen)
    {
        start = out;
        time = 0;
    }
    time += seconds;
    const float part = std::min(time / (isComing ? Arrival : Return), 1.0f);
    out = std::lerp(start, isComing ? 1.0f : 0.0f, LerpModes::Apply(isComing ? arrivalCurve : returnCurve, part));
    Place(*figure, world);
    return std::min(out, 1.0f);
}

// The group that he is in has his own place, he himself his own size.
void HudHero::Place(ComponentVisual& figure, const GameplayWorld& world) const
{
    constexpr float UnitsPerSize = 50; // see ComponentSpine
    auto& group = static_cast<ComponentVisual&>(*figure.GetUIParent());
    const Component& panel = *group.GetUIParent();
    const GameEntity& hero = *world.GetHero();
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();

    const float ownSize = panel.GetWorldTransform().GetScale().x * figure.scale->x * figure.height / UnitsPerSize;
    const float sizeInRun = hero.GetScale() * screen.y / world.GetView().GetSize().y;
    const float scale = std::lerp(sizeInRun / ownSize, 1.0f, out);
    const Vector2 ownPlace = {group.position->x, group.position->y};
    const Vector2 placeInRun = panel.ScreenToLocal(world.GetView().ToScreen(hero.GetAnchor()) * screen);
    const Vector2 away = (placeInRun - ownPlace) * ((1 - out) / scale);
    group.scale = Vector3{scale, scale, 1};
    figure.position = Vector3{away.x, away.y, 0};
}
}
