#include "game/defs/DefDatabase.h"

#include "engine/core/Log.h"
#include "game/defs/ContentFaults.h"
#include "game/defs/DefAmount.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefTag.h"
#include "game/defs/DefWave.h"
#include "game/defs/JsonFiles.h"

namespace Tavrel
{
namespace
{
std::unique_ptr<DefDatabase> theDatabase;
}

template <typename... Records>
void DefDatabase::AddLists()
{
    const auto add = [this](std::unique_ptr<DefListBase> list)
    {
        list->Publish();
        const char* name = list->GetKind().list;
        entries.push_back({name, std::move(list)});
    };
    (add(std::make_unique<typename DefListOf<Records>::Type>()), ...);
}

DefDatabase::DefDatabase()
{
    entries.push_back({"tags", std::make_unique<DefTagList>()});
    AddLists<DefSprite, DefRenderLayer, DefWave, DefWaveFamily>();
}

void DefDatabase::Load(DefReading& reading)
{
    AsciiString missing;
    for (const Entry& entry : entries)
    {
        const AsciiString path = Format("json/{0}.json", entry.name);
        if (!FileSystem::GetInstance().Exists(path))
            FormatPlaceholders(missing, " {0}", entry.name);
        else if (const JsonPtr file = LoadJson(path))
            Read(entry, file.get(), reading);
    }
    reading.AddUnreadFaults();
    if (!missing.IsEmpty())
        Log("The bundle has no records for:{0}", missing);
}

void DefDatabase::Read(const Entry& entry, json_t* file, DefReading& reading) const
{
    reading.SetFile(Format("json/{0}.json", entry.name));
    JsonSerializer json(file, JsonSerializer::Mode::Read, &reading);
    entry.file->BindFile(json);
}

AsciiString DefDatabase::Describe() const
{
    AsciiString text = "Records:";
    for (const Entry& entry : entries)
        FormatPlaceholders(text, " {0} {1},", entry.name, entry.file->GetCount());
    text.SetLength(text.GetLength() - 1);
    return text;
}

void CreateDefDatabase()
{
    theDatabase = std::make_unique<DefDatabase>();
    DefReading reading;
    theDatabase->Load(reading);
    StopForFaults(reading.GetFaults());
    LogText(theDatabase->Describe());
}

void DestroyDefDatabase() { theDatabase.reset(); }

DefDatabase* GetDefDatabase() { return theDatabase.get(); }
}
