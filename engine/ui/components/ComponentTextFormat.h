/*
 * Declares a text whose placeholders are filled from an array of parameters, each with its own
 * lookup and number settings.
 */
#pragma once

#include "engine/ui/components/ComponentText.h"

namespace Tavrel
{
// A text with placeholders for up to three other texts: "{0} of {1}".
class ComponentTextFormat : public ComponentText
{
public:
    // GetLocalisedText passes the values on one by one, and the array below lists its entries, so
    // both must change along with this number.
    static constexpr size_t ParameterCount = 3;
    struct Parameter
    {
        Property<AsciiString> text;
        Property<bool> localiseText; // the text is a key
        Property<AsciiString> valueType;
        Property<int32_t> decimalPlaces;
    };
    // The properties belong to the component, not to the Parameter, so OnPropertyChanged of this
    // class can compare against them.
    Parameter parameters[ParameterCount] = {
        {{this, "param0text"},
         {this, "param0localiseText"},
         {this, "param0valueType"},
         {this, "param0decimalPlaces", -1}},
        {{this, "param1text"},
         {this, "param1localiseText"},
         {this, "param1valueType"},
         {this, "param1decimalPlaces", -1}},
        {{this, "param2text"},
         {this, "param2localiseText"},
         {this, "param2valueType"},
         {this, "param2decimalPlaces", -1}},
    };

    std::string GetLocalisedText(const AsciiString& keyOrText, bool isKey) const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};
}
