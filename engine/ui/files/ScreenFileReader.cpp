/*
 * Reads a compiled screen in one pass over its words. The header comes first because it sets the
 * byte order and the version, on which the layout of the rest depends; then come the lists of
 * names and SKUs, which later records refer to by index, and then the components, which
 * LinkComponents joins into a tree at the end. As the position is the only guide to what comes
 * next, each method has to consume exactly the words of its part, including values that aren't
 * used.
 */
#include "engine/ui/files/ScreenFileReader.h"

#include "engine/core/LerpModes.h"

#include <algorithm>

namespace Tavrel
{
using namespace ScreenFileFormat;

namespace
{
constexpr size_t Word = sizeof(uint32_t);
// Descriptions are processed and destroyed recursively.
constexpr size_t DeepestNesting = 256;

// 300 becomes 44 and -1 becomes 255. The range test is needed because converting a float that
// doesn't fit into an int32_t is undefined; it also turns NaN into 0.
uint8_t ToChannel(float value) // uses the low eight bits; some files depend on that for channels above 255
{
    return value > -2147483648.0f && value < 2147483648.0f ? uint8_t(int32_t(value)) : 0;
}
}

bool ScreenFileReader::IsScreenFile(std::span<const std::byte> bytes)
{
    const uint32_t tag = BinaryReader(bytes).ReadU32();
    return tag == FileTag || tag == FileTagSwapped;
}

bool ScreenFileReader::Read(Description& root)
{
    if (!ReadHeader(root) || !ReadNames(root) || reader.ReadU32() != Tag("COMP"))
        return false;

    // The least that ReadComponent consumes, when all texts and lists are empty: 10 words up to
    // BodyValues, 1 for the properties, 4 for the animations, 3 for the counts of events, states
    // and bindings, and 1 for the foot.
    constexpr size_t SmallestComponent = 19 * Word;
    const uint32_t count = reader.ReadCount(SmallestComponent);
    std::vector<std::unique_ptr<Description>> components;
    std::vector<int32_t> parents;
    bool isWhole = count > 0;
    for (uint32_t i = 0; i < count && isWhole; ++i)
    {
        // Record 0 is the root, which the caller owns. Its null entry keeps the positions in
        // components equal to the record numbers that parents refers to.
        components.push_back(i == 0 ? nullptr : std::make_unique<Description>());
        isWhole = ReadComponent(i == 0 ? root : *components.back(), parents.emplace_back(-1));
    }
    // Also runs after an error in a component, so the caller gets what was read so far although
    // the result is false.
    LinkComponents(std::move(components), parents, root);
    return isWhole && reader.ReadU32() == Tag("UISE");
}

bool ScreenFileReader::ReadHeader(Description& root)
{
    const uint32_t tag = reader.ReadU32();
    // Has to happen before the next word is read, as the version is stored in the file's byte
    // order too.
    if (tag == FileTagSwapped)
        reader.SetByteOrder(0x01020304);
    version = reader.ReadU32();
    if ((tag != FileTag && tag != FileTagSwapped) || version < OldestVersion || version > NewestVersion)
        return false;
    reader.Skip(Word);
    // The comparison excludes the named version itself: 0x01010C00 has no digest, 0x01010C01 has
    // one. The tests for the workspace and the style work the same way.
    if (version > DigestAfterVersion)
        reader.Skip(DigestSize);
    if (version > WorkspaceAfterVersion)
    {
        root.workspaceWidth = reader.ReadS32();
        root.workspaceHeight = reader.ReadS32();
    }
    return !reader.HasFailed();
}

bool ScreenFileReader::ReadNames(Description& root)
{
    if (reader.ReadU32() != Tag("UISB"))
        return false;
    root.version = ReadText();
    const bool hasAllLists = version >= NameTableVersion;
    if (hasAllLists && reader.ReadU32() != Tag("UIST"))
        return false;

    const Skus& project = Skus::GetInstance();
    const uint32_t skuCount = reader.ReadCount(Word);
    for (uint32_t i = 0; i < skuCount; ++i)
    {
        // Each SKU gets an entry, since values refer to it by index. One that the project lacks,
        // and the project's default, become the primary SKU.
        const SkuDefinition* sku = project.Find(ReadText());
        skus.push_back(sku && sku != project.GetDefault() ? sku : project.GetPrimary());
    }
    ReadNameList<ComponentTypeId>();
    const uint32_t unused = reader.ReadCount(Word);
    for (uint32_t i = 0; i < unused; ++i)
        ReadText();
    if (hasAllLists)
    {
        ReadNameList<DefaultId>();
        ReadNameList<PropertyId>();
        ReadNameList<EventCommandId>();
        ReadNameList<ComponentId>();
        ReadNameList<AnimationId>();
    }
    return !reader.HasFailed();
}

template <typename Id>
void ScreenFileReader::ReadNameList()
{
    auto& list = names.Of<Id>();
    const uint32_t count = reader.ReadCount(Word);
    list.reserve(count);
    for (uint32_t i = 0; i < count; ++i)
        list.emplace_back(ReadText());
}

bool ScreenFileReader::ReadComponent(Description& description, int32_t& parent)
{
    if (reader.ReadU32() != ComponentHead)
        return false;
    if (version == OldestVersion)
        reader.Skip(Word);
    description.isPartOfDefinition = reader.ReadU32() == 1;
    reader.Skip(Word);

    if (reader.ReadU32() != BodyStart)
        return false;
    description.id = ReadName<ComponentId>();
    parent = reader.ReadS32();
    const uint32_t type = reader.ReadU32();
    reader.Skip(Word);
    ReadText();
    if (version > StyleAfterVersion)
        description.styleName = ReadName<DefaultId>();
    if (reader.ReadU32() != BodyValues || type >= names.Of<ComponentTypeId>().size())
        return false;
    description.typeName = names.Of<ComponentTypeId>()[type];

    if (!ReadProperties(description.properties))
        return false;
    // These four don't report errors. If one of them loses its place, the foot is unlikely to be
    // found where it is expected.
    ReadAnimations(description);
    ReadEvents(description);
    ReadStates(description);
    ReadDataBindings(description);
    return reader.ReadU32() == ComponentFoot;
}

// Records refer to their parents by number. Drops those that aren't connected to the root or are nested too deeply.
void ScreenFileReader::LinkComponents(std::vector<std::unique_ptr<Description>> components,
                                      const std::vector<int32_t>& parents, Description& root)
{
    // Unknown marks a component that hasn't been visited, Lost one without a usable way to the
    // root. Both are far above DeepestNesting, so the test for the depth below also leaves Lost as
    // it is.
    constexpr size_t Unknown = SIZE_MAX;
    constexpr size_t Lost = SIZE_MAX - 1;
    std::vector<size_t> depths(components.size(), Unknown);
    if (!depths.empty())
        depths[0] = 0;
    std::vector<Description*> placed;
    for (const auto& component : components)
        placed.push_back(component ? component.get() : &root);

    // Follows the parents up to a component with a known depth and then assigns depths on the way
    // back. With the parents 2, 3 and 0 for components 1, 2 and 3, the chain is 1, 2, 3, and they
    // get the depths 3, 2 and 1.
    std::vector<size_t> chain;
    for (size_t i = 1; i < components.size(); ++i)
    {
        chain.clear();
        size_t at = i;
        // The limit on the chain also ends a loop, such as two components that name each other as
        // parent; they become Lost.
        while (at < depths.size() && depths[at] == Unknown && chain.size() <= DeepestNesting)
        {
            chain.push_back(at);
            // A parent of -1 turns into the largest size_t, which ends the walk and makes the
            // chain Lost.
            at = size_t(parents[at]);
        }
        size_t depth = at < depths.size() && depths[at] != Unknown ? depths[at] : Lost;
        for (auto link = chain.rbegin(); link != chain.rend(); ++link)
            depths[*link] = depth = depth < DeepestNesting ? depth + 1 : Lost;
    }
    // Needs the depths of all components, because a parent may come after its children in the
    // file. placed is used for the lookup, as entries in components are null once they are moved.
    for (size_t i = 1; i < components.size(); ++i)
        if (depths[i] != Lost)
            placed[size_t(parents[i])]->AddChild(std::move(components[i]));
}

// Properties

bool ScreenFileReader::ReadProperties(LoadedPropertyMap& properties)
{
    const uint32_t tag = reader.ReadU32();
    if (tag == NoProperties)
        return true;
    if (tag != AllTypes && tag != AllTypesButUint)
        return false;
    // The tag decides whether there is a section for uint32_t: ten sections with AllTypes, nine
    // without. Reading one too many or too few would shift everything after it.
    ForEachType(
        [&]<typename T>()
        {
            if (tag == AllTypes || !std::is_same_v<T, uint32_t>)
                ReadPropertySection<T>(properties);
        });
    return !reader.HasFailed();
}

template <typename T>
void ScreenFileReader::ReadPropertySection(LoadedPropertyMap& properties)
{
    reader.Skip(version == OldestVersion ? 3 * Word : 2 * Word);
    // Only a filled list has a count after its mark. The six words are a name, two skipped words,
    // a default and two counts.
    const uint32_t count = reader.ReadU32() == FilledList ? reader.ReadCount(6 * Word) : 0;
    for (uint32_t i = 0; i < count; ++i)
    {
        auto property = std::make_unique<UIPropertySkuValue<T>>(ReadName<PropertyId>());
        reader.Skip(2 * Word);
        ReadValue<T>(); // an unused default
        const uint32_t values = reader.ReadCount(2 * Word);
        for (uint32_t v = 0; v < values; ++v)
        {
            const SkuDefinition* sku = ReadSku();
            T value = ReadValue<T>();
            if (sku)
                property->SetValue(sku, std::move(value));
        }
        const uint32_t further = reader.ReadCount(Word);
        for (uint32_t v = 0; v < further; ++v)
            ReadValue<T>();
        if (!property->IsEmpty())
            properties.Set(std::move(property));
    }
    reader.Skip(Word);
}

template <typename T>
T ScreenFileReader::ReadValue()
{
    if constexpr (std::is_same_v<T, bool>)
        return reader.ReadU32() == 1;
    else if constexpr (std::is_same_v<T, AsciiString>)
        return ReadText();
    else if constexpr (std::is_same_v<T, float>)
        return reader.ReadFloat();
    else if constexpr (std::is_integral_v<T>)
        return T(reader.ReadU32());
    else if constexpr (std::is_same_v<T, Colour>)
    {
        // The stored values 10, 20, 255 and 30 give FromBytes(30, 10, 20, 255).
        const Vector4 channels = ReadValue<Vector4>(); // green, blue, alpha, red
        return Colour::FromBytes(ToChannel(channels.w), ToChannel(channels.x), ToChannel(channels.y),
                                 ToChannel(channels.z));
    }
    else
    {
        // Reads as many floats as fit into T, so a type that ends up here must consist of floats
        // alone.
        T vector{};
        for (int i = 0; i < int(sizeof(T) / sizeof(float)); ++i)
            vector[i] = reader.ReadFloat();
        return vector;
    }
}

// Events, states, bindings

std::vector<VelloUI::EventCommand> ScreenFileReader::ReadCommands(EventCommandId& event)
{
    // Serves events and the keyframes of event tracks. The name goes to event, which the keyframes
    // ignore.
    reader.Skip(Word);
    event = ReadName<EventCommandId>();
    std::vector<VelloUI::EventCommand> commands(reader.ReadCount(5 * Word));
    for (VelloUI::EventCommand& command : commands)
    {
        reader.Skip(Word);
        command.name = ReadName<EventCommandId>();
        command.parameters.resize(reader.ReadCount(Word));
        for (DefaultId& parameter : command.parameters)
            parameter = ReadName<DefaultId>();
        const uint32_t further = reader.ReadCount(Word);
        for (uint32_t i = 0; i < further; ++i)
            ReadText();
        reader.Skip(Word);
    }
    reader.Skip(Word);
    return commands;
}

void ScreenFileReader::ReadEvents(Description& description)
{
    const uint32_t count = reader.ReadCount(4 * Word);
    for (uint32_t i = 0; i < count; ++i)
    {
        LoadedEvent event;
        event.commands = ReadCommands(event.name);
        if (!event.name.IsEmpty())
            description.SetEvent(std::move(event));
    }
}

void ScreenFileReader::ReadStates(Description& description)
{
    const uint32_t count = reader.ReadCount(Word);
    for (uint32_t i = 0; i < count; ++i)
    {
        auto state = std::make_shared<ComponentStateLoadedData>();
        if (reader.ReadU32() != Tag("SPCS"))
            continue;
        state->name = ReadName<DefaultId>();
        state->location.x = reader.ReadS32();
        state->location.y = reader.ReadS32();
        ReadProperties(state->properties);
        description.SetState(std::move(state));
    }
}

void ScreenFileReader::ReadDataBindings(Description& description)
{
    const uint32_t count = reader.ReadCount(4 * Word);
    for (uint32_t i = 0; i < count; ++i)
    {
        reader.Skip(Word);
        // Read in a statement of its own because it comes first in the file: in an assignment, the
        // right side is evaluated before the left.
        const AsciiString property = ReadText();
        description.dataBindings[property] = VelloUI::DataSourcePath(ReadText());
        reader.Skip(Word);
    }
}

// Animations

void ScreenFileReader::ReadAnimations(Description& description)
{
    reader.Skip(2 * Word);
    const uint32_t count = reader.ReadCount(3 * Word);
    for (uint32_t i = 0; i < count; ++i)
    {
        reader.Skip(Word);
        const AnimationId name = ReadName<AnimationId>();
        LoadedAnimation& animation = description.StartAnimation(name);
        const uint32_t variants = reader.ReadCount(Word);
        for (uint32_t v = 0; v < variants; ++v)
        {
            // Stays null if ReadAnimation doesn't recognise the tag or the SKU's index is out of
            // range; the variant is then dropped.
            const SkuDefinition* sku = nullptr;
            SmartPtr<UIAnimation> variant = ReadAnimation(name, sku);
            if (sku)
                animation.Set(sku, std::move(variant));
        }
    }
    reader.Skip(Word);
}

SmartPtr<UIAnimation> ScreenFileReader::ReadAnimation(AnimationId name, const SkuDefinition*& sku)
{
    auto animation = MakeSmart<UIAnimation>(name);
    const uint32_t tag = reader.ReadU32();
    if (tag != AnimationTag && tag != AnimationTagWithoutUint)
        return animation;
    sku = ReadSku();
    reader.Skip(Word);
    animation->loopCount = reader.ReadS32();
    animation->nextAnimation = ReadName<AnimationId>();
    animation->hasGhostFrame = reader.ReadU32() == 1;
    ForEachType(
        [&]<typename T>()
        {
            if (tag == AnimationTag || !std::is_same_v<T, uint32_t>)
                ReadTracks<T>(*animation);
        });
    ReadEventTrack(*animation);
    return animation;
}

bool ScreenFileReader::ReadKeyHead(uint32_t& time, int& interpolation, bool& isGhost)
{
    const uint32_t tag = reader.ReadU32();
    if (tag != KeyTag && tag != KeyTagWithoutGhost)
        return false;
    constexpr uint32_t CurveCount = 39;
    time = reader.ReadU32();
    const uint32_t curve = reader.ReadU32();
    // 38 is the last valid curve; 39 and above become Invalid.
    interpolation = curve < CurveCount ? int(curve) : LerpModes::Invalid;
    // The order of the operands matters: the word for the ghost is read only if the tag says that
    // it exists.
    isGhost = tag == KeyTag && reader.ReadU32() == 1;
    return true;
}

template <typename T>
void ScreenFileReader::ReadTracks(UIAnimation& animation)
{
    const uint32_t count = reader.ReadCount(4 * Word);
    for (uint32_t i = 0; i < count; ++i)
    {
        reader.Skip(Word);
        const PropertyId property = ReadName<PropertyId>();
        const uint32_t keys = reader.ReadCount(Word);
        for (uint32_t k = 0; k < keys; ++k)
            if (UIAnimationKeyframe<T> key; ReadKeyHead(key.time, key.interpolation, key.usesStartValue))
            {
                key.value = ReadValue<T>();
                animation.AddKeyframe(property, key);
            }
        // Stored even for a track without keys, so it is read before the test, which keeps an
        // empty record from creating a track.
        const int ghostInterpolation = reader.ReadS32();
        if (keys > 0)
            animation.FindOrCreateTrack<T>(property).GetKeyframes().ghostInterpolation = ghostInterpolation;
    }
}

void ScreenFileReader::ReadEventTrack(UIAnimation& animation)
{
    reader.Skip(Word);
    ReadName<PropertyId>();
    const uint32_t keys = reader.ReadCount(Word);
    for (uint32_t k = 0; k < keys; ++k)
    {
        uint32_t time = 0;
        int interpolation = 0;
        bool isGhost = false;
        EventCommandId name;
        if (ReadKeyHead(time, interpolation, isGhost))
            animation.AddEventKeyframe(time, ReadCommands(name));
    }
    reader.Skip(Word);
}

// Texts and names

AsciiString ScreenFileReader::ReadText()
{
    const uint32_t length = reader.ReadU32();
    if (length != Reference)
    {
        const std::span<const std::byte> text = reader.ReadBytes(length);
        return {reinterpret_cast<const char*>(text.data()), text.size()};
    }
    const uint32_t kind = reader.ReadU32();
    // A reference gives an empty text here, but its words still have to be consumed: a table and
    // an index, or just an index.
    reader.Skip(kind == WithTable ? 2 * Word : kind == WithoutTable ? Word : 0);
    return {};
}

template <typename Id>
Id ScreenFileReader::ReadName()
{
    const uint32_t length = reader.ReadU32();
    if (length != Reference)
    {
        const std::span<const std::byte> text = reader.ReadBytes(length);
        return Id(AsciiString(reinterpret_cast<const char*>(text.data()), text.size()));
    }
    const uint32_t kind = reader.ReadU32();
    const uint32_t table = kind == WithTable ? reader.ReadU32() : 0;
    const uint32_t index = kind == WithTable || kind == WithoutTable ? reader.ReadU32() : 0;
    // A reference can point into the list of another kind of name; the text found there is
    // converted to an Id.
    if (table != Names::CodeOf<Id>())
        return Id(FindName(table, index));
    return index < names.Of<Id>().size() ? names.Of<Id>()[index] : Id();
}

// The lists have different types, so the number of the table is compared with each one's code at
// run time. An unknown number or index gives an empty text.
AsciiString ScreenFileReader::FindName(uint32_t table, uint32_t index)
{
    AsciiString text;
    const auto findIn = [&]<typename Id>(const std::vector<Id>& list)
    {
        if (Names::CodeOf<Id>() == table && index < list.size())
            text = list[index].Get();
    };
    std::apply([&](const auto&... list) { (findIn(list), ...); }, names.tables);
    return text;
}

const SkuDefinition* ScreenFileReader::ReadSku()
{
    const uint32_t index = reader.ReadU32();
    return index < skus.size() ? skus[index] : nullptr;
}
}
