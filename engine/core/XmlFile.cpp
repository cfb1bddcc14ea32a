/*
 * Loads XML documents into a TinyXML tree from text or from a compact binary form, told apart by
 * the first bytes. Load fetches the file, Parse logs what went wrong, and Read chooses the reader
 * and turns each failure into a Fault. Both ways limit the nesting of elements, because text is
 * parsed and binary nodes are read by recursion. After a fault the document may hold the part that
 * was read before it.
 */
#include "engine/core/XmlFile.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cstring>

namespace Tavrel::XmlFile
{
namespace
{
// The parser is recursive.
constexpr int DeepestNesting = 256;

// The end of the tag or comment that starts here. Values may contain ">".
size_t FindTagEnd(std::string_view text, size_t at)
{
    // The order matters, as comments and CDATA also begin with "<!" but may contain ">".
    for (const auto& [start, end] : {std::pair{"<!--", "-->"}, {"<![CDATA[", "]]>"}, {"<!", ">"}, {"<?", ">"}})
        if (text.substr(at).starts_with(start)) // quotes mean nothing in these
            return text.find(end, at);
    at = text.find_first_of("\"'>", at);
    while (at != text.npos && text[at] != '>')
    {
        // Jumps over a quoted value: in <a b="x>y"> the first ">" is passed and the last one
        // found. Without a closing quote there is no end.
        const size_t closingQuote = text.find(text[at], at + 1);
        at = closingQuote == text.npos ? text.npos : text.find_first_of("\"'>", closingQuote + 1);
    }
    return at;
}

// The deepest nesting of elements; ignores errors in the text.
int GetNesting(std::string_view text)
{
    int depth = 0;
    int deepest = 0;
    for (size_t at = text.find('<'); at != text.npos; at = text.find('<', at))
    {
        const char next = at + 1 < text.size() ? text[at + 1] : '\0';
        at = FindTagEnd(text, at);
        if (at == text.npos)
            break;
        // An end tag closes a level, a self-closing tag opens none, and others open one:
        // <a><b></b></a> gives 2, <a><b/></a> gives 1.
        if (next != '!' && next != '?')
            depth += next == '/' ? -1 : text[at - 1] == '/' ? 0 : 1;
        deepest = std::max(deepest, depth);
    }
    return deepest;
}

// Reads a header, a pool of zero-terminated strings and then the nodes, which refer to their texts
// by offset into the pool. The pool isn't copied, so the bytes must outlive the reader.
class BinaryXmlReader
{
public:
    BinaryXmlReader(std::span<const std::byte> bytes) : reader(bytes) {}

    bool ReadInto(TiXmlDocument& document)
    {
        reader.Skip(4);
        const uint16_t version = reader.ReadU16();
        const int depth = reader.ReadU16();
        const uint32_t stringSize = reader.ReadU32();
        const std::span<const std::byte> area = reader.ReadBytes(stringSize);
        strings = AsText(area);
        // The file states its own depth, but can't raise it above DeepestNesting.
        return version == 1 && ReadChildren(document, std::min(depth, DeepestNesting));
    }

private:
    // These values are stored in the files, so the order must not change. 0 is no kind and is
    // refused.
    enum NodeKind : uint8_t
    {
        Element = 1,
        Comment,
        Unknown,
        Text,
        Declaration
    };

    const char* ReadText()
    {
        constexpr size_t MaxText = 32 << 20; // in a damaged file each node might refer to the whole pool
        const uint32_t offset = reader.ReadU32();
        const size_t end = offset < strings.size() ? strings.find('\0', offset) : strings.npos;
        // Counts a string again each time it is referred to, so that a small file can't grow into
        // a huge document.
        textSize += end == strings.npos ? 0 : end - offset;
        if (end != strings.npos && textSize <= MaxText)
            return strings.data() + offset;
        reader.Fail();
        return "";
    }

    bool ReadChildren(TiXmlNode& parent, int levelsLeft) // reads child elements
    {
        // The smallest node takes five bytes: one for its kind and four for a text offset.
        const uint32_t count = reader.ReadCount(5);
        for (uint32_t i = 0; i < count && !reader.HasFailed(); ++i)
            if (!ReadNode(parent, levelsLeft))
                return false;
        return !reader.HasFailed();
    }

