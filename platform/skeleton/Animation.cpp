/*
 * Writes an animation's values for one moment into a pose. Curves move bones and tint slots; looks
 * and draw order change in steps, by the latest key. `time` is used as it comes, so looping is up
 * to the caller.
 */
#include "platform/skeleton/Animation.h"

#include <algorithm>

namespace Skeletal
{

namespace
{

// The last key up to a time; null before the first one
template <typename Key>
const Key* FindKey(const std::vector<Key>& keys, float time)
{
    // The keys must be sorted by time. With keys at 0, 0.5 and 1, time 0.5 finds the one at 1 and
    // steps back to the one at 0.5.
    const auto after =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    return after == keys.begin() ? nullptr : &*(after - 1);
}

// `base` may be the pose itself.
void ApplyCurves(const Curves& curves, float time, const Pose& base, Pose& pose)
{
    const std::vector<float>& times = curves.times;
    size_t key = 0;
    while (key + 1 < times.size() && times[key + 1] <= time)
        ++key;
    // With keys at 0 and 2, time 0.5 gives t = 0.25. Before the first key, t is clamped to 0,
    // which holds that key's value. The last key has no next one, so its length is taken as 1.
    const float length = key + 1 < times.size() ? times[key + 1] - times[key] : 1;
    const float t = std::clamp((time - times[key]) / length, 0.0f, 1.0f);
    // The last key needs spans, too. With two values per key, key 3 has spans 6 and 7.
    const Cubic* spans = &curves.spans[key * size_t(curves.GetWidth())];

    const size_t target = size_t(curves.target);
    switch (curves.channel)
    {
    case Curves::Channel::Rotate: pose.bones[target].rotation = base.bones[target].rotation + spans[0].At(t); break;
    case Curves::Channel::Translate:
        pose.bones[target].x = base.bones[target].x + spans[0].At(t);
        pose.bones[target].y = base.bones[target].y + spans[1].At(t);
        break;
    case Curves::Channel::Scale:
        pose.bones[target].scaleX = base.bones[target].scaleX * spans[0].At(t);
        pose.bones[target].scaleY = base.bones[target].scaleY * spans[1].At(t);
        break;
    case Curves::Channel::Colour:
    {
        const Colour colour = base.slots[target].colour;
        pose.slots[target].colour = {colour.red * spans[0].At(t), colour.green * spans[1].At(t),
                                     colour.blue * spans[2].At(t), colour.alpha * spans[3].At(t)};
        break;
    }
    }
}

}

void Animation::Apply(float time, const Pose& setup, Pose& pose) const
{
    // With 10 degrees in the setup, 30 in the pose and 5 from the curve, a bone gets 15, or 35 if
    // the animation adds.
    for (const Curves& each : curves)
        ApplyCurves(each, time, adds ? pose : setup, pose);
    for (const Looks& each : looks)
        if (const LookKey* key = FindKey(each.keys, time))
            pose.slots[size_t(each.slot)].look = key->look;
    if (const DrawOrderKey* key = FindKey(drawOrders, time))
        pose.drawOrder = key->order;
}

}
