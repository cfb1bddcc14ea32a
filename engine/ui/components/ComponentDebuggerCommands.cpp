/*
 * Turns a typed line into a call of one of the console's commands and prints the answer. Execute
 * echoes the line, splits it into words and looks the first one up in a table that Help reads as
 * well. The commands share currentPath, which works like a shell's working directory: ResolvePath
 * completes an argument with it, and Find looks up the result in the trees. The current and the
 * watched component are kept as paths, not as pointers, so a command has to expect that nothing is
 * found there any more.
 */
#include "engine/core/Format.h"
#include "engine/entity/SceneRoot.h"
#include "engine/ui/components/ComponentDebugger.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"

// The console's commands.
namespace Tavrel
{
namespace
{
// WatchComponent still accepts a path of exactly this length.
constexpr size_t LongestPath = 1023;
constexpr std::string_view RootPath = ".";

constexpr const char* PickUsage = "usage: pick\n"
                                  "       Point at something and type this, without clicking. It lists the components\n"
                                  "       that are drawn there, goes to the topmost one and watches it.";
constexpr const char* WatchUsage = "usage:\n"
                                   "  watch <componentPath>\n"
                                   "    componentPath - The path to the component you wish to inspect.\n"
                                   "  watch -animation [name]  Shows its animations, or one of them.\n"
                                   "  watch -component         Shows its properties again.\n"
                                   "  watch -none              Shows nothing new.";
constexpr const char* ListUsage = "usage: ls\n"
                                  "       Lists type and name of each component in the current one. At the top, these\n"
                                  "       are the screens, and the trees of layers and of bundles.";
constexpr const char* ChangePathUsage = "usage: cd <componentPath>\n"
                                        "       eg:\n"
                                        "       cd title              Goes to the component in the current one.\n"
                                        "       cd .menu.title        Goes there from the top.\n"
                                        "       cd ..                 Goes to the one that contains the current one.\n"
                                        "       cd \\                  Goes to the top.";
constexpr const char* SetUsage = "usage: set <property> <value>\n"
                                 "       eg:\n"
                                 "       set fontSize 5        Sets the console font size to 5.\n"
                                 "usage: set <componentPath> <property> <value>\n"
                                 "       eg:\n"
                                 "       set . width 200       Makes the current component 200 wide.";
constexpr const char* HelpUsage = "usage: help [command]";
constexpr const char* FullScreenUsage = "usage: fs\n"
                                        "       Shows what is watched on the whole screen, or on its right half again.";

// An empty path counts as the root too.
bool IsRoot(const AsciiString& path) { return path.IsEmpty() || path == RootPath; }

AsciiString DescribeType(const GameCore::GameCoreEntity& entity)
{
    // List pads its "root" and "parent" entries by hand to this width, so change them together.
    constexpr size_t Width = 14;
    return Format("  <{0}>  ", entity.GetTypeName().Pad(Width, AsciiString::Align::Left));
}
}

// One row of the command table. The header only declares it, so its fields can change without
// touching the header.
struct ComponentDebugger::Command
{
    std::string_view name;
    // Execute calls this on the console itself, with the words that follow the command's name.
    void (ComponentDebugger::*run)(Words arguments);
    const char* summary;
    // Help passes this to PrintLine as the format, so it must not contain placeholders such as
    // {0}.
    const char* usage;
};

// Execute takes the first name that matches, and Help lists the rows in this order. A new command
// needs a member function that takes Words, and a row here.
const ComponentDebugger::Command ComponentDebugger::Commands[] = {
    {"pick", &ComponentDebugger::Pick, "Go to the component under the mouse.", PickUsage},
    {"watch", &ComponentDebugger::Watch, "Watch the specified component in the right-hand window.", WatchUsage},
    {"ls", &ComponentDebugger::List, "List the contents of the current component.", ListUsage},
    {"cd", &ComponentDebugger::ChangePath, "Change directory to the specified component path.", ChangePathUsage},
    {"set", &ComponentDebugger::SetSetting, "Set an environment property.", SetUsage},
    {"help", &ComponentDebugger::Help, "Shows this screen.", HelpUsage},
    {"fs", &ComponentDebugger::ToggleFullScreen, "Toggles the text output full-screen mode.", FullScreenUsage},
};

// The body is visible only in this file, so calls belong here. It adds the line break itself.
template <typename... Arguments>
void ComponentDebugger::PrintLine(const char* format, const Arguments&... arguments)
{
    Print(Format(format, arguments...).Append("\n"));
}

// Unlike PrintLine, this prints the lines as they are, without formatting. An empty string gives
// an empty line.
void ComponentDebugger::PrintLines(std::initializer_list<const char*> lines)
{
    for (const char* line : lines)
        Print(AsciiString(line).Append("\n"));
}

// The words live only until this method returns and commands get a mere view of them, so a command
// must copy what it keeps, as Watch does with the animation's name.
void ComponentDebugger::Execute(std::string_view line)
{
    // The typed line is an argument and not the format, so that braces in it aren't taken for
    // placeholders.
    PrintLine("user>{0}", line);
    std::vector<AsciiString> words;
    // Skips a run of spaces, then cuts at the next space or at the end of the line: "set  . width
    // 200" gives "set", ".", "width" and "200". Quotes mean nothing here, so a word can't contain
    // a space.
    for (size_t start = 0; (start = line.find_first_not_of(' ', start)) != line.npos;)
    {
        const size_t end = std::min(line.find(' ', start), line.size());
        words.emplace_back(line.substr(start, end - start));
        start = end;
    }
    // A blank line is echoed but runs nothing. Past this check words[0] exists and subspan(1) is
    // valid.
    if (words.empty())
        return;
    for (const Command& command : Commands)
        if (words[0].EqualsNoCase(command.name))
            return (this->*command.run)(Words(words).subspan(1));
    PrintLine("Sorry, command not recognized: {0}", words[0]);
}

// Paths

AsciiString ComponentDebugger::ResolvePath(const AsciiString& argument) const
{
    // As an argument, "." means the current component, not the root. This test has to come first,
    // because the next one would return "." as a complete path.
    if (argument == RootPath)
        return currentPath;
    // Such paths are complete already and don't depend on the current one.
    if (argument.StartsWith(RootPath) || argument.StartsWith("$"))
        return argument;
    // At the root only one dot goes in front: "title" becomes ".title" there, but ".menu.title"
    // when the current path is ".menu".
    return IsRoot(currentPath) ? RootPath + argument : currentPath + RootPath + argument;
}

// Besides components, this finds entities of the other trees: layers and bundles.
GameCore::GameCoreEntity* ComponentDebugger::Find(const AsciiString& path)
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    if (IsRoot(path) || path == manager.GetRoot()->GetName())
        return manager.GetRoot();
    // Components come first. The other trees are asked only while nothing has been found, so with
    // equal paths the component wins, then the earliest tree. The result can be null.
    GameCore::GameCoreEntity* found = manager.FindEntityByPath(path);
    for (GameCore::SceneRoot* tree : GameCore::SceneRoot::GetAll())
        if (!found)
            found = tree->FindByFullPath(path);
    return found;
}

