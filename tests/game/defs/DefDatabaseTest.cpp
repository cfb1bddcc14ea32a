/*
 * Checks that records come through reading and writing unchanged, by comparing JSON text. The
 * first test builds small records for each list of the database, and the second takes the game's
 * own. In both, what is read for the comparison was itself written by a database, so it already
 * has the form and the fields that writing gives it.
 */
#include "game/defs/DefDatabase.h"

#include "engine/core/Format.h"
#include "game/defs/DefAction.h"
#include "game/defs/JsonFiles.h"
#include "tests/support/CompiledRecords.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
// Changes every value, except for texts that name a record or a value of an enumeration.
void ChangeValues(json_t* value)
{
    const char* key;
    json_t* field;
    size_t index;
    // Jansson's loops do nothing for a value of another type, so this function can be called for
    // arrays, objects and plain texts alike.
    json_array_foreach(value, index, field) ChangeValues(field);
    json_object_foreach(value, key, field)
    {
        // Jansson's booleans are shared constants, so they are replaced in the object, while the
        // others change in place. Integers wrap to stay within 32 bits: 4294967294 becomes 0.
        // Reals are added up as float, so that a field of that type can hold the result exactly.
        // An empty text becomes the name of its field.
        if (json_is_boolean(field))
            json_object_set_new(value, key, json_boolean(!json_is_true(field)));
        else if (json_is_integer(field))
            json_integer_set(field, (json_integer_value(field) + 1) % UINT32_MAX);
        else if (json_is_real(field))
            json_real_set(field, double(float(json_real_value(field)) + 0.5f));
        else if (json_is_string(field) && json_string_length(field) == 0)
            json_string_set(field, key);
        else
            ChangeValues(field);
    }
}

// Reads a file into a database and writes it again.
JsonPtr ReadAndWrite(size_t entry, json_t* file)
{
    // Each call has a new database, so a value that is written can only come from the file or be a
    // default. Entries belong to their database, which is why the caller passes an index.
    DefDatabase database;
    DefReading reading;
    database.Read(database.GetEntries()[entry], file, reading);
    for (const ContentFault& fault : reading.GetFaults())
        ADD_FAILURE() << fault.text;
    JsonPtr written(json_object());
    JsonSerializer json(written.get(), JsonSerializer::Mode::Write);
    database.GetEntries()[entry].file->BindFile(json);
    return written;
}

std::string TextOf(const JsonPtr& value) { return std::string(WriteJson(value.get()).View()); }

AsciiString OneOfEach(const BehaviorKinds& kinds)
{
    AsciiString text = "[";
    // The text has length 1 only before the first kind, so kinds a and b give [{"type":
    // "a"},{"type": "b"}].
    for (const BehaviorKind* kind : kinds.GetAll())
        text += Format("{0}{\"type\": \"{1}\"}", text.GetLength() > 1 ? "," : "", kind->name);
    return text += "]";
}

// A file whose list contains a record of each type.
AsciiString MakeFile(std::string_view list)
{
    // Behaviors hold tasks and actions of many types, so one of each is spelled out. For other
    // lists an empty record is enough: {"waves": [{}]}.
    if (list == "behaviors")
        return Format(R"({"behaviors": [{"type": "hero"}, {"type": "worker"}, {"type": "custom", "tasks": {0},
                      "triggers": [{"actions": {1}}], "variables": [{}], "states": [{}], "counters": [{}]}]})",
                      OneOfEach(GetTaskKinds()), OneOfEach(GetActionKinds()));
    return Format(R"({"{0}": [{}]})", list);
}
}

TEST(DefDatabase, KeepsEveryFieldOfEveryKindThroughWritingAndReading)
{
    const size_t count = DefDatabase().GetEntries().size();
    for (size_t i = 0; i < count; ++i)
    {
        const std::string_view name = DefDatabase().GetEntries()[i].name;
        SCOPED_TRACE(name);
        const JsonPtr changed = ReadAndWrite(i, ParseJson(MakeFile(name), AsciiString(name)).get());
        // A field lost in reading would come back with its default and go unnoticed, so the values
        // are moved away from their defaults first.
        ChangeValues(changed.get());
        EXPECT_EQ(TextOf(ReadAndWrite(i, changed.get())), TextOf(changed));
    }
}

// Covers what the records above leave empty: nested lists and references.
TEST(DefDatabase, KeepsTheGamesRecordsThroughWritingAndReading)
{
    const CompiledRecords content;
    const auto write = [](const DefDatabase::Entry& entry)
    {
        JsonPtr written(json_object());
        JsonSerializer json(written.get(), JsonSerializer::Mode::Write);
        entry.file->BindFile(json);
        return written;
    };
    std::vector<JsonPtr> files;
    {
        // This database is gone before the next one is made, so nothing can pass from one to the
        // other except through the files.
        DefDatabase database;
        DefReading reading;
        database.Load(reading);
        for (const DefDatabase::Entry& entry : database.GetEntries())
            files.push_back(write(entry));
    }
    const DefDatabase database;
    DefReading reading;
    for (size_t i = 0; i < files.size(); ++i)
        database.Read(database.GetEntries()[i], files[i].get(), reading);
    // Only after the last file is it certain which references found no record.
    reading.AddUnreadFaults();
    EXPECT_TRUE(reading.GetFaults().empty());
    for (size_t i = 0; i < files.size(); ++i)
        EXPECT_EQ(TextOf(write(database.GetEntries()[i])), TextOf(files[i])) << database.GetEntries()[i].name;
}
