#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/Texture2D.h"
#include "platform/skeleton/AnimationState.h"

#include <map>
#include <memory>
#include <vector>

namespace Tavrel
{
// A figure's extent in an animation, in skeleton units, y up.
struct SpineBounds
{
    float minX = 0;
    float minY = 0;
    float maxX = 0;
    float maxY = 0;
};

// Where an attack hits during an animation.
struct SpineAttackTrack
{
    AsciiString name;          // the event's, "attack_size_" and more
    std::vector<float> frames; // time, x, y for each key
    AsciiString attack;        // the name without that prefix
    AsciiString bone;          // the bone that marks its place
    float start = 0;           // when it starts to hit; it stops with the last key
};

// A page of an atlas on the GPU.
struct SpineTexture
{
    SmartPtr<Texture2D> texture; // null if the file is missing
    AsciiString path;
};

// A loaded atlas and skeleton, shared by all instances with the same skin.
struct SpineData
{
    std::unique_ptr<Skeletal::Atlas> atlas;               // null if a file is missing or damaged
    std::unique_ptr<Skeletal::SkeletonData> skeletonData; // null if a file is missing or damaged
    std::vector<std::unique_ptr<SpineTexture>> textures;  // one for each page of the atlas
    AsciiString atlasName;
    AsciiString skeletonName;
    AsciiString skinName;
    int userCount = 1;

    std::map<AsciiString, std::vector<SpineAttackTrack>> attackTables; // by animation
    float attackReach = 0;                                             // the farthest of them from the figure's origin
    std::map<const Skeletal::Animation*, SpineBounds> boundsByAnimation; // null: the setup pose
};

// The cache. An empty skeleton name means the atlas's. Files that can't be loaded are logged once, and stay cached as
// empty until released. Main thread.
SpineData& AcquireSpineData(const AsciiString& atlasName, const AsciiString& skeletonName, const AsciiString& skinName);
SpineData&
AcquireSpineData(std::unique_ptr<SpineData> read); // adds it to the cache, or discards it if it is there already
void ReleaseSpineData(SpineData* data);            // the last one unloads it

// Reads a figure for the cache on any thread. Its textures are missing until it is added.
std::unique_ptr<SpineData> ReadSpineData(const AsciiString& atlasName, const AsciiString& skeletonName,
                                         const AsciiString& skinName);

// For selection lists; read once per skeleton
const std::vector<AsciiString>& GetSpineAnimationNames(const AsciiString& atlasName, const AsciiString& skeletonName);
const std::vector<AsciiString>& GetSpineSkinNames(const AsciiString& name);
}