void ComponentDebugger::ChangePath(Words arguments)
{
    // ".." and "\" are handled before ResolvePath, which would return ".." as a complete path and
    // treat a backslash as a child's name.
    if (!arguments.empty() && arguments[0] == "..")
        return GoToParent();
    const bool leadsToRoot = !arguments.empty() && arguments[0] == "\\";
    if (leadsToRoot)
        currentPath = RootPath;
    if (leadsToRoot || arguments.empty() || arguments[0] == RootPath)
        return PrintLine("Current path: {0}", currentPath);
    const AsciiString path = ResolvePath(arguments[0]);
    const GameCore::GameCoreEntity* found = Find(path);
    if (!found)
        return PrintLine("Sorry, path not found: {0}", path);
    // Takes the path that the entity reports, not the typed one, and only once it was found: a
    // failed "cd" leaves the current path as it was.
    currentPath = found->GetFullPath();
    PrintLine("cdir to {0}", currentPath);
}

void ComponentDebugger::GoToParent()
{
    // The component may have been removed since an earlier command made it the current one.
    const GameCore::GameCoreEntity* current = Find(currentPath);
    if (!current)
        return PrintLine("Sorry, the component '{0}' no longer exists.", currentPath);
    // The root is exempt, since going up from there just stays there. For anything else this check
    // protects the GetParent call below from a null pointer.
    if (!IsRoot(currentPath) && !current->GetParent())
        return PrintLine("Sorry, the component '{0}' does not have a parent.", currentPath);
    currentPath = IsRoot(currentPath) ? AsciiString(RootPath) : current->GetParent()->GetFullPath();
    PrintLine("Current path: {0}", currentPath);
}

