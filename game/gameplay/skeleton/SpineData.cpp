/*
 * Loads atlases and skeletons, derives tables from their animations, and shares the result among
 * all users of the same atlas, skeleton and skin. ReadSpineData does the reading without touching
 * the cache or the texture library; AcquireSpineData adds the result to the cache, looks up its
 * textures and counts users; ReleaseSpineData destroys a record with its last user. Files that
 * can't be read leave null parts in a record, which is cached all the same. The lists of animation
 * and skin names have a cache of their own, which is never emptied.
 */
#include "game/gameplay/skeleton/SpineData.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/render/TextureLibrary.h"
#include "platform/skeleton/SkeletonFile.h"

#include <array>
#include <limits>

namespace Tavrel
{
namespace
{
// A length of 100 in the file becomes 128 in the game.
constexpr float GameScale = 1.28f; // applies to all skeletons in the game
constexpr std::string_view PositionPrefix = "position_of_attack_";
// The rest of the name links the two: the event "attack_size_bite" belongs to the bone
// "position_of_attack_bite".
constexpr std::string_view SizePrefix = "attack_size_";

using Key = std::array<std::string_view, 3>; // names of atlas, skeleton and skin, which belong to the data
// The views point into the strings of the record itself. They stay valid while the record is
// cached, because moving its unique_ptr doesn't move the record, but its names must not change
// during that time.
Key GetKey(const SpineData& data) { return {data.atlasName.View(), data.skeletonName.View(), data.skinName.View()}; }

// Never destroyed before the instances that hold its records.
std::map<Key, std::unique_ptr<SpineData>>& GetCache()
{
    static auto& cache = *new std::map<Key, std::unique_ptr<SpineData>>;
    return cache;
}

std::unique_ptr<Skeletal::Atlas> LoadAtlas(const AsciiString& path)
{
    // This text is logged if the file can't be loaded. If it loads but can't be parsed, the
    // reader's own message is logged instead.
    std::string error = "there is no such file";
    if (const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path))
        if (std::optional<Skeletal::Atlas> atlas = Skeletal::Atlas::Read(AsText(*bytes), error))
            return std::make_unique<Skeletal::Atlas>(std::move(*atlas));
    Log("{0}: can't be loaded as an atlas: {1}", path, AsciiString(std::string_view(error)));
    return nullptr;
}

std::unique_ptr<Skeletal::SkeletonData> LoadSkeleton(const AsciiString& path, const Skeletal::Atlas& atlas, float scale)
{
    std::string error = "there is no such file";
    if (const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path))
        if (auto skeleton = Skeletal::ReadSkeleton(*bytes, atlas, scale, error))
            return skeleton;
    Log("{0}: can't be loaded as a skeleton: {1}", path, AsciiString(std::string_view(error)));
    return nullptr;
}

const AsciiString& OwnOrAtlasName(const AsciiString& skeletonName, const AsciiString& atlasName)
{
    return skeletonName.IsEmpty() ? atlasName : skeletonName;
}

// A page may be named as the ".png" that its ".tex" was made of.
AsciiString FindPicture(const AsciiString& path)
{
    // "units/cat.png" becomes "units/cat.tex" if that file exists, and stays as it is otherwise.
    // For a path with another ending the result is ignored.
    const AsciiString compiled = path.Substring(0, path.GetLength() - std::string_view(".png").size()) + ".tex";
    return path.EndsWith(".png") && FileSystem::GetInstance().Exists(compiled) ? compiled : path;
}

// They are read when they are drawn, unless a bundle has done so before.
void FindTextures(const SpineData& data)
{
    // A page without a picture keeps a null texture, and its triangles are skipped when the batch
    // is drawn.
    for (const std::unique_ptr<SpineTexture>& page : data.textures)
        if (page->texture = GetTextureLibrary().GetTexture(page->path, {}); !page->texture)
            LogOnce("{0}: there is no such picture for a skeleton", page->path);
}

// Advances the animation, and extends the bounds to all visible vertices.
void Sample(float seconds, Skeletal::Skeleton& skeleton, Skeletal::AnimationState& state, SpineBounds& bounds)
{
    // The order matters: the time selects the pose, the pose gives the bones' transforms, and the
    // vertices are computed from those.
    state.Update(seconds);
    state.Apply(skeleton);
    skeleton.UpdateWorldTransforms();
    std::vector<Skeletal::Point> points;
    for (uint16_t slot : skeleton.pose.drawOrder)
    {
        const Skeletal::Attachment* attachment = skeleton.GetAttachment(slot);
        // Clipping shapes are never drawn themselves, so they don't count towards the bounds.
        if (!attachment || attachment->kind == Skeletal::Attachment::Kind::Clipping)
            continue;
        points.resize(attachment->GetVertexCount());
        skeleton.ComputeVertices(slot, *attachment, points.data());
        for (const Skeletal::Point& point : points)
        {
            bounds.minX = std::min(bounds.minX, point.x);
            bounds.minY = std::min(bounds.minY, point.y);
            bounds.maxX = std::max(bounds.maxX, point.x);
            bounds.maxY = std::max(bounds.maxY, point.y);
        }
    }
}

