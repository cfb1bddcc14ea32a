#pragma once

#include "game/gameplay/skeleton/SpineInstance.h"

namespace Tavrel
{
struct DefSpriteSpineEvent;

// Receives animation events.
class SpineEventListener
{
public:
    virtual void OnSpineEvent(const AsciiString& text) = 0;
    // The sprite's record reacts to the event with a sound or an effect.
    virtual void OnSpriteEvent(const DefSpriteSpineEvent&) {}

protected:
    ~SpineEventListener() = default;
};

// Plays animations on one track of a figure, and passes their events to a listener.
class SkeletonTrackPlayer
{
public:
    // The caller owns figure and listener; both may be null.
    void Bind(SpineInstance* newFigure, const DefSprite* newSprite, int newTrack, SpineEventListener* newListener);

    bool Start(const AsciiString& name, bool loop, float speed = 1); // false if there is no such animation
    void Clear();
    void SetSpeed(float speed);
    void Update(); // once per frame, after the figure's own

    // Both are true while nothing plays.
    bool IsComplete() const; // has played once; a loop may be playing on
    bool HasEnded() const;   // has played once and isn't a loop

private:
    void Report(const AsciiString& event);

    SpineInstance* figure = nullptr;
    DefRef<DefSprite> sprite;
    SpineEventListener* listener = nullptr;
    int track = 0;
    std::vector<size_t> done; // reactions that come once per animation, and have come
};
}
