#pragma once

#include "engine/core/AsciiString.h"

#include <tiny_gltf.h>

#include <optional>
#include <vector>

namespace Tavrel
{
// A validated glTF file: everything that it refers to exists, and buffers are as long as accessors need.
class GltfFile
{
public:
    static std::optional<GltfFile> Read(const AsciiString& path); // logs what is wrong
    static bool LeadsOut(std::string_view path);                  // true if the path leads out of the file's folder

    const tinygltf::Model& GetModel() const { return model; }
    const AsciiString& GetFolder() const { return folder; } // with its slash; buffers must be in it

    // The numbers of all elements; normalised integers become fractions. Empty if the accessor is missing or has
    // another number of components.
    std::vector<float> ReadNumbers(int accessor, int perElement) const;

private:
    AsciiString FindFault() const;
    AsciiString FindFault(const tinygltf::Accessor& accessor) const;

    static constexpr size_t MaxNumbers = 64'000'000;

    mutable size_t numbersLeft = MaxNumbers; // a small file could repeat the same ones endlessly
    tinygltf::Model model;
    AsciiString folder;
};
}
