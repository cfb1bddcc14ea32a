/*
 * Checks text from single rules up to whole components. The lower tests call TextBox, the markup
 * parser, number formatting, line break rules and right-to-left ordering directly, while the upper
 * ones show a component through ShowText, run frames and read back its text, its text box or its
 * caret. Typing goes through the one iOS keyboard object, which serves the field that a press has
 * focused. Fonts, language, log sink and workers are global too, so what a test changes there can
 * reach the next one.
 */
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/core/WorkerPool.h"
#include "engine/platform/ios/KeyboardIPhone.h"
#include "engine/ui/components/ComponentTextInput.h"
#include "engine/ui/files/StringTableWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/text/FontSystem.h"
#include "engine/ui/text/LineBreakRules.h"
#include "engine/ui/text/NumberText.h"
#include "engine/ui/text/RightToLeft.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <chrono>

namespace Tavrel
{
namespace
{
class Text : public InterfaceFixture
{
protected:
    Text()
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "fonts", 0);
        FontSystem::GetInstance().GetFamily({}).defaultFont = "fonts/dosis.otf";
    }
    ~Text() override { FileSystem::GetInstance().Unmount("fonts"); }

    // The box of 1000 x 1000 is far larger than the short texts used here, so they neither wrap
    // nor shrink unless a test narrows it.
    static TextBoxSettings Settings(const std::string& text, float size = 20)
    {
        TextBoxSettings settings;
        settings.text = text;
        settings.style.font = FontSystem::GetInstance().GetFont("fonts/dosis.otf");
        settings.style.fontSize = size;
        settings.width = settings.height = 1000;
        return settings;
    }

    // Tests derive their limits from this width instead of fixed numbers, so they don't depend on
    // the exact shapes of the font.
    static int WidthOf(const std::string& text) { return TextBox(Settings(text)).GetBounds().Width(); }

    // The visible part of each line, separated by strokes
    static std::string Break(const std::string& text, int width)
    {
        TextBoxSettings settings = Settings(text);
        settings.width = width;
        settings.sizes = {20}; // no other size, so it can't shrink
        const TextBox box(settings);
        std::string lines;
        // Line ranges count code points, not bytes, so the text is converted before it is cut. An
        // empty line between two others shows up as two strokes.
        for (const TextLine& line : box.GetLines())
            lines +=
                (lines.empty() ? "" : "|") +
                ToUtf8(ToCodePoints(text).substr(line.GetRange().start, line.GetRange().end - line.GetRange().start));
        return lines;
    }

    // The type must be ComponentText or derived from it, as the cast is not checked. Properties
    // are pasted in as XML and may contain child components too.
    ComponentText& ShowText(const char* properties, const char* type = "ComponentText")
    {
        ComponentScreen& screen =
            ShowContents(Format("<component type='{0}' Id='text'><property name='inputEnabled' value='true'/>"
                                "<property name='fontSize' value='20'/>{1}</component>",
                                type, properties));
        return static_cast<ComponentText&>(*screen.FindChild("text"));
    }
};
}

TEST_F(Text, BreaksLinesAtWordsAndNeverLosesALetter)
{
    // A few pixels of slack keep rounding from deciding where a line ends. The space at the break
    // belongs to neither visible part.
    const int hello = WidthOf("hello") + 4;
    EXPECT_EQ(Break("hello world", hello + 10), "hello|world");
    EXPECT_EQ(Break("hello world", 900), "hello world");
    EXPECT_EQ(Break("one\n\ntwo", 900), "one||two");
    EXPECT_EQ(Break("known-well", WidthOf("known-") + 4), "known-|well");
    // Without a space or hyphen, the word itself is split where the width ends.
    EXPECT_EQ(Break("abcdefabcdef", WidthOf("abcdef") + 2), "abcdef|abcdef");
    // Where not even one letter fits, splitting would gain nothing, and the text stays on one
    // line.
    EXPECT_EQ(Break("wide", 1), "wide");
    EXPECT_EQ(Break("", 100), "");
}

