/*
 * Keeps named sections of JSON in memory and in step with a file. Refresh parses the file only if
 * its text differs from knownText, and SetSection refreshes before it changes and saves anything.
 * With AnyRoot, no file is read or written.
 */
#include "engine/platform/ios/UserDeviceSettings.h"

#include "engine/core/Log.h"

#include <json/reader.h>
#include <json/writer.h>

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr const char* FileName = "TavrelUserDeviceSettings.json";

bool Parse(std::string_view text, Json::Value& result, std::string& problem)
{
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    try
    {
        // Sections are looked up by name, so the top level must be an object; "[1]" is refused.
        return reader->parse(text.data(), text.data() + text.size(), &result, &problem) && result.isObject();
    }
    catch (...) // thrown for values that are nested too deeply
    {
        return false;
    }
}
}

UserDeviceSettings::UserDeviceSettings(FileSystem::RootId from) : root(from) { Refresh(); }

void UserDeviceSettings::Refresh()
{
    FileSystem& files = FileSystem::GetInstance();
    const std::optional<FileBytes> bytes = root == FileSystem::AnyRoot ? std::nullopt : files.Load(FileName, root);
    if (!bytes || AsText(*bytes) == knownText)
        return;
    // Remembered before parsing, so the same damaged text is reported only once. The sections
    // loaded earlier stay in use.
    knownText = AsText(*bytes);
    Json::Value loaded;
    std::string problem;
    if (Parse(knownText, loaded, problem))
    {
        sections = std::move(loaded);
        return;
    }
    const AsciiString aside = AsciiString(FileName) + ".damaged";
    std::replace(problem.begin(), problem.end(), '\n', ' ');
    Log("{0} is damaged and was set aside as {1}: {2}", FileName, aside, problem);
    files.Save(aside, *bytes, root);
}

const Json::Value& UserDeviceSettings::GetSection(const char* name) const
{
    // The const operator returns null for a missing name without adding it.
    return static_cast<const Json::Value&>(sections)[name];
}

void UserDeviceSettings::SetSection(const char* name, Json::Value section)
{
    // Saving writes all sections, so without this, changes that others made in the file would be
    // lost.
    Refresh();
    if (sections[name] == section)
        return;
    sections[name] = std::move(section);
    const std::string text = Json::writeString(Json::StreamWriterBuilder(), sections);
    if (root == FileSystem::AnyRoot)
        return;
    if (FileSystem::GetInstance().Save(FileName, text, root))
        knownText = text;
    else
        Log("{0} can't be written", FileName);
}
}
