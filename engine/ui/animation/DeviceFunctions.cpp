/*
 * Writes the display language into DeviceProperties, either from a code in the script or from a
 * text found in a component's data source. Each function returns Continue whatever happens, so a
 * script can't tell from the result whether the language changed.
 */
#include "engine/entity/DataSource.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/Component.h"

// Script functions that set the display language, and two that old screens still call.
namespace Tavrel
{
namespace
{
ScriptResult SetDisplayLanguageIETF(Component*, AsciiString ietfCode)
{
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, ietfCode.CString());
    return ScriptResult::Continue;
}

ScriptResult SetDisplayLanguageViaDatasource(Component*, Component* datasource, AsciiString path)
{
    // Without a path, the code is taken from "@(^).ietf". The place has two uses: its source picks
    // the provider on the component, and Resolve then finds the value inside the provider's data.
    const VelloUI::DataSourcePath place(path.IsEmpty() ? "@(^).ietf" : path.View());
    if (!datasource || place.IsEmpty())
        return ScriptResult::Continue;
    VelloUI::DataSourceProvider* provider = datasource->FindDataSource(place.source);
    if (!provider)
        return ScriptResult::Continue;
    // A value that isn't a string, such as a missing one, leaves the language as it is; asCString
    // may be called on strings alone.
    if (const Json::Value& code = place.Resolve(provider->GetValue()); code.isString())
        DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, code.asCString());
    return ScriptResult::Continue;
}

// These two do nothing, but their names and parameters must stay so that scripts calling them go
// on to the next statement.
ScriptResult ProfilerStart(Component*) { return ScriptResult::Continue; }
ScriptResult PlaySoundCue(Component*, AsciiString) { return ScriptResult::Continue; }

const ScriptFunction functions[] = {
    {"SetDisplayLanguageIETF", SetDisplayLanguageIETF,
     "@Function: SetDisplayLanguageIETF(string ietfCode)@Description:  Sets the display language for the game\n\n"
     "@Param 1: ietfCode: The IETF language code to use, e.g. en-AU"},
    {"SetDisplayLanguageViaDatasource", SetDisplayLanguageViaDatasource,
     "@Function: SetDisplayLanguageViaDatasource(Component* datasource, AsciiString datasourcePath)@Description:  "
     "Retrieves a DataSource from the supplied component and sets the game's display language based off of the "
     "'datasourcePath'\n\n@Param 1: datasource    : The component to request the data source from.@Param 2: "
     "datasourcePath: (Optional) the datasource path to pull the ietf code from, defaults to \"@(^).ietf\""},
    {"ProfilerStart", ProfilerStart, "@Function: ProfilerStart()@Description:  Obsolete.\n  Start the Profiler\n"},
    {"PlaySoundCue", PlaySoundCue,
     "@Function: PlaySoundCue(string stringParam)@Description:  Play a Sound Cue\n\n@Param 1: cueName: The name of the "
     "sound cue."},
};
}
}
