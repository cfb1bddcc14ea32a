/*
 * Builds a component from its type's definition and its description, then switches its styles and
 * states. Values from the definition, the description and the style are each saved as loaded
 * values, and these are what a state change goes back to. ApplyDefinition adds the inner
 * components before it links aliases to them, and ApplyDescription sets its own properties before
 * the style, which has to see what is already given. Bindings come in last and are only recorded
 * at that point.
 */
#include "engine/core/Log.h"
#include "engine/entity/EntityLink.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/core/ComponentLinks.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentDefinition.h"

#include <algorithm>

namespace Tavrel
{
// A new component first gets the values from its type's definition, then those from its description in a screen.

void Component::ApplyDefinition(const ComponentDefinition& newDefinition)
{
    // Only the pointer is kept, so the definition has to outlive the component.
    definition = &newDefinition;
    for (const PropertyDefinitionGeneric* property : definition->GetOwnDefaults(GetPropertyMap()))
        if (UIPropertyMapEntryGeneric* entry = GetPropertyMap().Apply(*property))
            entry->SaveLoadedValue();
    AddDefinitionComponents();
    ApplyDefinitionLinks();
}

void Component::AddDefinitionComponents()
{
    // The definitions under construction, outermost first, shared by all components because
    // Instantiate can come back here for an inner one. If A holds B and B holds A, the list is A,
    // B when the inner A arrives, and that A stays without inner components. Being a plain static,
    // it needs building to happen on one thread at a time.
    static std::vector<const ComponentDefinition*> beingBuilt;
    if (std::ranges::find(beingBuilt, definition) != beingBuilt.end())
    {
        LogOnce("The definition of {0} has another {0} inside, without end", definition->GetType().Get());
        return;
    }
    beingBuilt.push_back(definition);
    // The type's own components come before those of its base types, which sets the order of the
    // children.
    for (const ComponentDefinition* base = definition; base; base = base->GetParent())
        for (const auto& description : base->GetComponents())
            AddChild(UserInterfaceManager::GetInstance().Instantiate(*description));
    beingBuilt.pop_back();
}

// A property of the type may be an alias for properties of inner components.
void Component::ApplyDefinitionLinks()
{
    if (!definition)
        return;
    for (const ComponentDefinition::PropertyAliasLink& link : definition->GetAllPropertyAliasLinks())
    {
        Component* component = link.targetComponent.IsEmpty() ? nullptr : FindComponent(link.targetComponent.Get());
        UIPropertyMapEntryGeneric* alias = component ? component->FindProperty(link.targetProperty.Get()) : nullptr;
        UIPropertyMapEntryGeneric* property = FindProperty(link.property.Get());
        // An inner property that already has a target is left alone, so the first link wins and a
        // second run changes nothing for it.
        if (!alias || !property || component == this || alias->GetAliasTarget())
            continue;
        // The outer property takes over the inner one's value before they are linked, so linking
        // doesn't lose what the inner component was set up with.
        property->CopyFrom(*alias);
        alias->SetAliasTarget(property);
    }
}

void Component::ApplyDescription(const ComponentInstantiationDefinition& description)
{
    for (const auto& value : description.properties)
        if (UIPropertyMapEntryGeneric* entry = GetPropertyMap().Apply(*value))
            entry->SaveLoadedValue();
    if (!description.styleName.IsEmpty()) // otherwise a prefab's part keeps its own style
        styleName = description.styleName;
    if (!styleName.IsEmpty() && !UserInterfaceManager::GetInstance().GetStyle(styleName.Get()))
        LogOnce("{0}: there is no style \"{1}\"", description.GetPath(), styleName.Get());
    ApplyStyle();
    for (const auto& state : description.states)
        AddState(state);
    // The variant is looked up by name alone. Entries that share a name therefore end in one
    // instance, since AddAnimation replaces an animation of the same name.
    for (const LoadedAnimation& animation : description.animations)
        if (const UIAnimation* variant = description.FindAnimation(animation.name.Get()))
            AddAnimation(variant);
    for (const LoadedEvent& event : description.events)
        if (ComponentEventBase* own = FindEvent(event.name.Get()))
            own->AddScript(event.commands);
        else
            LogOnce("{0}: {1} has no event \"{2}\"", description.GetPath(), GetTypeName(), event.name.Get());
    for (const auto& [property, path] : description.dataBindings)
        BindProperty(property, path);
}

// A style only sets what neither the description nor its prefab sets.
template <typename Function>
void Component::ForEachStyledProperty(const ComponentInstantiationDefinition& style, Function function)
{
    // A value given in the prefab counts as given here too, although this component's own entry
    // isn't marked. Without a prefab only the own entry decides.
    const GameCoreEntity* prefab = GetSourceLink().Resolve();
    for (const auto& value : style.properties)
    {
        UIPropertyMapEntryGeneric* entry = FindProperty(value->GetName().Get());
        const auto* source = prefab && entry ? prefab->GetPropertyMap().Find(entry->GetName()) : nullptr;
        const bool isGiven = entry && (entry->IsSetFromDescription() || (source && source->IsSetFromDescription()));
        if (entry && !isGiven && AcceptsStyleProperty(entry->GetName().Get()))
            function(*entry, *value);
    }
}

// A style overrides the one that it is based on.
void Component::ApplyStyle()
{
    std::vector<const ComponentInstantiationDefinition*> styles;
    // Follows the chain from the component's style to its bases. The depth limit also ends a chain
    // that leads back to itself, and a missing base ends it early while the styles found so far
    // still apply.
    for (DefaultId style = styleName; !style.IsEmpty() && styles.size() < ComponentStyles::DeepestStyle;)
    {
        const ComponentInstantiationDefinition* found = UserInterfaceManager::GetInstance().GetStyle(style.Get());
        if (!found)
            break;
        styles.push_back(found);
        style = found->styleName;
    }
    // Goes from the deepest base to the nearest style: if "a" is based on "b", the list is a, b,
    // and b is applied first so that a's values win.
    for (auto style = styles.rbegin(); style != styles.rend(); ++style)
        ForEachStyledProperty(**style,
                              [](UIPropertyMapEntryGeneric& entry, const UIPropertySkuValueGeneric& value)
                              {
                                  entry.SetFromSkuValue(value);
                                  entry.SaveLoadedValue();
                              });
}

// Undoes this one style, not its bases, by copying the values from the given component. The same
// filter as in ApplyStyle leaves properties alone that the description or prefab sets.
void Component::TakeBackStyle(const ComponentInstantiationDefinition& style, const Component& fresh)
{
    ForEachStyledProperty(style,
                          [&fresh](UIPropertyMapEntryGeneric& entry, const UIPropertySkuValueGeneric&)
                          {
                              if (const auto* unstyled = fresh.GetPropertyMap().Find(entry.GetName()))
                                  entry.CopyFrom(*unstyled);
                          });
}

// States

void Component::AddState(std::shared_ptr<const ComponentStateLoadedData> state)
{
    const auto known = std::find_if(states.begin(), states.end(),
                                    [&](const auto& other) { return other->name.EqualsNoCase(state->name); });
    if (known == states.end())
        states.push_back(std::move(state));
    else
        *known = std::move(state);
}

// Returns whether this component or any below it knows the state; "~default" is known everywhere.
// A component without the named state keeps its present values but still passes the name on.
bool Component::SetState(const AsciiString& name)
{
    const bool isDefault = name.EqualsNoCase(std::string_view("~default"));
    currentState = nullptr;
    for (const auto& state : states)
        if (state->name.EqualsNoCase(name))
            currentState = state.get();
    if (currentState)
        ApplyState();
    else if (IsLoaded() && isDefault)
    {
        GetPropertyMap().RestoreLoadedValues();
        RefreshDataBindings();
    }
    bool isKnown = currentState || isDefault;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        isKnown |= child->SetState(name);
    return isKnown;
}

void Component::ApplyState()
{
    UIPropertyMap& properties = GetPropertyMap();
    // Properties that the new state doesn't name go back to their loaded values, so nothing of the
    // previous state remains: after one that sets a colour, a state that sets only a text gets the
    // loaded colour back. A screen's enabled property is exempt, so a state that doesn't name it
    // can't show or hide the screen.
    for (size_t i = 0; IsLoaded() && i < properties.GetCount(); ++i)
        if (!currentState->properties.Find(properties[i].GetName().Get()) &&
            !(&properties[i] == &enabled && IsKindOf<ComponentScreen>()))
            properties[i].RestoreLoadedValue();
    if (IsLoaded())
        RefreshDataBindings();
    // Comes after the bindings, so the state's values win over data.
    for (const auto& value : currentState->properties)
        properties.Apply(*value);
}

AsciiString Component::DumpToString() const
{
    constexpr const char* Continuation = "\n    ";

    const AsciiString& name = GetName();
    AsciiString text = Format("{0}\n{\n  id: \"{1}\",\n{2}  Properties:\n  {\n", GetTypeName(), name, DumpHead());
    for (size_t i = 0; i < GetPropertyMap().GetCount(); ++i)
    {
        const UIPropertyMapEntryGeneric& property = GetPropertyMap()[i];
        FormatPlaceholders(text, "    \"{0}\"<{1}> = {2},\n", property.GetName().Get(),
                           UIPropertyType_ToExposedName(property.GetType()), property.ToString());
    }
    text.Append("  },\n  Children:\n  {\n");
    int number = 0;
    for (const Component* child = GetFirstChild(); child; child = child->GetNextSibling(), ++number)
    {
        FormatPlaceholders(text, "    {0}[{1}] = ", name, number);
        const AsciiString lines = child->DumpToString();
        // Each level indents all lines of its child's text again, so a grandchild's lines end up
        // eight spaces in.
        for (const char c : lines.View())
            c == '\n' ? text.Append(Continuation) : text.AppendChar(c);
        FormatPlaceholders(text, ", // {0}[{1}]\n", name, number);
    }
    return text.Append("  },\n}");
}
}
