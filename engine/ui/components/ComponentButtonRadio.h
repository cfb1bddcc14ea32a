#pragma once

#include "engine/ui/components/ComponentButtonToggle.h"

namespace Tavrel
{
// A switch in a group where exactly one is on. The group may span several screens.
class ComponentButtonRadio : public ComponentButtonToggle
{
public:
    ~ComponentButtonRadio() override;

    Property<int32_t> groupId{this, "groupId", 0}; // negative: not in a group
    Property<bool> isDefault{this, "isDefault", false};

    void Update(float seconds) override;
    void OnCreated() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    // Members are in the order of joining. The default is the first member that is marked as such, or else the first
    // one. It is selected in the next update when no file turned on a member, and when any member has left.
    struct Group
    {
        std::vector<ComponentButtonRadio*> members;
        ComponentButtonRadio* selected = nullptr;

        ComponentButtonRadio* FindDefault() const;
        void Select(ComponentButtonRadio* member);
    };

    void Join();
    void Leave();

    Group* group = nullptr;
    int joinedId = -1;
};
}
