#include "engine/core/Format.h"
#include "engine/ui/components/ComponentDebugger.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"

// The console's commands.
namespace Tavrel
{
namespace
{
constexpr size_t LongestPath = 1023;
constexpr std::string_view RootPath = ".";

constexpr std::initializer_list<const char*> SetUsage = {
    "usage: set <property> <value>", "       eg:", "       set fontSize 5        Sets the console font size to 5.",
    "       set <componentPath> <property> <value>"};

bool IsRoot(const AsciiString& path) { return path.IsEmpty() || path == RootPath; }
}

struct ComponentDebugger::Command
{
    std::string_view name;
    void (ComponentDebugger::*run)(Words arguments);
};

const ComponentDebugger::Command ComponentDebugger::Commands[] = {
    {"watch", &ComponentDebugger::Watch},   {"ls", &ComponentDebugger::List},
    {"cd", &ComponentDebugger::ChangePath}, {"set", &ComponentDebugger::SetSetting},
    {"help", &ComponentDebugger::Help},     {"fs", &ComponentDebugger::ToggleFullScreen},
};

template <typename... Arguments>
void ComponentDebugger::PrintLine(const char* format, const Arguments&... arguments)
{
    Print(Format(format, arguments...).Append("\n"));
}

void ComponentDebugger::PrintLines(std::initializer_list<const char*> lines)
{
    for (const char* line : lines)
        Print(AsciiString(line).Append("\n"));
}

void ComponentDebugger::Execute(std::string_view line)
{
    PrintLine("user>{0}", line);
    std::vector<AsciiString> words;
    for (size_t start = 0; (start = line.find_first_not_of(' ', start)) != line.npos;)
    {
        const size_t end = std::min(line.find(' ', start), line.size());
        words.emplace_back(line.substr(start, end - start));
        start = end;
    }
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
    if (argument == RootPath)
        return currentPath;
    if (argument.StartsWith(RootPath))
        return argument;
    return IsRoot(currentPath) ? RootPath + argument : currentPath + RootPath + argument;
}

Component* ComponentDebugger::FindCurrent() const
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    return IsRoot(currentPath) ? manager.GetRoot() : manager.FindComponentByPath(currentPath);
}

void ComponentDebugger::ChangePath(Words arguments)
{
    if (!arguments.empty() && arguments[0] == "..")
        return GoToParent();
    const bool leadsToRoot = !arguments.empty() && arguments[0] == "\\";
    if (leadsToRoot)
        currentPath = RootPath;
    if (leadsToRoot || arguments.empty() || arguments[0] == RootPath)
        return PrintLine("Current path: {0}", currentPath);
    const AsciiString path = ResolvePath(arguments[0]);
    const Component* found = UserInterfaceManager::GetInstance().FindComponentByPath(path);
    if (!found)
        return PrintLine("Sorry, path not found: {0}", path);
    currentPath = found->GetFullPath();
    PrintLine("cdir to {0}", currentPath);
}

void ComponentDebugger::GoToParent()
{
    const Component* current = FindCurrent();
    if (!current)
        return PrintLine("Sorry, the component '{0}' no longer exists.", currentPath);
    if (!IsRoot(currentPath) && !current->GetUIParent())
        return PrintLine("Sorry, the component '{0}' does not have a parent.", currentPath);
    currentPath = IsRoot(currentPath) ? AsciiString(RootPath) : current->GetUIParent()->GetFullPath();
    PrintLine("Current path: {0}", currentPath);
}

void ComponentDebugger::List(Words)
{
    constexpr size_t TypeWidth = 14;

    PrintLine("Current path: {0}", currentPath);
    const Component* current = FindCurrent();
    if (!current)
        return PrintLine("Sorry, the component at path '{0}' no longer exists.", currentPath);
    PrintLines({"  <root          >   .", "  <parent        >  .."});
    for (const Component* child = current->GetFirstChild(); child; child = child->GetNextSibling())
        PrintLine("  <{0}>  {1}", child->GetTypeName().Pad(TypeWidth, AsciiString::Align::Left), child->GetName());
    PrintLine("Current path: {0}, child node count: {1}", currentPath, current->GetLiveChildCount());
}

