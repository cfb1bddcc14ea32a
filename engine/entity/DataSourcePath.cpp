/*
 * Parses paths to JSON values, writes them as text and follows them through a document. Array
 * indices are stored as ordinary members, and only the value found on the way decides whether a
 * member is a key or an index. Following a path never fails: from the first missing step on, the
 * result stays a null value.
 */
#include "engine/entity/DataSourcePath.h"

#include <algorithm>
#include <charconv>

namespace Tavrel::VelloUI
{
namespace
{
bool IsBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }

// A member named "a.b" becomes "a\.b", which the constructor reads as one member and not two.
AsciiString Escaped(const AsciiString& text)
{
    AsciiString escaped;
    for (char c : text.View())
    {
        if (std::string_view("!#$%&*,.@[\\]").find(c) != std::string_view::npos)
            escaped += '\\';
        escaped += c;
    }
    return escaped;
}

const Json::Value& Member(const Json::Value& value, const AsciiString& name)
{
    if (value.isObject())
    {
        const Json::Value* member = value.find(name.CString(), name.CString() + name.GetLength());
        // A missing key and a stored null give the same result.
        return member ? *member : Json::Value::nullSingleton();
    }
    if (!value.isArray())
        return Json::Value::nullSingleton();

    Json::ArrayIndex index = 0;
    const char* end = name.CString() + name.GetLength();
    const auto [stop, error] = std::from_chars(name.CString(), end, index);
    // The whole name must be a number within the array. With three elements "2" gives the last
    // one, while "3", "2x" and "-1" give null.
    return error == std::errc() && stop == end && index < value.size() ? value[index] : Json::Value::nullSingleton();
}
}

DataSourcePath::DataSourcePath(std::string_view text)
{
    text.remove_prefix(size_t(std::find_if_not(text.begin(), text.end(), IsBlank) - text.begin()));

    AsciiString part;
    bool isInSource = false;
    const auto finishMember = [&]
    {
        // Adjacent separators leave empty parts, which are dropped: "a[0].b" gives a, 0 and b
        // although "]." ends a member twice.
        if (!part.IsEmpty())
            members.push_back(part);
        part.Clear();
    };
    for (size_t i = 0; i < text.size(); ++i)
    {
        const char c = text[i];
        if (c == '\\')
        {
            // The next character loses its special meaning. A backslash at the very end is
            // ignored.
            if (++i < text.size())
                part += text[i];
        }
        else if (i == 0 && text.starts_with("@("))
        {
            isInSource = true;
            ++i;
        }
        else if (isInSource && c == ')')
        {
            // Dots and brackets before this point belong to the source's name. "@(shop).items[2]"
            // gives the source shop and the members items and 2.
            source = part;
            part.Clear();
            isInSource = false;
            if (i + 1 < text.size() && text[i + 1] == '.')
                ++i;
        }
        else if (c == '@' || c == '(' || c == ')')
        {
            *this = DataSourcePath();
            // An unescaped @ or parenthesis in any other place makes the whole path empty,
            // including the parts already read.
            return;
        }
        else if (!isInSource && (c == '.' || c == '[' || c == ']'))
            finishMember();
        else
            part += c;
    }
    // The source's closing parenthesis is missing.
    if (isInSource)
        *this = DataSourcePath();
    else
        finishMember();
}

AsciiString DataSourcePath::ToString() const
{
    AsciiString text;
    if (!source.IsEmpty())
        text.Append("@(").Append(Escaped(source)).Append(").");
    for (size_t i = 0; i < members.size(); ++i)
        text.Append(i ? "." : "").Append(Escaped(members[i]));
    return text;
}

// The result refers into root or to the shared null value, so it must not be used after root has
// changed.
const Json::Value& DataSourcePath::Resolve(const Json::Value& root) const
{
    const Json::Value* value = &root;
    for (const AsciiString& member : members)
        value = &Member(*value, member);
    return *value;
}
}
