/*
 * Passes script calls on to the SoundBank, which does the playing, and fills in defaults for
 * parameters that were left out. None of these functions aborts a script.
 */
#include "engine/audio/SoundBank.h"
#include "engine/entity/PropertyText.h"
#include "engine/ui/animation/UICallback.h"

// Script functions that play sounds and music.
namespace Tavrel
{
namespace
{
// An unknown sound is only logged, so a missing file doesn't keep the rest of the script from
// running.
ScriptResult PlaySound(Component* self, AsciiString name)
{
    if (!SoundBank::GetInstance().PlayUISound(name))
        LogScript(self, "Sound not found: {0}", name);
    return ScriptResult::Continue;
}

// The second parameter arrives as text and is converted by StringToBool. Left out, it means false.
ScriptResult StopSound(Component*, AsciiString name, std::optional<AsciiString> killAll)
{
    SoundBank::GetInstance().StopUISound(name, killAll && StringToBool(*killAll));
    return ScriptResult::Continue;
}

ScriptResult PlayMusic(Component*, AsciiString name, std::optional<float> crossfade)
{
    // Without a crossfade the value 0 is passed.
    SoundBank::GetInstance().PlayMusic(name, {.crossfade = crossfade.value_or(0)});
    return ScriptResult::Continue;
}

ScriptResult SetMusicVolume(Component*, float volume)
{
    SoundBank::GetInstance().SetMusicVolume(volume);
    return ScriptResult::Continue;
}

// Pairs the names used in scripts with the functions and their help texts. A changed signature
// needs a changed help text.
const ScriptFunction functions[] = {
    {"PlaySound", PlaySound,
     "@Function: PlaySound(string soundName)@Description:  Play the specified sound.\n\n@Param 1: soundName: The name "
     "of the sound."},
    {"StopSound", StopSound,
     "@Function: StopSound(string soundName, bool killAll=false)@Description:  Stop the specified Sound.\n\n@Param 1: "
     "soundName : The name of the sound.@Param 2: killAll : If TRUE, stop all instances of this sound."},
    {"PlayMusic", PlayMusic,
     "@Function: PlayMusic(string songName, float crossFade)@Description:  Play the specified music track.\n\n@Param "
     "1: "
     "songName : The song name.@Param 2: crossFade : When set, cross-fade from the current song."},
    {"SetMusicVolume", SetMusicVolume,
     "@Function: SetMusicVolume(float volume)@Description:  Set the volume of the current music track.\n\n@Param 1: "
     "volume : The new volume."},
};
}
}
