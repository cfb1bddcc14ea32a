/*
 * Finds out which files a run can need by following the references between definition records. The
 * methods that add something choose the starting points, and can be combined on one object because
 * they share the set of visited records. Each record reached is written as JSON, and the strings
 * in it lead to pictures and further records. Sprites, backgrounds and sound cues pile up on the
 * way, and GetPictures and GetSounds turn them into file names at the end. The bundle names are
 * worked out separately, from the request alone.
 */
#include "game/gameplay/world/RunContent.h"

#include "game/defs/DefBackground.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefCoinPattern.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGFFX.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefItemSpawner.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefLoot.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefSticker.h"
#include "game/defs/DefUpgrade.h"
#include "game/defs/DefWave.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/ScreenSettings.h"
#include "game/gameplay/world/Loadout.h"

namespace Tavrel
{
// The prefixes keep a laboratory and a game mode with the same id apart.
AsciiString RunContent::GetBundleName(const DefLab& lab) { return "lab_" + lab.GetId(); }
AsciiString RunContent::GetBundleName(const DefGameMode& mode) { return "mode_" + mode.GetId(); }

std::vector<AsciiString> RunContent::GetBundleNames(const RunRequest& request)
{
    std::vector<AsciiString> names = {CommonBundle};
    if (request.lab)
        names.push_back(GetBundleName(*request.lab));
    if (request.gameMode)
        names.push_back(GetBundleName(*request.gameMode));
    if (request.kind == RunKind::BossRush)
        names.push_back(BossRushBundle);
    // An endless run needs the bundles of all laboratories on its list. The requested one is
    // skipped, as its name has been added above.
    if (request.kind == RunKind::Endless)
        for (const EndlessLabEntry& entry : GetDefs<DefLab>().endless.labs)
            if (entry.lab && entry.lab.Get() != request.lab)
                names.push_back(GetBundleName(*entry.lab));
    return names;
}

// When a record is written as JSON, all references appear as guids, so this finds them in any type of record.
void RunContent::Add(const DefRecord* record)
{
    // Marking the record before following it ends circles: if A refers to B and B back to A, the
    // second visit to A returns here.
    if (!record || !visited.insert(record).second)
        return;
    const JsonPtr written(json_object());
    JsonSerializer json(written.get(), JsonSerializer::Mode::Write);
    const_cast<DefRecord*>(record)->Bind(json); // doesn't change the record in write mode
    FindFiles(written.get());
}

// Handles any kind of JSON value: the loops do nothing for one that is neither object nor array,
// and whatever isn't a string counts as empty text and ends at the length check.
void RunContent::FindFiles(json_t* value)
{
    constexpr size_t GuidLength = 36;
    const char* key = nullptr;
    json_t* member = nullptr;
    json_object_foreach(value, key, member) FindFiles(member);
    for (size_t i = 0; i < json_array_size(value); ++i)
        FindFiles(json_array_get(value, i));
    // For example, "art/textures/misc/flash.tex" is taken, but "flash.tex" alone is not.
    const std::string_view text(json_is_string(value) ? json_string_value(value) : "");
    if (text.ends_with(".tex") && text.find('/') != text.npos) // names without a folder are parts of an atlas
        pictures.emplace_back(text);
    // A guid in text form has 32 digits and 4 hyphens. The length sorts out most other strings
    // before the tables are searched.
    if (text.size() != GuidLength)
        return;
    const Guid guid = Guid::FromString(text);
    // The text doesn't tell the type of the record, so each table is tried, and those without this
    // guid add nothing. A reference to a type that isn't named here, such as DefLab, is not
    // followed.
    Collect(guid, sprites);
    Collect(guid, backgrounds);
    Collect(guid, soundCues);
    Follow<DefEntity, DefBehavior, DefEffect, DefGFFX, DefLoot, DefPowerup, DefWave, DefWaveFamily, DefCoinPattern,
           DefWowSkin>(guid);
}

template <typename T>
void RunContent::Collect(const Guid& guid, std::vector<const T*>& found)
{
    // The check must come before Add, which marks the record as visited. It keeps a record that
    // several others refer to from being listed again.
    const T* record = GetDefs<T>().Find(guid);
    if (!record || visited.contains(record))
        return;
    found.push_back(record);
    Add(record);
}

template <typename... Records>
void RunContent::Follow(const Guid& guid)
{
    (Add(GetDefs<Records>().Find(guid)), ...);
}

template <typename T>
void RunContent::AddAll()
{
    for (const T& record : GetDefs<T>())
        Add(&record);
}

void RunContent::AddBossRush() { AddAll<DefBossRushBoss>(); }

// Adds only what this player brings along: power-ups in the loadout, and for each ride in it the
// skin that GetSkin returns. Null entries are fine, since Add ignores them.
void RunContent::AddHero(const Loadout& loadout)
{
    Add(loadout.heroSkin);
    if (loadout.heroSkin)
        Add(loadout.heroSkin->character.Get()); // for its voice
    Add(loadout.jetpackSkin);
    Add(loadout.jetpack);
    for (const DefPowerup& powerup : GetDefs<DefPowerup>())
        if (loadout.Has(&powerup))
            Add(&powerup);
    for (const DefWowMoment& moment : GetDefs<DefWowMoment>())
        if (loadout.Has(&moment))
            Add(loadout.GetSkin(moment));
}

void RunContent::AddCommonThings()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    // The list needs its type spelled out, because the pointers are of different record classes.
    for (const DefRecord* record : std::initializer_list<const DefRecord*>{
             labs.hero.Get(), labs.loot.Get(), labs.powerupEntity.Get(), labs.powerupSelectionEntity.Get(),
             labs.wowMomentWave.Get(), labs.powerupSelectionWave.Get(), GetDefs<DefCoinPattern>().coin.Get(),
             GetDefs<DefUpgrade>().wave.Get(), GetDefs<DefWowMoment>().startGFFX.Get(),
             GetDefs<DefSticker>().stickyLootEntity.Get()})
        Add(record);
    for (const DefEvent& event : GetDefs<DefEvent>())
        Add(event.spawnFlyingEntity.Get());
    // These go straight into the lists, without being followed or marked as visited. The null
    // checks matter because users of the lists dereference every entry.
    for (const DefRef<DefSprite>& sprite : {labs.healthBar, labs.healthBarElite, ShadowSettings::Get().sprite})
        if (sprite)
            sprites.push_back(sprite.Get());
    for (const DefRef<DefSoundCue>& cue : {labs.reviveTimerTickDown, labs.reviveTimeUp, labs.resultsScoreBarLoop,
                                           labs.resultsScoreBarStop, labs.resultsXpProgress, labs.arcadeResultsSparkle})
        if (cue)
            soundCues.push_back(cue.Get());
    pictures.push_back("art/textures/misc/flash.tex");
    AddAll<DefItemSpawner>();
    AddAll<DefUpgrade>(); // timed ones spawn things every few seconds
    AddAll<DefGFFX>();
}

