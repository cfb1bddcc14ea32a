/*
 * Checks records against the other content they refer to: texts, pictures, sounds, emitters, skins
 * and animations. The checks of texts and pictures go through the JSON texts that JsonPlaces
 * collected, while the others go through the definitions that GetDefs returns, which must be
 * loaded by then. Mistakes in definitions go through ReportRecord, which looks up file and line of
 * the record. Figures reads the skeletons for the animation checks and keeps them, so that
 * sprites, entities and power-ups can share them.
 */
#include "tools/compiler/RecordCheck.h"

#include "engine/core/Csv.h"
#include "engine/core/Format.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefTaskSettings.h"
#include "platform/particles/EmitterData.h"
#include "platform/skeleton/SkeletonSource.h"
#include "tools/compiler/PictureFiles.h"
#include "tools/compiler/SourceReading.h"

#include <algorithm>
#include <set>

namespace Tavrel::ContentCompiler
{
namespace
{
// Keys of texts are the only words in records that are written LIKE_THIS.
bool IsTextKey(std::string_view text)
{
    const auto belongs = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'; };
    // "LEVEL_1" is a key, but "HERO" has no underscore and "LEVEL_" ends with one. Words that
    // don't pass are never looked up, so a misspelt key in small letters goes unnoticed.
    return text.size() > 2 && text.front() >= 'A' && text.front() <= 'Z' && text.back() != '_' &&
           text.find('_') != text.npos && std::ranges::all_of(text, belongs);
}

void ReportRecord(Job& job, const SourceReading& reading, const DefRecord& record, const AsciiString& fault)
{
    const SourceReading::Place place = reading.FindPlace(record);
    if (!place.file.empty()) // a missing one is reported where it is named
        job.Error(place.file, place.line, Format("\"{0}\": {1}", record.GetId(), fault));
}

// The animations of the figures that sprites show
class Figures
{
public:
    explicit Figures(Job& job) : job(job) {}

