#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <vector>

// A layout and the code of its screen only know each other's names: the layout fires events, and the code looks for
// elements and triggers. If a name doesn't match, a button does nothing, or a text stays empty.
namespace
{
using Names = std::set<std::string>;

std::string ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The first group of each match of the pattern
Names FindAll(const std::string& text, const char* pattern)
{
    const std::regex regex(pattern);
    Names found;
    for (std::sregex_iterator match(text.begin(), text.end(), regex), end; match != end; ++match)
        found.insert((*match)[1]);
    return found;
}

struct Source
{
    std::string text;
    Names classes; // all classes that the file belongs to
    Names words;   // all texts in quotation marks
    Names events;  // words that can only be events
    Names wanted;  // elements and triggers that it looks for
    Names fired;   // events from the layouts of its classes
    Names present; // elements and triggers in these layouts
};

struct Screen
{
    std::string layout;
    Names fired;
    std::vector<Source*> sources;
};

std::vector<Source> ReadSources()
{
    std::vector<Source> sources;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(PROJECT_FOLDER "/game/screens"))
    {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h")
            continue;
        Source& source = sources.emplace_back();
        source.text = ReadFile(entry.path());
        source.classes = FindAll(source.text, R"re(\n(?:\w[^\n(]* )?(\w+)::\w+\()re");
        source.classes.merge(FindAll(source.text, R"re(\nclass (\w+)(?: final)?(?: :[^\n]*)?\n)re"));
        source.words = FindAll(source.text, R"re("(\w+)")re");
        source.events = FindAll(source.text, R"re(Is\("(\w+)"\))re");
        for (const std::string& word : source.words)
            if (word.ends_with("_pressed") || word.ends_with("_pressed_locked"))
                source.events.insert(word);
        if (entry.path().extension() == ".cpp") // headers have examples in comments
            source.wanted = FindAll(source.text, R"re(\["(\w+)"\](?! =))re");
        source.wanted.merge(FindAll(source.text, R"re(FireTrigger\("(\w+)")re"));
    }
    return sources;
}

// All sources of a screen: its class, the base classes, and the classes inside
std::vector<Source*> FindSources(std::vector<Source>& sources, const std::string& screenClass)
{
    Names classes{screenClass};
    std::vector<Source*> found;
    for (size_t known = 0; known != classes.size();)
    {
        known = classes.size();
        found.clear();
        for (Source& source : sources)
            if (std::ranges::any_of(source.classes, [&](const std::string& each) { return classes.contains(each); }))
                found.push_back(&source);
        for (const Source* source : found)
            classes.merge(FindAll(source->text, R"re(\n(?:    struct|class) \w+(?: final)? : (?:public )?(\w+))re"));
        classes.erase("ScreenBase");
    }
    return found;
}

// The layout's name for a screen's id, which is either a text or a constant
std::string FindLayout(const std::string& id)
{
    static const std::string ids = ReadFile(PROJECT_FOLDER "/game/screens/base/ScreenId.h");
    if (id.front() == '"')
        return id.substr(1, id.size() - 2);
    const Names layouts = FindAll(ids, ("constexpr ScreenId " + id + " = \"(\\w+)\"").c_str());
    return layouts.empty() ? std::string() : *layouts.begin();
}

// The layout with everything that it takes from prefabs
std::string ReadWithPrefabs(const std::string& layout)
{
    std::string text = ReadFile(PROJECT_FOLDER "/content/ui/" + layout);
    for (const std::string& name : FindAll(text, R"re(prefab="(\w+)")re"))
        text += ReadWithPrefabs("prefabs/" + name + ".prefab");
    return text;
}

// All screens that the sources register. Their sources learn what their layouts contain.
std::vector<Screen> FindScreens(std::vector<Source>& sources)
{
    std::vector<Screen> screens;
    for (const Source& source : sources)
        for (const std::string& registration : FindAll(source.text, R"re(RegisterScreen<(\w+> \w+\("?\w+"?)\);)re"))
        {
            Screen& screen = screens.emplace_back();
            screen.layout = FindLayout(registration.substr(registration.find('(') + 1));
            const std::string text = ReadWithPrefabs("screens/" + screen.layout + ".xml");
            screen.fired = FindAll(text, R"re(name="triggerOut" value="(\w+)")re");
            const Names present = FindAll(text, R"re(name="(?:handle|triggerIn)" value="(\w+)")re");
            screen.sources = FindSources(sources, registration.substr(0, registration.find('>')));
            for (Source* part : screen.sources)
            {
                part->fired.insert(screen.fired.begin(), screen.fired.end());
                part->present.insert(present.begin(), present.end());
            }
        }
    return screens;
}
}

TEST(LayoutNames, EventsAreAnswered)
{
    const Names forAll{"close_pressed", "transition_finished"}; // handled by ScreenBase
    const Names unanswered{
        "waiting",            // pressed while something is loading; has no effect
        "skip_video_pressed", // the game has no videos
        "video_full_game_pressed",
    };
    // Not fired by the current layouts, but scripts may fire them
    const Names neverFired{"tab_badges_pressed_locked", "news_pressed", "reload_jetpack_spine", "menu_pressed"};

    std::vector<Source> sources = ReadSources();
    const std::vector<Screen> screens = FindScreens(sources);
    EXPECT_GT(screens.size(), 60u);
    for (const Screen& screen : screens)
    {
        Names answered = forAll;
        for (const Source* source : screen.sources)
            answered.insert(source->words.begin(), source->words.end());
        for (const std::string& event : screen.fired)
            EXPECT_TRUE(answered.contains(event) || unanswered.contains(event))
                << screen.layout << " fires " << event << ", and nobody listens";
    }
    for (const Source& source : sources)
        for (const std::string& event : source.events)
            EXPECT_TRUE(source.fired.empty() || source.fired.contains(event) || forAll.contains(event) ||
                        neverFired.contains(event))
                << *source.classes.begin() << " waits for " << event << ", which no layout fires";
}

TEST(LayoutNames, ElementsExist)
{
    std::vector<Source> sources = ReadSources();
    FindScreens(sources);
    Names all;
    for (const Source& source : sources)
        all.insert(source.present.begin(), source.present.end());
    EXPECT_GT(all.size(), 500u);
    for (const Source& source : sources)
        for (const std::string& name : source.wanted) // helpers of screens have no layout of their own
            EXPECT_TRUE((source.present.empty() ? all : source.present).contains(name))
                << (source.classes.empty() ? "a helper" : *source.classes.begin()) << " looks for " << name
                << ", which isn't in its layout";
}
