/*
 * Fills the placeholders of a text with up to three parameters. Each one is looked up and
 * formatted as a number by its own settings before it is inserted, and a change to any of them
 * asks for a new layout.
 */
#include "engine/ui/components/ComponentTextFormat.h"

#include "engine/core/Format.h"
#include "engine/ui/text/NumberText.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTextFormat, ComponentText> registration("ComponentTextFormat");
}

std::string ComponentTextFormat::GetLocalisedText(const AsciiString& keyOrText, bool isKey) const
{
    std::string values[ParameterCount];
    for (size_t i = 0; i < ParameterCount; ++i)
    {
        const Parameter& parameter = parameters[i];
        // Names the base class explicitly, as an unqualified call would come back to this override
        // and never end.
        values[i] = FormatNumberText(ComponentText::GetLocalisedText(parameter.text, parameter.localiseText),
                                     *parameter.valueType, parameter.decimalPlaces);
    }
    std::string filled;
    return FormatPlaceholders(filled, ComponentText::GetLocalisedText(keyOrText, isKey), values[0], values[1],
                              values[2]);
}

void ComponentTextFormat::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentText::OnPropertyChanged(property);
    // Properties are recognised by their address, so a new field in Parameter needs its own
    // comparison here.
    for (const Parameter& parameter : parameters)
        if (&property == &parameter.text || &property == &parameter.localiseText || &property == &parameter.valueType ||
            &property == &parameter.decimalPlaces)
            MarkTextDirty();
}
}
