#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder for a single test, even if several run at once. It is deleted with the object.
class TestFolder
{
public:
    TestFolder() : path(Create()) {}
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;
    ~TestFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }

    std::filesystem::path operator/(const char* name) const { return path / name; }

private:
    static std::filesystem::path Create()
    {
        std::string name = testing::TempDir() + "quillmere_test_XXXXXX";
        return mkdtemp(name.data());
    }

    const std::filesystem::path path;
};