    struct Figure
    {
        std::set<std::string> skins, animations;
    };
    const Figure* Find(const DefSprite& sprite) // null if it can't be read, which its own step reports
    {
        const std::string path = sprite.filenameSkel.CString() + std::string(".skeleton");
        // The entry is made before the file is read and stays empty if that fails, so a missing or
        // damaged skeleton is tried only once. The returned pointer remains valid while other
        // figures are added, because a std::map doesn't move its entries.
        const auto [known, isNew] = figures.try_emplace(path);
        std::string ignored;
        if (isNew && job.Exists(path))
            if (const auto source = Skeletal::SkeletonSource::Read(job.ReadText(path), ignored))
            {
                known->second.emplace();
                for (const Skeletal::Skin& skin : source->data.skins)
                    known->second->skins.insert(skin.name);
                for (const Skeletal::Animation& animation : source->data.animations)
                    known->second->animations.insert(animation.name);
            }
        return known->second ? &*known->second : nullptr;
    }

private:
    Job& job;
    std::map<std::string, std::optional<Figure>> figures;
};

void CheckSprite(Job& job, const SourceReading& reading, Figures& figures, const DefSprite& sprite)
{
    const auto checkFile = [&](const AsciiString& name, const char* made) // a .skeleton makes both files
    {
        // Either the source or the ready file is enough.
        if (!job.Exists(name.CString() + std::string(".skeleton")) && !job.Exists(name.CString() + std::string(made)))
            ReportRecord(job, reading, sprite, Format("there is no {0}.skeleton", name));
    };
    checkFile(sprite.filenameSkel, ".skel");
    // With equal names a missing skeleton would be reported twice.
    if (sprite.filename != sprite.filenameSkel)
        checkFile(sprite.filename, ".atlas");
    const Figures::Figure* figure = figures.Find(sprite);
    if (!figure)
        return;
    std::string_view skins = sprite.skin.View(); // several can be combined: "wenna+woolly"
    while (!skins.empty())
    {
        const std::string skin(skins.substr(0, skins.find('+')));
        // "wenna+woolly" first gives "wenna" and drops six characters with the plus sign. "woolly"
        // has no plus sign after it, so the limit drops just the six that are left, and the loop
        // ends.
        skins.remove_prefix(std::min(skin.size() + 1, skins.size()));
        if (!figure->skins.contains(skin))
            ReportRecord(job, reading, sprite, Format("{0}.skeleton has no skin \"{1}\"", sprite.filenameSkel, skin));
    }
    for (const DefSpriteAnimation& animation : sprite.animations)
        if (!figure->animations.contains(animation.GetId().CString()))
            ReportRecord(job, reading, animation, Format("{0}.skeleton has no such animation", sprite.filenameSkel));
}

// Behaviours play animations of the figures of all entities that share them.
void CheckEntity(Job& job, const SourceReading& reading, const DefEntity& entity, const Figures::Figure& figure)
{
    const auto check = [&](const DefRecord& place, const AsciiString& animation)
    {
        // An empty name means that no animation was chosen, which is no mistake. The report goes
        // to the record that names the animation but mentions the entity, as the same behaviour
        // can fit one figure and not another.
        if (!animation.IsEmpty() && !figure.animations.contains(animation.CString()))
            ReportRecord(job, reading, place,
                         Format("the figure of \"{0}\" has no animation \"{1}\"", entity.GetId(), animation));
    };
    check(entity, entity.sprite.defaultAnim);
    if (!entity.behavior)
        return;
    const auto checkActions = [&](const DefList<DefAction>& actions)
    {
        for (const DefAction& action : actions)
            if (const auto* settings = action.Find<PlayAnimAction>())
                check(action, settings->anim);
    };
    for (const DefTask& task : entity.behavior->tasks)
        if (const auto* settings = task.Find<PlayAnimSettings>();
            settings && settings->anim.source == ParamSource::Constant)
            check(task, settings->anim.value);
    for (const DefTrigger& trigger : entity.behavior->triggers)
        checkActions(trigger.actions);
    for (const DefState& state : entity.behavior->states)
    {
        checkActions(state.onEnter);
        checkActions(state.onExit);
    }
}
}

std::set<std::string> ReadTextKeys(Job& job)
{
    std::set<std::string> keys;
    // The first column holds the keys; the rest of the row doesn't matter here.
    for (const CsvRow& row : ParseCsv(job.ReadText("stringtables/vqz.csv")))
        keys.insert(row.cells[0]);
    return keys;
}

void CheckTextKeys(Job& job, const std::string& path, const JsonPlaces& places, const std::set<std::string>& keys)
{
    for (const JsonPlaces::Text& text : places.GetTexts())
        if (IsTextKey(text.value) && !keys.contains(text.value))
            job.Error(path, text.line, Format("{0}: there is no text \"{1}\"", text.key, text.value));
}

// A picture without a folder is in an atlas, which the same object names.
void CheckPictures(Job& job, const std::string& path, const JsonPlaces& places)
{
    const std::vector<JsonPlaces::Text>& texts = places.GetTexts();
    for (const JsonPlaces::Text& text : texts)
    {
        if (!text.value.ends_with(".tex"))
            continue;
        const auto hasPicture = [&](const JsonPlaces::Text& atlas) {
            // The atlas may stand before or after the picture, under any key, but it must belong
            // to the very same object and not to one around it. If the object names several
            // atlases, one with the picture is enough; if it names none, the picture is reported.
            return atlas.object == text.object && atlas.value.ends_with(".atlas") &&
                   HasPicture(job, atlas.value, text.value);
        };
        // "art/sun.tex" has a folder and is looked up directly, while "sun.tex" needs an atlas.
        if (text.value.find('/') == text.value.npos ? std::ranges::none_of(texts, hasPicture)
                                                    : !HasPicture(job, "", text.value))
            job.Error(path, text.line, Format("{0}: there is no picture \"{1}\"", text.key, text.value));
    }
}

void CheckHero(Job& job, const SourceReading& reading)
{
    const DefEntity* hero = GetDefs<DefLab>().hero.Get();
    // A lab without a hero is passed over. A hero without any behaviour is reported just like one
    // whose behaviour is of another type.
    if (hero && !(hero->behavior && hero->behavior->hero))
        ReportRecord(job, reading, *hero, "the hero needs a behavior of the type \"hero\"");
}

void CheckAlbums(Job& job, const SourceReading& reading)
{
    constexpr const char* Screen = "ui/screens/canvas_stickers.xml";
    constexpr std::string_view Slot = "prefab=\"sticker_slot\"";
    if (!job.Exists(Screen))
        return;
    const std::string screen = job.ReadText(Screen);
    size_t places = 0;
    // Counts the places by plain search in the text of the screen, so the attribute has to be
    // written exactly like Slot, without blanks around the equals sign.
    for (size_t at = screen.find(Slot); at != screen.npos; at = screen.find(Slot, at + 1))
        ++places;
    for (const DefAlbum& album : GetDefs<DefAlbum>())
        for (const DefAlbumPage& page : album.pages)
            if (page.slots.size() > places)
                ReportRecord(
                    job, reading, album,
                    Format("a page has {0} stickers, but the screen has places for {1}", page.slots.size(), places));
}

void CheckSounds(Job& job, const SourceReading& reading)
{
    // Missing files are collected first, because only after all cues and tracks is it known
    // whether there are any sounds at all. A single file that exists makes all the missing ones
    // count.
    std::vector<std::pair<const DefRecord*, AsciiString>> missing;
    bool hasSounds = false; // tests use the game's content without any
    const auto check = [&](const DefRecord& record, const AsciiString& file)
    {
        if (job.Exists(file.CString()))
            hasSounds = true;
        else
            missing.emplace_back(&record, file);
    };
    for (const DefSoundCue& cue : GetDefs<DefSoundCue>())
        for (const DefSoundCuePart& part : cue.parts)
            for (const DefSoundCueVariation& variation : part.variations)
                check(cue, Format("sound/{0}.ogg", variation.sample));
    for (const DefMusicTrack& track : GetDefs<DefMusicTrack>())
        check(track, Format("music/{0}.ogg", track.music));
    for (const auto& [record, file] : missing)
        if (hasSounds)
            ReportRecord(job, reading, *record, Format("there is no {0}", file));
}

void CheckEmitters(Job& job, const SourceReading& reading)
{
    // This is the output of the particle step, not a source, so that step has to be done before.
    const FileBytes file = job.ReadBuilt("particles/particles.ptc");
    std::string ignored; // the particles' own step reports mistakes in them
    const auto emitters = Particles::ReadEmitters(AsText(file), ignored);
    // Without readable emitters every effect with particles would be reported, which would bury
    // the real mistake.
    if (file.empty() || !emitters)
        return;
    for (const DefEffect& effect : GetDefs<DefEffect>())
        for (const EffectElement& element : effect.elements)
            if (element.type == EffectElement::Type::Particles &&
                std::ranges::none_of(*emitters, [&](const Particles::EmitterData& emitter)
                                     { return element.particles == std::string_view(emitter.name); }))
                ReportRecord(job, reading, effect, Format("there is no emitter \"{0}\"", element.particles));
}

void CheckOverlays(Job& job, const SourceReading& reading)
{
    for (const DefEffect& effect : GetDefs<DefEffect>())
        if (std::ranges::count(effect.elements, EffectElement::Type::Overlay, &EffectElement::type) > 0)
            ReportRecord(job, reading, effect, "the game doesn't draw elements of the type \"overlay\"");
}

void CheckAnimations(Job& job, const SourceReading& reading)
{
    // One cache serves all three loops, so a skeleton that many entities show is read once.
    Figures figures(job);
    for (const DefSprite& sprite : GetDefs<DefSprite>())
        CheckSprite(job, reading, figures, sprite);
    // Entities without a sprite, or with a figure that can't be read, are skipped.
    for (const DefEntity& entity : GetDefs<DefEntity>())
        if (const Figures::Figure* figure = entity.sprite.sprite ? figures.Find(*entity.sprite.sprite) : nullptr)
            CheckEntity(job, reading, entity, *figure);
    // The bubble that brings a power-up shows which one it is.
    const DefEntity* bubble = GetDefs<DefLab>().powerupEntity.Get();
    const Figures::Figure* figure = bubble && bubble->sprite.sprite ? figures.Find(*bubble->sprite.sprite) : nullptr;
    // The id of the power-up must itself be the name of an animation of the bubble's figure.
    for (const DefPowerup& powerup : GetDefs<DefPowerup>())
        if (figure && !powerup.description.IsEmpty() && // the others are steps of the hero's own weapon
            !figure->animations.contains(powerup.GetId().CString()))
            ReportRecord(job, reading, powerup,
                         Format("the figure of \"{0}\" has no animation of this name", bubble->GetId()));
}
}
