/*
 * Reads the lines about animations and turns their keys into cubic curves. ReadAnimation appends
 * an animation and sets loops; ReadAnimationLine then adds what the following lines say to that
 * last animation. ReadCurves reads the keys once, and for each target MakeCurves moves them to
 * their times, closes the loop and joins them with spans.
 */
#include "platform/skeleton/SkeletonSourceReader.h"

#include <algorithm>
#include <cmath>

// The sections about animations, and the curves through their keys
namespace Skeletal
{

// animation NAME SECONDS [loops] [adds]
void SkeletonSourceReader::ReadAnimation()
{
    Animation animation;
    animation.name = reader.Word();
    animation.duration = reader.Number();
    if (animation.duration < 0)
        reader.Fail("an animation can't be shorter than 0");
    // Kept in this class and not in the animation, as it decides how the keys of the following
    // lines are checked and closed.
    loops = reader.Take("loops");
    animation.adds = reader.Take("adds");
    source.data.animations.push_back(std::move(animation));
}

// event TIME NAME, order TIME: ..., SLOT shows KEYS, SLOT colour KEYS, or BONE ... move|turn|size KEYS
void SkeletonSourceReader::ReadAnimationLine()
{
    if (reader.Take("event"))
        return ReadEvent();
    if (reader.Take("order"))
        return ReadDrawOrder();

    // A slot and a bone may share a name, so the word after it decides. A copy looks ahead, which
    // leaves the reader in front of the name for ReadBones.
    const int slot = source.data.FindSlot(reader.Peek());
    TextReader ahead = reader;
    ahead.Word();
    if (slot >= 0 && (ahead.Peek() == "shows" || ahead.Peek() == "colour"))
    {
        reader.Word();
        if (reader.Take("shows"))
            return ReadLooks(slot);
        reader.Word();
        return ReadCurves(Curves::Channel::Colour, {slot});
    }
    std::vector<int> bones;
    ReadBones(bones);
    for (auto [word, channel] : {std::pair{"turn", Curves::Channel::Rotate},
                                 {"move", Curves::Channel::Translate},
                                 {"size", Curves::Channel::Scale}})
        if (reader.Take(word))
            return ReadCurves(channel, bones);
    reader.Fail("expected move, turn or size for a bone, shows or colour for a slot");
}

float SkeletonSourceReader::ReadKeyTime()
{
    const float time = reader.Number();
    const float duration = source.data.animations.back().duration;
    if (time < 0 || time > duration)
        reader.Fail("this key lies outside its animation");
    return time;
}

void SkeletonSourceReader::ReadEvent()
{
    const float time = ReadKeyTime();
    const std::string name(reader.RestOfLine());
    std::vector<std::string>& names = source.data.events;
    const auto known = std::find(names.begin(), names.end(), name);
    // For a new name this is the length of the list, which is the index that push_back gives it.
    const int event = int(known - names.begin());
    if (known == names.end())
        names.push_back(name);
    std::vector<EventKey>& events = source.data.animations.back().events;
    // Keeps events in order of time, whatever the order of the lines; one goes behind others of
    // the same time.
    events.insert(
        std::upper_bound(events.begin(), events.end(), time, [](float t, const EventKey& key) { return t < key.time; }),
        {time, event});
}

// TIME: LOOK|nothing, ...
void SkeletonSourceReader::ReadLooks(int slot)
{
    Looks looks{slot, {}};
    do
    {
        LookKey key;
        key.time = ReadKeyTime();
        reader.Take(":");
        const std::string_view name = reader.Word();
        if (name != "nothing")
            key.look = Find(source.data.FindLook(slot, name), "look", name);
        looks.keys.push_back(key);
    } while (reader.Take(","));
    source.data.animations.back().looks.push_back(std::move(looks));
}

// TIME: [SLOT over|under SLOT, ...]; no slots: the original order
void SkeletonSourceReader::ReadDrawOrder()
{
    DrawOrderKey key;
    key.time = ReadKeyTime();
    // Starts from the setup order, not from the key before, so each key holds a complete order.
    key.order = source.data.setup.drawOrder;
    reader.Take(":");
    while (!reader.Peek().empty())
    {
        const std::string_view moved = reader.Word(), side = reader.Word(), fixed = reader.Word();
        const int slot = Find(source.data.FindSlot(moved), "slot", moved);
        const int other = Find(source.data.FindSlot(fixed), "slot", fixed);
        if (side != "over" && side != "under")
            reader.Fail("expected over or under");
        // Taken out first, so that the place is found in the shortened list. In 0 1 2 3, moving 0
        // over 2 gives 1 2 0 3, and under gives 1 0 2 3. If both names mean the same slot, the
        // search finds nothing.
        std::erase(key.order, uint16_t(slot));
        const auto place = std::find(key.order.begin(), key.order.end(), uint16_t(other));
        if (place == key.order.end())
            reader.Fail("a slot can't be above itself");
        else
            key.order.insert(place + (side == "over" ? 1 : 0), uint16_t(slot));
        reader.Take(",");
    }
    source.data.animations.back().drawOrders.push_back(std::move(key));
}

// [later SECONDS [each SECONDS]] KEYS
void SkeletonSourceReader::ReadCurves(Curves::Channel channel, const std::vector<int>& targets)
{
    // With "later 0.1 each 0.05" three bones get delays of 0.1, 0.15 and 0.2.
    float delay = 0, step = 0;
    if (reader.Take("later"))
        delay = reader.Number();
    if (reader.Take("each"))
        step = reader.Number();
    const std::vector<Key> keys = ReadKeys(channel);
    // Failed keys may lack values or share a time, and the steps below index the former and divide
    // by the difference of the latter.
    if (reader.HasFailed())
        return;
    for (int target : targets)
    {
        Curves curves = MakeCurves(channel, keys, delay);
        curves.target = target;
        source.data.animations.back().curves.push_back(std::move(curves));
        delay += step;
    }
}

std::vector<SkeletonSourceReader::Key> SkeletonSourceReader::ReadKeys(Curves::Channel channel)
{
    const size_t width = size_t(Curves::GetWidth(channel));
    std::vector<Key> keys;
    do
    {
        Key key;
        key.time = ReadKeyTime();
        reader.Take(":");
        while (reader.IsNumberNext() && key.values.size() < width)
            key.values.push_back(reader.Number());
        // A single number scales both axes.
        if (channel == Curves::Channel::Scale && key.values.size() == 1)
            key.values.push_back(key.values[0]);
        if (key.values.size() != width)
            reader.Fail("a key here takes " + std::to_string(width) + " numbers");
        for (auto [word, pace] :
             {std::pair{"linear", Key::Pace::Linear}, {"hold", Key::Pace::Hold}, {"fast", Key::Pace::Fast}})
            if (reader.Take(word))
                key.pace = pace;
        if (!keys.empty() && key.time <= keys.back().time)
            reader.Fail("keys stand in order of time");
        keys.push_back(std::move(key));
    } while (reader.Take(","));
    // Without a delay, PlaceKeys would move such a key to time 0, where another may stand.
    if (loops && keys.size() > 1 && keys.back().time >= source.data.animations.back().duration)
        reader.Fail("a loop closes by itself: leave out the key at its end");
    return keys;
}

// Takes a copy of the keys, since each target shifts them by its own delay.
Curves SkeletonSourceReader::MakeCurves(Curves::Channel channel, std::vector<Key> keys, float delay) const
{
    PlaceKeys(keys, channel, delay);
    // A single key is constant and has no seam; CloseLoop counts on at least two.
    const bool closes = loops && keys.size() > 1;
    if (closes)
        CloseLoop(keys);

    Curves curves;
    curves.channel = channel;
    // In a loop of 2 with keys at 0.5 and 1.5, CloseLoop makes the times -1.5, -0.5, 0.5, 1.5, 2.5
    // and 3.5. The curve keeps -0.5 to 2.5, which covers the loop from 0 to 2.
    const size_t outermost = closes ? 1 : 0; // only shapes its neighbour's curve
    for (size_t key = outermost; key < keys.size() - outermost; ++key)
    {
        curves.times.push_back(keys[key].time);
        for (size_t part = 0; part < size_t(Curves::GetWidth(channel)); ++part)
            curves.spans.push_back(MakeSpan(keys, key, part));
    }
    return curves;
}

// Brings keys into the skeleton's units, and into the order of their delayed times.
void SkeletonSourceReader::PlaceKeys(std::vector<Key>& keys, Curves::Channel channel, float delay) const
{
    const float duration = source.data.animations.back().duration;
    for (Key& key : keys)
    {
        key.time += delay;
        // A key pushed past the end returns at the start: 1.8 with a delay of 0.5 in a loop of 2
        // gives 0.3.
        if (loops && keys.size() > 1)
            key.time -= std::floor(key.time / duration) * duration;
        // The source has y down and clockwise angles, the skeleton the reverse, hence the signs
        // here and below. Scales and colours need no change.
        if (channel == Curves::Channel::Rotate)
            key.values[0] = -key.values[0];
        if (channel == Curves::Channel::Translate)
            key.values = {key.values[0] * source.scale, -key.values[1] * source.scale};
    }
    // Keys that came back to the start still stand behind the others.
    std::sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

// Adds two neighbours at either end, so that the curve is smooth at the seam.
void SkeletonSourceReader::CloseLoop(std::vector<Key>& keys) const
{
    const float duration = source.data.animations.back().duration;
    const std::vector<Key> loop = keys;
    const auto shifted = [&](size_t index, float time)
    {
        Key key = loop[index % loop.size()];
        key.time += time;
        return key;
    };
    keys.insert(keys.begin(), {shifted(loop.size() - 2, -duration), shifted(loop.size() - 1, -duration)});
    keys.insert(keys.end(), {shifted(0, duration), shifted(1, duration)});
}

// The curve of one value from this key to the next
Cubic SkeletonSourceReader::MakeSpan(const std::vector<Key>& keys, size_t key, size_t part)
{
    const float value = keys[key].values[part];
    // Constant, as there is no next key or the value waits and then jumps to it.
    if (key + 1 == keys.size() || keys[key].pace == Key::Pace::Hold)
        return {value, 0, 0, 0};
    const float straight = GetSlope(keys, key, part);
    // Fast belongs to a key and acts on the spans on both sides of it. Linear belongs to the span
    // that starts at its key, and there it wins over fast.
    const auto getSpeed = [&](size_t end)
    {
        if (keys[key].pace == Key::Pace::Linear)
            return straight;
        return keys[end].pace == Key::Pace::Fast ? straight * 2 : GetPassingSpeed(keys, end, part);
    };
    // Speeds are per second, but the cubic runs from 0 to 1 over the span, so they are multiplied
    // by its length.
    const float length = keys[key + 1].time - keys[key].time;
    const float leaving = getSpeed(key) * length;
    const float arriving = getSpeed(key + 1) * length;
    const float change = straight * length;
    // The terms add up to the next key's value. From 10 to 20 with no speed at either end they are
    // 10, 0, 30 and -20; for a linear span the last two are 0.
    return {value, leaving, 3 * change - 2 * leaving - arriving, leaving + arriving - 2 * change};
}

float SkeletonSourceReader::GetSlope(const std::vector<Key>& keys, size_t key, size_t part)
{
    return (keys[key + 1].values[part] - keys[key].values[part]) / (keys[key + 1].time - keys[key].time);
}

// The speed at which a smooth curve passes a key: 0 at a turning point, else between the speeds on both sides
float SkeletonSourceReader::GetPassingSpeed(const std::vector<Key>& keys, size_t key, size_t part)
{
    // An open curve starts and ends at rest, as there is no slope on the outer side.
    if (key == 0 || key + 1 == keys.size())
        return 0;
    const float before = GetSlope(keys, key - 1, part);
    const float after = GetSlope(keys, key, part);
    // If the slopes have opposite signs or one is flat, any speed but 0 would carry the curve past
    // the key's value.
    if (before * after <= 0)
        return 0;
    const float lengthBefore = keys[key].time - keys[key - 1].time;
    const float lengthAfter = keys[key + 1].time - keys[key].time;
    // A harmonic mean in which the shorter side weighs more. It leans towards the smaller slope: 1
    // and 4 over a second each give 6 / (3 + 0.75) = 1.6.
    const float first = 2 * lengthAfter + lengthBefore;
    const float second = lengthAfter + 2 * lengthBefore;
    return (first + second) / (first / before + second / after);
}

}