// Cues needn't be followed for their samples, which GetSounds reads directly from their parts.
void RunContent::AddAllSounds()
{
    for (const DefSoundCue& cue : GetDefs<DefSoundCue>())
        soundCues.push_back(&cue);
}

std::vector<AsciiString> RunContent::GetPictures() const
{
    std::vector<AsciiString> files = pictures;
    for (const DefBackground* background : backgrounds)
        for (const DefBackgroundLayer& layer : background->layers)
            for (const DefBackgroundChunk& chunk : layer.chunks)
            {
                // Backgrounds name their textures without an ending, unlike the pictures found in
                // JSON, so a texture "a/b" becomes "a/b.etc".
                for (const AsciiString& texture : chunk.textures)
                    files.push_back(texture + ".etc");
                // Without the check, a chunk that has no transition would ask for a file named
                // just ".etc".
                if (!chunk.textureTransition.IsEmpty())
                    files.push_back(chunk.textureTransition + ".etc");
            }
    return files;
}

// Leaves out the samples of streamed cues. A sample used by several variations appears once for
// each of them.
std::vector<AsciiString> RunContent::GetSounds() const
{
    std::vector<AsciiString> names;
    for (const DefSoundCue* cue : soundCues)
        for (const DefSoundCuePart& part : cue->parts)
            for (const DefSoundCueVariation& variation : part.variations)
                if (!cue->isStreamed)
                    names.push_back(variation.sample);
    return names;
}
}
