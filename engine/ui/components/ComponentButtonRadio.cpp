/*
 * Keeps one button switched on in each group. Buttons with the same non-negative groupId share a
 * Group, and Select turns its new choice on and the others off. A group without a selection gets
 * its default in a member's next Update. OnPropertyChanged sends changes of groupId, isDefault and
 * checked down the same paths.
 */
#include "engine/ui/components/ComponentButtonRadio.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentButtonRadio, ComponentButtonToggle> registration("ComponentButtonRadio");
}

ComponentButtonRadio* ComponentButtonRadio::Group::FindDefault() const
{
    // The first marked member in joining order wins; with none marked, it is the first member.
    const auto marked = std::ranges::find_if(members, [](const auto* member) { return bool(member->isDefault); });
    return marked != members.end() ? *marked : members.empty() ? nullptr : members.front();
}

void ComponentButtonRadio::Group::Select(ComponentButtonRadio* member)
{
    if (!member || selected == member)
        return;
    // Set before the others are turned off, because OnPropertyChanged turns a member back on as
    // long as it is the selected one.
    selected = member;
    for (ComponentButtonRadio* other : std::vector(members))
        if (other != member)
            other->checked = false;
    member->checked = true;
}

ComponentButtonRadio::~ComponentButtonRadio() { Leave(); }

void ComponentButtonRadio::Join()
{
    if (joinedId == groupId || (joinedId < 0 && groupId < 0))
        return;
    Leave();
    joinedId = groupId;
    if (joinedId < 0)
        return;
    // Never destroyed, so buttons destroyed at program exit can still leave. Map entries don't
    // move, so group stays valid when other ids are added.
    static auto& groups = *new std::map<int, Group>;
    group = &groups[joinedId];
    group->members.push_back(this);
    if (!group->selected && checked)
        return group->Select(this);
    // A joining button doesn't displace the selection, unless it is the group's default.
    checked = false;
    if (group->selected && isDefault && group->FindDefault() == this)
        group->Select(this);
}

void ComponentButtonRadio::Leave()
{
    joinedId = -1;
    Group* former = std::exchange(group, nullptr);
    if (!former)
        return;
    std::erase(former->members, this);
    former->selected = nullptr;
    for (ComponentButtonRadio* member : former->members)
        member->Wake(); // in its next update it selects the default
}

void ComponentButtonRadio::OnCreated()
{
    ComponentButtonToggle::OnCreated();
    Join();
}

void ComponentButtonRadio::Update(float seconds)
{
    ComponentButtonToggle::Update(seconds);
    Join();
    if (group && !group->selected)
        group->Select(group->FindDefault());
}

void ComponentButtonRadio::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentButtonToggle::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &groupId)
        Join();
    else if (&property == &isDefault && group)
        group->Select(group->FindDefault());
    else if (&property == &checked && group && checked)
        group->Select(this);
    else if (&property == &checked && group && group->selected == this)
        checked = true; // one member must stay on
}
}
