/*
 * Changes the scale of an entity's sprite or boxes over time. The two task templates take the
 * getter and setter as parameters, so the same code serves both scales. One moves the scale from
 * its starting value to a new one, the other adds an amount to whatever the scale is at the
 * moment. Both take their progress from a Transition and finish when it is over.
 */
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"

// Scaling of an entity's figure or boxes.
namespace Tavrel
{
namespace
{
using Getter = float (GameEntity::*)() const;
using Setter = void (GameEntity::*)(float);

// Progress of a change, from 0 to 1
class Transition
{
public:
    // Uses the time before this update, so the first call gives the start of the change. With a
    // duration of 0.2 and updates of 0.1, the shares are 0, 0.5 and 1. Call it once per update, as
    // it also advances the time.
    float Advance(float seconds, float duration, Ease ease)
    {
        const float share = duration > 0 ? std::min(elapsed / duration, 1.0f) : 1;
        elapsed += seconds;
        isOver = share >= 1;
        // Exactly 1 at the end, whatever the ease yields, so that the target is met precisely.
        return isOver ? 1 : ApplyEase(ease, share);
    }
    bool isOver = false;

private:
    float elapsed = 0;
};

// Changes a scale to a new value.
template <typename Settings, Getter GetScale, Setter SetScale>
class SetScaleTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override { start = (GetEntity().*GetScale)(); }

    void Update(float seconds) override
    {
        // Computes the scale from the remembered start, so changes that others make to it
        // meanwhile are overwritten.
        const auto& settings = BehaviorTask::Get<Settings>();
        const float share = transition.Advance(seconds, Resolve(settings.transitionTime), settings.ease);
        (GetEntity().*SetScale)(start + (Resolve(settings.scale) - start) * share);
        if (transition.isOver)
            Finish();
    }

private:
    // Two overloads, because some settings hold a plain number and others a parameter that must be
    // read.
    static float Resolve(float value) { return value; }
    float Resolve(const TaskParam<float>& value) { return Read(value); }

    float start = 1;
    Transition transition;
};

// Adds to a scale. Simultaneous changes add up.
template <Getter GetScale, Setter SetScale>
class IncreaseScaleTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Update(float seconds) override
    {
        const auto& settings = BehaviorTask::Get<ScaleSettings>();
        // The amount due so far, not the amount of this update. For a scale of 0.5, shares of 0.4
        // and then 1 give 0.2 and 0.5, so the setter adds 0.2 and then 0.3.
        const float change = Read(settings.scale) * transition.Advance(seconds, settings.transitionTime, settings.ease);
        (GetEntity().*SetScale)((GetEntity().*GetScale)() + change - std::exchange(applied, change));
        if (transition.isOver)
            Finish();
    }

private:
    float applied = 0;
    Transition transition;
};

constexpr Getter SpriteScale = &GameEntity::GetScale;
constexpr Setter SetSprite = &GameEntity::SetScale;
constexpr Getter BoxScale = &GameEntity::GetBoxScale;
constexpr Setter SetBox = &GameEntity::SetBoxScale;

const RegisterTask<SetScaleTask<SetSpriteScaleSettings, SpriteScale, SetSprite>, SetSpriteScaleSettings>
    setSprite("set_sprite_scale");
const RegisterTask<SetScaleTask<SetSpriteScale2Settings, SpriteScale, SetSprite>, SetSpriteScale2Settings>
    setSprite2("set_sprite_scale2");
const RegisterTask<SetScaleTask<ScaleSettings, BoxScale, SetBox>, ScaleSettings> setBox("set_bbox_scale");
const RegisterTask<IncreaseScaleTask<SpriteScale, SetSprite>, ScaleSettings> increaseSprite("increase_sprite_scale");
const RegisterTask<IncreaseScaleTask<BoxScale, SetBox>, ScaleSettings> increaseBox("increase_bbox_scale");
}
}
