/*
 * Lets a layout start a sequence: setting run looks up the trigger that sequenceTrigger names and
 * passes it to CommandSequenceStarter. A refused start isn't tried again, because run is reset
 * either way.
 */
#include "game/screens/scripts/ComponentSeqTrigger.h"

#include "engine/core/Log.h"
#include "game/screens/scripts/CommandSequenceStarter.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSeqTrigger, Component> registration("ComponentSeqTrigger");
}

void ComponentSeqTrigger::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (!IsLoaded() || &property != &run || !run)
        return;
    Run();
    run = false;
}

void ComponentSeqTrigger::Run() const
{
    constexpr size_t GuidLength = 36;

    const std::string_view text = sequenceTrigger->View();
    if (!GetDefDatabase())
        return;
    const DefSeqTriggersList& triggers = GetDefs<DefSeqTrigger>();
    // With a name of 6 characters before the guid, the text has 42 and the guid begins at 6. A
    // text of 36 or fewer is looked up as an id.
    const Guid guid = text.size() > GuidLength ? Guid::FromString(text.substr(text.size() - GuidLength)) : Guid();
    if (const DefSeqTrigger* found = guid.IsValid() ? triggers.Find(guid) : triggers.FindById(text))
        CommandSequenceStarter::TryStart(*found);
    else
        LogOnce("{0}: there is no sequence \"{1}\"", GetFullPath(), sequenceTrigger);
}
}
