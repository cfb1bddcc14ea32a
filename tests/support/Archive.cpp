/*
 * Writes the files into a temporary zip archive named after the process, then returns its bytes
 * and deletes it.
 */
#include "tests/support/Archive.h"

#include "platform/services/SavedFile.h"

#include <gtest/gtest.h>
#include <unistd.h>
#include <zip.h>

std::string MakeArchive(const std::map<std::string, std::string>& files)
{
    const std::filesystem::path path = testing::TempDir() + "quillmere_" + std::to_string(getpid()) + ".zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, contents] : files)
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, contents.data(), contents.size(), 0), 0);
    // libzip reads the buffers only here, so the strings in `files` have to stay alive until this
    // call.
    zip_close(archive);
    std::error_code error;
    const std::string bytes = Services::ReadFile(path, error).value();
    std::filesystem::remove(path);
    return bytes;
}