// Inverted, so that the first point replaces both ends: after (5, 7), both minimum and maximum are
// (5, 7). If no vertex is visible, the bounds stay inverted.
constexpr SpineBounds NoBounds = {std::numeric_limits<float>::max(), std::numeric_limits<float>::max(),
                                  std::numeric_limits<float>::lowest(), std::numeric_limits<float>::lowest()};

// The keys of an attack's bone, relative to the skeleton.
SpineAttackTrack MakeAttackTrack(const Skeletal::SkeletonData& skeleton, const Skeletal::Animation& animation,
                                 const Skeletal::Curves& curves, const Skeletal::EventKey& event)
{
    SpineAttackTrack track;
    track.name = std::string_view(skeleton.events[size_t(event.event)]);
    // Cuts off the 12 characters of the prefix, so "attack_size_bite" leaves "bite". The caller
    // has checked that the name starts with it.
    track.attack = track.name.View().substr(SizePrefix.size());
    track.bone = std::string_view(skeleton.bones[size_t(curves.target)].name);
    track.start = event.time;
    const Skeletal::BonePose& bone = skeleton.setup.bones[size_t(curves.target)];
    const Skeletal::BonePose& root = skeleton.setup.bones.front();
    for (size_t key = 0; key < curves.times.size(); ++key)
        if (const float time = curves.times[key];
            time >= 0 && time <= animation.duration) // loops have more on both sides
            track.frames.insert(track.frames.end(), {time, curves.GetValue(key, 0) + bone.x + root.x,
                                                     curves.GetValue(key, 1) + bone.y + root.y});
    return track;
}

// The farthest distance of an attack's bone in the current pose.
float FindAttackReach(const Skeletal::SkeletonData& data, const Skeletal::Skeleton& skeleton)
{
    // Stays 0 if the skeleton has no such bone. A bone at (3, 4) has a reach of 5.
    float reach = 0;
    for (size_t bone = 0; bone < data.bones.size(); ++bone)
        if (std::string_view(data.bones[bone].name).starts_with(PositionPrefix))
        {
            const Skeletal::Point place = skeleton.GetPosition(int(bone));
            reach = std::max(reach, std::hypot(place.x, place.y));
        }
    return reach;
}

std::vector<SpineAttackTrack> FindAttackTracks(const Skeletal::SkeletonData& skeleton,
                                               const Skeletal::Animation& animation)
{
    // An event that occurs twice gives two tracks with different start times. One whose bone has
    // no translation curve in this animation gives none.
    std::vector<SpineAttackTrack> tracks;
    for (const Skeletal::EventKey& key : animation.events)
    {
        const std::string_view name = skeleton.events[size_t(key.event)];
        if (!name.starts_with(SizePrefix))
            continue;
        const std::string bone = std::string(PositionPrefix).append(name.substr(SizePrefix.size()));
        for (const Skeletal::Curves& curves : animation.curves)
        {
            if (curves.channel != Skeletal::Curves::Channel::Translate ||
                skeleton.bones[size_t(curves.target)].name != bone)
                continue;
            tracks.push_back(MakeAttackTrack(skeleton, animation, curves, key));
            // The first matching curve is enough; going on could add the same event again.
            break;
        }
    }
    return tracks;
}

// What all instances need to know of the animations, found by playing each once.
void BuildAnimationTables(SpineData& data)
{
    Skeletal::Skeleton skeleton(*data.skeletonData);
    Skeletal::AnimationState state(*data.skeletonData);
    if (data.skinName != "default")
        skeleton.SetSkin(data.skinName);
    SpineBounds bounds = NoBounds;
    // Nothing plays yet, so this measures the pose without an animation. It is stored under the
    // null key.
    Sample(0, skeleton, state, bounds);
    data.boundsByAnimation[nullptr] = bounds;
    for (const Skeletal::Animation& animation : data.skeletonData->animations)
    {
        if (std::vector<SpineAttackTrack> tracks = FindAttackTracks(*data.skeletonData, animation); !tracks.empty())
            data.attackTables[AsciiString(std::string_view(animation.name))] = std::move(tracks);
        bounds = NoBounds;
        // Not looped, so that the last sample shows the end of the animation and doesn't wrap
        // round to its start.
        state.SetAnimation(0, animation, false, 0);
        // These are steps, not points in time: an animation of 2 seconds is sampled at 0, 1 and 2.
        for (float seconds : {0.0f, animation.duration / 2, animation.duration / 2})
        {
            Sample(seconds, skeleton, state, bounds);
            // One value for the whole skeleton, the largest over the sampled poses of all its
            // animations.
            data.attackReach = std::max(data.attackReach, FindAttackReach(*data.skeletonData, skeleton));
        }
        // The key is the animation's address, so the list of animations must not be changed or
        // moved once the table is built.
        data.boundsByAnimation[&animation] = bounds;
    }
}

