/*
 * Turns a screen's component tree into the bytes of a compiled screen. WriteComponents walks the
 * tree first and appends everything to the records, while WriteName and WriteSku collect names and
 * SKUs in lists and store only their indices. Write then puts the head, the finished lists and the
 * records together in a second buffer. The format has counts and tags but no section sizes, so the
 * order of the write calls is the format, and a change to it needs the same change in
 * ScreenFileReader.
 */
#include "engine/ui/files/ScreenFileWriter.h"

#include <algorithm>

namespace Tavrel
{
using namespace ScreenFileFormat;

namespace
{
// Fills fields for which the writer has no value. They can't be dropped, because the fields after
// them are found by position.
constexpr uint32_t Unused = 0;

// Returns the item's index in the list, adding the item if necessary.
template <typename T>
uint32_t FindOrAdd(std::vector<T>& list, const T& item)
{
    const auto found = std::find(list.begin(), list.end(), item);
    // For a missing item this is the old size, which is the position that push_back then gives it:
    // in a list of two, a new item gets 2. It has to be calculated before push_back, which can
    // invalidate the iterators.
    const uint32_t index = uint32_t(found - list.begin());
    if (found == list.end())
        list.push_back(item);
    return index;
}
}

FileBytes ScreenFileWriter::Write(const Description& screen, uint32_t byteOrder)
{
    // Records refer to names by number. The name lists come first in the file, but are complete only after all records
    // are written.
    ScreenFileWriter writer(byteOrder);
    // The root has no parent, hence -1. This call also fills the SKU list and the component count
    // that are written below.
    writer.WriteComponents(screen, -1);

    // Needs the same byte order as the records, which are appended as finished bytes.
    BinaryWriter file(byteOrder);
    writer.WriteHead(file, screen);
    writer.WriteNames(file, screen);
    file.WriteU32(Tag("COMP"));
    file.WriteU32(writer.componentCount);
    file.WriteBytes(writer.records.GetBytes());
    file.WriteU32(Tag("UISE"));
    return file.TakeBytes();
}

void ScreenFileWriter::WriteHead(BinaryWriter& file, const Description& screen) const
{
    file.WriteU32(FileTag);
    file.WriteU32(NewestVersion);
    file.WriteU32(Unused);
    // No digest is calculated here, but the field takes up its DigestSize bytes so that the
    // workspace size stays in its place.
    file.WriteBytes(FileBytes(DigestSize));
    file.WriteS32(screen.workspaceWidth);
    file.WriteS32(screen.workspaceHeight);
}

void ScreenFileWriter::WriteNames(BinaryWriter& file, const Description& screen) const
{
    file.WriteU32(Tag("UISB"));
    file.WriteString(screen.version.Get());
    file.WriteU32(Tag("UIST"));
    file.WriteU32(uint32_t(skus.size()));
    // The list's order gives the SKUs their numbers. Each entry is dereferenced, so no property
    // value or animation variant may have passed a null SKU to WriteSku.
    for (const SkuDefinition* sku : skus)
        file.WriteString(sku->name);
    // The lists have no tags of their own, only counts, so nothing but this order tells them
    // apart.
    WriteNameList<ComponentTypeId>(file);
    file.WriteU32(0); // an unused list
    WriteNameList<DefaultId>(file);
    WriteNameList<PropertyId>(file);
    WriteNameList<EventCommandId>(file);
    WriteNameList<ComponentId>(file);
    WriteNameList<AnimationId>(file);
}

template <typename Id>
void ScreenFileWriter::WriteNameList(BinaryWriter& file) const
{
    // Picks the list by its type. This compiles only as long as exactly one table has this Id
    // type.
    const auto& list = std::get<std::vector<Id>>(names.tables);
    file.WriteU32(uint32_t(list.size()));
    for (const Id name : list)
        file.WriteString(name.Get());
}

// Writes a component and then its children, depth first, so a parent's number is lower than those
// of its children. If the root has the children A and B, and A has the child C, the numbers are
// root 0, A 1, C 2 and B 3, and C is written with parent 1.
void ScreenFileWriter::WriteComponents(const Description& description, int32_t parent)
{
    const int32_t number = int32_t(componentCount++);
    records.WriteU32(ComponentHead);
    records.WriteU32(description.isPartOfDefinition);
    records.WriteU32(Unused);

    records.WriteU32(BodyStart);
    WriteName(description.id);
    records.WriteS32(parent);
    // Stores the bare index, without the three values that WriteName puts before it. An empty type
    // name gets a list entry too.
    records.WriteU32(FindOrAdd(names.Of<ComponentTypeId>(), description.typeName));
    records.WriteU32(Unused);
    records.WriteString("");
    WriteName(description.styleName);
    records.WriteU32(BodyValues);
    WriteProperties(description.properties);
    WriteAnimations(description);
    WriteEvents(description);
    WriteStates(description);
    WriteDataBindings(description);
    records.WriteU32(ComponentFoot);

    for (const auto& child : description.children)
        WriteComponents(*child, number);
}

// Properties

void ScreenFileWriter::WriteProperties(const LoadedPropertyMap& properties)
{
    // A single value replaces all sections if there are no properties. Otherwise there is a
    // section for each type, even for those without a property, in the order of ForEachType.
    if (properties.IsEmpty())
    {
        records.WriteU32(NoProperties);
        return;
    }
    records.WriteU32(AllTypes);
    ForEachType([&]<typename T>() { WritePropertySection<T>(properties); });
}

template <typename T>
void ScreenFileWriter::WritePropertySection(const LoadedPropertyMap& properties)
{
    const auto isOfType = [](const auto& value) { return value->GetType() == PropertyTypeOf<T>; };
    const auto count = std::count_if(properties.begin(), properties.end(), isOfType);
    records.WriteU32(SectionMark);
    records.WriteU32(Unused);
    // The count exists only in a filled list. A type without properties gives SectionMark, Unused,
    // EmptyList, Unused; one with two gives SectionMark, Unused, FilledList, 2, the two
    // properties, Unused.
    records.WriteU32(count > 0 ? FilledList : EmptyList);
    if (count > 0)
        records.WriteU32(uint32_t(count));
    for (const auto& property : properties)
    {
        if (!isOfType(property))
            continue;
        WriteName(property->GetName());
        records.WriteU32(Unused);
        records.WriteU32(Unused);
        // This field has the layout of a T, so a default value fills it. The property's own values
        // follow, one for each SKU.
        WriteValue(T());
        // The cast relies on the check above: whatever reports PropertyTypeOf<T> has to be a
        // UIPropertySkuValue<T>.
        const auto& values = static_cast<const UIPropertySkuValue<T>&>(*property).GetValues();
        records.WriteU32(uint32_t(values.size()));
        for (const auto& [sku, value] : values)
        {
            WriteSku(sku);
            WriteValue(value);
        }
        records.WriteU32(0);
    }
    records.WriteU32(Unused);
}

template <typename T>
void ScreenFileWriter::WriteValue(const T& value)
{
    // Integers and bool take up 32 bits. A colour becomes four floats in the order green, blue,
    // alpha, red, and keeps the range of its bytes, so 255 is written as 255.0 and not as 1.0. The
    // last branch treats other types as a row of floats: a type of 12 bytes gives 12 / 4 = 3 of
    // them. A new type that isn't made of floats needs a branch of its own before that.
    if constexpr (std::is_same_v<T, AsciiString>)
        records.WriteString(value);
    else if constexpr (std::is_same_v<T, float>)
        records.WriteFloat(value);
    else if constexpr (std::is_integral_v<T>)
        records.WriteU32(uint32_t(value));
    else if constexpr (std::is_same_v<T, Colour>)
        for (const uint8_t channel : {value.Green(), value.Blue(), value.Alpha(), value.Red()})
            records.WriteFloat(channel);
    else
        for (int i = 0; i < int(sizeof(T) / sizeof(float)); ++i)
            records.WriteFloat(value[i]);
}

// Events, states, bindings

void ScreenFileWriter::WriteCommands(EventCommandId event, const std::vector<VelloUI::EventCommand>& commands)
{
    // Serves both the events of components and the keys of event tracks. The latter have no event
    // name and pass an empty one.
    records.WriteU32(Tag("EVTH"));
    WriteName(event);
    records.WriteU32(uint32_t(commands.size()));
    for (const VelloUI::EventCommand& command : commands)
    {
        records.WriteU32(Tag("UIEC"));
        WriteName(command.name);
        records.WriteU32(uint32_t(command.parameters.size()));
        for (const DefaultId parameter : command.parameters)
            WriteName(parameter);
        records.WriteU32(0);
        records.WriteU32(Tag("UIEF"));
    }
    records.WriteU32(Tag("EVTF"));
}

void ScreenFileWriter::WriteEvents(const Description& description)
{
    records.WriteU32(uint32_t(description.events.size()));
    for (const LoadedEvent& event : description.events)
        WriteCommands(event.name, event.commands);
}

void ScreenFileWriter::WriteStates(const Description& description)
{
    records.WriteU32(uint32_t(description.states.size()));
    for (const auto& state : description.states)
    {
        records.WriteU32(Tag("SPCS"));
        WriteName(state->name);
        records.WriteS32(state->location.x);
        records.WriteS32(state->location.y);
        // Same layout as a component's own properties, including the short form for an empty map.
        WriteProperties(state->properties);
    }
}

void ScreenFileWriter::WriteDataBindings(const Description& description)
{
    records.WriteU32(uint32_t(description.dataBindings.size()));
    for (const auto& [property, path] : description.dataBindings)
    {
        records.WriteU32(Tag("DSBH"));
        // Both texts are stored in place and don't go through the name lists.
        records.WriteString(property);
        records.WriteString(path.ToString());
        records.WriteU32(Unused);
    }
}

// Animations

void ScreenFileWriter::WriteAnimations(const Description& description)
{
    records.WriteU32(Tag("UIAM"));
    records.WriteU32(Tag("UIAB"));
    records.WriteU32(uint32_t(description.animations.size()));
    for (const LoadedAnimation& animation : description.animations)
    {
        records.WriteU32(Tag("USAM"));
        WriteName(animation.name);
        // The name is written once for all variants; each variant then starts with its own SKU.
        records.WriteU32(uint32_t(animation.variants.size()));
        for (const LoadedAnimation::Variant& variant : animation.variants)
            WriteAnimation(variant);
    }
    records.WriteU32(Unused);
}

void ScreenFileWriter::WriteAnimation(const LoadedAnimation::Variant& variant)
{
    const UIAnimation& animation = *variant.animation;
    records.WriteU32(AnimationTag);
    WriteSku(variant.sku);
    records.WriteU32(Unused);
    records.WriteS32(animation.loopCount);
    WriteName(animation.nextAnimation);
    records.WriteU32(animation.hasGhostFrame);
    ForEachType([&]<typename T>() { WriteTracks<T>(animation); });
    WriteEventTrack(animation);
}

void ScreenFileWriter::WriteKeyHead(uint32_t time, int interpolation, bool isGhost)
{
    records.WriteU32(KeyTag);
    records.WriteU32(time);
    records.WriteS32(interpolation);
    records.WriteU32(isGhost);
}

template <typename T>
void ScreenFileWriter::WriteTracks(const UIAnimation& animation)
{
    // An animation keeps the tracks of all value types in one list. Those of type T are collected
    // first because their number comes before them in the file. A type without tracks still writes
    // a count of 0.
    std::vector<const UIAnimationKeyframes<T>*> tracks;
    for (const auto& track : animation.GetTracks())
        if (track->GetValueType() == PropertyTypeOf<T>)
            tracks.push_back(&static_cast<UIAnimationTrackTyped<T>&>(*track).GetKeyframes());

    records.WriteU32(uint32_t(tracks.size()));
    for (const UIAnimationKeyframes<T>* track : tracks)
    {
        records.WriteU32(Tag("UIAT"));
        WriteName(track->name);
        records.WriteU32(uint32_t(track->keyframes.size()));
        for (const UIAnimationKeyframe<T>& key : track->keyframes)
        {
            // The value follows even if the key uses the start value, so all keys of a track have
            // the same layout.
            WriteKeyHead(key.time, key.interpolation, key.usesStartValue);
            WriteValue(key.value);
        }
        records.WriteS32(track->ghostInterpolation);
    }
}

void ScreenFileWriter::WriteEventTrack(const UIAnimation& animation)
{
    // Starts like the other tracks, with tag, name and count, but the name is empty and each key
    // holds a block of commands instead of a value.
    records.WriteU32(Tag("UIAT"));
    records.WriteString("");
    records.WriteU32(uint32_t(animation.GetEventKeyframes().size()));
    for (const EventKeyframe& key : animation.GetEventKeyframes())
    {
        WriteKeyHead(key.time, 0, false);
        WriteCommands({}, key.commands->GetStatements());
    }
    records.WriteU32(Unused);
}

// Names

template <typename Id>
void ScreenFileWriter::WriteName(Id name)
{
    // An empty name is stored in place and gets no list entry. Others become four values, the last
    // being the index in the list for their type: the third different PropertyId gets 2, and
    // writes 2 again whenever it recurs.
    if (name.IsEmpty())
    {
        records.WriteString("");
        return;
    }
    records.WriteU32(Reference);
    records.WriteU32(WithTable);
    records.WriteU32(Names::CodeOf<Id>());
    records.WriteU32(FindOrAdd(names.Of<Id>(), name));
}

// SKUs are compared by address, so two definitions with the same name would get two entries.
void ScreenFileWriter::WriteSku(const SkuDefinition* sku) { records.WriteU32(FindOrAdd(skus, sku)); }
}
