/*
 * Offers two functions to scripts, which hand their text to the sound manager, one as a cue and
 * the other as the name of an engine sound.
 */
#include "engine/ui/animation/UICallback.h"
#include "game/gameplay/GameSoundManager.h"

// Script functions with which screens play the game's sounds.
namespace Tavrel
{
namespace
{
ScriptResult GameSound(Component*, AsciiString cue)
{
    // Without a manager nothing is played, and the script continues all the same.
    if (GameSoundManager* sound = GameSoundManager::GetInstance())
        sound->PlaySound(cue);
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
