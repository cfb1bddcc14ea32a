/*
 * Walks a JSON text a second time, side by side with the tree that jansson made of it, and notes
 * the line of each object, key and text. The constructor starts at the root; ReadValue, ReadObject
 * and ReadList then call each other down the tree. All of them take characters from the front of
 * the same rest and share the line counter, so the order of their calls is the order of the text.
 */
#include "tools/compiler/JsonPlaces.h"

#include <algorithm>

namespace Tavrel::ContentCompiler
{
JsonPlaces::JsonPlaces(std::string_view text, const json_t* file) : rest(text)
{
    ReadValue(file, nullptr, {});
    rest = {};
}

int JsonPlaces::FindLine(const json_t* object, std::string_view key) const
{
    const auto keys = lines.find(object);
    if (keys == lines.end())
        return 0;
    const auto found = keys->second.find(key);
    // ReadObject enters the empty key before it reads any others, so at() finds it for every known
    // object.
    return found == keys->second.end() ? keys->second.at("") : found->second;
}

void JsonPlaces::ReadValue(const json_t* value, const json_t* object, const std::string& key)
{
    SkipBlanks();
    if (rest.starts_with('{'))
        ReadObject(value);
    else if (rest.starts_with('['))
        ReadList(value, object, key);
    else if (rest.starts_with('"'))
    {
        const int start = line;
        texts.push_back({object, key, ReadString(), start});
    }
    else
        rest.remove_prefix(std::min(rest.find_first_of(",]} \t\r\n"), rest.size()));
}

void JsonPlaces::ReadObject(const json_t* object)
{
    lines[object][""] = line;
    Accept('{');
    while (!Accept('}') && !rest.empty())
    {
        SkipBlanks();
        const int start = line;
        const std::string key = ReadString();
        lines[object][key] = start;
        Accept(':');
        ReadValue(json_object_get(object, key.c_str()), object, key);
        Accept(',');
    }
}

void JsonPlaces::ReadList(const json_t* list, const json_t* object, const std::string& key)
{
    Accept('[');
    for (size_t i = 0; !Accept(']') && !rest.empty(); ++i)
    {
        ReadValue(json_array_get(list, i), object, key);
        Accept(',');
    }
}

std::string JsonPlaces::ReadString()
{
    Accept('"');
    size_t end = 0;
    // An escape counts as two characters, so that \" doesn't end the text: a\"b" stops at 4. A
    // backslash at the very end can carry the index past the text, hence the limits below.
    while (end < rest.size() && rest[end] != '"')
        end += rest[end] == '\\' ? 2 : 1;
    const std::string text(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return text;
}

void JsonPlaces::SkipBlanks()
{
    const size_t end = std::min(rest.find_first_not_of(" \t\r\n"), rest.size());
    line += int(std::count(rest.begin(), rest.begin() + std::ptrdiff_t(end), '\n'));
    rest.remove_prefix(end);
}

bool JsonPlaces::Accept(char wanted)
{
    SkipBlanks();
    if (!rest.starts_with(wanted))
        return false;
    rest.remove_prefix(1);
    return true;
}
}
