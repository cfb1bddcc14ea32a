/*
 * Runs the content compiler as a separate program on small folders of sources, and checks what it
 * prints and which files it leaves in the bundle. The fixture starts each test with a project file
 * and one screen; a test then writes or removes sources and compiles again. The bundle stays
 * between the runs of one test, so a later run shows what the program does again, keeps or
 * deletes. That makes the order of writing and compiling part of each test. Messages are compared
 * as parts of the whole output, since one run can report many faults.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace
{
namespace fs = std::filesystem;
using testing::HasSubstr;

// A folder with some content, and the program that compiles it to a bundle.
class ContentCompiler : public testing::Test
{
protected:
    // The process id keeps test programs that run at the same time out of each other's folders.
    // Tests of one process get the same path one after another, which works because the destructor
    // empties it.
    ContentCompiler() : folder(fs::temp_directory_path() / ("content_compiler_" + std::to_string(getpid())))
    {
        // The least project that the tests need: the root of the user interface is "ui", and there
        // is one kind of device, "~base". Cases with sku='~base' refer to this name, and
        // sku='watch' is wrong because it isn't defined here.
        Write("xml/dtm_velloui.xml", R"(<project>
            <projectinfo><name>test</name><rootPath>ui</rootPath></projectinfo>
            <skulayout><skuDefinition><name>~base</name><viewportWidth>9</viewportWidth><viewportHeight>9</viewportHeight>
            </skuDefinition></skulayout></project>)");
        // The file has a capital letter on purpose: the bundle has it as "shop.uiscreen", while
        // messages name the source as "Shop.xml". Most tests replace this screen by writing to the
        // same path.
        Write("ui/screens/Shop.xml", "<screen><component type='ComponentVisual' Id='box'/></screen>");
    }
    // Sources and bundle go together. If the bundle stayed, the next test of this process would
    // start with compiled files, and counts such as "Compiled 2" would be wrong.
    ~ContentCompiler() override { fs::remove_all(folder); }

    // Replaces the whole file, whose path starts at the content folder. The text may contain zero
    // bytes, because a std::string knows its length; the test with a binary screen needs that.
    void Write(const std::string& path, const std::string& text) const
    {
        // An ofstream makes no folders; without this line it would write nothing and report
        // nothing.
        fs::create_directories((folder / "content" / path).parent_path());
        // The stream is a temporary, so the file is written out and closed at the end of this
        // statement, before a following Compile() starts the program that reads it.
        std::ofstream(folder / "content" / path) << text;
    }
    // Takes the name that the compiled file has, in lower case and with its new extension. A file
    // can also be left from an earlier run, so true doesn't mean that the last Compile() wrote it.
    bool IsInBundle(const std::string& path) const { return fs::exists(folder / "bundle" / path); }

    // Reads up to the first white space, so a line break at the end of the file doesn't count.
    // Without the file the result is empty, which is why a test also checks the length.
    std::string ReadGuid() const
    {
        std::string guid;
        std::ifstream(folder / "bundle/guid") >> guid;
        return guid;
    }

    // Returns the program's output, with "failed" as the last line if it returned an error.
    std::string Compile() const
    {
        // The link leads to the running test program, so the compiler is found beside it, in
        // "../tools", whatever the working folder is.
        const fs::path program = fs::read_symlink("/proc/self/exe").parent_path() / "../tools/content_compiler";
        // The shell sends the program's errors into the same stream as its output. It runs echo
        // after the program has ended, and only if the exit code isn't zero, so "failed" is the
        // last line. Tests rely on that with EndsWith("failed\n").
        const std::string command = program.string() + " " + (folder / "content").string() + " " +
                                    (folder / "bundle").string() + " 2>&1 || echo failed";
        // Grows by one byte at a time, so the output may have any length.
        std::string output;
        std::FILE* pipe = popen(command.c_str(), "r");
        // The int matters: as a char, the byte 0xFF could be taken for EOF and end the reading
        // early.
        for (int c = std::fgetc(pipe); c != EOF; c = std::fgetc(pipe))
            output += char(c);
        // Waits for the shell to end. Its result isn't needed, as "failed" in the output already
        // tells it. The pipe is read to its end first, because a program with much to print would
        // otherwise be stuck or cut off.
        pclose(pipe);
        return output;
    }

    // Has two subfolders: "content" with the sources that a test writes, and "bundle", which the
    // program fills.
    fs::path folder;
};
}

// Follows one bundle through several runs. Each count depends on the runs before it, so a new step
// in the middle can change the numbers that follow.
TEST_F(ContentCompiler, DoesAgainOnlyWhatHasChanged)
{
    // The space after the number is part of the check: without it, "Compiled 2" would also be
    // found in "Compiled 20".
    EXPECT_THAT(Compile(), HasSubstr("Compiled 2 "));
    EXPECT_TRUE(IsInBundle("ui/screens/shop.uiscreen"));
    // The content folder has no such file. The compiler makes the definition of a type itself if
    // there is no source for it.
    EXPECT_TRUE(IsInBundle("ui/components/componentvisual.xml"));
    const std::string guid = ReadGuid();
    // Nothing was written since the last run, so nothing is compiled, and the bundle must keep its
    // GUID.
    EXPECT_THAT(Compile(), HasSubstr("Compiled 0 "));
    EXPECT_EQ(ReadGuid(), guid);

    Write("ui/screens/Shop.xml", "<screen/>");
    EXPECT_THAT(Compile(), HasSubstr("Compiled 1 "));
    // A GUID as text has 32 digits and 4 hyphens. The length is checked because an empty string,
    // from a file that is missing, would also differ from the old GUID and pass the next line.
    EXPECT_EQ(ReadGuid().size(), 36u);
    EXPECT_NE(ReadGuid(), guid);
    // If a type gets a new default, screens with such components must be compiled again.
    Write("ui/screens/Shop.xml", "<screen><component type='ComponentVisual'/></screen>");
    // Brings the bundle up to date with the new screen. Otherwise the next count would include the
    // screen because of its own change, and would prove nothing about the definition.
    Compile();
    Write("ui/components/componentvisual.xml",
          "<componentDefinition><propertyDefinition name='width' default='7'/></componentDefinition>");
    // One is the new definition, the other is the screen: its own file is unchanged, but it has a
    // component of that type.
    EXPECT_THAT(Compile(), HasSubstr("Compiled 2 "));

    // Without its source, the compiled screen must go too. Deleting isn't counted as compiling,
    // hence the 0.
    fs::remove(folder / "content/ui/screens/Shop.xml");
    EXPECT_THAT(Compile(), HasSubstr("Compiled 0 "));
    EXPECT_FALSE(IsInBundle("ui/screens/shop.uiscreen"));
}

// Faults in a bundle are told with their line, but those in the first part don't make the program
// fail.
TEST_F(ContentCompiler, ChecksBundles)
{
    Write("bundles/Shop.xml", "<BundleEntity id='shop'>\n<BundleTextureReference id='coin'>\n"
                              "<property name='Texture' data='coin.tex'/></BundleTextureReference>\n<BundleTexture/>"
                              "\n<BundleModelReference><property name='CrowdRender' data='1'/></BundleModelReference>"
                              "</BundleEntity>");
    // Two roots in one file are accepted here, although a screen with a second root is refused in
    // another test.
    Write("bundles/bundlemanager.xml", "<BundleManager/><BundleManager><bundle>shop</bundle></BundleManager>");
    Write("bundles/UIScreen_Bundle_Shop.xml", "<BundleEntity/>"); // instead of the one that is made for the screen
    std::string output = Compile();
    EXPECT_THAT(output, HasSubstr("Shop.xml:3: BundleTextureReference has no property \"Texture\""));
    EXPECT_THAT(output, HasSubstr("Shop.xml:4: there is no entity type \"BundleTexture\""));
    EXPECT_THAT(output, HasSubstr("Shop.xml:5: CrowdRender has no effect"));
    // The three messages are only warnings: the run succeeds, and the bundle is written in spite
    // of them.
    EXPECT_THAT(output, testing::Not(HasSubstr("failed")));
    EXPECT_TRUE(IsInBundle("bundles/shop.xml"));

    Write("bundles/Shop.xml", "<BundleEntity id='shop'>\n<BundleEntity/>\n"
                              "<property name='Load On Startup' data='maybe'/></BundleEntity>");
    output = Compile();
    EXPECT_THAT(output, HasSubstr("Shop.xml:2: a BundleEntity can't be in a BundleEntity"));
    EXPECT_THAT(output, HasSubstr("Shop.xml:3: \"maybe\" isn't a valid bool for \"Load On Startup\""));
}

// First checks which textures the bundle of a screen names, then how overrides in copies of
// prefabs are checked, and last what a screen depends on.
TEST_F(ContentCompiler, PutsWhatAScreenShowsIntoItsBundle)
{
    // A folder "atlas_shop" becomes one atlas, "art/atlas_shop.atlas", with pages such as
    // "art/atlas_shop_0.tex". A drawing outside such a folder, like "sky", becomes a texture of
    // its own.
    for (const char* drawing : {"sky", "atlas_shop/coin", "atlas_shop/gem", "atlas_other/cap"})
        Write("art/" + std::string(drawing) + ".svg", "<svg viewBox='0 0 4 4'><rect width='4' height='4'/></svg>");
    // The screen never names the sky itself. It can only get into the bundle if the compiler looks
    // into the prefab.
    Write("ui/prefabs/dot.prefab", "<component type='ComponentTexture'><property name='texture' value='art/sky.tex'/>"
                                   "</component>");
    Write("ui/screens/Shop.xml",
          "<screen><component type='ComponentTexture'><property name='texture' value='coin.tex'/>"
          "<property name='textureAtlas' value='art/atlas_shop.atlas'/></component>"
          "<component type='ComponentTexture' prefab='dot'/></screen>");
    EXPECT_THAT(Compile(), testing::Not(HasSubstr("failed")));
    // The name is made from that of the screen, in lower case: "Shop" gives
    // "uiscreen_bundle_shop.xml".
    std::ifstream file(folder / "bundle/bundles/uiscreen_bundle_shop.xml");
    const std::string bundle(std::istreambuf_iterator<char>(file), {});
    // The screen names the picture "coin.tex", but what has to be loaded is the atlas page that
    // contains it.
    EXPECT_THAT(bundle, HasSubstr("data=\"art/atlas_shop_0.tex\""));
    EXPECT_THAT(bundle, HasSubstr("data=\"art/sky.tex\""));
    // The drawing "cap" is in the content too, but no component of this screen shows its atlas.
    EXPECT_THAT(bundle, testing::Not(HasSubstr("atlas_other")));

    // A copy of a prefab may only name another picture of the same atlas.
    Write("ui/prefabs/coin.prefab", "<component type='ComponentTexture'><property name='texture' value='coin.tex'/>"
                                    "<property name='textureAtlas' value='art/atlas_shop.atlas'/></component>");
    // Now the prefab "dot" contains a child that is itself a copy of the prefab "coin". The atlas
    // is thus two prefabs away from a screen that uses "dot".
    Write("ui/prefabs/dot.prefab", "<component type='ComponentVisual'><component type='ComponentTexture' Id='picture' "
                                   "prefab='coin'/></component>");
    // "gem" is a drawing in atlas_shop and "jem" isn't, so the first round must succeed and the
    // second must fail.
    for (const auto& [picture, result] : {std::pair{"gem", "Compiled"}, {"jem", "there is no picture \"jem.tex\" in"}})
    {
        // The screen finds the child by its Id and changes only its texture. The atlas has to come
        // from the prefab "coin", or the compiler couldn't tell whether the picture exists.
        Write("ui/screens/Door.xml", "<screen><component type='ComponentVisual' prefab='dot'><component "
                                     "type='ComponentTexture' Id='picture'><property name='texture' value='" +
                                         std::string(picture) + ".tex'/></component></component></screen>");
        const std::string output = Compile();
        EXPECT_THAT(output, HasSubstr(result));
        // Compares two truth values: the run has no "failed" exactly when the picture is "gem".
        // The whole output is printed if they differ.
        EXPECT_EQ(output.find("failed") == output.npos, std::string(picture) == "gem") << output;
    }
    // The screen still names "jem" and would make each later run fail. The run after it brings the
    // bundle up to date, so the next count shows the changed drawing alone.
    fs::remove(folder / "content/ui/screens/Door.xml");
    Compile();

    // The screen only needs to know that its picture exists.
    Write("art/atlas_shop/coin.svg", "<svg viewBox='0 0 4 4'><circle r='2'/></svg>");
    // The one is the atlas with the new coin. The screens that show the coin aren't compiled
    // again, as its name is still there.
    EXPECT_THAT(Compile(), HasSubstr("Compiled 1 "));
    // Now the name itself is gone, so files that use it must be checked again although they
    // haven't changed.
    fs::remove(folder / "content/art/atlas_shop/coin.svg");
    EXPECT_THAT(Compile(), HasSubstr("there is no picture \"coin.tex\""));
}

// Sources can already have the form that the game loads. They are taken into the bundle, but
// damaged ones are still found.
TEST_F(ContentCompiler, TakesFilesThatAreReadyToUse)
{
    // The length is given because the text has zero bytes; without it, the string would end before
    // the first of them.
    const std::string screen("bxml\1\0\2\0\7\0\0\0screen\0\1\0\0\0\1\0\0\0\0\0\0\0\0\0\0\0\0", 36); // <screen/>
    Write("ui/screens/Hall.xml", screen);
    Write("art/atlas_shop/coin.svg", "<svg viewBox='0 0 4 4'><rect width='4' height='4'/></svg>");
    Write("backgrounds/wall.svg", "<svg viewBox='0 0 4 4'><rect width='4' height='4'/></svg>");
    // Makes the atlas and the scenery that are copied below, so the test needs no binary files of
    // its own.
    Compile();
    // The folder must exist before the copying: fs::copy puts a file into an existing folder under
    // its own name, but would otherwise make a file called "ready".
    fs::create_directories(folder / "content/ready");
    for (const char* file :
         {"art/atlas_shop.atlas", "art/atlas_shop_0.tex", "backgrounds/wall.etc", "backgrounds/wall.msh"})
        fs::copy(folder / "bundle" / file, folder / "content/ready");
    // To check this picture, the compiler has to read the names from a compiled atlas, as there
    // are no drawings in "ready".
    Write("ui/screens/Shop.xml",
          "<screen><component type='ComponentTexture'><property name='texture' value='coin.tex'/>"
          "<property name='textureAtlas' value='ready/atlas_shop.atlas'/></component></screen>");
    // The extension is in capitals to show that the kind of a file doesn't depend on case. The
    // bundle has it as "room.gltf".
    Write("ready/Room.GLTF", R"({"nodes" : [{"extras" : {"on_press door==open" : "go", "on_exit" : "close"}}]})");
    Write("ready/mitten.skel", "a skeleton");
    Write("ready/mitten.atlas", "page mitten.tex 4 4\nend\n");
    EXPECT_THAT(Compile(), testing::Not(HasSubstr("failed")));
    for (const char* file : {"ui/screens/hall.uiscreen", "ready/atlas_shop_0.tex", "ready/mitten.skel",
                             "ready/mitten.atlas", "ready/room.gltf", "ready/wall.etc", "ready/wall.msh"})
        EXPECT_TRUE(IsInBundle(file)) << file;

    // Cuts the document from 36 to 30 bytes, so that its beginning is still right but its end is
    // missing.
    Write("ui/screens/Hall.xml", screen.substr(0, 30));
    // The empty atlas gives two messages: one for itself, and one for the screen, whose "coin.tex"
    // can't be found any more.
    Write("ready/atlas_shop.atlas", "");
    // These are the first bytes of a GIF, so the extension promises another format than the
    // content has.
    Write("ready/sky.png", "GIF89a");
    const std::string output = Compile();
    for (const char* message : {"Hall.xml: this binary XML document is damaged", "atlas_shop.atlas: it is damaged",
                                "sky.png: it is damaged", "there is no picture \"coin.tex\""})
        EXPECT_THAT(output, HasSubstr(message));
}

// Each of these faults must make the program fail, unlike the warnings about bundles.
TEST_F(ContentCompiler, RefusesWhatTheGameWouldNotUnderstand)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<screen>\n<component/></screen>", "Shop.xml:2: <component> has no \"type\""},
        {"<screen>\n\n<component type='Box'/></screen>", "Shop.xml:3: there is no component type \"Box\""},
        {"<screen>\n<property name='widht' value='1'/></screen>",
         "Shop.xml:2: ComponentScreen has no property \"widht\""},
        {"<screen>\n<property name='visible'><skuval sku='watch' value='1'/></property></screen>", "no SKU \"watch\""},
        {"<screen>\n<event name='OnTuch'/></screen>", "Shop.xml:2: ComponentScreen has no event \"OnTuch\""},
        {"<screen>\n<event name='OnFirstUpdate'><command name='EnableComponent'/></event></screen>", "takes"},
        {"<screen>\n<component></screen>", "Shop.xml:2: "},
        {"<screen/>\n<screen/>", "Shop.xml:2: <screen> is a second root"},
    };
    for (const auto& [text, message] : cases)
    {
        // Each case replaces the one before, so the messages of a run belong to one screen.
        Write("ui/screens/Shop.xml", text);
        const std::string output = Compile();
        EXPECT_THAT(output, HasSubstr(message)) << text;
        EXPECT_THAT(output, testing::EndsWith("failed\n")) << text;
    }
    // A screen without faults, so that the checks below don't depend on the last case of the list.
    Write("ui/screens/Shop.xml", "<screen/>");
    Write("stringtables/texts.csv", "KEY,en,de\nONE,\"1, one,eins\nTWO,\"2, two\",zwei\n");
    EXPECT_THAT(Compile(), HasSubstr("texts.csv:2: ONE has a quotation mark"));
    // The other languages may lack a whole text, but not what the game puts into it.
    Write("stringtables/texts.csv", "KEY,en,de\nONE,{0} coins,\nTWO,{0} coins,M\xC3\xBCnzen\n");
    EXPECT_THAT(Compile(), testing::AllOf(HasSubstr("texts.csv:2: ONE isn't translated into \"de\""),
                                          HasSubstr("texts.csv:3: TWO: ")));
    // The byte E9 is an accented e in Latin-1. In UTF-8 it starts a character of three bytes, and
    // the space after it can't be the second.
    Write("stringtables/texts.csv", "KEY,en\nONE,caf\xE9 au lait\n");
    EXPECT_THAT(Compile(), HasSubstr("texts.csv:2: this isn't UTF-8"));
    // A file that no step knows is reported instead of being left out without a word.
    Write("notes.doc", "");
    EXPECT_THAT(Compile(), HasSubstr("notes.doc: no step compiles files of this kind"));
}

// All files are compiled in one run: a fault in one kind of file mustn't hide those in the others.
TEST_F(ContentCompiler, ReportsFilesThatTheGameCannotShowOrPlay)
{
    Write("art/a.svg", "<svg viewBox='0 0 4 4'>\n<circle r='2' fill='#12345'/>\n<path d='M0 0L1 1Z 3'/>\n"
                       "<path d='M0 0l1 1 2'/>\n<path d='M0 0h1v1a1 1 0 0110 10z'/></svg>");
    Write("particles/a.particles", "emitter pop\nspray drop\n    burst 1\n");
    Write("particles/b.particles", "emitter hit\n# a spark\nspray spark\n    burst 1\n");
    Write("particles/particles.svg", "<svg viewBox='0 0 4 4'><g id='drop'><circle r='2'/></g></svg>");
    // An Ogg file starts with "OggS", so four other letters are enough to be refused.
    Write("sound/a.ogg", "RIFF");
    // The paths start at the folder of the model, so the message names the missing file as
    // "art/a.bin".
    Write("art/a.gltf", R"({"buffers": [{"uri": "a.bin", "byteLength": 8}], "images": [{"uri": "../a.png"}]})");
    Write("shaders/a.metal", "float4 shade(\n;");
    Write("json/soundcues.json", R"({"soundcues": [{"id": "tap"}]})");
    Write("ui/screens/Shop.xml", "<screen><event name='OnFirstUpdate'>\n<command name='GameSound'>"
                                 "<parameter value='tap'/></command>\n<command name='GameSound'>"
                                 "<parameter value='tapp'/></command></event></screen>");
    const std::string output = Compile();
    for (const char* message : {"a.svg:2: ", "a.svg:3: ", "a.svg:4: ", "b.particles:3: no drawing has a part \"spark\"",
                                "a.ogg: it isn't an Ogg file", "a.gltf: there is no art/a.bin",
                                "a.gltf: ../a.png must be", "a.metal:2: ", "Shop.xml:3: there is no sound \"tapp\""})
        EXPECT_THAT(output, HasSubstr(message));
    for (const char* harmless : {"a.svg:5: ", "Shop.xml:2: "})
        EXPECT_THAT(output, testing::Not(HasSubstr(harmless)));
}

// While a screen is being edited, a mistake mustn't take the last good version out of the bundle.
TEST_F(ContentCompiler, KeepsTheOldFileWhileItsSourceHasAMistake)
{
    Compile();
    Write("ui/screens/Shop.xml", "<screen>");
    // The source doesn't change between the two runs. The second must report the mistake again,
    // and not take the file for finished.
    for (int i = 0; i < 2; ++i)
    {
        EXPECT_THAT(Compile(), HasSubstr("Shop.xml:"));
        EXPECT_TRUE(IsInBundle("ui/screens/shop.uiscreen"));
    }
    // A removed source is different from a faulty one: here the old compiled file has to go.
    fs::remove(folder / "content/ui/screens/Shop.xml");
    Compile();
    EXPECT_FALSE(IsInBundle("ui/screens/shop.uiscreen"));
}

// A type can exist as a definition file alone, if its chain of bases leads to a type that the game
// has.
TEST_F(ContentCompiler, TakesTypesThatAreDefinitionsAlone)
{
    Write("ui/components/componentbadge.xml", "<componentDefinition baseDefinition='ComponentQuad'/>");
    // The definition has no "width" of its own, so the property can only be accepted through
    // ComponentQuad.
    Write("ui/screens/Shop.xml", "<screen><component type='ComponentBadge'><property name='width' value='5'/>"
                                 "</component></screen>");
    EXPECT_THAT(Compile(), testing::Not(HasSubstr("failed")));
    // The type is now its own base, so the chain never reaches a real type.
    Write("ui/components/componentbadge.xml", "<componentDefinition baseDefinition='ComponentBadge'/>");
    EXPECT_THAT(Compile(), HasSubstr("there is no component type of this name"));
}

// Puts many lines into one screen and compiles it once. Each line must cause its own message, or
// none.
TEST_F(ContentCompiler, TellsEachMistakeThatTheGameWouldPassOver)
{
    // Each entry becomes one line of the screen, so it mustn't contain a line break. A null
    // message marks a line that is right and must not be reported; such lines stand beside similar
    // faulty ones to keep the checks from being too strict. The number 4294967296 is 2 to the
    // power of 32, one more than 32 bits can hold.
    const std::pair<const char*, const char*> lines[] = {
        {"<property name='width' value='1px'/>", "\"1px\" isn't a valid float for \"width\""},
        {"<property name='position' value='1,2'/>", "\"1,2\" isn't a valid vector3 for \"position\""},
        {"<property name='colour' value='banana'/>", "\"banana\" isn't a valid colour for \"colour\""},
        {"<property name='colour' value='0x80FF0000'/>", nullptr},
        {"<property name='visible' value='maybe'/>", "\"maybe\" isn't a valid bool for \"visible\""},
        {"<property name='visible' value='no'/>", nullptr},
        {"<property name='height'/>", "\"height\" has no \"value\" here"},
        {"<property name='height' vlaue='1'/>", "<property> has no \"vlaue\""},
        {"<component type='ComponentVisual' id='box'/>", "<component> has no \"id\""},
        {"<animation name='a' loop='forever'><keyframe timeMillis='abc'/></animation>",
         "\"abc\" isn't a valid uint for \"timeMillis\""},
        {"<property name='text' value='no > tag'/>", nullptr},
        {"<property name='layer' value='4294967296'/>", "\"4294967296\" isn't a valid int for \"layer\""},
        {"<component type='BundleFolder'/>", "BundleFolder isn't a component"},
        {"<event name='OnFirstUpdate'><command name='PlaySond'/></event>", "there is no command \"PlaySond\""},
        {"<event name='OnFirstUpdate'><Command name='exit'/></event>", "<event> has no <Command>"},
        {"<event name='OnFirstUpdate'><command name='exit'/></event>", nullptr},
        {"<animation name='b'><keyframeEvent time='0' type='soud' param='a'/></animation>",
         "there is no command \"soud\""},
        {"<animation name='c'><keyframeEvent time='0' type='sound' param='a'/></animation>", nullptr},
        {"<states><stat name='s'/></states>", "<states> has no <stat>"},
        {"<DataSourceBindings><Property name='txet' path='a'/></DataSourceBindings>",
         "ComponentText has no property \"txet\""},
        {"<property name='dock' value='Fil'/>", "there is no dock \"Fil\""},
        {"<property name='alignment' value='Midle'/>", "there is no alignment \"Midle\""},
        {"<property name='alignment' value='CenterLeft'/>", nullptr},
        {"<property name='anchor' value='Top, Lift'/>", "there is no edge \" Lift\""},
        {"<property name='anchor' value='Top, Left'/>", nullptr},
        {"<component type='ComponentButton'><property name='KeyName' value='Escape;Entr'/></component>",
         "there is no key \"Entr\""},
        {"<component type='ComponentButton'><property name='KeyName' value='Escape;Enter;'/></component>", nullptr},
        {"<component type='ComponentTimer'><property name='maxDisplayItem' value='Day'/></component>",
         "there is no unit \"Day\""},
        {"<component type='ComponentClippingBounds'><property name='clippingHullShape' value='Circle'/></component>",
         "there is no shape \"Circle\""},
        {"<component type='ComponentDataSource'/>", "ComponentDataSource can't be in a ComponentText"},
        {"<component type='ComponentTexture'><property name='blendMode' value='ad'/></component>",
         "there is no blend mode \"ad\""},
        {"<property name='layerName' value='popop'/>", "there is no layer \"popop\""},
        {"<property name='fontName' value='fonts/none.otf'/>", "there is no font \"fonts/none.otf\""},
        {"<component type='ComponentVisual' style='none'/>", "there is no style \"none\""},
        {"<component type='ComponentText'><property name='text' value='SHPO'/>"
         "<property name='localiseText' value='true'/></component>",
         "there is no text \"SHPO\""},
        {"<component type='ComponentTexture'><property name='texture' value='cion.tex'/>"
         "<property name='textureAtlas' value='art/atlas_shop.atlas'/></component>",
         "there is no picture \"cion.tex\" in \"art/atlas_shop.atlas\""},
        {"<component type='ComponentTexture'><property name='texture' value='coin.tex'/>"
         "<property name='textureAtlas' value='art/atlas_shop.atlas'/></component>",
         nullptr},
        // Only on one kind of device, in one state, in one animation
        {"<component type='ComponentTexture'><property name='textureAtlas' value='art/atlas_shop.atlas'/>"
         "<property name='texture' value='coin.tex'><value sku='~base' value='cone.tex'/></property></component>",
         "there is no picture \"cone.tex\""},
        {"<component type='ComponentText'><property name='localiseText' value='true'/>"
         "<states><state name='s'><property name='text' value='SHUP'/></state></states></component>",
         "there is no text \"SHUP\""},
        {"<component type='ComponentTexture'><property name='textureAtlas' value='art/atlas_shop.atlas'/>"
         "<animation name='a'><keyframe time='0'><keyframeValue property='texture' value='con.tex'/></keyframe>"
         "</animation></component>",
         "there is no picture \"con.tex\""},
        // Combined with values from a style
        {"<component type='ComponentTexture' style='shop'><property name='texture' value='coyn.tex'/></component>",
         "there is no picture \"coyn.tex\" in \"art/atlas_shop.atlas\""},
        {"<component type='ComponentTexture' style='shop'><property name='texture' value='coin.tex'/></component>",
         nullptr},
        {"<component type='ComponentTexture'><property name='texture' value='art/atlas_shop.atlas#coin.tex'/>"
         "</component>",
         nullptr},
        {"<component type='ComponentTexture'><property name='texture' value='art/nowhere.svg'/></component>",
         "there is no picture \"art/nowhere.svg\""},
    };
    // Gives the atlas to the entries with style='shop'. Their picture can be checked only if the
    // compiler combines the style with the component's own values.
    Write("ui/styles/shop.uistyle", "<component type='ComponentTexture'>"
                                    "<property name='textureAtlas' value='art/atlas_shop.atlas'/></component>");
    // The drawing may be empty, because the entries only need the name "coin.tex" to be in the
    // atlas.
    Write("art/atlas_shop/coin.svg", "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 4'/>");
    // The entries are inside a ComponentText, so bare properties are checked against that type,
    // and a component is refused if it can't be a child of it.
    std::string screen = "<screen><component type='ComponentText'>";
    for (const auto& [text, message] : lines)
        screen.append("\n").append(text);
    Write("ui/screens/Shop.xml", screen + "</component></screen>");

    const std::string output = Compile();
    EXPECT_THAT(output, testing::EndsWith("failed\n"));
    int line = 1;
    for (const auto& [text, message] : lines)
    {
        const std::string place = "Shop.xml:" + std::to_string(++line) + ": ";
        if (message)
            EXPECT_THAT(output, HasSubstr(place + message)) << text;
        else
            EXPECT_THAT(output, testing::Not(HasSubstr(place))) << text;
    }
}

// Each line of the file gives an action, its inputs and the states in which they count.
TEST_F(ContentCompiler, ChecksTheInputsOfActions)
{
    Write("config/game/input.txt", "jump: Space, Touch1; down\r\n\njmp: Enter; down\nattack: Spase; down\n"
                                   "pause: Escape; dwon\nweapon: C\nshare: C; down");
    const std::string output = Compile();
    for (const char* line : {"input.txt:1: ", "input.txt:7: "})
        EXPECT_THAT(output, testing::Not(HasSubstr(line)));
    EXPECT_THAT(output, HasSubstr("input.txt:3: the game has no action \"jmp\""));
    EXPECT_THAT(output, HasSubstr("input.txt:4: there is no input \"Spase\""));
    EXPECT_THAT(output, HasSubstr("input.txt:5: there is no state \"dwon\""));
    EXPECT_THAT(output, HasSubstr("input.txt:6: a line needs an action, its inputs and their states"));
}

// A default in a definition is a value like one in a screen, so the same checks apply to its type
// and to names such as those of alignments.
TEST_F(ContentCompiler, ChecksTheDefaultsOfATypeLikeThoseOfAScreen)
{
    Write("ui/components/componenttext.xml", R"(<componentDefinition>
        <propertyDefinition name='fontSize' default='big'/>
        <propertyDefinition name='alignment' default='Midle'/>
        <propertyDefinition name='maxLines' defualt='2'/>
        <propertyDefinition Name='strokeSize' default='2'/></componentDefinition>)");
    const std::string output = Compile();
    for (const char* message : {"componenttext.xml:2: \"big\" isn't a valid float for \"fontSize\"",
                                "componenttext.xml:3: there is no alignment \"Midle\"",
                                "componenttext.xml:4: <propertyDefinition> has no \"defualt\""})
        EXPECT_THAT(output, HasSubstr(message));
    EXPECT_THAT(output, testing::Not(HasSubstr("componenttext.xml:5")));
}