template <typename Records>
std::vector<AsciiString> NamesOf(const Records& records)
{
    std::vector<AsciiString> names;
    for (const auto& record : records)
        names.emplace_back(std::string_view(record.name));
    return names;
}

// Animation and skin names, read without loading textures.
struct NameLists
{
    std::vector<AsciiString> animations;
    std::vector<AsciiString> skins;
};

const NameLists& GetNameLists(const AsciiString& atlasName, const AsciiString& skeletonName)
{
    static auto& cache = *new std::map<AsciiString, NameLists>;
    const AsciiString& name = OwnOrAtlasName(skeletonName, atlasName);
    // The empty entry is added before the files are read, so files that fail are not tried again.
    // Entries of a map don't move, so the returned references stay valid.
    const auto [entry, isNew] = cache.try_emplace(atlasName + "_" + name);
    if (!isNew)
        return entry->second;
    if (const auto atlas = LoadAtlas(atlasName + ".atlas"))
        if (const auto skeleton = LoadSkeleton(name + ".skel", *atlas, 1))
            entry->second = {NamesOf(skeleton->animations), NamesOf(skeleton->skins)};
    return entry->second;
}
}

// Never returns null. Callers have to check atlas and skeletonData, which are null if their file
// couldn't be read.
std::unique_ptr<SpineData> ReadSpineData(const AsciiString& atlasName, const AsciiString& skeletonName,
                                         const AsciiString& skinName)
{
    auto data = std::make_unique<SpineData>();
    data->atlasName = atlasName;
    data->skeletonName = skeletonName;
    data->skinName = skinName;
    data->atlas = LoadAtlas(atlasName + ".atlas");
    if (!data->atlas)
        return data;
    const AsciiString folder = PathGetParent(atlasName);
    for (Skeletal::Atlas::Page& page : data->atlas->pages)
    {
        // Held by pointer, because the atlas page keeps the address of its texture while this list
        // still grows.
        data->textures.push_back(std::make_unique<SpineTexture>());
        // Pictures are named relative to the atlas: "units/cat" and "cat.png" give
        // "units/cat.png". Without a folder no slash is added.
        data->textures.back()->path = FindPicture((folder.IsEmpty() ? folder : folder + "/") + page.image);
        page.texture = data->textures.back().get();
    }
    // The pages need their textures before this, since the skeleton's attachments get theirs from
    // the atlas.
    data->skeletonData = LoadSkeleton(OwnOrAtlasName(skeletonName, atlasName) + ".skel", *data->atlas, GameScale);
    if (data->skeletonData)
        BuildAnimationTables(*data);
    return data;
}

SpineData& AcquireSpineData(const AsciiString& atlasName, const AsciiString& skeletonName, const AsciiString& skinName)
{
    // Looks first, so that a known skeleton costs no reading.
    if (const auto known = GetCache().find(Key{atlasName.View(), skeletonName.View(), skinName.View()});
        known != GetCache().end())
    {
        ++known->second->userCount;
        return *known->second;
    }
    return AcquireSpineData(ReadSpineData(atlasName, skeletonName, skinName));
}

SpineData& AcquireSpineData(std::unique_ptr<SpineData> read)
{
    const Key key = GetKey(*read);
    // If the same names have been cached since this record was read, the cached one wins and the
    // new one is destroyed on return.
    const auto [entry, isNew] = GetCache().try_emplace(key, std::move(read));
    // Only users of an existing record are added here. The first user has to be included in the
    // count that a new record starts with.
    if (isNew)
        FindTextures(*entry->second);
    else
        ++entry->second->userCount;
    return *entry->second;
}

void ReleaseSpineData(SpineData* data)
{
    // The pointer has to come from AcquireSpineData, or the search finds nothing to erase. The
    // textures go with the record, so it must not be released while the batch still holds
    // triangles that use them.
    if (data && --data->userCount == 0)
        GetCache().erase(GetCache().find(GetKey(*data)));
}

const std::vector<AsciiString>& GetSpineAnimationNames(const AsciiString& atlasName, const AsciiString& skeletonName)
{
    return GetNameLists(atlasName, skeletonName).animations;
}

// Expects a skeleton named like its atlas. The lists are shared with a call of
// GetSpineAnimationNames that leaves the skeleton's name empty.
const std::vector<AsciiString>& GetSpineSkinNames(const AsciiString& name) { return GetNameLists(name, name).skins; }
}
