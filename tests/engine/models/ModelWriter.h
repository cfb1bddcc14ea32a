/*
 * Builds the bytes of a model file in memory order by chaining calls, since the methods here
 * return the writer itself.
 */
#pragma once

#include "engine/core/BinaryWriter.h"
#include "engine/core/Vector.h"

// Writes keywords, texts and numbers in the format of model files.
class ModelWriter : public Tavrel::BinaryWriter
{
public:
    // The zero byte is written after whatever WriteString puts out.
    ModelWriter& Text(std::string_view text)
    {
        WriteString(text);
        WriteU8(0);
        return *this;
    }
    ModelWriter& Floats(std::initializer_list<float> values)
    {
        for (const float value : values)
            WriteFloat(value);
        return *this;
    }
    // Twelve floats: the position, then 0 0 1, then 0.5 and v, then 1 1 1 and alpha.
    ModelWriter& Vertex(Tavrel::Vector3 position, float v = 0.25f, float alpha = 1)
    {
        return Floats({position.x, position.y, position.z, 0, 0, 1, 0.5f, v, 1, 1, 1, alpha});
    }
    // The translation comes last and is written as given, not doubled.
    ModelWriter& Matrix(Tavrel::Vector3 translation) // also scales by 2
    {
        return Floats({2, 0, 0, 0, 2, 0, 0, 0, 2, translation.x, translation.y, translation.z});
    }
    ModelWriter& Identity() { return Floats({1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0}); }
    ModelWriter& Word(uint32_t value)
    {
        WriteU32(value);
        return *this;
    }
};
