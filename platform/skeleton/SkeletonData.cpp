/*
 * Checks that the lists of a skeleton fit together, finds records by name and connects attachments
 * to an atlas. IsSound tests indices, orders and list lengths with the helpers before it, so that
 * Skeleton can use them as indices without testing again. AttachTo looks up parts by name and
 * turns coordinates within a part into coordinates on its page; it has to run again when the
 * coordinates change.
 */
#include "platform/skeleton/SkeletonData.h"

#include <algorithm>
#include <functional>

namespace Skeletal
{

namespace
{

// Gives the first record with this name, so a later duplicate can't be found.
template <typename Record>
int FindNamed(const std::vector<Record>& records, std::string_view name)
{
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const Record& each) { return each.name == name; });
    return found == records.end() ? -1 : int(found - records.begin());
}

template <typename List>
bool IsIndex(int index, const List& list)
{
    return index >= 0 && size_t(index) < list.size();
}

// True if the order names each slot exactly once. The length alone isn't enough: for 3 slots, 0 2
// 2 has the right length but leaves slot 1 unseen. A number out of range takes the place of a slot
// and so fails one of the two tests.
bool IsOrder(const std::vector<uint16_t>& order, size_t count)
{
    std::vector<bool> seen(count);
    for (uint16_t slot : order)
        if (slot < count)
            seen[slot] = true;
    return order.size() == count && std::find(seen.begin(), seen.end(), false) == seen.end();
}

// ComputeVertices walks the influences by their counts, so the counts must add up to the length of
// the list. A polygon has no picture and thus no coordinates; other kinds have one for each
// vertex. The kind is tested because a file can hold a number beyond the last one.
bool IsSound(const Attachment& attachment, const SkeletonData& data)
{
    size_t influences = 0;
    for (uint8_t count : attachment.influenceCounts)
        influences += count;
    const size_t vertices = attachment.GetVertexCount();
    const bool isPolygon = attachment.kind == Attachment::Kind::Clipping;
    return attachment.kind <= Attachment::Kind::Clipping && influences == attachment.influences.size() &&
           attachment.coordinates.size() == (isPolygon ? 0 : vertices) && attachment.triangles.size() % 3 == 0 &&
           std::all_of(attachment.influences.begin(), attachment.influences.end(),
                       [&](const Attachment::Influence& each) { return IsIndex(each.bone, data.bones); }) &&
           std::all_of(attachment.triangles.begin(), attachment.triangles.end(),
                       [&](uint16_t corner) { return corner < vertices; });
}

bool IsSound(const Curves& curves, const SkeletonData& data)
{
    // Comes first, since the list of targets and the width below depend on the channel.
    if (curves.channel > Curves::Channel::Colour)
        return false;
    const bool hasTarget = curves.channel == Curves::Channel::Colour ? IsIndex(curves.target, data.slots)
                                                                     : IsIndex(curves.target, data.bones);
    // Looks for a key that isn't later than the one before it, so equal times fail too: 0, 1, 1 is
    // out of order.
    const bool isInOrder =
        std::adjacent_find(curves.times.begin(), curves.times.end(), std::greater_equal<>()) == curves.times.end();
    // Each key has one cubic for each value: 3 times in a channel of width 2 need 6 spans.
    return hasTarget && isInOrder && !curves.times.empty() &&
           curves.spans.size() == curves.times.size() * size_t(curves.GetWidth());
}

bool IsSound(const Animation& animation, const SkeletonData& data)
{
    return animation.duration >= 0 &&
           std::all_of(animation.curves.begin(), animation.curves.end(),
                       [&](const Curves& each) { return IsSound(each, data); }) &&
           std::all_of(animation.looks.begin(), animation.looks.end(),
                       [&](const Looks& each)
                       {
                           return IsIndex(each.slot, data.slots) && !each.keys.empty() &&
                                  std::all_of(each.keys.begin(), each.keys.end(),
                                              [&](const LookKey& key)
                                              { return key.look == -1 || IsIndex(key.look, data.looks); });
                       }) &&
           std::all_of(animation.drawOrders.begin(), animation.drawOrders.end(),
                       [&](const DrawOrderKey& key) { return IsOrder(key.order, data.slots.size()); }) &&
           std::all_of(animation.events.begin(), animation.events.end(),
                       [&](const EventKey& key) { return IsIndex(key.event, data.events); });
}

}

bool SkeletonData::IsSound() const
{
    const auto all = [](const auto& list, auto test) { return std::all_of(list.begin(), list.end(), test); };
    // Bone 3 may have the parent -1, 0, 1 or 2. This rules out cycles and lets
    // UpdateWorldTransforms do with one pass.
    for (size_t i = 0; i < bones.size(); ++i)
        if (bones[i].parent < -1 || bones[i].parent >= int(i))
            return false;
    // The helpers need their namespace in front, because this method hides functions of the same
    // name.
    return setup.bones.size() == bones.size() && setup.slots.size() == slots.size() &&
           IsOrder(setup.drawOrder, slots.size()) &&
           all(setup.slots, [&](const SlotPose& slot) { return slot.look == -1 || IsIndex(slot.look, looks); }) &&
           all(slots, [&](const Slot& slot) { return IsIndex(slot.bone, bones) && slot.blend <= BlendMode::Screen; }) &&
           all(looks, [&](const Look& look) { return IsIndex(look.slot, slots); }) &&
           all(skins,
               [&](const Skin& skin)
               {
                   return skin.attachments.size() == looks.size() &&
                          all(skin.attachments, [&](int index)
                              { return index == -1 || index == Skin::NoAttachment || IsIndex(index, attachments); });
               }) &&
           all(attachments, [&](const Attachment& each) { return Skeletal::IsSound(each, *this); }) &&
           all(animations, [&](const Animation& each) { return Skeletal::IsSound(each, *this); });
}

int SkeletonData::FindBone(std::string_view name) const { return FindNamed(bones, name); }
int SkeletonData::FindSlot(std::string_view name) const { return FindNamed(slots, name); }
int SkeletonData::FindSkin(std::string_view name) const { return FindNamed(skins, name); }

// The name alone isn't enough, as two slots may each have a look called the same.
int SkeletonData::FindLook(int slot, std::string_view name) const
{
    const auto found = std::find_if(looks.begin(), looks.end(),
                                    [&](const Look& look) { return look.slot == slot && look.name == name; });
    return found == looks.end() ? -1 : int(found - looks.begin());
}

const Animation* SkeletonData::FindAnimation(std::string_view name) const
{
    const int index = FindNamed(animations, name);
    return index < 0 ? nullptr : &animations[size_t(index)];
}

bool SkeletonData::AttachTo(const Atlas& atlas, std::string& error)
{
    for (Attachment& attachment : attachments)
    {
        if (attachment.kind == Attachment::Kind::Clipping)
            continue;
        const int index = atlas.Find(attachment.part);
        // Attachments before this one have already been changed by then.
        if (index < 0)
        {
            error = "the atlas has no part \"" + attachment.part + '"';
            return false;
        }
        const Atlas::Part& part = atlas.parts[size_t(index)];
        const Atlas::Page& page = atlas.pages[size_t(part.page)];
        attachment.page = part.page;
        attachment.texture = page.texture;
        attachment.pageCoordinates.clear();
        // A part 32 wide at 64 on a page 256 wide turns 0.5 into (64 + 16) / 256 = 0.3125.
        for (const Point& point : attachment.coordinates)
            attachment.pageCoordinates.push_back({(part.x + point.x * part.width) / float(page.width),
                                                  (part.y + point.y * part.height) / float(page.height)});
    }
    return true;
}

}
