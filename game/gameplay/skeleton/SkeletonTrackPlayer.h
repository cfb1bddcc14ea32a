#pragma once

#include "game/gameplay/skeleton/SpineInstance.h"

namespace Tavrel
{
struct DefSpriteSpineEvent;

// Hears what animations fire.
class SpineEventListener
{
public:
    virtual void OnSpineEvent(const AsciiString& text) = 0;
    virtual void OnSpriteEvent(const DefSpriteSpineEvent&) {} // the sprite wants this sound or effect now

protected:
    ~SpineEventListener() = default;
};

// Plays animations on one track of a figure, and tells its listener of their events.
class SkeletonTrackPlayer
{
public:
    // The figure and the listener, which may be none, stay with the caller.
    void Bind(SpineInstance* newFigure, const DefSprite* newSprite, int newTrack, SpineEventListener* newListener);

    void Start(const AsciiString& name, bool loop, float speed = 1);
    void Clear();
    void SetSpeed(float speed);
    void Update(); // once a frame, after the figure's own

    // Both hold while nothing plays.
    bool IsComplete() const; // it has played to its end, and may have begun again
    bool HasEnded() const;   // and won't begin again

private:
    void Tell(const AsciiString& event);

    SpineInstance* figure = nullptr;
    DefRef<DefSprite> sprite;
    SpineEventListener* listener = nullptr;
    int track = 0;
    std::vector<size_t> done; // the sprite's events that come once in an animation, and have come
};
}
