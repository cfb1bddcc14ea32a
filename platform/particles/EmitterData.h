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

constexpr int MostParticles = 8192; // that may live in an emitter at one time

struct Point
{
    float x = 0, y = 0;
};

// Each particle draws its own value.
struct Range
{
    float low = 0, high = 0;
};

// What a particle shows: its place on a page of the atlas, and its edges around the pivot in units of the drawing.
struct Picture
{
    std::string name;
    int page = 0;
    float textureLeft = 0, textureTop = 0, textureRight = 0, textureBottom = 0;
    float left = 0, top = 0, right = 0, bottom = 0;
};

// What the particles of one kind look like at one moment of their lives.
struct Look
{
    float size = 1;
    std::array<uint8_t, 4> colour{255, 255, 255, 255}; // red, green, blue, alpha
};

// One kind of particles that an emitter throws. Lengths are in units of the drawing, y down; angles in radians,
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

    int CountMostLiving(float round) const; // at one time, when the emitter begins anew after every round

    std::vector<Picture> pictures; // each particle shows one of them

    // Throwing, within each round of the emitter: all at its start when they take no time
    int count = 0;
    float start = 0;
    float duration = 0;

    // Where from
    Source source = Source::Point;
    Point place;
    Point extent; // half the width and height; the radius in both

    // Flight
    Range life{1, 1}; // in seconds
    Range speed;
    std::optional<float> direction; // away from the middle of the source, or anywhere, when there is none
    float spread = 0;               // to both sides
    Point gravity;
    float drag = 0;          // the part of the speed that a second takes, at first
    bool isAttached = false; // moves along with the emitter

    // Look
    static constexpr int LookCount = 64;
    std::array<Look, LookCount + 1> looks; // from birth to death
    float largestSize = 1;                 // of them
    Range scale{1, 1};
    Range turn;
    Range spin;           // a second
    bool isAhead = false; // the picture's right side points to where it flies
    float swayWidth = 0;  // from side to side
    float swayTime = 1;
    float flipTime = 0; // in which it turns over like a leaf of paper; 0 never
    bool isAdditive = false;
};

// An emitter as it is written. content/particles/README.md is the manual.
struct EmitterData
{
    std::string name; // may have folders: "jetpack/fizz"
    float duration = 1;
    bool isLooping = false;
    std::vector<Spray> sprays; // from back to front
};

// Nothing, and line and reason in `error`, when the text can't be understood. Pictures have only their names.
std::optional<std::vector<EmitterData>> ReadEmitters(std::string_view text, std::string& error);

// Gives the pictures their places. False when the atlas lacks one.
bool FitTo(const Formats::Atlas& atlas, std::vector<EmitterData>& emitters, std::string& error);

}
