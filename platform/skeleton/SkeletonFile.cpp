/*
 * Converts a skeleton to bytes and back with one set of Bind functions. They pass the fields of
 * each record in a fixed order to a Writer, which appends them, or to a Reader, which fills them
 * in. ReadSkeleton tests the signature and version, reads the fields, checks them with IsSound and
 * then looks up the atlas. The order and types of the fields are the format, so changing them
 * calls for a new Version.
 */
#include "platform/skeleton/SkeletonFile.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <type_traits>

namespace Skeletal
{

namespace
{

// Numbers are copied as they lie in memory, so the machine's byte order becomes that of the file.
static_assert(std::endian::native == std::endian::little);

constexpr uint32_t Signature = 0x4c454b53; // "SKEL"
constexpr uint32_t Version = 2;

class Writer
{
public:
    template <typename Value>
    void Number(Value& value)
    {
        const auto* raw = reinterpret_cast<const std::byte*>(&value);
        bytes.insert(bytes.end(), raw, raw + sizeof(Value));
    }
    // The scale applies to reading; lengths are written as they are.
    void Length(float& value) { Number(value); }
    template <typename List>
    void Count(List& list)
    {
        uint32_t count = uint32_t(list.size());
        Number(count);
    }
    void Check(bool) {}

    std::vector<std::byte> bytes;
};

// After an error values keep their defaults and lists stay empty.
class Reader
{
public:
    Reader(std::span<const std::byte> newBytes, float newScale) : bytes(newBytes), scale(newScale) {}

    template <typename Value>
    void Number(Value& value)
    {
        if (!Check(bytes.size() >= sizeof(Value)))
            return;
        // A number can start at any offset, so it is copied and not read through a cast pointer.
        std::memcpy(&value, bytes.data(), sizeof(Value));
        bytes = bytes.subspan(sizeof(Value));
        // NaN or infinity would spread to every transform computed from it.
        if constexpr (std::is_floating_point_v<Value>)
            Check(std::isfinite(value));
    }
    void Length(float& value)
    {
        Number(value);
        value *= scale;
    }
    template <typename List>
    void Count(List& list)
    {
        // An impossible count, such as 4 billion with 100 bytes left, is caught before memory is
        // taken for it.
        uint32_t count = 0;
        Number(count);
        if (Check(count <= bytes.size())) // each element takes at least a byte
            list.resize(count);
    }
    // Dropping the remaining bytes makes each later Number fail and each later Count give 0. So
    // the Bind functions run to their end without testing for errors, and isDamaged is looked at
    // once, after them.
    bool Check(bool holds)
    {
        if (!holds)
        {
            isDamaged = true;
            bytes = {};
        }
        return holds;
    }

