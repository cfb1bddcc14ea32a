#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Recycled.h"
#include "game/defs/DefRef.h"
#include "game/gameplay/skeleton/SpineData.h"
#include "platform/skeleton/Clipper.h"

namespace Tavrel
{
class DefSprite;

// The camera for drawing figures.
struct SpineView
{
    Vector2 camera;     // position in the world
    Vector2 screenSize; // in pixels
    float height = 320; // height of the view, in world units
    int frame = 0;
    bool isOverlay = false; // drawn over everything, without a depth test
};

// Something attached to a figure and drawn before it.
class SpineDrawable
{
public:
    virtual void Render(const SpineView& view, float depth) = 0;

protected:
    ~SpineDrawable() = default;
};

struct SpineAnimationRequest
{
    AsciiString name;
    bool loop = false;
    int track = 0;
    float startFraction = -1; // 0 to 1; negative: from the start, unless it is playing already
    float timeScale = 1;
};

// An animation on one of an instance's tracks. Its clock also runs while the figure is off screen.
struct SpineTrack
{
    AsciiString name;
    float duration = 0;
    float time = 0;
    const Skeletal::Animation* animation = nullptr;
    bool loop = false;
    float timeScale = 1;
};

// An event fired by an animation.
struct SpineEvent
{
    AsciiString name;
    int track = 0;
};

// An animated figure in the world or on a screen: the hero, his jetpack, an enemy, a coin. Reloads when files or skin
// change in its definition. Main thread.
class SpineInstance
{
public:
    SpineInstance() = default;
    ~SpineInstance() { Unload(); }
    SpineInstance(const SpineInstance&) = delete;
    SpineInstance& operator=(const SpineInstance&) = delete;

    // File names come without extensions. Logs and returns false if they can't be loaded; the figure is empty then.
    bool Load(const AsciiString& newAtlasName, const AsciiString& newSkeletonName, const DefSprite* newDefinition);
    bool LoadFromDefinition(const DefSprite& sprite);
    bool LoadByNames(const AsciiString& atlas, const AsciiString& skel) { return Load(atlas, skel, nullptr); }
    void Unload(); // tracks go on playing after the next load
    bool IsLoaded() const { return figure != nullptr; }
    const SpineData* GetData() const { return data; }
    AsciiString ResolveSkin() const;

    // Animations
    bool SetAnimation(const SpineAnimationRequest& request); // false if there is no such animation or track
    void ClearTrack(int index);
    void SetTrackCount(int count);
    const std::vector<SpineTrack>& GetTracks() const { return tracks; }
    bool IsTrackFinished(int index) const;
    void SetTrackTimeScale(int index, float scale);
    void SetDefaultMix(float seconds);
    // Updates the pose only if the figure was drawn in that frame; always for AnyFrame.
    static constexpr int AnyFrame = -1;
    void Update(int frame, float seconds);

    // Bones. Positions are world offsets from the figure's position; angles are in radians, clockwise.
    bool GetBonePosition(std::string_view name, Vector2& offset) const;
    float GetBoneRotation(std::string_view name) const;
    float GetBoneScaleX(std::string_view name) const;
    int GetBoneCount() const;
    AsciiString GetBoneName(int index) const;

    float GetReach() const; // how far it extends from its position at most, in any direction

    // Attacks, as named in the skeleton
    enum class Attack
    {
        Unknown,
        Resting,
        Hitting
    };
    Attack FindAttack(std::string_view name, Vector2& offset) const; // offset: where it hits, as for bones
    float GetAttackReach() const;                                    // 0: no attacks

    // Slots
    void SetSlotVisible(std::string_view name, bool isOn);
    bool IsSlotVisible(int slot) const { return slotMask.empty() || slotMask[size_t(slot)]; }

    // Placement and look
    Vector2 position;
    float rotation = 0; // radians
    Vector2 scale{1, 1};
    bool flipX = false;
    bool flipY = false;
    Colour tint;        // channels from 128 up are full strength
    Colour darkTint{0}; // lightens dark parts; black: no effect
    bool visible = true;
    AsciiString skinOverride; // overrides the definition's

    // Behaviour
    bool paused = false;
    bool alwaysUpdate = false;
    bool collectEvents = false;
    std::vector<SpineEvent> events; // the reader clears it
    std::vector<SpineDrawable*> attachedDrawables;

private:
    friend void DrawSpineInstance(SpineInstance& instance, const SpineView& view, float depth);

    // Exists while loaded.
    struct Figure : Recycled
    {
        explicit Figure(const Skeletal::SkeletonData& skeletonData) : skeleton(skeletonData), state(skeletonData) {}

        void Pose(float seconds);
        void MatchFlips(const SpineInstance& instance);

        Skeletal::Skeleton skeleton;
        Skeletal::AnimationState state;
        Skeletal::Clipper clipper;
    };

    bool IsTrack(int index) const { return index >= 0 && size_t(index) < tracks.size(); }
    bool NeedsReload() const;
    float FindMix(const SpineTrack& track, const AsciiString& next) const;
    float FindStartTime(const SpineAnimationRequest& request, float duration) const;

    SpineData* data = nullptr;
    std::unique_ptr<Figure> figure;
    const SpineBounds* currentBounds = nullptr;
    DefRef<DefSprite> definition;
    AsciiString atlasName;
    AsciiString skeletonName;
    AsciiString skin;
    std::vector<SpineTrack> tracks = std::vector<SpineTrack>(1);
    std::vector<bool> slotMask; // empty: all slots are visible
    int lastDrawnFrame = 0;
};
}
