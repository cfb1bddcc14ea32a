/*
 * Creates a list or settings object for each content file and fills them from the bundle. The
 * constructor registers the entries, and their order is the one in which Load reads them and
 * Describe counts them. Load goes through Read for every file it can open and reports the others,
 * then closes with the check for unread faults. Read can also be called alone with one entry and
 * JSON that is already loaded.
 */
#include "game/defs/DefDatabase.h"

#include "engine/core/Format.h"
#include "game/defs/Def3DModel.h"
#include "game/defs/DefAchievement.h"
#include "game/defs/DefAmount.h"
#include "game/defs/DefAppCommand.h"
#include "game/defs/DefBackground.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefBlink.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefCoinPattern.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefControlScheme.h"
#include "game/defs/DefDialogue.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefGFFX.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefItemSpawner.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefLoot.h"
#include "game/defs/DefMission.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefProfile.h"
#include "game/defs/DefShopItem.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefSticker.h"
#include "game/defs/DefTag.h"
#include "game/defs/DefUIFX.h"
#include "game/defs/DefUpgrade.h"
#include "game/defs/DefWave.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/GameProperties.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/ScreenSettings.h"

namespace Tavrel
{
// DefListOf picks the class to create, and GetDefs casts to the class it names. The header of a
// list with settings must therefore be included here, or the two would disagree. The comma fold
// runs from left to right, so entries keep the order of the template arguments.
template <typename... Records>
void DefDatabase::AddLists()
{
    const auto add = [this](std::unique_ptr<DefListBase> list)
    {
        list->Publish();
        // Fetched while the local pointer still owns the list; it is null after the move.
        const char* name = list->GetKind().list;
        entries.push_back({name, std::move(list)});
    };
    (add(std::make_unique<typename DefListOf<Records>::Type>()), ...);
}

// Settings bring their file name as a constant and are not published, unlike the lists.
template <typename... Settings>
void DefDatabase::AddSettings()
{
    (entries.push_back({Settings::File, std::make_unique<Settings>()}), ...);
}

DefDatabase::DefDatabase()
{
    // Added by hand, with its name spelled out, because DefTagList is itself the list and not a
    // record type for AddLists.
    entries.push_back({"tags", std::make_unique<DefTagList>()});
    AddSettings<ScreenSettings, ShadowSettings, GameProperties>();
    AddLists<DefSprite, DefMusicTrack, DefSoundCue, DefSoundCueCategory, DefRenderLayer, DefGFFX, DefEffect,
             DefDialogue, DefUIFX, DefShopItem, Def3DModel, DefEntity, DefBehavior, DefAppCommandSeq, DefBlink,
             DefMaterial, DefCustomEvent, DefSeqTrigger>();
    AddLists<DefCollisionGroup, DefHealth, DefDamage, DefBackground, DefWave, DefCoinPattern, DefWaveFamily, DefLoot,
             DefLab, DefJetpack, DefPowerup, DefWowMoment, DefWowSkin, DefItemSpawner, DefBadge, DefProfile, DefColObj,
             DefGameMode, DefBossRushBoss, DefHeroSkin, DefJetpackSkin, DefCharacterSkin, DefSticker, DefAlbum,
             DefAlbumPageTemplate, DefChallengeSet, DefControlScheme, DefUpgrade, DefFactoryBuilding, DefFactoryQuest,
             DefAvatar, DefMission, DefSeasonMission, DefAchievement, DefEvent, DefTrophy>();
}

void DefDatabase::Load(DefReading& reading)
{
    for (const Entry& entry : entries)
    {
        const AsciiString path = Format("json/{0}.json", entry.name);
        // The JSON is owned here and freed at the end of this pass, so Read merely borrows it.
        if (const JsonPtr file = LoadJson(path))
            Read(entry, file.get(), reading);
        else
        {
            // Read would have set the file, but it is not reached, so the fault needs it set here.
            // Loading then goes on with the next entry.
            reading.SetFile(path);
            reading.AddGraveFault("", "the file is missing or damaged; the game has none of its records");
        }
    }
    // Runs once, after every entry has been tried, rather than for each file.
    reading.AddUnreadFaults();
}

void DefDatabase::Read(const Entry& entry, json_t* file, DefReading& reading) const
{
    // Set again for each call so that faults found while binding are reported under this entry's
    // path, even when Load is not the caller.
    reading.SetFile(Format("json/{0}.json", entry.name));
    JsonSerializer json(file, JsonSerializer::Mode::Read, &reading);
    entry.file->BindFile(json);
}

AsciiString DefDatabase::Describe() const
{
    AsciiString text = "Records:";
    // Empty for the first list and a comma from then on: 12 tags and 3 records in a list named x
    // give "Records: tags 12, x 3". Entries with a count of 0 are left out and don't use up the
    // empty separator.
    const char* separator = "";
    for (const Entry& entry : entries)
        if (const size_t count = entry.file->GetCount())
        {
            FormatPlaceholders(text, "{0} {1} {2}", separator, entry.name, count);
            separator = ",";
        }
    return text;
}
}
