/*
 * Reads component definitions from files in memory and checks inheritance, aliases and default
 * values. The fixture mounts a memory root and points the shared ComponentDefinitions at a folder
 * in it; Add writes a file there and Find looks up its type. Both singletons outlive the test, so
 * the destructor restores the folder and removes the root.
 */
#include "engine/ui/files/ComponentDefinition.h"

#include "engine/core/FileRoots.h"

#include <gtest/gtest.h>

namespace Tavrel
{
namespace
{
class ComponentDefinitionFile : public testing::Test
{
protected:
    ComponentDefinitionFile()
    {
        auto root = MakeMemoryRoot();
        // Taken before the root is moved into the file system, which owns it from then on. The
        // pointer is good only until the root is unmounted.
        files = root.get();
        FileSystem::GetInstance().Mount(std::move(root), "definition test", 100);
        ComponentDefinitions::GetInstance().SetFolder("deftest");
        Add("box", R"(<componentDefinition>
            <propertyDefinition name="color" type="colour" default="red"/>
            <propertyDefinition name="size" type="int" default="5"/>
            <propertyDefinition name="ID" type="string"/>
            <propertyAlias propertyName="size" target="label.fontSize"/>
        </componentDefinition>)");
    }
    ~ComponentDefinitionFile() override
    {
        // Goes back to the usual folder first, so that the definitions no longer refer to the root
        // when it goes away.
        ComponentDefinitions::GetInstance().SetFolder("ui");
        FileSystem::GetInstance().Unmount("definition test");
    }

    void Add(const AsciiString& type, std::string_view text)
    {
        const std::span bytes = std::as_bytes(std::span(text));
        files->Add("deftest/components/" + type + ".xml", {bytes.begin(), bytes.end()});
    }
    // Types are found whatever the case of their letters: the file is called box, and the tests
    // ask for Box.
    const ComponentDefinition* Find(const char* type)
    {
        return ComponentDefinitions::GetInstance().Find(ComponentTypeId(type));
    }

    MemoryRoot* files;
};
}

TEST_F(ComponentDefinitionFile, ExtendsItsBase)
{
    Add("button", R"(<componentDefinition baseDefinition="Box">
        <propertyDefinition name="Color" type="colour" default="blue"/>
        <propertyDefinition name="size" type="float" default="1"/>
        <propertyDefinition name="text" type="string"/>
        <propertyAlias propertyName="text" target="text"/>
    </componentDefinition>)");
    const ComponentDefinition* button = Find("Button");
    ASSERT_TRUE(button);
    // Color and size replace the inherited ones because case doesn't matter, and text is new. The
    // ID of the base isn't inherited, which leaves three.
    ASSERT_EQ(button->GetProperties().size(), 3u);
    EXPECT_EQ(button->GetProperties()[0]->GetDefaultText(), "0,0,255,255") << "in the place of the inherited one";
    EXPECT_EQ(button->GetPropertyType("SIZE"), UIPropertyType::Int) << "another type changes nothing";
    EXPECT_EQ(button->GetPropertyType("id"), UIPropertyType::Invalid);
    EXPECT_EQ(Find("Box")->GetProperties()[0]->GetDefaultText(), "255,0,0,255");

    const auto& links = button->GetAllPropertyAliasLinks();
    ASSERT_EQ(links.size(), 2u);
    // The component's own alias comes before the inherited one. A target without a dot means the
    // component itself, while label.fontSize is split into a component and a property.
    EXPECT_TRUE(links[0].targetComponent.IsEmpty());
    EXPECT_EQ(links[1].targetComponent.Get(), "label");
    EXPECT_EQ(links[1].targetProperty.Get(), "fontSize");
}

TEST_F(ComponentDefinitionFile, OverridesADefaultForOneTypeOnly)
{
    Add("button", "<componentDefinition baseDefinition='Box'/>");
    EXPECT_TRUE(
        ComponentDefinitions::GetInstance().OverrideDefault(ComponentTypeId("Button"), PropertyId("size"), "9"));
    // A property that the type doesn't have is refused.
    EXPECT_FALSE(ComponentDefinitions::GetInstance().OverrideDefault(ComponentTypeId("Button"), PropertyId("s"), "9"));
    EXPECT_EQ(Find("Button")->FindPropertyDefinition("size")->GetDefaultText(), "9");
    EXPECT_EQ(Find("Box")->FindPropertyDefinition("size")->GetDefaultText(), "5");

    // Types that were read earlier also get their base's new default.
    ComponentDefinitions::GetInstance().OverrideDefault(ComponentTypeId("Box"), PropertyId("color"), "white");
    // Button has its own default for size, so the base's new 3 doesn't replace its 9. It has none
    // for color and follows the base there.
    ComponentDefinitions::GetInstance().OverrideDefault(ComponentTypeId("Box"), PropertyId("size"), "3");
    EXPECT_EQ(Find("Button")->FindPropertyDefinition("color")->GetDefaultText(), "255,255,255,255");
    EXPECT_EQ(Find("Button")->FindPropertyDefinition("size")->GetDefaultText(), "9");
}

TEST_F(ComponentDefinitionFile, TakesDefaultsFromTheAllowedValues)
{
    // The second text is pasted into an open tag, so it has to close that tag itself. A default
    // outside the list stays when other values are allowed: 5 stays 5. With dropDownItemsOnly the
    // first item takes its place, so 5 becomes 1. A labelled item counts by its value, 7, not by
    // its name.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"bool", "default='TRUE' dropDownItemsOnly='true'><item>false</item><item>true</item>", "True"},
        {"int", "default='5'><item>1</item><item>2</item>", "5"},
        {"int", "default='5' dropDownItemsOnly='true'><item>1</item><item>2</item>", "1"},
        {"int", "dropDownItemsOnly='true'><labeledItem value='7' name='seven'/>", "7"},
        {"string", "dropDownSource='UIAnimationLerp'>", "Linear"},
        {"float", ">", "0"},
    };
    for (const auto& [type, rest, value] : cases)
    {
        // Setting the folder again makes the definitions forget what they have read. Without it,
        // each round after the first would find the type of the first round, as the file's name is
        // the same.
        ComponentDefinitions::GetInstance().SetFolder("deftest");
        Add("choice", std::string("<componentDefinition><propertyDefinition name='p' type='") + type + "' " + rest +
                          "</propertyDefinition></componentDefinition>");
        EXPECT_EQ(Find("Choice")->FindPropertyDefinition("p")->GetDefaultText(), value) << rest;
    }
}
}
