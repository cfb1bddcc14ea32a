/*
 * Starts animations on one track of a bound figure and hands that track's events to a listener.
 * Bind has to come first, since without a figure nothing plays and the player counts as complete.
 * Update then takes the queued events once a frame, and Report passes them on, after the reactions
 * that the sprite's record lists for them.
 */
#include "game/gameplay/skeleton/SkeletonTrackPlayer.h"

#include "game/defs/DefSprite.h"

#include <algorithm>

namespace Tavrel
{
void SkeletonTrackPlayer::Bind(SpineInstance* newFigure, const DefSprite* newSprite, int newTrack,
                               SpineEventListener* newListener)
{
    figure = newFigure;
    sprite = newSprite;
    track = newTrack;
    listener = newListener;
    if (!figure)
        return;
    figure->collectEvents = true;
    // The list grows but doesn't shrink here, since another player may use a higher track. With
    // track 2 and one existing track, the count becomes 3.
    if (int(figure->GetTracks().size()) <= track)
        figure->SetTrackCount(track + 1);
}

bool SkeletonTrackPlayer::Start(const AsciiString& name, bool loop, float speed)
{
    done.clear();
    return figure && figure->SetAnimation({name, loop, track, 0, speed});
}

void SkeletonTrackPlayer::Clear()
{
    if (figure)
        figure->ClearTrack(track);
}

void SkeletonTrackPlayer::SetSpeed(float speed)
{
    if (figure)
        figure->SetTrackTimeScale(track, speed);
}

void SkeletonTrackPlayer::Update()
{
    if (!figure || figure->events.empty())
        return;
    // A listener may start the next animation, whose first events belong to the next frame.
    std::vector<SpineEvent> events;
    std::swap(events, figure->events);
    for (const SpineEvent& event : events)
    {
        // Events of other tracks go back into the queue, for the players bound to those tracks.
        if (event.track == track)
            Report(event.name);
        else
            figure->events.push_back(event);
    }
}

void SkeletonTrackPlayer::Report(const AsciiString& event)
{
    if (!listener)
        return;
    if (const DefSprite* record = sprite.Get())
    {
        for (size_t i = 0; i < record->spineEvents.size(); ++i)
        {
            const DefSpriteSpineEvent& reaction = record->spineEvents[i];
            // The list holds positions, not event names, so two reactions to the same event are
            // remembered separately.
            if (reaction.eventName != event || std::find(done.begin(), done.end(), i) != done.end())
                continue;
            if (reaction.isOncePerAnim)
                done.push_back(i);
            listener->OnSpriteEvent(reaction);
        }
    }
    listener->OnSpineEvent(event);
}

bool SkeletonTrackPlayer::IsComplete() const { return !figure || figure->IsTrackFinished(track); }

bool SkeletonTrackPlayer::HasEnded() const
{
    return IsComplete() && !(figure && figure->GetTracks()[size_t(track)].loop);
}
}
