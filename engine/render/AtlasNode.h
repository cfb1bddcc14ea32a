#pragma once

#include "engine/core/AsciiString.h"
#include "engine/render/BatchTexture.h"

#include <array>
#include <compare>
#include <cstdint>

namespace Tavrel
{
class TextureAtlasPage;

// Identifies a picture in an atlas: the hash of its name, or any 96 bits that its owner chooses. All zero: no picture.
struct AtlasKey
{
    uint64_t first = 0;
    uint32_t second = 0;

    static AtlasKey FromName(const AsciiString& name) { return {name.GetHash(), 0}; }

    bool IsEmpty() const { return first == 0 && second == 0; }
    auto operator<=>(const AtlasKey&) const = default;
};

// A part of an atlas page: free, divided into two, or a picture. Its address is valid as long as the page exists.
struct AtlasNode
{
    bool HoldsImage() const { return !key.IsEmpty(); }
    TextureRegion GetRegion() const; // includes the page's current texture; main thread

    // The picture without the padding around it
    AtlasKey key;
    uint32_t width = 0;
    uint32_t height = 0;
    float u0 = 0;
    float v0 = 0;
    float u1 = 0;
    float v1 = 0;
    std::array<float, 6> metrics{}; // for its owner; files store the first four
    TextureAtlasPage* page = nullptr;

    // Its rectangle, in pixels
    uint32_t x = 0;
    uint32_t y = 0;
    uint32_t right = 0;
    uint32_t bottom = 0;
    float padX = 0;
    float padY = 0;

    uint32_t index = 0;
    AtlasNode* firstChild = nullptr; // both or none
    AtlasNode* secondChild = nullptr;

    // No free part in it is larger, so most of a page needn't be searched.
    uint32_t widestRest = UINT32_MAX;
    uint32_t highestRest = UINT32_MAX;
};
}

template <>
struct std::hash<Tavrel::AtlasKey>
{
    size_t operator()(const Tavrel::AtlasKey& key) const noexcept
    {
        return size_t((key.first ^ uint64_t(key.second) << 32) * 0x9E3779B97F4A7C15 >> 16);
    }
};
