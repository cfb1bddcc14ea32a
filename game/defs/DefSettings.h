#pragma once

#include "game/defs/DefList.h"

namespace Tavrel
{
// A file in "json" with settings instead of records. There is one of each kind while a database is loaded.
template <typename T>
class DefSettings : public DefFile
{
public:
    static const T& Get() { return *current; }

    size_t GetCount() const override { return 0; }

protected:
    DefSettings() { current = static_cast<T*>(this); }
    ~DefSettings() override { current = nullptr; }

private:
    inline static T* current = nullptr;
};
}
