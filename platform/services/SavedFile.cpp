#include "platform/services/SavedFile.h"

#include <fcntl.h>
#include <json/reader.h>
#include <json/writer.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <iterator>

namespace Services
{
std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream stream(path, std::ios::binary);
    if (!stream)
        return {};
    std::string contents{std::istreambuf_iterator<char>(stream), {}};
    return stream.bad() ? std::nullopt : std::optional(std::move(contents));
}

bool ReplaceFile(const std::filesystem::path& path, std::string_view contents)
{
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    std::string temporary = path.string() + ".XXXXXX";
    const int file = mkstemp(temporary.data());
    if (file < 0)
        return false;
    bool isWritten = true;
    while (isWritten && !contents.empty())
    {
        const ssize_t written = write(file, contents.data(), contents.size());
        isWritten = written > 0;
        contents.remove_prefix(isWritten ? size_t(written) : 0);
    }
    isWritten &= fsync(file) == 0;
    isWritten &= close(file) == 0;
    if (isWritten && std::rename(temporary.c_str(), path.c_str()) == 0)
        return true;
    std::remove(temporary.c_str());
    return false;
}

Json::Value SavedFile::Load() const
{
    const std::optional<std::string> contents = path.empty() ? std::nullopt : ReadFile(path);
    if (!contents)
        return {};
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    Json::Value value;
    std::string problem;
    try
    {
        if (reader->parse(contents->data(), contents->data() + contents->size(), &value, &problem))
            return value;
    }
    catch (...) // thrown for values that are nested too deeply
    {
    }
    std::error_code error;
    std::filesystem::path aside = path;
    std::filesystem::rename(path, aside += ".damaged", error);
    std::fprintf(stderr, "%s is damaged and was set aside\n", path.c_str());
    return {};
}

void SavedFile::Save(const Json::Value& value, std::function<void(bool)> whenDone)
{
    const auto write = [this, value, whenDone = std::move(whenDone)]
    {
        const bool isWritten = path.empty() || ReplaceFile(path, Json::writeString(Json::StreamWriterBuilder(), value));
        if (!isWritten)
            std::fprintf(stderr, "%s can't be written\n", path.c_str());
        if (whenDone)
            whenDone(isWritten);
    };
    if (path.empty())
        write();
    else
        queue.Post(write);
}
}
