#pragma once

#include "game/defs/DefAction.h"

namespace Tavrel
{
// Actions that a behaviour runs together.
class DefTrigger : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    DefList<DefAction> actions;
};

class DefState : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    DefList<DefAction> onEnter;
    DefList<DefAction> onExit;
};

class DefCounter : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    bool isCapped = false; // clamped to min and max
    int min = 0;
    int max = 9999999;
};

struct HeroSettings;
struct WorkerSettings;

// What an entity does in a run. The hero and the fleeing workers are programmed and only tuned here. All others are
// entirely described by their tasks, triggers and states.
class DefBehavior : public DefRecord
{
public:
    enum class Type
    {
        None = -1,
        Custom,
        Hero,
        Worker
    };

    DefBehavior();
    ~DefBehavior() override;
    void Bind(JsonSerializer& json) override;

    Type type = Type::None;

    Coordinates positionMode = Coordinates::View;
    bool updatesWhileDying = false;
    struct AutoAnim // animations chosen by the movement
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        bool usesInertia = false;
        bool hasShootAnim = true;
    } autoAnim;

    DefList<DefVariable> variables;
    DefList<DefTask> tasks;
    DefList<DefTrigger> triggers;
    DefList<DefState> states;
    DefList<DefCounter> counters;

    DefRef<DefTrigger> onStart;
    DefRef<DefTrigger> onDeactivate;
    DefRef<DefTrigger> onHeroDie;
    DefRef<DefTrigger> onPowerupFinish;
    DefRef<DefTrigger> onDie;
    DefRef<DefTrigger> onFrozenDie;
    DefRef<DefTrigger> onDamageReceived;
    DefRef<DefTrigger> onEnterInView;

    std::unique_ptr<HeroSettings> hero;     // for heroes only
    std::unique_ptr<WorkerSettings> worker; // for workers only

private:
    void BindCustom(JsonSerializer& json);
};
}
