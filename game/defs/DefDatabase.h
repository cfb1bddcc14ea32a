#pragma once

#include "engine/core/Singleton.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
// Lists that also contain settings need their own class. Their header specialises this template to name it.
template <typename T>
struct DefListOf
{
    using Type = DefList<T>;
};

// All content records of the game. Filled at start-up, and read-only afterwards.
class DefDatabase : public OptionalSingleton<DefDatabase>
{
public:
    DefDatabase();

    void Load(DefReading& reading); // all files in the bundle

    struct Entry
    {
        const char* name; // the file's, without "json/" and ".json"
        std::unique_ptr<DefFile> file;
    };
    const std::vector<Entry>& GetEntries() const { return entries; }
    void Read(const Entry& entry, json_t* file, DefReading& reading) const;
    AsciiString Describe() const; // how many records each list has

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
