#pragma once

#include "game/defs/DefDatabase.h"
#include "game/defs/MetaTables.h"

#include <functional>
#include <optional>

namespace Tavrel
{
// The game's records and tables.
class GameContent
{
public:
    // Logs faults and continues with the rest. When a record or a whole file is lost, `replace` can install other
    // content and return true; then everything is read again.
    explicit GameContent(const std::function<bool()>& replace = {});

private:
    struct Files
    {
        bool Load(); // false: grave faults

        DefDatabase records;
        MetaTables tables;
    };
    std::optional<Files> files;
};
}
