#pragma once

#include "engine/core/AsciiString.h"

#include <tiny_gltf.h>

#include <optional>
#include <vector>

namespace Tavrel
{
// A glTF file whose numbers can be trusted: what it refers to is there, and buffers hold what accessors promise.
class GltfFile
{
public:
    static std::optional<GltfFile> Read(const AsciiString& path); // what is wrong with it is logged
    static bool LeadsOut(std::string_view path);                  // of the folder that the file lies in

    const tinygltf::Model& GetModel() const { return model; }
    const AsciiString& GetFolder() const { return folder; } // with its slash; buffers come from nowhere else

    // So many numbers for each element; whole ones become fractions if the accessor says so, or stay as they are.
    // Nothing when the accessor is missing or of another kind.
    std::vector<float> ReadNumbers(int accessor, int perElement) const;

private:
    AsciiString FindFault() const;
    AsciiString FindFault(const tinygltf::Accessor& accessor) const;

    static constexpr size_t MostNumbers = 64'000'000;

    mutable size_t numbersLeft = MostNumbers; // a small file can name the same ones again and again
    tinygltf::Model model;
    AsciiString folder;
};
}
