#pragma once

#include "platform/formats/Atlas.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Particles
{

constexpr int MaxParticles = 8192; // living at the same time in an emitter

struct Point
{
    float x = 0, y = 0;
};

// Each particle draws its own value.
struct Range
{
    float low = 0, high = 0;
};

// What a particle shows: a region of an atlas page, and its edges around the pivot in units of the drawing
struct Picture
{
    std::string name;
    int page = 0;
    float textureLeft = 0, textureTop = 0, textureRight = 0, textureBottom = 0;
    float left = 0, top = 0, right = 0, bottom = 0;
    int line = 0; // of the source
};

// What particles of one kind look like at a moment of their lives
struct Look
{
    float size = 1;
    std::array<uint8_t, 4> colour{255, 255, 255, 255}; // red, green, blue, alpha
};

// One kind of particles of an emitter. Lengths are in units of the drawing, y points down, angles are in radians
// clockwise.
struct Spray
{
    enum class Source
    {
        Point,
        Disc,
        Ring,
        Box
    };

    int CountMaxLiving(float round) const; // `round` is the duration of the emitter's round

    std::vector<Picture> pictures; // each particle shows one of them

    // Throwing, within each round of the emitter; all at once if that takes no time
    int count = 0;
    float start = 0;
    float duration = 0;

    // Where from
    Source source = Source::Point;
    Point place;
    Point extent; // half the width and height, or the radius in both

    // Flight
    Range life{1, 1}; // in seconds
    Range speed;
    std::optional<float> direction; // default: away from the middle of the source, or anywhere
    float spread = 0;               // maximum deviation to both sides
    Point gravity;
    float drag = 0;          // share of the speed that is lost in a second, at first
    bool isAttached = false; // moves with the emitter

    // Look
    static constexpr int LookCount = 64;
    std::array<Look, LookCount + 1> looks; // from birth to death
    float largestSize = 1;                 // largest size in all looks
    Range scale{1, 1};
    Range turn;
    Range spin;           // per second
    bool isAhead = false; // the picture's right side points forwards
    float swayWidth = 0;  // from side to side
    float swayTime = 1;
    float flipTime = 0; // time to turn over like a sheet of paper; 0: never
    bool isAdditive = false;
};

// An emitter as it is written; see content/particles/README.md.
struct EmitterData
{
    std::string name; // can have folders: "jetpack/fizz"
    float duration = 1;
    bool isLooping = false;
    std::vector<Spray> sprays; // from back to front
};

// Returns nothing if the text has errors; `error` contains the line and the reason. Pictures only have names so far.
std::optional<std::vector<EmitterData>> ReadEmitters(std::string_view text, std::string& error);

// Finds the pictures in the atlas. False if one is missing.
bool FitTo(const Formats::Atlas& atlas, std::vector<EmitterData>& emitters, std::string& error);

}
