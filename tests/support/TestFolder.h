#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

// An empty folder for a single test, even if several run at once. It is deleted with the object.
class TestFolder
{
public:
    TestFolder()
    {
        std::filesystem::remove_all(path); // of a test that was killed
        std::filesystem::create_directories(path);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;
    ~TestFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }

    std::filesystem::path operator/(const char* name) const { return path / name; }

private:
    std::filesystem::path path = testing::TempDir() + "quillmere_test_" + std::to_string(getpid());
};
