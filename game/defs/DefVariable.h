#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
enum class VariableType
{
    None = -1,
    Bool,
    Int,
    Float,
    Float2,
    String,
    Entity,
    Effect,
    SoundCue,
    GFFX,
    Dialogue,
    Powerup
};
template <>
inline constexpr auto NamesOf<VariableType> = MakeNames("bool", "int", "float", "float2", "string", "entity", "effect",
                                                        "soundcue", "gffx", "dialogue", "powerup")
                                                  .OrElse(-1);

// A value with a type chosen in the content. The type decides which field is used.
struct VariableValue
{
    void Bind(JsonSerializer& json);

    VariableType type = VariableType::None;
    bool boolean = true;
    int integer = 0;
    float number = 0;
    float numberSpread = 0;
    bool hasNumberSpread = false;
    AsciiString text;
    Vector2 vector;
    Vector2 vectorSpread;
    bool hasVectorSpread = false;
    DefRef<DefEntity> entity;
    DefRef<DefEffect> effect;
    DefRef<DefSoundCue> soundCue;
    DefRef<DefGFFX> gffx;
    DefRef<DefDialogue> dialogue;
    DefRef<DefPowerup> powerup;
};

// A variable of a behaviour. Entities can override its value.
class DefVariable : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override { value.Bind(json); }

    VariableValue value;
};

// A parameter of a task. The action that starts the task can override its value.
class DefParameter : public DefVariable
{
};
}
