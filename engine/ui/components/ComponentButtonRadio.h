#pragma once

#include "engine/ui/components/ComponentButtonToggle.h"

namespace Tavrel
{
// A switch of a group of which one is on at any time. The others of the group may lie on other screens.
class ComponentButtonRadio : public ComponentButtonToggle
{
public:
    ~ComponentButtonRadio() override;

    Property<int32_t> groupId{this, "groupId", 0}; // negative: a switch of its own
    Property<bool> isDefault{this, "isDefault", false};

    void Update(float seconds) override;
    void OnCreated() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    // In the order of joining. The default is the first member that claims to be, or else the first one.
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