TEST_F(Text, HasGlyphsForEveryScript)
{
    VelloUIProjectConfiguration project;
    ASSERT_EQ(VelloUIProjectConfiguration::LoadFromFile("xml/dtm_velloui.xml", project),
              VelloUIProjectConfiguration::Result::Loaded);
    FontSystem& fonts = FontSystem::GetInstance();
    // Fallbacks come first, because the search below may have to go on to them: one font file
    // rarely covers all these scripts.
    for (const auto& [path, fallback] : project.fontFallbacks)
        fonts.AddFallbackFont(path, fallback);
    // The letters stand for Latin with and without an accent, Cyrillic, Greek, Han, kana, Hangul
    // and Arabic. The last one is a joined form of an Arabic letter, which the reordering for
    // display produces.
    for (const auto& [alias, path] : project.fontAliases)
        for (const char32_t letter : std::u32string_view(U"aéжΩ漢かカ한س\uFEB3"))
            EXPECT_TRUE(fonts.GetFont(path)->FindFontWithGlyph(letter))
                << path.CString() << ": " << ToUtf8(std::u32string(1, letter));
}

// Not the sign for missing characters
TEST_F(Text, ShowsNothingForSpacesAndMarksThatTheFontLacks)
{
    // Invisible marks must add no width at all between the two letters, while the special spaces
    // further down must be as wide as a normal one.
    const int together = WidthOf("nn");
    for (const char* mark : {"\u200B", "\u200D", "\u2060", "\uFEFF", "\uFE0F", "\u00AD", "\r"})
        EXPECT_EQ(WidthOf(std::string("n") + mark + "n"), together) << int(mark[0]) << " " << int(mark[1]);
    for (const char* space : {"\t", "\u2009", "\u202F"})
        EXPECT_EQ(WidthOf(std::string("n") + space + "n"), WidthOf("n n")) << int(space[0]);
}

TEST_F(Text, KnowsWhereChineseJapaneseAndKoreanLinesMayEnd)
{
    // With prohibitions, a full stop may not begin a line and an opening bracket may not end one.
    // Korean may break between any two syllables unless its words are kept whole.
    const LineBreakOptions strict{.hasProhibitions = true};
    const LineBreakOptions korean{.keepsKoreanWords = true};
    struct
    {
        const char32_t* text;
        // Index of the character that would start the next line: in "a-b", 2 means a break after
        // the hyphen and 1 a break in front of it.
        size_t before;
        LineBreakOptions options;
        bool isAllowed;
    } const cases[] = {
        {U"漢字", 1, {}, true},   {U"字。", 1, {}, true},      {U"字。", 1, strict, false}, {U"「字", 1, strict, false},
        {U"한국", 1, {}, true},   {U"한국", 1, korean, false}, {U"ab", 1, {}, false},       {U"a b", 1, {}, true},
        {U"a-b", 2, {}, true},    {U"a-b", 1, {}, false},      {U"x \"字", 3, {}, false},   {U"字\" x", 1, {}, false},
        {U"a : b", 1, {}, false}, {U"a : b", 3, {}, true},
    };
    // The last two cases keep a colon that follows a space on the line of the word before it: no
    // break at index 1, but one at index 3.
    for (const auto& [text, before, options, isAllowed] : cases)
        EXPECT_EQ(IsLineBreakAllowed(text, before, options), isAllowed) << ToUtf8(text) << " before " << before;
}

TEST_F(Text, ShrinksUntilItFits)
{
    TextBoxSettings settings = Settings("five words in one line", 40);
    settings.width = 150;
    settings.maxLines = 1;
    const TextBox small(settings);
    // The lower bound of 130 matters as much as the upper one: the text may not shrink much
    // further than it has to.
    EXPECT_EQ(small.GetLines().size(), 1u);
    EXPECT_LE(small.GetBounds().Width(), 150);
    EXPECT_GT(small.GetBounds().Width(), 130);

    settings.width = 10; // less than the first letter
    EXPECT_LT(TextBox(settings).GetFittedSize(), 10);

    settings.style.fontSize = 1e9f; // an impossible size ends up as small as any other
    EXPECT_LT(TextBox(settings).GetFittedSize(), 10);

    settings = Settings("five words in one line", 40);
    settings.maxLines = 1;
    settings.width = 150;
    // With a list, only its sizes are tried, in whatever order they are given. Here 30 is too
    // wide, and 12 wins over 8 as the larger one that fits.
    settings.sizes = {8, 30, 12};
    EXPECT_EQ(TextBox(settings).GetFittedSize(), 12);

    settings = Settings("five words in one line", 40);
    settings.width = 150;
    settings.height = 50;
    // Without a limit on lines, the text may wrap at 150, and it is the height that makes it
    // shrink.
    settings.shrinksToHeight = true;
    EXPECT_LT(TextBox(settings).GetTextHeight(), 50);
}

