/*
 * Turns the custom properties of glTF nodes and animations into scripts and settings.
 * ReadLabExtras breaks a JSON object into entries of name words and a value, and ApplyLabExtras
 * runs them through a table whose rows name a word, the type its value must have and the function
 * that stores it. A new property therefore needs just a row. Names without a row and values of the
 * wrong type are passed over silently.
 */
#include "engine/models/LabExtras.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The key's second word may hold a condition: "on_press door==open" with the text "a;b" gives the
// commands a and b, the variable door and the value open. A second word that doesn't split into
// exactly two sides, such as "door==", leaves the action without a condition.
LabAction MakeAction(const std::vector<AsciiString>& key, const AsciiString& text)
{
    LabAction action{.commands = SplitLabText(text, ";"), .conditionVariable = {}, .conditionValue = {}};
    if (key.size() > 1)
        if (const std::vector<AsciiString> sides = SplitLabText(key[1], "=="); sides.size() == 2)
        {
            action.conditionVariable = sides[0];
            action.conditionValue = sides[1];
        }
    return action;
}

void AddAction(std::vector<LabAction>& actions, LabAction action)
{
    // An empty text has no commands, so it leaves no action behind.
    if (!action.commands.empty())
        actions.push_back(std::move(action));
}

void AddNames(std::vector<AsciiString>& names, const AsciiString& text)
{
    for (AsciiString& name : SplitLabText(text, ";"))
        names.push_back(std::move(name));
}

template <typename Target>
struct ExtraRow
{
    const char* word;
    // Points to one of the flags isText, isNumber or isTrue, which ApplyExtras reads from the
    // entry.
    bool LabExtra::*kind; // type that the value must have; null: any
    void (*apply)(Target& target, const LabExtra& extra);
    bool isScript = false; // counts as a script of the node
};

constexpr ExtraRow<LabNodeScript> NodeExtras[] = {
    {"on_init", &LabExtra::isText,
     [](LabNodeScript& node, const LabExtra& extra)
     {
         // Takes the plain name alone; "on_init a==b" adds nothing.
         if (extra.words.size() == 1)
             AddAction(node.onInit, MakeAction(extra.words, extra.text));
     },
     true},
    {"on_press", &LabExtra::isText,
     [](LabNodeScript& node, const LabExtra& extra) { AddAction(node.onPress, MakeAction(extra.words, extra.text)); },
     true},
    {"load_model", &LabExtra::isText, [](LabNodeScript& node, const LabExtra& extra) { node.loadModel = extra.text; },
     true},
    {"load_model_scale", &LabExtra::isNumber,
     [](LabNodeScript& node, const LabExtra& extra) { node.loadModelScale = float(extra.number); }, true},
    {"radius", &LabExtra::isNumber,
     [](LabNodeScript& node, const LabExtra& extra) { node.radius = float(extra.number); }},
    {"nodes", &LabExtra::isText, [](LabNodeScript& node, const LabExtra& extra) { AddNames(node.nodes, extra.text); }},
    {"node_type", &LabExtra::isText, [](LabNodeScript& node, const LabExtra& extra) { node.nodeType = extra.text; }},
};

constexpr ExtraRow<LabAnimation> AnimationExtras[] = {
    {"play_mode", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra)
     {
         // Other words leave the clip's mode unchanged.
         if (extra.text == "one_shot" || extra.text == "loop")
             clip.isLooping = extra.text == "loop";
     }},
    {"loop_time", &LabExtra::isNumber,
     [](LabAnimation& clip, const LabExtra& extra) { clip.loopTime = int(std::clamp(extra.number, -1.0, 1e6)); }},
    {"stop_at_end", nullptr, [](LabAnimation& clip, const LabExtra& extra) { clip.stopAtEnd = extra.isTrue; }},
    {"on_start", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra) { AddAction(clip.onStart, MakeAction(extra.words, extra.text)); }},
    {"on_finished", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra)
     { AddAction(clip.onFinished, MakeAction(extra.words, extra.text)); }},
    {"on_frame", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra)
     {
         // Here the second word is the frame, not a condition, so the key isn't passed on.
         LabAction action = MakeAction({}, extra.text);
         if (extra.words.size() == 2 && !action.commands.empty())
             clip.onFrame.try_emplace(extra.words[1].ToInt(), std::move(action));
     }},
    {"start_on", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra) { AddNames(clip.playOn, extra.text); }},
    {"play_on", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra) { AddNames(clip.playOn, extra.text); }},
    {"play_add_on", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra) { AddNames(clip.playAddOn, extra.text); }},
    {"stop_on", &LabExtra::isText,
     [](LabAnimation& clip, const LabExtra& extra) { AddNames(clip.stopOn, extra.text); }},
    {"fade_in", &LabExtra::isNumber,
     [](LabAnimation& clip, const LabExtra& extra) { clip.fadeIn = float(extra.number); }},
};

template <typename Target, size_t Count>
bool ApplyExtras(Target& target, const std::vector<LabExtra>& extras, const ExtraRow<Target> (&rows)[Count])
{
    bool hasScript = false;
    for (const LabExtra& extra : extras)
        for (const ExtraRow<Target>& row : rows)
            if (extra.words[0] == row.word && (!row.kind || extra.*row.kind))
            {
                row.apply(target, extra);
                // Set by the matching row alone, even if its function stored nothing.
                hasScript |= row.isScript;
            }
    return hasScript;
}
}

std::vector<AsciiString> SplitLabText(std::string_view text, std::string_view separator)
{
    std::vector<AsciiString> parts;
    // "a;;b;" gives "a", "" and "b": empty parts in the middle stay, and the one after the last
    // separator goes. The separator mustn't be empty, or the loop wouldn't advance.
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        parts.push_back(text.substr(0, end));
    if (!text.empty())
        parts.push_back(text);
    return parts;
}

std::vector<LabExtra> ReadLabExtras(const tinygltf::Value& extras)
{
    std::vector<LabExtra> result;
    // Items without custom properties arrive here as a value that is no object.
    if (!extras.IsObject())
        return result;
    for (const auto& [name, value] : extras.Get<tinygltf::Value::Object>())
    {
        // "on_press door==open" becomes two words. The first selects the row, the rest are
        // arguments.
        LabExtra extra{.words = SplitLabText(name, " "), .text = {}};
        extra.isText = value.IsString();
        extra.isNumber = value.IsNumber();
        if (extra.isText)
            extra.text = value.Get<std::string>().c_str();
        if (extra.isNumber)
            extra.number = value.GetNumberAsDouble();
        // Stays false for numbers and texts, so 1 doesn't count as true.
        extra.isTrue = value.IsBool() && value.Get<bool>();
        // An empty name has no words, and later code reads words[0] without asking.
        if (!extra.words.empty())
            result.push_back(std::move(extra));
    }
    return result;
}

bool ApplyLabExtras(LabNodeScript& node, const std::vector<LabExtra>& extras)
{
    return ApplyExtras(node, extras, NodeExtras);
}

void ApplyLabExtras(LabAnimation& clip, const std::vector<LabExtra>& extras)
{
    ApplyExtras(clip, extras, AnimationExtras);
}
}