    bool ReadNode(TiXmlNode& parent, int levelsLeft)
    {
        switch (reader.ReadU8())
        {
        case Element:
        {
            // Only elements use up levels. With a depth of 2, a root and its child elements are
            // accepted, but no elements within those.
            if (levelsLeft <= 0)
                return false;
            auto* element = new TiXmlElement(ReadText());
            // Linked before its attributes are read, so that the document frees it if one of the
            // returns below is taken.
            parent.LinkEndChild(element); // takes ownership
            const uint32_t attributes = reader.ReadCount(8);
            for (uint32_t i = 0; i < attributes; ++i)
            {
                const char* name = ReadText();
                // Also ends the loop when ReadText fails, as it then returns an empty text.
                if (!*name)
                    return false;
                element->SetAttribute(name, ReadText());
            }
            return ReadChildren(*element, levelsLeft - 1);
        }
        case Comment: parent.LinkEndChild(new TiXmlComment(ReadText())); return true;
        case Unknown:
        {
            auto* unknown = new TiXmlUnknown;
            unknown->SetValue(ReadText());
            parent.LinkEndChild(unknown);
            return true;
        }
        case Text: parent.LinkEndChild(new TiXmlText(ReadText())); return true;
        case Declaration:
        {
            // Read in separate statements because C++ doesn't fix the order in which arguments are
            // evaluated.
            const char* version = ReadText();
            const char* encoding = ReadText();
            parent.LinkEndChild(new TiXmlDeclaration(version, encoding, ReadText()));
            return true;
        }
        default: return false;
        }
    }

    BinaryReader reader;
    std::string_view strings;
    size_t textSize = 0; // total length of all texts
};
}

bool IsBinary(std::span<const std::byte> bytes) { return bytes.size() > 4 && AsText(bytes).starts_with("bxml"); }

bool Load(const AsciiString& path, TiXmlDocument& document)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path);
    if (!bytes)
    {
        Log("{0}: there is no such file", path);
        return false;
    }
    return Parse(*bytes, path, document);
}

bool Parse(std::span<const std::byte> bytes, const AsciiString& name, TiXmlDocument& document)
{
    const std::optional<Fault> fault = Read(bytes, document);
    // Faults without a known line carry 0, and the second format leaves the number out.
    if (fault)
        Log(fault->line > 0 ? "{0}:{1}: {2}" : "{0}: {2}", name, fault->line, fault->text);
    return !fault;
}

std::optional<Fault> Read(std::span<const std::byte> bytes, TiXmlDocument& document)
{
    if (IsBinary(bytes))
    {
        if (!BinaryXmlReader(bytes).ReadInto(document) || !document.RootElement())
            return Fault{0, "this binary XML document is damaged"};
    }
    else if (!ParseText(document, AsText(bytes)))
        return Fault{0, Format("its elements lie more than {0} levels deep", DeepestNesting)};
    else if (document.Error())
        return Fault{document.ErrorRow(), document.ErrorDesc()};
    else if (!document.RootElement())
        return Fault{0, "there is no element in it"};
    return std::nullopt;
}

// False means only that the nesting is too deep and nothing was parsed. Syntax errors still return
// true, so callers must ask document.Error() as well.
bool ParseText(TiXmlDocument& document, std::string_view text)
{
    constexpr size_t LongestCharacter = 4; // the parser reads this much, even if the text ends within a character
    // The parser takes a zero-terminated string, so the nesting is measured on just the part that
    // it will see.
    text = text.substr(0, text.find('\0'));
    if (GetNesting(text) > DeepestNesting)
        return false;
    std::string padded(text);
    padded.append(LongestCharacter, '\0');
    document.Parse(padded.c_str(), nullptr, TIXML_ENCODING_UTF8);
    return true;
}

// The first match in the element's order wins. A missing attribute and an empty one give the same
// result.
AsciiString GetAttributeNoCase(const TiXmlElement& element, std::string_view name)
{
    for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
        if (EqualsNoCase(attribute->Name(), name))
            return attribute->Value();
    return {};
}

// The result belongs to the element's document and is null if no child matches.
const TiXmlElement* FindChild(const TiXmlElement& element, std::string_view name)
{
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, name))
            return &child;
    return nullptr;
}
}