    bool isDamaged = false;
    std::span<const std::byte> bytes;
    float scale;
};

// Each record lists its fields once, for reading and writing.

template <typename File, typename Record>
void Bind(File& file, std::vector<Record>& list);

// Enums are taken as they come, even numbers without a name; IsSound rejects those later.
template <typename File, typename Number>
requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
void Bind(File& file, Number& value) { file.Number(value); }

template <typename File>
void Bind(File& file, std::string& text)
{
    file.Count(text);
    for (char& character : text)
        file.Number(character);
}

template <typename File>
void Bind(File& file, Point& place)
{
    file.Length(place.x);
    file.Length(place.y);
}

template <typename File>
void Bind(File& file, Colour& colour)
{
    for (float* value : {&colour.red, &colour.green, &colour.blue, &colour.alpha})
        file.Number(*value);
}

template <typename File>
void Bind(File& file, BonePose& bone)
{
    // Only the position is a length; the angle and scales are the same at any size.
    file.Length(bone.x);
    file.Length(bone.y);
    for (float* value : {&bone.rotation, &bone.scaleX, &bone.scaleY})
        file.Number(*value);
}

template <typename File>
void Bind(File& file, SlotPose& slot)
{
    Bind(file, slot.colour);
    Bind(file, slot.look);
}

template <typename File>
void Bind(File& file, Pose& pose)
{
    Bind(file, pose.bones);
    Bind(file, pose.slots);
    Bind(file, pose.drawOrder);
}

template <typename File>
void Bind(File& file, Bone& bone)
{
    Bind(file, bone.name);
    Bind(file, bone.parent);
}

template <typename File>
void Bind(File& file, Slot& slot)
{
    Bind(file, slot.name);
    Bind(file, slot.bone);
    Bind(file, slot.blend);
    // When reading, dark is still empty, so this starts as 0 and the file's byte replaces it. Any
    // byte but 0 means that a colour follows.
    uint8_t hasDark = slot.dark.has_value();
    Bind(file, hasDark);
    if (hasDark)
        Bind(file, slot.dark ? *slot.dark : slot.dark.emplace());
}

template <typename File>
void Bind(File& file, Attachment::Influence& influence)
{
    Bind(file, influence.bone);
    Bind(file, influence.position);
    Bind(file, influence.weight);
}

template <typename File>
void Bind(File& file, Attachment& attachment)
{
    Bind(file, attachment.kind);
    Bind(file, attachment.part);
    Bind(file, attachment.colour);
    Bind(file, attachment.vertices);
    Bind(file, attachment.influenceCounts);
    Bind(file, attachment.influences);
    // These go from 0 to 1 within the part. The Bind for points would scale them like lengths.
    file.Count(attachment.coordinates);
    for (Point& coordinate : attachment.coordinates)
    {
        file.Number(coordinate.x);
        file.Number(coordinate.y);
    }
    Bind(file, attachment.triangles);
    Bind(file, attachment.lastClipped);
}

template <typename File>
void Bind(File& file, Look& look)
{
    Bind(file, look.slot);
    Bind(file, look.name);
}

template <typename File>
void Bind(File& file, Skin& skin)
{
    Bind(file, skin.name);
    Bind(file, skin.attachments);
}

template <typename File>
void Bind(File& file, Curves& curves)
{
    Bind(file, curves.channel);
    Bind(file, curves.target);
    Bind(file, curves.times);
    file.Count(curves.spans);
    // Needs the channel, which is therefore bound before the spans. Scaling a cubic means scaling
    // all four of its terms.
    const bool isLength = curves.channel == Curves::Channel::Translate;
    for (Cubic& span : curves.spans)
        for (float* term : {&span.value, &span.first, &span.second, &span.third})
            isLength ? file.Length(*term) : file.Number(*term);
}

template <typename File>
void Bind(File& file, LookKey& key)
{
    Bind(file, key.time);
    Bind(file, key.look);
}

template <typename File>
void Bind(File& file, Looks& looks)
{
    Bind(file, looks.slot);
    Bind(file, looks.keys);
}

template <typename File>
void Bind(File& file, DrawOrderKey& key)
{
    Bind(file, key.time);
    Bind(file, key.order);
}

template <typename File>
void Bind(File& file, EventKey& key)
{
    Bind(file, key.time);
    Bind(file, key.event);
}

template <typename File>
void Bind(File& file, Animation& animation)
{
    Bind(file, animation.name);
    Bind(file, animation.duration);
    // A file's byte may be neither 0 nor 1, which doesn't fit a bool, so it passes through a
    // number; anything but 0 gives true.
    uint8_t adds = animation.adds;
    Bind(file, adds);
    animation.adds = adds;
    Bind(file, animation.curves);
    Bind(file, animation.looks);
    Bind(file, animation.drawOrders);
    Bind(file, animation.events);
}

template <typename File>
void Bind(File& file, SkeletonData& data)
{
    Bind(file, data.bones);
    Bind(file, data.slots);
    Bind(file, data.looks);
    Bind(file, data.attachments);
    Bind(file, data.skins);
    Bind(file, data.events);
    Bind(file, data.animations);
    Bind(file, data.setup);
}

template <typename File, typename Record>
void Bind(File& file, std::vector<Record>& list)
{
    file.Count(list);
    for (Record& record : list)
        Bind(file, record);
}

}

std::vector<std::byte> WriteSkeleton(const SkeletonData& data)
{
    Writer writer;
    uint32_t signature = Signature, version = Version;
    writer.Number(signature);
    writer.Number(version);
    Bind(writer, const_cast<SkeletonData&>(data)); // writing changes nothing
    return std::move(writer.bytes);
}

std::unique_ptr<SkeletonData> ReadSkeleton(std::span<const std::byte> bytes, const Atlas& atlas, float scale,
                                           std::string& error)
{
    Reader reader(bytes, scale);
    uint32_t signature = 0, version = 0;
    reader.Number(signature);
    reader.Number(version);
    // If the bytes end early, the signature or version stays 0 and is refused here.
    if (signature != Signature || version != Version)
    {
        error = "it isn't a skeleton of this version";
        return nullptr;
    }
    auto data = std::make_unique<SkeletonData>();
    Bind(reader, *data);
    // Bytes left over count as damage too, even if each field could be filled.
    if (reader.isDamaged || !reader.bytes.empty())
    {
        error = "it is cut short or damaged";
        return nullptr;
    }
    // Has to pass before the data is used, since Skeleton takes its indices as they are.
    if (!data->IsSound())
    {
        error = "it is damaged: a part of it speaks of another that isn't there";
        return nullptr;
    }
    // If a part is missing, AttachTo has set the error and the data is released here.
    return data->AttachTo(atlas, error) ? std::move(data) : nullptr;
}

}
