#pragma once

#include <string_view>

namespace Tavrel
{
class Component;
class UIPropertyMapEntryGeneric;

// Changes made while the player looks at a component. It fades in and out, and from one colour or picture to the next,
// instead of being exchanged from one frame to the next. What he doesn't see changes at once.
void ChangeGently(Component& component, UIPropertyMapEntryGeneric& property, std::string_view value);
// Whether the component would then show another picture or other words; numbers count up and down.
bool ShowsOtherContents(const Component& component, const UIPropertyMapEntryGeneric& property, std::string_view value);
void EnableGently(Component& component, bool isEnabled);

// While this exists, changes take place at once. Animations that exchange a component for another one count on that.
class SuddenChanges
{
public:
    SuddenChanges();
    ~SuddenChanges();
    SuddenChanges(const SuddenChanges&) = delete;
    SuddenChanges& operator=(const SuddenChanges&) = delete;
};
}