void ComponentDebugger::List(Words)
{
    PrintLine("Current path: {0}", currentPath);
    const GameCore::GameCoreEntity* current = Find(currentPath);
    if (!current)
        return PrintLine("Sorry, the component at path '{0}' no longer exists.", currentPath);
    PrintLines({"  <root          >   .", "  <parent        >  .."});
    for (const GameCore::GameCoreEntity* child = current->GetFirstChild(); child; child = child->GetNextSibling())
        PrintLine("{0}{1}", DescribeType(*child), child->GetName());
    // At the top, the other trees are appended to the root's children. The count printed below
    // comes from the root alone and leaves them out.
    if (current == UserInterfaceManager::GetInstance().GetRoot())
        for (const GameCore::SceneRoot* tree : GameCore::SceneRoot::GetAll())
            PrintLine("{0}{1}", DescribeType(*tree), tree->GetName());
    PrintLine("Current path: {0}, child node count: {1}", currentPath, current->GetLiveChildCount());
}

// Watching

void ComponentDebugger::Pick(Words)
{
    // Limits the listing only. The component to go to is the first one in any case.
    constexpr size_t MaxListed = 12;

    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    std::vector<Component*> drawn = manager.GetDrawnAt(manager.GetPointerPosition());
    // The console's own parts are drawn under the pointer too when it is over the console, and
    // must not be picked.
    std::erase_if(drawn, [this](const Component* component) { return component->IsDescendantOf(this); });
    if (drawn.empty())
        return PrintLine("Sorry, there is no component under the mouse.");
    PrintLine("Under the mouse, the topmost first:");
    for (size_t i = 0; i < std::min(drawn.size(), MaxListed); ++i)
        PrintLine("{0}{1}", DescribeType(*drawn[i]), drawn[i]->GetFullPath());
    currentPath = drawn.front()->GetFullPath();
    PrintLine("cdir to {0}", currentPath);
    WatchComponent(currentPath);
}

// The mode options keep the watched path, and a new path keeps the mode: "watch title" after
// "watch -animation" stays in animation mode. A word that is none of the options is taken for a
// path.
void ComponentDebugger::Watch(Words arguments)
{
    if (arguments.empty())
        return PrintLines({"Sorry, no component appears specified.", WatchUsage, ""});
    if (arguments[0].EqualsNoCase(std::string_view("-none")))
    {
        watchedPath.Clear();
        PrintLine("watch cleared.");
    }
    else if (arguments[0].EqualsNoCase(std::string_view("-component")))
    {
        watchesAnimations = false;
        PrintLine("watch Component mode.");
    }
    else if (arguments[0].EqualsNoCase(std::string_view("-animation")))
    {
        watchesAnimations = true;
        // Without a name the previous one is cleared, because an empty name stands for all
        // animations.
        watchedAnimation = arguments.size() > 1 ? arguments[1] : AsciiString();
        if (watchedAnimation.IsEmpty())
            PrintLine("watch Animation mode.");
        else
            PrintLine("watch Animation mode. Animation: \"{0}\"", watchedAnimation);
    }
    else
        WatchComponent(ResolvePath(arguments[0]));
}

