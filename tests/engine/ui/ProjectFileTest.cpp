/*
 * Checks how a project's XML configuration is read, and the binary form of XML files. The project
 * tests go through ReadText, which hands the root element of a literal to a configuration, and
 * compare the result code or the fields it filled. The last test writes a binary document word by
 * word, prints the parsed tree back as XML text, and then requires the parser to refuse the same
 * bytes cut off at each shorter length.
 */
#include "engine/core/BinaryWriter.h"
#include "engine/core/XmlFile.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <gtest/gtest.h>

namespace Tavrel
{
namespace
{
using Result = VelloUIProjectConfiguration::Result;

// The text must have a root element, because the result of RootElement() is dereferenced.
Result ReadText(const char* text, VelloUIProjectConfiguration& project)
{
    TiXmlDocument document;
    document.Parse(text);
    return project.LoadFromXml(*document.RootElement());
}
}

TEST(ProjectFile, IsRead)
{
    VelloUIProjectConfiguration project;
    const Result result = ReadText(R"(<project>
        <ProjectInfo><name>quill</name><rootPath>ui</rootPath><workspaceWidth>0</workspaceWidth></ProjectInfo>
        <skulayout>
            <skuDefinition><name>~base</name><viewportWidth>10</viewportWidth><viewportHeight>5</viewportHeight></skuDefinition>
            <skuDefinition><name>~BASE</name><viewportWidth>1334</viewportWidth><viewportHeight>617</viewportHeight></skuDefinition>
        </skulayout>
        <layers>
            <layer><name>menu</name><number>3</number><default/></layer>
            <layer><name>top</name><number>9</number><default>false</default><colour>red</colour></layer>
        </layers>
        <fonts><font path="fonts/a.ttf" alias="title" default="TRUE" fallback="fonts/b.ttf"/><font alias="none"/></fonts>
        <colourmappings>
            <mapping name=" Gold " colour="255,200,0" size="+2"/><mapping name="gold" size="30"/>
        </colourmappings>
        <heatmaps/>
    </project>)",
                                   project);
    EXPECT_EQ(result, Result::Loaded);
    EXPECT_EQ(project.workspaceWidth, 480) << "a width of 0 is none";
    // The two names differ only in case and so mean one SKU. The later entry wins: the width is
    // 1334, not 10.
    ASSERT_EQ(project.skuDefinitions.size(), 1u);
    EXPECT_EQ(project.skuDefinitions[0].viewportWidth, 1334);
    // An empty default element counts as set, which makes layer 3 the default; the text "false" in
    // layer 9 does not.
    EXPECT_EQ(project.defaultLayer, 3);
    EXPECT_NE(project.layers[0].colour, ColourBlack) << "it gets a colour of its own";
    EXPECT_EQ(project.layers[1].colour, ColourRed);
    EXPECT_EQ(project.defaultFont, "fonts/a.ttf");
    EXPECT_EQ(project.fontAliases["title"], "fonts/a.ttf");
    // " Gold " and "gold" become one mapping, since spaces around the name and its case are
    // ignored. The signed "+2" is kept as a difference and the plain 30 as a size, so neither
    // overwrites the other.
    ASSERT_EQ(project.colourMappings.size(), 1u);
    EXPECT_EQ(project.colourMappings[0].sizeDelta, 2);
    EXPECT_EQ(project.colourMappings[0].size, 30);
    EXPECT_TRUE(project.heatMapsEnabled);
}

TEST(ProjectFile, ReportsWhatIsMissing)
{
    // Absent sections are fine, but a section that is there has to be usable: an empty name, a SKU
    // without its viewport size or a layer without a name spoils the result.
    const std::pair<const char*, Result> cases[] = {
        {"<project/>", Result::Loaded},
        {"<project><projectinfo><name/></projectinfo></project>", Result::Invalid},
        {"<project><skulayout><skuDefinition><name>a</name></skuDefinition></skulayout></project>", Result::Invalid},
        {"<project><skulayout><primarySku/></skulayout></project>", Result::NoPrimarySku},
        {"<project><layers><layer><number>1</number></layer></layers></project>", Result::Invalid},
    };
    for (const auto& [text, result] : cases)
    {
        VelloUIProjectConfiguration project;
        EXPECT_EQ(ReadText(text, project), result) << text;
    }
}

// <menu size="3"><item/>text</menu>
TEST(XmlFile, ReadsTheBinaryForm)
{
    // The length is passed because the text contains zero bytes. Strings are referred to by
    // offset: "menu" is at 0, "size" at 5, "3" at 10, "item" at 12 and "text" at 17. An octal
    // escape ends after three digits, so \0003 is a zero byte followed by the character 3.
    const std::string strings("menu\0size\0003\0item\0text\0", 22);
    BinaryWriter writer;
    writer.WriteBytes(std::as_bytes(std::span("bxml", 4)));
    writer.WriteU16(1);
    writer.WriteU16(2); // levels of elements
    writer.WriteU32(uint32_t(strings.size()));
    writer.WriteBytes(std::as_bytes(std::span(strings)));
    writer.WriteU32(1);
    writer.WriteU8(1);
    for (const uint32_t word : {0u, 1u, 5u, 10u, 2u}) // name, one attribute, two children
        writer.WriteU32(word);
    writer.WriteU8(1);
    for (const uint32_t word : {12u, 0u, 0u})
        writer.WriteU32(word);
    // A node starts with a byte for its kind, 1 for the elements above and 4 for text, which has
    // just the offset of its string.
    writer.WriteU8(4);
    writer.WriteU32(17);

    const FileBytes whole = writer.TakeBytes();
    TiXmlDocument document;
    ASSERT_TRUE(XmlFile::Parse(whole, "menu.xml", document));
    TiXmlPrinter printer;
    printer.SetStreamPrinting();
    document.Accept(&printer);
    EXPECT_STREQ(printer.CStr(), "<menu size=\"3\"><item />text</menu>");

    for (size_t size = 0; size < whole.size(); ++size)
    {
        TiXmlDocument cut;
        EXPECT_FALSE(XmlFile::Parse(std::span(whole).first(size), "cut.xml", cut)) << size;
    }
}
}
