#pragma once

namespace Tavrel
{
class JetpackHero;
struct WorldSprite;

// The bar at the hero that shows how long his power-up still lasts.
class PowerupBar
{
public:
    explicit PowerupBar(JetpackHero& hero) : hero(hero) {}
    ~PowerupBar();
    PowerupBar(const PowerupBar&) = delete;
    PowerupBar& operator=(const PowerupBar&) = delete;

    void Update();

private:
    void Show();

    JetpackHero& hero;
    WorldSprite* sprite = nullptr; // null without a power-up
    bool isLeaving = false;
};
}
