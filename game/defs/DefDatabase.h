#pragma once

#include "engine/core/Singleton.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
// Lists whose files hold settings beside the records have a class of their own, named here beside it.
template <typename T>
struct DefListOf
{
    using Type = DefList<T>;
};

// All content records of the game. It is filled at start-up and only read afterwards.
class DefDatabase : public OptionalSingleton<DefDatabase>
{
public:
    DefDatabase();

    void Load(DefReading& reading); // every file that the bundle has

    struct Entry
    {
        const char* name; // of the file, without "json/" and ".json"
        std::unique_ptr<DefFile> file;
    };
    const std::vector<Entry>& GetEntries() const { return entries; }
    void Read(const Entry& entry, json_t* file, DefReading& reading) const;
    AsciiString Describe() const; // the number of records in each list that has some

private:
    template <typename... Records>
    void AddLists();
    template <typename... Settings>
    void AddSettings();

    std::vector<Entry> entries;
};

inline DefDatabase* GetDefDatabase() { return DefDatabase::GetInstance(); }

// The list of a kind: GetDefs<DefSprite>().
template <typename T>
const typename DefListOf<T>::Type& GetDefs()
{
    return static_cast<const typename DefListOf<T>::Type&>(*KindOf<T>.records);
}
}
