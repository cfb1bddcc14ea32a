#pragma once

#include "engine/core/BinaryReader.h"
#include "engine/core/Matrix44.h"

namespace Tavrel
{
// The values that the files of models and of their animations are made of.
AsciiString ReadMeshText(BinaryReader& reader);    // its length, the text, and a NUL
AsciiString ReadMeshKeyword(BinaryReader& reader); // a short text; fails for a longer one
float ReadMeshFloat(BinaryReader& reader);         // fails for what is no finite number
Vector3 ReadMeshVector(BinaryReader& reader);
Vector3 ReadMeshColour(BinaryReader& reader); // from 0 to 255 in the file, from 0 to 1 here
Matrix44 ReadMeshMatrix(BinaryReader& reader);
}
