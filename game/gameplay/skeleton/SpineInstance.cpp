/*
 * Plays skeletal animations on one figure and tells where its bones and attacks are. Load takes
 * shared data from the cache, builds the figure on it and restarts the animations named in the
 * tracks; Unload undoes this but keeps the names. Each track has a clock beside the animation
 * state, which Update advances even when it skips the pose, so questions of time are answered from
 * the clocks and questions of place from the last pose.
 */
#include "game/gameplay/skeleton/SpineInstance.h"

#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "game/defs/DefSprite.h"

#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float WorldUnitsPerSkeletonUnit = 0.5f;
}

bool SpineInstance::Load(const AsciiString& newAtlasName, const AsciiString& newSkeletonName,
                         const DefSprite* newDefinition)
{
    Unload();
    definition = newDefinition;
    atlasName = newAtlasName;
    skeletonName = newSkeletonName;
    skin = ResolveSkin();
    data = &AcquireSpineData(atlasName, skeletonName, skin);
    // On failure data stays set, so NeedsReload does not try the same files again on each frame.
    // The next Unload releases it.
    if (!data->skeletonData)
        return false;

    figure = std::make_unique<Figure>(*data->skeletonData);
    if (skin != "default" && !figure->skeleton.SetSkin(skin))
        Log("{0}: there is no skin \"{1}\"", atlasName, skin);
    figure->state.SetEventListener(
        [this](int track, const std::string& name)
        {
            if (collectEvents && !name.empty())
                events.push_back({std::string_view(name), track});
        });
    figure->Pose(0);
    currentBounds = &data->boundsByAnimation[nullptr];
    // The mask goes by slot index, so hidden slots survive a reload only if the slot count is the
    // same.
    if (slotMask.size() != data->skeletonData->slots.size())
        slotMask.clear();
    for (int i = 0; i < int(tracks.size()); ++i)
        if (const SpineTrack track = tracks[size_t(i)]; !track.name.IsEmpty())
            SetAnimation({track.name, track.loop, i});
    return true;
}

bool SpineInstance::LoadFromDefinition(const DefSprite& sprite)
{
    return Load(sprite.filename, sprite.filenameSkel, &sprite);
}

void SpineInstance::Unload()
{
    // The figure was built on the skeleton data, and the bounds and animations point into it, so
    // they go before the release. Names and loop flags stay for the next Load.
    figure = nullptr;
    currentBounds = nullptr;
    for (SpineTrack& track : tracks)
        track.animation = nullptr;
    ReleaseSpineData(std::exchange(data, nullptr));
}

AsciiString SpineInstance::ResolveSkin() const
{
    if (!skinOverride.IsEmpty())
        return skinOverride;
    return definition && !definition->skin.IsEmpty() ? definition->skin : "default";
}

bool SpineInstance::SetAnimation(const SpineAnimationRequest& request)
{
    if (!figure || !IsTrack(request.track))
        return false;
    SpineTrack& track = tracks[size_t(request.track)];
    const Skeletal::Animation* animation = data->skeletonData->FindAnimation(request.name);
    // Asking again for an animation that is already on the track leaves it running. A loop flag,
    // old or new, or a start fraction from 0 up makes it start afresh.
    const bool isNews = animation != track.animation || request.loop || track.loop || request.startFraction >= 0;
    track.loop = request.loop;
    if (!animation || !isNews)
        return animation != nullptr;

    const float start = FindStartTime(request, animation->duration);
    // FindMix reads the outgoing name from the track, so it has to run before the track is
    // overwritten below.
    figure->state.SetAnimation(request.track, *animation, request.loop, FindMix(track, request.name), start);
    figure->state.SetTimeScale(request.track, request.timeScale);
    figure->Pose(0);
    track.name = request.name;
    track.timeScale = request.timeScale;
    track.animation = animation;
    track.duration = animation->duration;
    track.time = start;
    // Only track 0 decides the bounds. Map entries keep their address, so the pointer holds until
    // the data is released.
    if (request.track == 0)
        currentBounds = &data->boundsByAnimation[animation];
    return true;
}

