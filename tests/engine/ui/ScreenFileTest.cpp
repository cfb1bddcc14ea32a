/*
 * Checks that a screen description survives the way from XML to the compiled form and back, and
 * that damaged input is tolerated. The fixture mounts a memory file system, a list of SKUs and a
 * component type in the engine's singletons, and takes them out again at the end. The Describe
 * functions turn a description into text, from single properties up to the tree of children, so
 * that two descriptions can be compared as strings. The tests read one large sample, write it
 * compiled, and then compare it, cut it short, overwrite bytes or bend its parent links.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/GameCoreEntity.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/ComponentXmlReader.h"
#include "engine/ui/files/ScreenFileReader.h"
#include "engine/ui/files/ScreenFileWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Tavrel
{
namespace
{
FileBytes BytesOf(std::string_view text)
{
    const auto* first = reinterpret_cast<const std::byte*>(text.data());
    return {first, first + text.size()};
}

// A project with two SKUs and a component type, "TestPanel", with a property of each type.
class ScreenFile : public testing::Test
{
protected:
    // The raw pointer is taken before the root is moved into the file system, so that tests can
    // still add files to it. In the list of SKUs the second name is the fallback: the tablet falls
    // back to "~base", and that to "~default".
    ScreenFile()
    {
        auto root = MakeMemoryRoot();
        files = root.get();
        FileSystem::GetInstance().Mount(std::move(root), "screen test", 100);
        skus = {{"~base", "~default"}, {"~4_3_tablet", "~base"}};
        Skus::GetInstance().Use(skus, "~base", "~base");
        ComponentDefinitions::GetInstance().SetFolder("testui");

        std::string definition = "<componentDefinition>";
        // Gives the type one property for each of the ten property types, named "a" plus the
        // type's name, for example "afloat". The sample screen relies on these names.
        for (uint32_t type = 1; type <= 10; ++type)
        {
            const std::string name = UIPropertyType_ToExposedName(UIPropertyType(type));
            definition += "<propertyDefinition name='a" + name + "' type='" + name + "'/>";
        }
        files->Add("testui/components/testpanel.xml", BytesOf(definition + "</componentDefinition>"));
        files->Add("testui/components/componentscreen.xml", BytesOf("<componentDefinition/>"));
    }
    // The singletons outlive the fixture, so without this the SKUs, the folder and the mounted
    // files would leak into tests that run later.
    ~ScreenFile() override
    {
        Skus::GetInstance().Reset();
        ComponentDefinitions::GetInstance().SetFolder("ui");
        FileSystem::GetInstance().Unmount("screen test");
    }

    // XML and compiled bytes enter through the same ReadScreen call; the name passed along serves
    // as the file's name.
    std::unique_ptr<ComponentInstantiationDefinition> ReadXml(std::string_view xml)
    {
        return ComponentInstantiationDefinition::ReadScreen(BytesOf(xml), "test.xml");
    }

    // Owned by the file system from the moment it is mounted, so it must not be deleted here or
    // used after the unmounting.
    MemoryRoot* files;
    std::vector<SkuDefinition> skus;
};

// Everything in a description, as text.
AsciiString Describe(const ComponentInstantiationDefinition& description);

// A SKU is printed just when the property has a value for it. An empty value therefore still
// shows, as "~4_3_tablet=", and differs from no value at all.
AsciiString Describe(const LoadedPropertyMap& properties)
{
    std::vector<AsciiString> lines; // sorted, because the compiled form orders them by type
    for (const auto& property : properties)
    {
        AsciiString line =
            Format(" {0}:{1}", property->GetName().Get(), UIPropertyType_ToExposedName(property->GetType()));
        for (const char* sku : {"~default", "~base", "~4_3_tablet"})
            if (const SkuDefinition* known = Skus::GetInstance().Find(sku); property->HasValueForSku(known))
                line += Format(" {0}={1}", sku, property->GetValueTextForSku(known));
        lines.push_back(line);
    }
    std::sort(lines.begin(), lines.end());
    AsciiString text;
    for (const AsciiString& line : lines)
        text += line;
    return text;
}

// A semicolon follows each parameter, so that an empty last one stays visible: DisplayScreen with
// "shop" and "" gives "DisplayScreen(shop;;)".
AsciiString Describe(const std::vector<VelloUI::EventCommand>& commands)
{
    AsciiString text;
    for (const VelloUI::EventCommand& command : commands)
    {
        text += Format(" {0}(", command.name.Get());
        for (const DefaultId parameter : command.parameters)
            text += Format("{0};", parameter.Get());
        text += ")";
    }
    return text;
}

// WithPropertyType calls the lambda with the C++ type that belongs to the track's value type,
// which is what makes the cast to the typed track valid. Tracks are sorted by their text, so their
// order does not count in a comparison. Keyframes and events keep their order, so a change in it
// does show.
AsciiString Describe(const UIAnimation& animation)
{
    AsciiString text = Format("loop {0} next {1} ghost {2}", animation.loopCount, animation.nextAnimation.Get(),
                              animation.hasGhostFrame);
    std::vector<AsciiString> tracks;
    for (const auto& track : animation.GetTracks())
        WithPropertyType(track->GetValueType(),
                         [&]<typename T>()
                         {
                             const auto& keys = static_cast<UIAnimationTrackTyped<T>&>(*track).GetKeyframes();
                             AsciiString line = Format(" [{0} {1}", keys.name.Get(), keys.ghostInterpolation);
                             for (const auto& key : keys.keyframes)
                                 line += Format(" {0}:{1}:{2}:{3}", key.time, key.interpolation, key.usesStartValue,
                                                PropertyValueToString(key.value));
                             tracks.push_back(line + "]");
                         });
    std::sort(tracks.begin(), tracks.end());
    for (const AsciiString& track : tracks)
        text += track;
    for (const EventKeyframe& key : animation.GetEventKeyframes())
        text += Format(" {0}{1}", key.time, Describe(key.commands->GetStatements()));
    return text;
}

// Calls itself for the children and puts each in braces, so the nesting is part of the text.
// States, events and children are not sorted; the compiled form has to preserve their order.
AsciiString Describe(const ComponentInstantiationDefinition& description)
{
    AsciiString text =
        Format("{0} {1} style {2} version {3} size {4}x{5} part {6}{7}\n", description.typeName.Get(),
               description.id.Get(), description.styleName.Get(), description.version.Get(), description.workspaceWidth,
               description.workspaceHeight, description.isPartOfDefinition, Describe(description.properties));
    for (const auto& state : description.states)
        text += Format("state {0} {1},{2}{3}\n", state->name.Get(), state->location.x, state->location.y,
                       Describe(state->properties));
    for (const LoadedAnimation& animation : description.animations)
        for (const auto& [sku, variant] : animation.variants)
            text += Format("animation {0} {1} {2}\n", animation.name.Get(), sku->name, Describe(*variant));
    for (const LoadedEvent& event : description.events)
        text += Format("event {0}{1}\n", event.name.Get(), Describe(event.commands));
    for (const auto& [property, path] : description.dataBindings)
        text += Format("binding {0} {1}\n", property, path.ToString());
    for (const auto& child : description.children)
        text += "{" + std::string(Describe(*child).View()) + "}\n";
    return text;
}

// Mixes the spellings the reader accepts: times in seconds and in milliseconds, property names in
// other cases, sounds as an event type or as a command. The SKU "watch" is not in the fixture's
// list. The keyframe at 500 ms deliberately stands before the one at 250 ms.
constexpr const char* Screen = R"(
<screen Id="shop" style="dark" version="7">
  <workspace><width>1280</width><height>720</height></workspace>
  <DataSourceBindings><Property name="atext" path="@(items).rows[2].name"/></DataSourceBindings>
  <component type="TestPanel" Id="panel">
    <property name="ABOOL" value="True"/>
    <property name="astring" value="Price &amp; all"><skuval sku="~4_3_tablet" value=""/></property>
    <property name="avector3" value="1,2.5,-3"/>
    <property name="avector2" value="4,5"/>
    <property name="afloat" value="100"><skuval sku="~4_3_tablet" value="150"/><skuval sku="watch" value="9"/></property>
    <property name="arotation" value="0,0,90"/>
    <property name="aint" value="-7"/>
    <property name="acolour" value="255,128,0,64"/>
    <property name="avector4" value="1,2,3,4"/>
    <property name="auint" value="4294967295"/>
    <states><state name="pressed" location="12,34"><property name="afloat" value="90"/></state></states>
    <event name="OnTouchUpEvent">
      <command name="PlaySound"><parameter value="click"/></command>
      <command name="DisplayScreen"><parameter value="shop"/><parameter value=""/></command>
    </event>
    <skuAnims name="open">
      <sku name="~base" loop="forever" nextAnimation="idle" hasGhostFrame="true">
        <keyframe timeMillis="500"><keyframeValue property="afloat" value="1" interpolation="EaseOutEaseIn"/></keyframe>
        <keyframe time="0.25">
          <keyframeValue property="acolour" value="red"/><keyframeValue property="afloat" value="~~GHOST~~"/>
          <ghostKeyframe property="afloat" interpolation="EaseOutEaseIn"/>
        </keyframe>
        <keyframeEvent timeMillis="100" type="sound" param="swish"/>
        <keyframeEvent time="0.1"><command name="HideScreen"/></keyframeEvent>
      </sku>
      <sku name="~4_3_tablet" loop="2"/>
    </skuAnims>
    <component type="TestPanel" Id="inner"/>
  </component>
  <component type="TestPanel" Id="last"/>
</screen>)";
}

TEST_F(ScreenFile, IsTheSameAsXmlAndCompiledInEitherByteOrder)
{
    const auto read = ReadXml(Screen);
    ASSERT_TRUE(read);
    const AsciiString text = Describe(*read);
    // These parts are checked against literals, because the comparison further down would not
    // notice something that the XML reader had already lost. A loop of "forever" becomes -1, and
    // 0.25 seconds become 250. The ghost value is stored as a flag with the value 0, hence
    // "250:0:true:0". The sound at 100 ms and the command at 0.1 seconds end up in one event
    // keyframe with two commands.
    for (const char* part :
         {"afloat:float ~base=100 ~4_3_tablet=150 ", "acolour:colour ~base=255,128,0,64", "auint:uint ~base=4294967295",
          "astring:string ~base=Price & all ~4_3_tablet=\n", "style dark version 7 ", "size 1280x720",
          "state pressed 12,34 afloat:float ~base=90", "event OnTouchUpEvent PlaySound(click;) DisplayScreen(shop;;)",
          "open ~base loop -1 next idle ghost true",
          "[acolour 0 250:0:false:255,0,0,255] [afloat 4 500:4:false:1 250:0:true:0]",
          "100 PlaySound(swish;) HideScreen()", "open ~4_3_tablet loop 2", "binding atext @(items).rows.2.name"})
        EXPECT_THAT(std::string(text.View()), testing::HasSubstr(part));

    // Writes the same description in two byte orders; the text after reading must not depend on
    // which one was used.
    for (const uint32_t byteOrder : {BinaryReader::NativeOrder, 0x01020304u})
    {
        const FileBytes compiled = ScreenFileWriter::Write(*read, byteOrder);
        const auto again = ComponentInstantiationDefinition::ReadScreen(compiled, "test.uiscreen");
        EXPECT_EQ(Describe(*again), text) << byteOrder;
        // The round trip alone would pass if writer and reader agreed on a wrong channel order. So
        // the bytes of the colour 255,128,0,64 are searched for in the file itself, written in the
        // same byte order.
        BinaryWriter colour(byteOrder);
        for (const float channel : {128.0f, 0.0f, 64.0f, 255.0f}) // green, blue, alpha, red
            colour.WriteFloat(channel);
        EXPECT_NE(std::search(compiled.begin(), compiled.end(), colour.GetBytes().begin(), colour.GetBytes().end()),
                  compiled.end());
    }
}

TEST_F(ScreenFile, GivesTheTabletItsOwnValues)
{
    // The file is read while "~base" is current and the values are asked for after the switch to
    // the tablet, so the SKU has to be resolved at each query and not at loading. "aint" has no
    // tablet value and falls back to -7, while the primary SKU still gives 100 for "afloat".
    const auto read = ReadXml(Screen);
    const LoadedPropertyMap& values = read->children[0]->properties;
    Skus::GetInstance().Use(skus, "~4_3_tablet", "~base");
    for (const auto& [property, phone, tablet] : {std::tuple{"afloat", "100", "150"}, {"aint", "-7", "-7"}})
    {
        EXPECT_EQ(values.Find(property)->GetValueText(), tablet);
        EXPECT_EQ(values.Find(property)->GetResolvedValueText(Skus::GetInstance().GetPrimary()), phone);
    }
}

// Whatever is wrong in a file, the result is a line in the log: no crash, no endless loop, no memory for missing data.
TEST_F(ScreenFile, SurvivesDamage)
{
    testing::internal::CaptureStderr(); // there are thousands of lines
    const FileBytes compiled = ScreenFileWriter::Write(*ReadXml(Screen));
    for (const FileBytes& whole : {compiled, BytesOf(Screen)})
    {
        // Tries every length from nothing to one byte less than the whole. The results are
        // dropped, since it is enough that the call returns.
        for (size_t size = 0; size < whole.size(); ++size)
            ComponentInstantiationDefinition::ReadScreen(std::span(whole).first(size), "cut");
        // Replaces one byte at a time and starts from an intact copy each time, so that damage
        // does not add up. In the high byte of a count or an offset, 0x7F and 0xFF make the number
        // huge.
        for (size_t at = 0; at < whole.size(); ++at)
            for (const std::byte wrong : {std::byte(0x00), std::byte(0x7F), std::byte(0xFF)})
            {
                FileBytes damaged = whole;
                damaged[at] = wrong;
                ComponentInstantiationDefinition::ReadScreen(damaged, "damaged");
            }
    }
    // Without this the test would also pass if the reader kept silent about damage; the log has to
    // contain the name given for the damaged data.
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("damaged"));
}

TEST_F(ScreenFile, IgnoresCirclesOfParents)
{
    FileBytes compiled = ScreenFileWriter::Write(*ReadXml(Screen));
    // The parent's number is the word after the name. Makes "panel" and "inner" each other's parent.
    const auto setParent = [&](uint32_t nameIndex, uint32_t parent)
    {
        BinaryWriter name;
        // The words before the name are part of the search, because a small number such as 1 alone
        // would be found in many other places.
        for (const uint32_t word : {0xCB980001u, 0x54414200u, 2u, 5u, nameIndex})
            name.WriteU32(word);
        const auto found =
            std::search(compiled.begin(), compiled.end(), name.GetBytes().begin(), name.GetBytes().end());
        // A failed ASSERT leaves just the lambda, which is enough to keep the copy below from
        // writing past the end.
        ASSERT_NE(found, compiled.end());
        std::memcpy(&*found + name.GetSize(), &parent, sizeof parent);
    };
    // In the sample "panel" is already the parent of "inner", so changing this one word closes the
    // circle.
    setParent(1, 2);
    const auto read = ComponentInstantiationDefinition::ReadScreen(compiled, "circle.uiscreen");
    // Neither of the two can be reached from the screen any more, which leaves "last" as its one
    // child.
    ASSERT_EQ(read->children.size(), 1u);
    EXPECT_EQ(read->children[0]->id.Get(), "last");
}

TEST_F(ScreenFile, IgnoresCirclesOfDefinitionsAndFallbacks)
{
    // Hen is based on Egg and Egg on Hen. The search has to end with no definition, not follow the
    // two around.
    files->Add("testui/components/hen.xml", BytesOf("<componentDefinition baseDefinition='Egg'/>"));
    files->Add("testui/components/egg.xml", BytesOf("<componentDefinition baseDefinition='Hen'/>"));
    EXPECT_EQ(ComponentDefinitions::GetInstance().Find(ComponentTypeId("Hen")), nullptr);

    // "day" and "night" are each other's fallback. HasValue() must give up after trying them, and
    // a value set for the default SKU must still be found by the same lookup.
    skus = {{"day", "night"}, {"night", "day"}};
    Skus::GetInstance().Use(skus, "day", "day");
    UIPropertySkuValue<int32_t> value{PropertyId("width")};
    EXPECT_FALSE(value.HasValue());
    value.SetValue(Skus::GetInstance().GetDefault(), 5);
    EXPECT_EQ(value.GetValueText(), "5");
}
}
