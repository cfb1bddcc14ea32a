#pragma once

#include "game/defs/DefDatabase.h"
#include "game/defs/MetaTables.h"

#include <functional>
#include <optional>

namespace Tavrel
{
// All that the game reads from its records and tables when its data begins.
class GameContent
{
public:
    // The faults are logged, and the game goes on with what it could read. When a record or a whole file is missing for
    // them, `replace` may put other content in its place and return true; then all of it is read again.
    explicit GameContent(const std::function<bool()>& replace = {});

private:
    struct Files
    {
        bool Load(); // false when there are grave faults

        DefDatabase records;
        MetaTables tables;
    };
    std::optional<Files> files;
};
}