TEST_F(Text, AccentsDontMoveSingleLines)
{
    const auto getBaseline = [](const char* text, int height)
    {
        TextBoxSettings settings = Settings(text, 40);
        settings.alignsByLetters = true;
        settings.alignment.vertical = VerticalAlignment::Centre;
        settings.height = height;
        return TextBox(settings).GetLines()[0].position.y;
    };
    // In 60 pixels there is room above the capital, so the accent is ignored. In 40 there isn't,
    // and the baseline has to move down, which is a greater y.
    EXPECT_EQ(getBaseline("École", 60), getBaseline("Eau", 60));
    EXPECT_GT(getBaseline("École", 40), getBaseline("Eau", 40)) << "the accent would be cut off";
}

// Translations come from many people. Whatever they contain, the game must show something harmless.
TEST_F(Text, ParsesMarkupEvenIfItIsBroken)
{
    const struct
    {
        const char* text;
        const char* plain;
    } cases[] = {
        {"a <255,0,0>red</> word", "a red word"},
        {"<+20>big<+20>ger</></>", "bigger"},
        {"</></></>none", "none"},
        {"<>empty<>", "empty"},
        {"a > b", "a > b"},
        {"lost < the rest", "lost "},
        {"<<nested>tag>x", "x"},
        {"<9999999999999999999999>x", "x"},
        {"<-99999>x", "x"},
        {"<,,,,>x", "x"},
        {"<nosuchfont.ttf>x", "x"},
    };
    const SmartPtr<Font> font = FontSystem::GetInstance().GetFont("fonts/dosis.otf");
    for (const auto& [text, plain] : cases)
    {
        MarkupStyleMap styles;
        EXPECT_EQ(ToUtf8(styles.Parse(ToCodePoints(text), MarkupMode::Colourise, font.Get())), plain) << text;
        TextBoxSettings settings = Settings(text);
        settings.markup = MarkupMode::Colourise;
        // A size from a tag must not blow the text up to the width of the box, however large its
        // number is.
        EXPECT_LT(TextBox(settings).GetBounds().Width(), 1000) << text;
    }

    MarkupStyleMap styles;
    // Tags nest, and each closing one returns to the style before it. At takes an index into the
    // plain text "xyz": x gets 24 plus 50 percent, which is 36, y gets 24, and z falls back to the
    // size of 10 passed in.
    styles.Parse(U"<24><+50>x</>y</>z", MarkupMode::StripTagsOnly, font.Get());
    EXPECT_EQ(styles.At(0).ApplyToSize(10), 36);
    EXPECT_EQ(styles.At(1).ApplyToSize(10), 24);
    EXPECT_EQ(styles.At(2).ApplyToSize(10), 10);
}

TEST_F(Text, WritesNumbers)
{
    const struct
    {
        const char* text;
        const char* type;
        int decimals;
        const char* shown;
    } cases[] = {
        {"1234567", "Integer", -1, "1,234,567"},   {"-1234", "Integer", -1, "-1,234"},
        {"12 apples", "Integer", -1, "0"},         {"1234.5", "Decimal", 2, "1,234.50"},
        {"0.999", "Decimal", 2, "0.99"},           {"1234.5", "Decimal", 0, "1,234"},
        {"1234.5", "Decimal", -1, "1,234.500000"}, {"1234", "Roman", -1, "1234"},
    };
    for (const auto& [text, type, decimals, shown] : cases)
        EXPECT_EQ(FormatNumberText(text, type, decimals), shown) << text << " as " << type;
}

TEST_F(Text, FillsInOnlyThePlaceholdersOfTranslations)
{
    ComponentText& text = ShowText("<property name='text' value='{0} of {1:%n%s} {3} {'/>"
                                   "<property name='param0text' value='1500'/>"
                                   "<property name='param0valueType' value='Integer'/>"
                                   "<property name='param1text' value='{0}'/>",
                                   "ComponentTextFormat");
    // What follows the colon in {1:%n%s} is ignored and never reaches a printf. The value {0} of
    // the second parameter is inserted as it stands and not filled in again. {3} has no parameter
    // and stays, as does the open brace.
    EXPECT_EQ(text.GetText(), "1,500 of {0} {3} {");
}

TEST_F(Text, LooksUpParametersOfTextsThatAreNotKeys)
{
    // The table has to be in place before the component that uses it is shown. Each language
    // becomes a file of its own, told apart by its suffix.
    for (const StringTableFiles::File& file : WriteStringTable("KEY,en\nGO,Go\n").files)
        files->Add(Format("stringtables/game_{0}.str", file.suffix), FileBytes(file.bytes));
    const ComponentText& text = ShowText("<property name='text' value='Say {0}!'/><property name='param0text' "
                                         "value='GO'/><property name='param0localiseText' value='true'/>"
                                         "<property name='stringtable' value='game'/>",
                                         "ComponentTextFormat");
    EXPECT_EQ(text.GetText(), "Say Go!");
}