// Both Pick and Watch end here. A path that isn't found or is too long leaves the previous watch
// in place.
void ComponentDebugger::WatchComponent(const AsciiString& path)
{
    if (!Find(path))
        return PrintLine("Sorry, could not find component \"{0}\"", path);
    if (path.GetLength() > LongestPath)
        return PrintLine("Sorry, the path exceeds the maximum number of characters. MaxLength: {0}, Length: {1}\n"
                         "PathStr: \"{2}\"",
                         LongestPath + 1, path.GetLength(), path);
    watchedPath = path;
    // The old scroll position belonged to the text of the previous component.
    watchScroll = 0;
    PrintLine("Watching component {0}", path);
}

// Settings and help

void ComponentDebugger::SetProperty(Words arguments)
{
    // SetSetting calls this with at least three words, so the first three exist and subspan(3)
    // below is at worst empty.
    const AsciiString path = ResolvePath(arguments[0]);
    GameCore::GameCoreEntity* component = Find(path);
    if (!component)
        return PrintLine("Sorry, could not find component \"{0}\"", path);
    UIPropertyMapEntryGeneric* property = component->FindProperty(arguments[1]);
    if (!property)
        return PrintLine("Sorry, unrecognized property '{0}'.", arguments[1]);
    AsciiString value = arguments[2];
    // Execute has split the value at its spaces, so it is joined again with single ones: "set .
    // text Good  old days" passes on "Good old days".
    for (const AsciiString& word : arguments.subspan(3))
        value.Append(" ").Append(word);
    component->GetPropertyMap().Apply(property->GetType(), arguments[1], value);
    // Prints what the property holds now, not what was typed.
    PrintLine("set {0} of {1} to {2}", arguments[1], path, property->ToString());
}

// The number of words decides: three or more set a property of a component, two set one of the
// console, fewer print the usage. So "set . width" is read as a console setting named "." and is
// rejected.
void ComponentDebugger::SetSetting(Words arguments)
{
    constexpr float Smallest = 0.0001f;

    if (arguments.size() > 2)
        return SetProperty(arguments);
    // Doesn't return, because the next check adds the usage.
    if (arguments.empty())
        PrintLine("set command with no parameters.");
    if (arguments.size() != 2)
        return PrintLine(SetUsage);
    PrintLine("set property {0} to {1}", arguments[0], arguments[1]);
    if (!arguments[0].EqualsNoCase(std::string_view("fontsize")))
    {
        PrintLine("Sorry, unrecognized property '{0}'.", arguments[0]);
        PrintLines({"Available properties:", "  fontsize"});
        return PrintLine(SetUsage);
    }
    // Zero, negative and tiny sizes fail this test and leave the font size unchanged.
    if (const float size = arguments[1].ToFloat(); size > Smallest)
    {
        fontSize = size;
        return;
    }
    PrintLine("Sorry, cannot set font size to {0}. Value must be numeric and greater than zero.", arguments[1]);
    PrintLine(SetUsage);
}

void ComponentDebugger::ToggleFullScreen(Words)
{
    isFullScreen = !isFullScreen;
    InvalidateLayout();
}

void ComponentDebugger::Help(Words arguments)
{
    constexpr size_t NameWidth = 7;

    // Without an argument no row matches, and the list of commands below is printed instead.
    for (const Command& command : Commands)
        if (!arguments.empty() && arguments[0].EqualsNoCase(command.name))
            return PrintLine(command.usage);
    if (!arguments.empty())
        return PrintLine("Sorry, the documentation for command '{0}' has not been written yet.", arguments[0]);
    PrintLine("Available commands:");
    // Padding lines up the dashes: "ls" is followed by five spaces, "watch" by two.
    for (const Command& command : Commands)
        PrintLine("{0}- {1}", AsciiString(command.name).Pad(NameWidth, AsciiString::Align::Left), command.summary);
    PrintLines({"", "To change what is under the mouse, type \"pick\", then for example",
                "\"set . width 200\". \"help set\" tells more about that command.",
                "Drag the texts to scroll them. Escape closes the console."});
}
}
