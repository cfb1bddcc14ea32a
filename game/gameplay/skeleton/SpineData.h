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

// The space that a figure takes in an animation, in units of its skeleton, y up.
struct SpineBounds
{
    float minX = 0;
    float minY = 0;
    float maxX = 0;
    float maxY = 0;
};

// Where an attack hits while its animation plays.
struct SpineAttackTrack
{
    AsciiString name;          // the event's, "attack_size_" and more
    std::vector<float> frames; // time, x and y for each key
    AsciiString attack;        // its name alone
    AsciiString bone;          // that leads it
    float start = 0;           // of the hit in the animation; it ends with the last key
};

// A page of an atlas on the GPU.
struct SpineTexture
{
    SmartPtr<Texture2D> texture; // none when there was no file
    AsciiString path;
};

// An atlas and a skeleton as loaded, shared by all instances that show them in one skin.
struct SpineData
{
    std::unique_ptr<Skeletal::Atlas> atlas;               // none when a file was missing or damaged
    std::unique_ptr<Skeletal::SkeletonData> skeletonData; // likewise
    std::vector<std::unique_ptr<SpineTexture>> textures;  // of the atlas's pages
    AsciiString atlasName;
    AsciiString skeletonName;
    AsciiString skinName;
    int userCount = 1;

    bool tablesBuilt = false;
    std::map<AsciiString, std::vector<SpineAttackTrack>> attackTables;   // by animation
    float attackReach = 0;                                               // of all of them from the figure's place
    std::map<const Skeletal::Animation*, SpineBounds> boundsByAnimation; // none is the setup pose
};

// The cache. A skeleton without a name is the atlas's own. What can't be loaded is told in the log once, and cached as
// it is until nobody uses it any more. Main thread.
SpineData& AcquireSpineData(const AsciiString& atlasName, const AsciiString& skeletonName, const AsciiString& skinName);
void ReleaseSpineData(SpineData* data); // the last one unloads it
void PurgeSpineDataCache();             // everything that nobody uses
AsciiString MakeSpineDataKey(const AsciiString& atlasName, const AsciiString& skeletonName,
                             const AsciiString& skinName);

// What all instances need to know of the animations, found by playing each once.
void BuildSpineAnimationTables(SpineData& data, Skeletal::Skeleton& skeleton, Skeletal::AnimationState& state);

// For lists to choose from, read once for each skeleton
const std::vector<AsciiString>& GetSpineAnimationNames(const AsciiString& atlasName, const AsciiString& skeletonName);
const std::vector<AsciiString>& GetSpineSkinNames(const AsciiString& name);

// A picture for skeletons, as ".tex" if there is one in place of a ".png". Width and height are 1 when there is none.
std::unique_ptr<SpineTexture> LoadSpineTexture(const AsciiString& path, int& width, int& height);
}
