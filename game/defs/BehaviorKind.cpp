/*
 * Keeps one list of kinds for tasks and one for actions, and binds records that belong to a kind.
 * BindKind has to come before BindSettings, because it finds the kind by its name and creates the
 * settings object that BindSettings fills.
 */
#include "game/defs/BehaviorKind.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/defs/JsonSerializer.h"

#include <algorithm>

namespace Tavrel
{
BehaviorKinds& GetTaskKinds()
{
    // Made at the first call, so kinds can be registered during static initialisation, whichever
    // source file is initialised first.
    static BehaviorKinds kinds;
    return kinds;
}

BehaviorKinds& GetActionKinds()
{
    static BehaviorKinds kinds;
    return kinds;
}

void BehaviorKinds::Add(const BehaviorKind& kind)
{
    if (Find(kind.name))
        Log("Two kinds of tasks or actions are called \"{0}\"; only the first one is used", kind.name);
    else
        kinds.push_back(&kind);
}

const BehaviorKind* BehaviorKinds::Find(std::string_view name) const
{
    const auto found = std::ranges::find(kinds, name, &BehaviorKind::name);
    return found == kinds.end() ? nullptr : *found;
}

void DefKindRecord::BindKind(JsonSerializer& json, const BehaviorKinds& kinds)
{
    AsciiString name = kind ? kind->name : std::string_view();
    // When a record without a kind is written, the key is left out.
    if (json.IsReading() || kind)
        json.Field("type", name);
    if (!json.IsReading())
        return;
    kind = kinds.Find(name);
    settings = kind && kind->makeSettings ? kind->makeSettings() : nullptr;
    // An unknown name leaves the record without kind and settings and is noted as a fault. An
    // empty name isn't one.
    if (!kind && !name.IsEmpty() && json.GetReading())
        json.GetReading()->AddFault("type", Format("\"{0}\" is none of its values", name));
}

void DefKindRecord::StopForWrongSettings() const
{
    Log("\"{0}\" is registered without the settings that its code reads", kind ? kind->name : std::string_view());
    // Get returns a reference and would have nothing to refer to.
    std::abort();
}

// Files may keep the settings of other kinds.
void DefKindRecord::BindSettings(JsonSerializer& json, const BehaviorKinds& kinds)
{
    if (!settings)
        return json.Unused({"data"});
    json.Object("data",
                [&](JsonSerializer& data)
                {
                    settings->Bind(data);
                    // Binds short-lived settings of each kind just to learn their keys; what they
                    // read is dropped with them.
                    data.AllowKeys(
                        [&kinds](JsonSerializer& others)
                        {
                            for (const BehaviorKind* kind : kinds.GetAll())
                                if (kind->makeSettings)
                                    kind->makeSettings()->Bind(others);
                        });
                });
}
}
