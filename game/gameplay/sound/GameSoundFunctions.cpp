/*
 * Gives scripts two ways to play a sound: GameSound plays a cue by its definition, TavrelSound
 * passes the name on to the sound bank. Without a sound manager both are silent, and the script
 * continues.
 */
#include "engine/ui/animation/UICallback.h"
#include "game/gameplay/sound/GameSoundManager.h"

// Script functions with which screens play the game's sounds.
namespace Tavrel
{
namespace
{
ScriptResult GameSound(Component* self, AsciiString name)
{
    // Looked up before the manager, so an unknown name is logged even without one.
    const DefSoundCue* cue = GetDefs<DefSoundCue>().FindById(name);
    if (!cue)
        LogScript(self, "Sound cue not found: {0}", name);
    else if (GameSoundManager* sound = GameSoundManager::GetInstance())
        sound->PlaySoundDef(cue);
    return ScriptResult::Continue;
}

ScriptResult TavrelSound(Component*, AsciiString name)
{
    if (GameSoundManager* sound = GameSoundManager::GetInstance())
        sound->PlayEngineSound(name);
    return ScriptResult::Continue;
}

const ScriptFunction gameSound("GameSound", GameSound, "");
const ScriptFunction tavrelSound("TavrelSound", TavrelSound, "");
}
}
