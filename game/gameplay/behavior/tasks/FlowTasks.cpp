/*
 * Decides which triggers fire and when, without touching the entity's look or movement. Each task
 * waits for its condition in its updates, fires a trigger from its settings and then finishes,
 * pauses or goes on watching. Counters and the state belong to the controller, so other tasks can
 * change them in between. The sender and the listener of custom events work as a pair: the world
 * delivers the event, the listener notes the sender and answers its controller, and the sender
 * counts the answers.
 */
#include "engine/core/Format.h"
#include "engine/render/IRenderer.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/RandomBag.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

// Tasks that control when other tasks start: by time, chance, counters, states or events.
namespace Tavrel
{
namespace
{
// Adds up the time of its updates and fires once. A time of 0 or less fires with the first update.
class TimerTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float seconds) override
    {
        const auto& settings = Get<TimerSettings>();
        elapsed += seconds;
        // The time is read again with each update, not fixed at the start.
        if (elapsed < Read(settings.time))
            return;
        Fire(settings.onTimeout);
        Finish();
    }

private:
    float elapsed = 0;
};
const RegisterTask<TimerTask, TimerSettings> timer("timer");

// Fires one of its triggers at random, and another one each time it is resumed.
class RandomTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override
    {
        // The bag is filled once, here, and then stays with the task, so draws after a pause come
        // from the same bag.
        for (const RandomSettings::Slot& slot : Get<RandomSettings>().slots)
            bag.Add(slot.trigger, {}, float(Read(slot.weight)));
        // Fires during the start instead of waiting for the next update. This also pauses or
        // finishes the task, just as a regular update would.
        if (Get<RandomSettings>().invokesOnCreate)
            Update(0);
    }

    void Update(float) override
    {
        // With nothing to draw, no trigger fires, but the task still pauses or finishes.
        if (const auto trigger = bag.Draw())
            Fire(*trigger);
        if (Get<RandomSettings>().pauses)
            Pause();
        else
            Finish();
    }

private:
    RandomBag<DefRef<DefTrigger>> bag;
};
const RegisterTask<RandomTask, RandomSettings> random("random");

// Watches a counter until it reaches its end.
class CounterTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override
    {
        if (Read(Get<CounterSettings>().resetsOnStart))
            SetValue(0);
    }

    void Update(float) override
    {
        const auto& settings = Get<CounterSettings>();
        const int value = GetController().GetCounter(settings.counter.Get());
        // Reacts only to a change. The exchange comes first, so that the last value is noted even
        // while it is below the maximum. With a maximum of 3, reaching 3 fires, staying there
        // doesn't, and going on to 4 fires again if the task still runs.
        if (value == std::exchange(last, value) || value < Read(settings.max))
            return;
        Fire(settings.onMax);
        // A reset takes precedence: the counter starts again from 0 and the task keeps watching,
        // even if it is also set to finish.
        if (Read(settings.resetsOnMax))
            SetValue(0);
        else if (Read(settings.finishesOnMax))
            Finish();
    }

    // Adds the current value to the description in brackets, such as "(3)".
    AsciiString Describe() const override
    {
        const int value = GetController().GetCounter(Get<CounterSettings>().counter.Get());
        return Format("{0} ({1})", BehaviorTask::Describe(), value);
    }

private:
    void SetValue(int value) { GetController().SetCounter(Get<CounterSettings>().counter.Get(), value); }

    // The value at the last update. It starts at -1 so that a counter already at its maximum, even
    // one of 0, fires with the first update.
    int last = -1;
};
const RegisterTask<CounterTask, CounterSettings> counter("counter");

// Looks at the controller's state once, fires what belongs to it and finishes.
class CheckStateTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float) override
    {
        const auto& settings = Get<CheckStateSettings>();
        const DefState* state = GetController().GetState();
        bool isKnown = false;
        // There is no stop at the first match: each slot with this state fires. Without a state,
        // no slot matches, not even one that is empty, and the default trigger fires.
        for (const CheckStateSettings::Slot& slot : settings.slots)
            if (state && slot.state == state)
            {
                isKnown = true;
                Fire(slot.trigger);
            }
        if (!isKnown)
            Fire(settings.defaultTrigger);
        Finish();
    }
};
const RegisterTask<CheckStateTask, CheckStateSettings> checkState("check_state");

// One trigger for each place the coin counter can have on the display; CheckCoinCounterTask fires
// exactly one of them.
struct CheckCoinCounterSettings : KindSettings
{
    void Bind(JsonSerializer& json) override
    {
        json.Field("on_missing", onMissing);
        json.Field("on_tablet", onTablet);
        json.Field("default_trigger", defaultTrigger);
    }

