/*
 * Gives each record class a compile-time description that generic code can look up by type. KindOf
 * is the lookup: the DEF_KIND lines below fill it with the class name and the list name used in
 * the files. The third part, the pointer to the loaded list, is set at run time by
 * DefListBase::Publish and reset by the list's destructor. The classes are only declared here, so
 * this header needs none of theirs.
 */
#pragma once

namespace Tavrel
{
// A declaration is enough, as DefKind only stores a pointer to it.
class DefListBase;

// A kind of record: its name and its list.
struct DefKind
{
    // The name of the C++ class, as the macro below turns its first argument into text.
    const char* type = nullptr;
    const char* list = nullptr;             // the name of the file in "json" and of the array in it
    // Mutable because the KindOf objects are const, yet a list must enter and remove itself while
    // the game runs.
    mutable DefListBase* records = nullptr; // the loaded list, or null
};

// The general case, with null names. A class without a DEF_KIND line still compiles and gets this
// empty kind, so a forgotten entry shows up only at run time.
template <typename T>
inline constexpr DefKind KindOf{};

// Declares the class and specialises KindOf for it: DefSprite with "sprites" gets the type
// "DefSprite" and the list "sprites". Being inline, the object is the same one in all source
// files, so a list published in one is seen in the others. With constinit it is ready before any
// dynamic initialisation runs, so the order of static objects doesn't matter. The closing brace
// has no semicolon; each use supplies it.
#define DEF_KIND(Type, list)                                                                                           \
    class Type;                                                                                                        \
    template <>                                                                                                        \
    inline constinit const DefKind KindOf<Type>                                                                        \
    {                                                                                                                  \
#Type, list                                                                                                    \
    }

// Graphics and sound
DEF_KIND(DefSprite, "sprites");
DEF_KIND(DefEffect, "effects");
DEF_KIND(DefGFFX, "gffxs");
DEF_KIND(DefBlink, "blinks");
DEF_KIND(Def3DModel, "3d_models");
DEF_KIND(DefRenderLayer, "render_layers");
DEF_KIND(DefBackground, "backgrounds");
DEF_KIND(DefSoundCue, "soundcues");
DEF_KIND(DefSoundCueCategory, "soundcue_categories");
DEF_KIND(DefMusicTrack, "musictracks");

// Entities
DEF_KIND(DefEntity, "entities");
DEF_KIND(DefBehavior, "behaviors");
DEF_KIND(DefCollisionGroup, "collision_groups");
DEF_KIND(DefHealth, "healths");
DEF_KIND(DefDamage, "damages");
DEF_KIND(DefMaterial, "materials");
DEF_KIND(DefColObj, "col_objs");
DEF_KIND(DefLoot, "loots");
DEF_KIND(DefCustomEvent, "custom_events");
DEF_KIND(DefItemSpawner, "item_spawners");
DEF_KIND(DefPowerup, "powerups");
DEF_KIND(DefUpgrade, "upgrades");
DEF_KIND(DefWowMoment, "wow_moments");
DEF_KIND(DefWowSkin, "wow_skins");

// Runs
DEF_KIND(DefLab, "labs");
DEF_KIND(DefWave, "waves");
DEF_KIND(DefWaveFamily, "wave_families");
DEF_KIND(DefCoinPattern, "coin_patterns");
DEF_KIND(DefGameMode, "game_modes");
// The list name is the one in the files and needn't follow from the class name, so neither can be
// derived from the other.
DEF_KIND(DefBossRushBoss, "boss_rush");
DEF_KIND(DefControlScheme, "control_schemes");

// The player's possessions, tasks and collections
DEF_KIND(DefProfile, "profiles");
DEF_KIND(DefJetpack, "jetpacks");
DEF_KIND(DefJetpackSkin, "jetpack_skins");
DEF_KIND(DefHeroSkin, "hero_skins");
DEF_KIND(DefCharacterSkin, "character_skins");
DEF_KIND(DefBadge, "badges");
DEF_KIND(DefAvatar, "avatars");
DEF_KIND(DefSticker, "stickers");
DEF_KIND(DefAlbum, "albums");
DEF_KIND(DefAlbumPageTemplate, "album_page_templates");
DEF_KIND(DefTrophy, "trophies");
DEF_KIND(DefAchievement, "achievements");
DEF_KIND(DefMission, "missions");
DEF_KIND(DefSeasonMission, "season_missions");
DEF_KIND(DefEvent, "events");
DEF_KIND(DefChallengeSet, "challenges");
DEF_KIND(DefFactoryBuilding, "factory_buildings");
DEF_KIND(DefFactoryQuest, "factory_quests");
DEF_KIND(DefShopItem, "shop_items");

// Guidance for the player
DEF_KIND(DefDialogue, "dialogues");
DEF_KIND(DefUIFX, "uifxs");
DEF_KIND(DefAppCommandSeq, "command_seqs");
DEF_KIND(DefSeqTrigger, "seq_triggers");

// Tags: one file, a list for each category
DEF_KIND(DefEntityTag, "entity");
DEF_KIND(DefBehaviorTag, "behavior");
DEF_KIND(DefWaveTag, "wave");
DEF_KIND(DefLabTag, "lab");
DEF_KIND(DefChunkElementTag, "background_chunk_element");
DEF_KIND(DefEnemyTag, "enemy");

// Parts of larger records, in lists of their own there
DEF_KIND(DefSpriteAnimation, "animations");
DEF_KIND(DefSoundCuePart, "parts");
DEF_KIND(DefSoundCueVariation, "variations");
DEF_KIND(DefBackgroundLayer, "layers");
DEF_KIND(DefBackgroundChunk, "chunks");
DEF_KIND(DefBackgroundChunkElement, "elements");
DEF_KIND(DefBackgroundElementVariant, "variants");
// List names aren't unique: "elements" also belongs to DefBackgroundChunkElement, and "variations"
// occurs twice too. Only the type identifies a kind.
DEF_KIND(DefBackgroundVariantElement, "elements");
DEF_KIND(DefBBox, "bboxes");
DEF_KIND(DefBBoxContext, "bbox_contexts");
DEF_KIND(DefLootVariation, "variations");
DEF_KIND(DefAlbumPage, "pages");
DEF_KIND(DefVariable, "variables");
DEF_KIND(DefParameter, "parameters");
DEF_KIND(DefTask, "tasks");
DEF_KIND(DefTrigger, "triggers");
DEF_KIND(DefState, "states");
DEF_KIND(DefCounter, "counters");
DEF_KIND(DefAction, "actions");
DEF_KIND(DefAppCommand, "commands");

#undef DEF_KIND
}
