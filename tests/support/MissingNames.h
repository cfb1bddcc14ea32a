#pragma once

#include "engine/core/Log.h"

#include <gtest/gtest.h>

// While this object exists, the test fails for each name that a screen doesn't find in its layout.
class FailForMissingNames
{
public:
    FailForMissingNames() : former(Tavrel::SetLogSink(Check)) {}
    FailForMissingNames(const FailForMissingNames&) = delete;
    FailForMissingNames& operator=(const FailForMissingNames&) = delete;
    ~FailForMissingNames() { Tavrel::SetLogSink(former); }

private:
    static void Check(std::string_view line)
    {
        if (line.find("this layout doesn't have") != line.npos)
            ADD_FAILURE() << line;
    }

    const Tavrel::LogSink former;
};
