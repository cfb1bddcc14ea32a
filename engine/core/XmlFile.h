#pragma once

#include "engine/core/AsciiString.h"

#include <tinyxml.h>

#include <cstddef>
#include <optional>
#include <span>

// Reads XML documents. Element names match in any case.
namespace Tavrel::XmlFile
{
struct Fault
{
    int line = 0; // 0: the whole file
    AsciiString text;
};

// Reads text, or the binary form. Load and Parse log what is wrong.
bool Load(const AsciiString& path, TiXmlDocument& document);
bool Parse(std::span<const std::byte> bytes, const AsciiString& name, TiXmlDocument& document);
std::optional<Fault> Read(std::span<const std::byte> bytes, TiXmlDocument& document);
bool ParseText(TiXmlDocument& document, std::string_view text); // false if nested too deeply; see the document's Error
bool IsBinary(std::span<const std::byte> bytes);

// The child elements of a node: for (const TiXmlElement& child : Children(parent))
class Children
{
public:
    explicit Children(const TiXmlNode& parent) : first(parent.FirstChildElement()) {}

    struct Iterator
    {
        const TiXmlElement* element;
        const TiXmlElement& operator*() const { return *element; }
        Iterator& operator++()
        {
            element = element->NextSiblingElement();
            return *this;
        }
        bool operator==(const Iterator&) const = default;
    };
    Iterator begin() const { return {first}; }
    Iterator end() const { return {nullptr}; }

private:
    const TiXmlElement* first;
};

inline bool IsNamed(const TiXmlElement& element, std::string_view name) { return EqualsNoCase(element.Value(), name); }
inline AsciiString GetText(const TiXmlElement& element) { return element.GetText(); } // empty if there is none
inline AsciiString GetAttribute(const TiXmlElement& element, const char* name) { return element.Attribute(name); }
AsciiString GetAttributeNoCase(const TiXmlElement& element, std::string_view name);
const TiXmlElement* FindChild(const TiXmlElement& element, std::string_view name);
}