// Seconds to fade from the track's animation to the next one; the first matching entry counts.
float SpineInstance::FindMix(const SpineTrack& track, const AsciiString& next) const
{
    if (!track.animation)
        return 0;
    if (!definition)
        return -1; // the default
    for (const SpriteMix& mix : definition->mixes)
        if (mix.source == track.name && mix.destination == next)
            return mix.duration;
    return definition->defaultMix;
}

float SpineInstance::FindStartTime(const SpineAnimationRequest& request, float duration) const
{
    // A coin at (100, 600) starts 500 * 0.002 = 1 second in, which a duration of 0.8 wraps to 0.2.
    // The position must therefore be set before the animation.
    if (request.name == "coin_basic_idle") // coins at different places bob one after the other
        return duration > 0 ? std::fmod(std::abs(position.y - position.x) * 0.002f, duration) : 0;
    return request.startFraction >= 0 ? duration * request.startFraction : 0;
}

void SpineInstance::ClearTrack(int index)
{
    if (!IsTrack(index) || !tracks[size_t(index)].animation)
        return;
    tracks[size_t(index)] = SpineTrack();
    figure->state.ClearTrack(index);
    figure->Pose(0);
}

void SpineInstance::SetTrackCount(int count)
{
    const int allowed = std::clamp(count, 0, Skeletal::AnimationState::TrackCount);
    // Tracks to be dropped are cleared while their index is still valid, since ClearTrack ignores
    // others and the animation state would keep them.
    for (int i = allowed; i < int(tracks.size()); ++i)
        ClearTrack(i);
    tracks.resize(size_t(allowed));
}

bool SpineInstance::IsTrackFinished(int index) const
{
    // A missing or empty track counts as finished. The clock is not wrapped, so a looping track is
    // finished from the end of its first round on.
    return !IsTrack(index) || tracks[size_t(index)].duration <= tracks[size_t(index)].time;
}

void SpineInstance::SetTrackTimeScale(int index, float scaleOfTime)
{
    if (!IsTrack(index))
        return;
    tracks[size_t(index)].timeScale = scaleOfTime;
    if (figure)
        figure->state.SetTimeScale(index, scaleOfTime);
}

void SpineInstance::SetDefaultMix(float seconds)
{
    if (figure)
        figure->state.SetDefaultMix(seconds);
}

bool SpineInstance::NeedsReload() const
{
    const bool hasOtherFiles =
        definition && (definition->filename != atlasName || definition->filenameSkel != skeletonName);
    return data && (hasOtherFiles || skin != ResolveSkin());
}

void SpineInstance::Update(int frame, float seconds)
{
    if (NeedsReload())
    {
        if (const DefSprite* sprite = definition.Get())
            LoadFromDefinition(*sprite);
        else
            Load(AsciiString(atlasName), AsciiString(skeletonName), nullptr);
    }
    if (!figure)
        return;
    figure->skeleton.SetScale(flipX ? -1.0f : 1.0f, flipY ? -1.0f : 1.0f);
    const float step = paused ? 0 : seconds;
    for (SpineTrack& track : tracks)
        track.time += step * track.timeScale;

    const bool isSeen = frame == AnyFrame || frame == lastDrawnFrame || alwaysUpdate;
    // A single track with a duration of 0 holds a still pose, which SetAnimation has already
    // applied.
    const bool isMoving = tracks.size() > 1 || (!tracks.empty() && tracks[0].duration > 0);
    if (isSeen && isMoving)
        figure->Pose(step);
}

// The order matters: time moves on, the animations set the bones, then the world transforms follow
// from them. With 0 seconds it shows a new animation at once without advancing it.
void SpineInstance::Figure::Pose(float seconds)
{
    state.Update(seconds);
    state.Apply(skeleton);
    skeleton.UpdateWorldTransforms();
}

void SpineInstance::Figure::MatchFlips(const SpineInstance& instance)
{
    if (instance.flipX == (skeleton.GetScaleX() < 0) && instance.flipY == (skeleton.GetScaleY() < 0))
        return;
    skeleton.SetScale(instance.flipX ? -1.0f : 1.0f, instance.flipY ? -1.0f : 1.0f);
    skeleton.UpdateWorldTransforms();
}

