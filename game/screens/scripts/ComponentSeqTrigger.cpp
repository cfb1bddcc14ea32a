#include "game/screens/scripts/ComponentSeqTrigger.h"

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
    if (text.size() <= GuidLength || !GetDefDatabase()) // without a name before it, it is no such text
        return;
    const Guid guid = Guid::FromString(text.substr(text.size() - GuidLength));
    const DefSeqTrigger* found = guid.IsValid() ? GetDefs<DefSeqTrigger>().Find(guid) : nullptr;
    if (found)
        CommandSequenceStarter::TryStart(*found);
}
}