    DefRef<DefTrigger> onMissing;
    DefRef<DefTrigger> onTablet;
    DefRef<DefTrigger> defaultTrigger;
};

// In challenges and the boss rush, the display has a clock where others count coins. Tablets have the counter higher
// up.
class CheckCoinCounterTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        const auto& settings = Get<CheckCoinCounterSettings>();
        const DefGameMode* mode = GetWorld().GetGameMode();
        const bool isMissing = (mode && mode->IsChallenge()) || GetWorld().GetKind() == RunKind::BossRush;
        const bool isTablet = GetRenderer().IsTablet();
        // A missing counter goes before the tablet: in a challenge on a tablet, onMissing fires.
        Fire(isMissing ? settings.onMissing : isTablet ? settings.onTablet : settings.defaultTrigger);
    }
};
const RegisterTask<CheckCoinCounterTask, CheckCoinCounterSettings> checkCoinCounter("check_coin_counter");

// Sends an event and waits until enough entities have received it.
class EventSenderTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override
    {
        // The event is sent once, at the start; the updates only wait. Without an event nothing is
        // sent, and no answer can match either.
        const auto& settings = Get<CustomEventSenderSettings>();
        if (settings.customEvent)
            GetWorld().SendCustomEvent(*settings.customEvent, GetEntity(), settings.to);
    }

    void Update(float seconds) override
    {
        const auto& settings = Get<CustomEventSenderSettings>();
        const float timeout = Read(settings.timeout);
        // A timeout of 0 or less waits without limit. It is checked before the answers, so if both
        // are due in the same update, onTimeout fires.
        if (timeout > 0 && elapsed >= timeout)
            End(settings.onTimeout);
        else if (heardBy >= Read(settings.expectedAcks))
            End(settings.onAllAcks);
        // Added after the checks, so the first update still sees 0 and can't time out.
        elapsed += seconds;
    }

    // Called by the EventListenerTask of a receiver. A match adds 1, other events add 0, since
    // several senders can share a controller.
    void OnEventHeard(const DefCustomEvent& event) override
    {
        heardBy += Get<CustomEventSenderSettings>().customEvent == &event;
    }

private:
    void End(const DefRef<DefTrigger>& trigger)
    {
        Fire(trigger);
        Finish();
    }

    float elapsed = 0;
    int heardBy = 0;
};
const RegisterTask<EventSenderTask, CustomEventSenderSettings> eventSender("custom_event_sender");

// Reacts to events from other entities, with its next update.
class EventListenerTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void OnEventSent(const DefCustomEvent& event, GameEntity& sender, EventAudience audience) override
    {
        // Events from an ancestor are meant for its descendants, and the other way round.
        const auto& settings = Get<CustomEventListenerSettings>();
        // The audience is seen from the sender, settings.from from the listener, so the two family
        // directions are swapped: to hear its ancestors, the listener has to look for events sent
        // to offspring. The rest compare as they are.
        const EventAudience wanted = settings.from == EventAudience::Ancestry    ? EventAudience::Offspring
                                     : settings.from == EventAudience::Offspring ? EventAudience::Ancestry
                                                                                 : settings.from;
        // Keeps the serial instead of a pointer, because the sender may be gone by the next
        // update.
        if (settings.customEvent == &event && wanted == audience)
            senders.push_back(sender.GetSerial());
    }

    void Update(float) override
    {
        const auto& settings = Get<CustomEventListenerSettings>();
        // Goes by index and asks for the size each time, since a trigger may cause another event
        // that makes the list grow. It stops as soon as the task no longer runs, so with
        // finishesOnListened only the first event is answered.
        for (size_t i = 0; i < senders.size() && IsRunning(); ++i)
        {
            Fire(settings.onListened);
            // The lookup gives null if the sender no longer exists; the trigger has fired all the
            // same.
            const GameEntity* sender = Read(settings.sendsAck) ? GetWorld().Find(senders[i]) : nullptr;
            if (sender && sender->GetController())
                sender->GetController()->OnEventHeard(*settings.customEvent);
            if (Read(settings.finishesOnListened))
                Finish();
        }
        senders.clear();
    }

private:
    // One entry for each event heard since the last update, so a sender that sent twice is in here
    // twice.
    std::vector<int> senders;
};
const RegisterTask<EventListenerTask, CustomEventListenerSettings> eventListener("custom_event_listener");
}
}
