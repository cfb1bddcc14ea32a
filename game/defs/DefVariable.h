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

// A value whose type is chosen in the content; the type says which of the fields counts.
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

// A value that a behaviour names; entities may give it another one.
class DefVariable : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override { value.Bind(json); }

    VariableValue value;
};

// A value that belongs to one task; the action that starts the task may give it another one.
class DefParameter : public DefVariable
{
};
}
