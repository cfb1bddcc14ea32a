#pragma once

#include "engine/core/BinaryReader.h"
#include "engine/core/Matrix44.h"

namespace Tavrel
{
// The basic values in files of models and animations
AsciiString ReadMeshText(BinaryReader& reader);    // length, text and a NUL
AsciiString ReadMeshKeyword(BinaryReader& reader); // fails for long texts
float ReadMeshFloat(BinaryReader& reader);         // fails for NaN and infinity
Vector3 ReadMeshVector(BinaryReader& reader);
Vector3 ReadMeshColour(BinaryReader& reader); // 0 to 255 in the file, returned as 0 to 1
Matrix44 ReadMeshMatrix(BinaryReader& reader);
}