bool SpineInstance::GetBonePosition(std::string_view name, Vector2& offset) const
{
    const int bone = figure ? data->skeletonData->FindBone(name) : -1;
    if (bone < 0)
        return false;
    const Skeletal::Point place = figure->skeleton.GetPosition(bone);
    // Skeleton y points up and world y down: at scale 1, a bone at (40, 100) gives (20, -50).
    offset = Vector2{scale.x * place.x, -scale.y * place.y} * WorldUnitsPerSkeletonUnit;
    if (rotation != 0)
    {
        const float angle = flipX ? -rotation : rotation;
        const float cosine = std::cos(angle), sine = std::sin(angle);
        offset = {offset.x * cosine - offset.y * sine, offset.x * sine + offset.y * cosine};
    }
    return true;
}

float SpineInstance::GetBoneRotation(std::string_view name) const
{
    const int bone = figure ? data->skeletonData->FindBone(name) : -1;
    return bone < 0 ? 0 : -figure->skeleton.GetRotation(bone) * RadiansPerDegree;
}

float SpineInstance::GetBoneScaleX(std::string_view name) const
{
    const int bone = figure ? data->skeletonData->FindBone(name) : -1;
    return bone < 0 ? 1 : figure->skeleton.pose.bones[size_t(bone)].scaleX;
}

float SpineInstance::GetReach() const
{
    constexpr float Margin = 1.25f; // since bounds come from three poses only
    if (!currentBounds)
        return 0;
    // Takes the farther side on each axis and the diagonal of both, which rotation does not
    // change: x from -30 to 50 and y from 0 to 120 give 130, and 162.5 with the margin.
    const auto& [minX, minY, maxX, maxY] = *currentBounds;
    return Margin * std::hypot(std::max(std::abs(minX), std::abs(maxX)) * scale.x,
                               std::max(std::abs(minY), std::abs(maxY)) * scale.y);
}

int SpineInstance::GetBoneCount() const { return figure ? int(data->skeletonData->bones.size()) : 0; }

AsciiString SpineInstance::GetBoneName(int index) const
{
    if (index < 0 || index >= GetBoneCount())
        return {};
    return std::string_view(data->skeletonData->bones[size_t(index)].name);
}

// Unknown means that no animation has this attack or nothing is loaded, Resting that none of its
// tracks hits now. The offset is written only with Hitting.
SpineInstance::Attack SpineInstance::FindAttack(std::string_view name, Vector2& offset) const
{
    Attack found = Attack::Unknown;
    if (!figure)
        return found;
    for (const auto& [animation, attacks] : data->attackTables)
        for (const SpineAttackTrack& attack : attacks)
        {
            if (attack.attack != name)
                continue;
            found = Attack::Resting;
            for (const SpineTrack& track : tracks)
            {
                const float time =
                    track.loop && track.duration > 0 ? std::fmod(track.time, track.duration) : track.time;
                // Frames hold three floats per key, so the third from the end is the time of the
                // last key: index 6 of 9 with three keys. There must be at least one key.
                const bool isOn = time >= attack.start && time <= attack.frames[attack.frames.size() - 3];
                if (track.animation && track.name == animation && isOn && GetBonePosition(attack.bone, offset))
                    return Attack::Hitting;
            }
        }
    return found;
}

float SpineInstance::GetAttackReach() const
{
    return figure ? data->attackReach * WorldUnitsPerSkeletonUnit * std::max(scale.x, scale.y) : 0;
}

void SpineInstance::SetSlotVisible(std::string_view name, bool isOn)
{
    if (!figure)
        return;
    // An empty mask shows all slots, so it is filled before one of them can be hidden.
    if (slotMask.empty())
        slotMask.assign(data->skeletonData->slots.size(), true);
    if (const int slot = data->skeletonData->FindSlot(name); slot >= 0)
        slotMask[size_t(slot)] = isOn;
}
}