// Watching

void ComponentDebugger::Watch(Words arguments)
{
    if (arguments.empty())
        return PrintLines({"Sorry, no component appears specified.", "usage:", "  watch <componentPath>",
                           "    componentPath - The path to the component you wish to inspect.", ""});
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
        watchedAnimation = arguments.size() > 1 ? arguments[1] : AsciiString();
        if (watchedAnimation.IsEmpty())
            PrintLine("watch Animation mode.");
        else
            PrintLine("watch Animation mode. Animation: \"{0}\"", watchedAnimation);
    }
    else
        WatchComponent(ResolvePath(arguments[0]));
}

void ComponentDebugger::WatchComponent(const AsciiString& path)
{
    if (!UserInterfaceManager::GetInstance().FindComponentByPath(path))
        return PrintLine("Sorry, could not find component \"{0}\"", path);
    if (path.GetLength() > LongestPath)
        return PrintLine("Sorry, the path exceeds the maximum number of characters. MaxLength: {0}, Length: {1}\n"
                         "PathStr: \"{2}\"",
                         LongestPath + 1, path.GetLength(), path);
    watchedPath = path;
    PrintLine("Watching component {0}", path);
}

// Settings and help

void ComponentDebugger::SetProperty(Words arguments)
{
    const AsciiString path = ResolvePath(arguments[0]);
    Component* component = UserInterfaceManager::GetInstance().FindComponentByPath(path);
    if (!component)
        return PrintLine("Sorry, could not find component \"{0}\"", path);
    UIPropertyMapEntryGeneric* property = component->FindProperty(arguments[1]);
    if (!property)
        return PrintLine("Sorry, unrecognized property '{0}'.", arguments[1]);
    AsciiString value = arguments[2];
    for (const AsciiString& word : arguments.subspan(3))
        value.Append(" ").Append(word);
    component->GetPropertyMap().Apply(property->GetType(), arguments[1], value);
    PrintLine("set {0} of {1} to {2}", arguments[1], path, property->ToString());
}

void ComponentDebugger::SetSetting(Words arguments)
{
    constexpr float Smallest = 0.0001f;

    if (arguments.size() > 2)
        return SetProperty(arguments);
    if (arguments.empty())
        PrintLine("set command with no parameters.");
    if (arguments.size() != 2)
        return PrintLines(SetUsage);
    PrintLine("set property {0} to {1}", arguments[0], arguments[1]);
    if (!arguments[0].EqualsNoCase(std::string_view("fontsize")))
    {
        PrintLine("Sorry, unrecognized property '{0}'.", arguments[0]);
        PrintLines({"Available properties:", "  fontsize"});
        return PrintLines(SetUsage);
    }
    if (const float size = arguments[1].ToFloat(); size > Smallest)
    {
        fontSize = size;
        return;
    }
    PrintLine("Sorry, cannot set font size to {0}. Value must be numeric and greater than zero.", arguments[1]);
    PrintLines(SetUsage);
}

void ComponentDebugger::ToggleFullScreen(Words)
{
    isFullScreen = !isFullScreen;
    InvalidateLayout();
}

void ComponentDebugger::Help(Words arguments)
{
    if (!arguments.empty())
        return PrintLine("Sorry, the documentation for command '{0}' has not been written yet.", arguments[0]);
    PrintLines({"Available commands:", "watch  - Watch the specified component in the right-hand window.",
                "ls     - List the contents of the current component.",
                "cd     - Change directory to the specified component path.", "set    - Set an environment property.",
                "help   - Shows this screen.", "fs     - Toggles the text output full-screen mode."});
}
}
