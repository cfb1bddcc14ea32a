#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <vector>

// A layout notifies its screen of presses by event name. If the names don't match, the button does nothing, and only
// this test notices.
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
    Names fired;   // events from the layouts of its classes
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
}

TEST(ScreenEvents, AreThoseThatTheLayoutsFire)
{
    const Names forAll{"close_pressed", "transition_finished"}; // handled by ScreenBase
    const Names unanswered{
        "waiting",            // pressed while something is loading; has no effect
        "reward_focus",       // lists follow the focus automatically
        "go_pressed_locked",  // the popup shows what is missing
        "skip_video_pressed", // the game has no videos
        "video_full_game_pressed",
    };
    // Not fired by the current layouts, but scripts may fire them
    const Names neverFired{"tab_badges_pressed_locked", "news_pressed", "reload_jetpack_spine", "menu_pressed"};

    std::vector<Source> sources = ReadSources();
    int screens = 0;
    for (const Source& source : sources)
        for (const std::string& registration : FindAll(source.text, R"re(RegisterScreen<(\w+> \w+\("?\w+"?)\);)re"))
        {
            const std::string layout = FindLayout(registration.substr(registration.find('(') + 1));
            ASSERT_FALSE(layout.empty()) << registration;
            const Names fired =
                FindAll(ReadWithPrefabs("screens/" + layout + ".xml"), R"re(name="triggerOut" value="(\w+)")re");
            Names answered = forAll;
            for (Source* part : FindSources(sources, registration.substr(0, registration.find('>'))))
            {
                answered.insert(part->words.begin(), part->words.end());
                part->fired.insert(fired.begin(), fired.end());
            }
            for (const std::string& event : fired)
                EXPECT_TRUE(answered.contains(event) || unanswered.contains(event))
                    << layout << " fires " << event << ", and nobody listens";
            ++screens;
        }
    EXPECT_GT(screens, 60);
    for (const Source& source : sources)
        for (const std::string& event : source.events)
            EXPECT_TRUE(source.fired.empty() || source.fired.contains(event) || forAll.contains(event) ||
                        neverFired.contains(event))
                << *source.classes.begin() << " waits for " << event << ", which no layout fires";
}
