#pragma once

#include "engine/core/Log.h"

#include <gtest/gtest.h>

// While it lives, a test fails for each name that a screen asks its layout for in vain.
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
