/*
 * Reads the basic values from which the model readers are built. A bad value marks the reader as
 * failed and still returns something, so callers can check once after several reads.
 */
#include "engine/models/MeshText.h"

namespace Tavrel
{
AsciiString ReadMeshText(BinaryReader& reader)
{
    const AsciiString text = reader.ReadString();
    // The string's length doesn't count the NUL, so without this the next value would start a byte
    // early.
    reader.Skip(1);
    return text;
}

AsciiString ReadMeshKeyword(BinaryReader& reader)
{
    constexpr size_t Longest = 100;
    const AsciiString keyword = ReadMeshText(reader);
    if (keyword.GetLength() > Longest)
        reader.Fail();
    return keyword;
}

float ReadMeshFloat(BinaryReader& reader)
{
    const float value = reader.ReadFloat();
    if (std::isfinite(value))
        return value;
    reader.Fail();
    return 0;
}

Vector3 ReadMeshVector(BinaryReader& reader)
{
    Vector3 vector;
    for (int i = 0; i < 3; ++i)
        vector[i] = ReadMeshFloat(reader);
    return vector;
}

Vector3 ReadMeshColour(BinaryReader& reader) { return ReadMeshVector(reader) / 255; }

Matrix44 ReadMeshMatrix(BinaryReader& reader)
{
    // The file has four rows of three numbers; the fourth column stays as the constructor set it.
    Matrix44 matrix;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 3; ++column)
            matrix.m[4 * row + column] = ReadMeshFloat(reader);
    return matrix;
}
}
