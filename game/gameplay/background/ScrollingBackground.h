#pragma once

#include "game/defs/DefBackground.h"

namespace Tavrel
{
class DefLab;
class DefWowSkin;
class GameplayWorld;
struct SpineView;

// The scenery that streams by in layers, strung together from pieces that the content describes.
class ScrollingBackground
{
public:
    explicit ScrollingBackground(GameplayWorld& world);
    ~ScrollingBackground();

    void Clear();
    void StartLab(const DefLab* lab);                                     // with its intro; none: the game mode's
    int ChangeTo(const DefLab* lab, bool isBoss, const DefWowSkin* ride); // by a transition; the waves that it lasts
    void OpenHoles();                                                     // so that the hero can get out at the start
    void Update(float seconds);                                           // once a step
    void DrawLayer(int layer, const SpineView& view, float depth);

private:
    GameplayWorld& world;
    DefRef<DefBackground> background;
};
}