TEST_F(Text, FollowsTheLanguageAtOnce)
{
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "en");
    for (const StringTableFiles::File& file : WriteStringTable("KEY,en,de\nGO,Go,Los geht es\n").files)
        files->Add(Format("stringtables/game_{0}.str", file.suffix), FileBytes(file.bytes));
    ComponentText& text = ShowText("<property name='text' value='GO'/><property name='localiseText' value='true'/>"
                                   "<property name='stringtable' value='game'/>");
    const auto english = text.GetTextBox()->GetLines()[0].GetRange().end;
    // Lengths tell the languages apart: "Go" has 2 characters, "Los geht es" has 11. One frame has
    // to be enough for the new layout.
    EXPECT_EQ(english, 2u);
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "de");
    RunFrames();
    EXPECT_EQ(text.GetTextBox()->GetLines()[0].GetRange().end, 11u);
    // The setting is global, so it goes back to English for whatever runs next.
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "en");

    text.text = AsciiString("NO_SUCH_KEY");
    EXPECT_EQ(text.GetText(), "STRING NOT FOUND");
}

TEST_F(Text, ReportsMissingKeysAndFonts)
{
    // Static, so that the lambda can reach it without a capture. The former sink is put back
    // before anything is checked, and later tests log as usual.
    static std::string lines;
    const LogSink former = SetLogSink([](std::string_view line) { lines += line; });
    ShowText("<property name='text' value='LOST_KEY'/><property name='localiseText' value='true'/>"
             "<property name='fontName' value='fonts/lost.ttf'/>");
    SetLogSink(former);
    EXPECT_NE(lines.find("text: there is no text \"LOST_KEY\""), std::string::npos) << lines;
    EXPECT_NE(lines.find("text: there is no font \"fonts/lost.ttf\""), std::string::npos) << lines;
}

TEST_F(Text, IsNotLaidOutAgainWhileItMovesAndFades)
{
    ComponentText& text = ShowText("<property name='text' value='still'/>");
    const TextBox* box = text.GetTextBox();
    for (int i = 0; i < 5; ++i)
    {
        text.position = Vector3{float(i), 0, 0};
        text.colour = Colour::FromBytes(255, 255, 255, uint8_t(i));
        RunFrames();
    }
    // The same address means that no new box was built. Layout is costly, so moving and fading
    // must do without it.
    EXPECT_EQ(text.GetTextBox(), box);
    text.text = AsciiString("changed");
    RunFrames();
    EXPECT_NE(text.GetTextBox(), box);
}

TEST_F(Text, CountsCharactersThatAreTyped)
{
    auto& field = static_cast<ComponentTextInput&>(
        ShowText("<property name='charsLimitEnabled' value='true'/><property name='charsLimit' value='3'/>"
                 "<property name='defaultText' value='Your name'/><property name='maskText' value='true'/>",
                 "ComponentTextInput"));
    EXPECT_EQ(field.BuildDisplayText(), "Your name");
    // A press and a lift give the field the focus, and from then on the default text must be gone
    // even though nothing has been typed.
    Press({50, 50});
    Lift({50, 50});
    RunFrames();
    EXPECT_EQ(field.BuildDisplayText(), "");

    KeyboardIPhone& keyboard = KeyboardIPhone::GetInstance();
    keyboard.InsertText("é");
    // Text that is still being composed isn't held to the limit: 1 + 6 characters are accepted
    // here, although only 3 are allowed. The limit applies once it is inserted.
    keyboard.Compose("ni hao", {6, 6}); // will become two characters
    EXPECT_EQ(field.GetText(), "éni hao");
    keyboard.Compose("", {});
    keyboard.InsertText("你好");
    // Three characters are in place already, so this one is refused. They take up 8 bytes, but the
    // mask shows one star for each character.
    keyboard.InsertText("ü");
    EXPECT_EQ(field.GetText(), "é你好");
    EXPECT_EQ(field.BuildDisplayText(), "***");

    field.ReleaseFocus();
    EXPECT_EQ(keyboard.GetTarget(), nullptr);
    field.charsLimit = -1;
    EXPECT_EQ(field.GetText(), "");
}

