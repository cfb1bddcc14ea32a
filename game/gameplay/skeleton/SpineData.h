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
class SpineInstance;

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
    std::unique_ptr<Skeletal::SkeletonData> skeletonData; // likewise
    std::vector<std::unique_ptr<SpineTexture>> textures;  // of the atlas's pages
    AsciiString atlasName;
    AsciiString skeletonName;
    AsciiString skinName;
    int userCount = 1;

    bool tablesBuilt = false;
    std::map<AsciiString, std::vector<SpineAttackTrack>> attackTables; // by animation
    float attackReach = 0;                                             // the farthest of them from the figure's origin
    std::map<const Skeletal::Animation*, SpineBounds> boundsByAnimation; // null: the setup pose
};

// The cache. An empty skeleton name means the atlas's. Files that can't be loaded are logged once, and stay cached as
// empty until released. Main thread.
SpineData& AcquireSpineData(const AsciiString& atlasName, const AsciiString& skeletonName, const AsciiString& skinName);
void ReleaseSpineData(SpineData* data); // the last one unloads it
void PurgeSpineDataCache();             // everything unused
AsciiString MakeSpineDataKey(const AsciiString& atlasName, const AsciiString& skeletonName,
                             const AsciiString& skinName);

// Works out bounds and attacks by playing each animation once.
void BuildSpineAnimationTables(SpineData& data, Skeletal::Skeleton& skeleton, Skeletal::AnimationState& state);

// For selection lists; read once per skeleton
const std::vector<AsciiString>& GetSpineAnimationNames(const AsciiString& atlasName, const AsciiString& skeletonName);
const std::vector<AsciiString>& GetSpineSkinNames(const AsciiString& name);

// Loads a page. Prefers a ".tex" file to the ".png" of that name. Width and height are 1 if there is neither.
std::unique_ptr<SpineTexture> LoadSpineTexture(const AsciiString& path, int& width, int& height);
}