TEST_F(Text, KeepsTheCaretsPlaceWhenLettersAreRefused)
{
    auto& field = static_cast<ComponentTextInput&>(
        ShowText("<property name='charsLimitEnabled' value='true'/><property name='charsLimit' value='6'/>",
                 "ComponentTextInput"));
    field.textFilters.Add([](Component&, const std::string&, std::string& text) { std::erase(text, '-'); });
    Press({50, 50});
    Lift({50, 50});
    RunFrames();
    KeyboardIPhone& keyboard = KeyboardIPhone::GetInstance();
    keyboard.InsertText("abcd");
    // The caret is set only once, before the refused hyphen. X and Y land behind "ab" only if it
    // stays at 2 and then moves by one letter each time. With them the text has its 6 characters,
    // and Z is dropped.
    for (const char* letter : {"-", "X", "Y", "Z"}) // there is no room for the last one
    {
        if (*letter == '-')
            keyboard.GetTarget()->SetSelection(2);
        keyboard.InsertText(letter);
    }
    EXPECT_EQ(field.GetText(), "abXYcd");
}

TEST_F(Text, PutsArabicLettersIntoDisplayOrder)
{
    std::u32string text = U"\u0633\u0644\u0627\u0645 12 Telmo";
    MarkupStyleMap markup;
    RightToLeft rightToLeft(text);
    // The first 7 characters are reversed as a line, but the digits keep their order. Lam and alef
    // merge into one sign, and U+FEFF fills the gap, so the length stays the same and positions
    // behind it still fit.
    rightToLeft.Arrange(text, markup, {0, 7}); // the first line
    EXPECT_EQ(text, U"12 \uFEE1\uFEFC\uFEFF\uFEB3 Telmo");
}

TEST_F(Text, KeepsTheCaretVisible)
{
    auto& field = static_cast<ComponentTextInput&>(
        ShowText("<property name='alignment' value='TextBox'/>"
                 "<component type='ComponentQuad' Id='caret'><property name='width' value='2'/></component>",
                 "ComponentTextInput"));
    const auto& caret = static_cast<const ComponentVisual&>(*field.FindChild("caret"));
    EXPECT_FALSE(caret.visible);
    Press({50, 50});
    Lift({50, 50});
    RunFrames();
    KeyboardIPhone& keyboard = KeyboardIPhone::GetInstance();
    keyboard.InsertText("much more than the field has room for");
    // The text is wider than the field and has to scroll. The caret ends up at 98, which leaves
    // room for its own width of 2.
    RunFrames(120);
    EXPECT_NEAR(caret.position->x, 98, 1);

    const auto hold = [&](float x, int frames)
    {
        Press({x, 50});
        RunFrames(frames);
        Lift({x, 50});
    };
    hold(50, 1);
    RunFrames();
    // The caret can only stand between letters, hence the wide tolerance.
    EXPECT_NEAR(caret.position->x, 50, 8);
    hold(0, 120); // the text scrolls back while the finger is held
    EXPECT_EQ(keyboard.GetTarget()->GetSelectionRange(), (TextRange{0, 0}));
    RunFrames();
    EXPECT_NEAR(caret.position->x, 0, 1);
    field.ReleaseFocus();
    RunFrames();
    EXPECT_FALSE(caret.visible);
}

TEST_F(Text, IsLaidOutOnWorkersWhileTheGlyphsAreRefreshed)
{
    WorkerPool::GetInstance().SetWorkerless(false);
    // The layout has to run on real threads here, or it could never overlap with the refreshed
    // glyphs.
    WorkerPool::GetInstance().EnsureWorkers(3);
    AsciiString contents;
    for (int i = 0; i < 60; ++i)
        FormatPlaceholders(contents,
                           "<component type='ComponentText' Id='t{0}'><property name='text' value='label {0}'/>"
                           "<property name='fontSize' value='{1}'/><property name='loadTextAsync' value='true'/>"
                           "</component>",
                           i, 10 + i % 7);
    ComponentScreen& screen = ShowContents(contents);
    for (int frame = 0; frame < 30; ++frame)
    {
        // Refreshed in every frame, while the workers may still be using glyphs for some of the 60
        // labels. Their seven sizes, 10 to 16, add to the variety.
        FontSystem::GetInstance().RefreshFontCache();
        RunFrames();
    }
    const auto isDone = [&screen]
    {
        for (const Component* child = screen.GetFirstChild(); child; child = child->GetNextSibling())
            if (const TextBox* box = static_cast<const ComponentText*>(child)->GetTextBox(); !box || box->IsOutdated())
                return false;
        return true;
    };
    // Workers take real time, not frames, so the wait is limited by the clock. A label that never
    // finishes fails the test instead of hanging it.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!isDone() && std::chrono::steady_clock::now() < deadline)
        RunFrames();
    EXPECT_TRUE(isDone());
}
}
