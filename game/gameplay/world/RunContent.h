#pragma once

#include "engine/core/AsciiString.h"
#include "game/gameplay/world/RunRequest.h"

#include <unordered_set>
#include <vector>

struct json_t;

namespace Tavrel
{
class DefBackground;
class DefRecord;
class DefSoundCue;
class DefSprite;
class Guid;
struct Loadout;

// Everything that a run can show and play, found by following references between records. The compiler writes a bundle
// for each place, and one for what all runs share. Only the player's equipment is looked up when the run starts.
class RunContent
{
public:
    static AsciiString GetBundleName(const DefLab& lab);
    static AsciiString GetBundleName(const DefGameMode& mode);
    static constexpr const char* BossRushBundle = "boss_rush";
    static constexpr const char* CommonBundle = "run";
    static std::vector<AsciiString> GetBundleNames(const RunRequest& request); // all bundles that the run needs

    void Add(const DefRecord* record); // includes everything that the record refers to; ignores null
    void AddBossRush();
    void AddCommonThings();
    void AddHero(const Loadout& loadout);
    void AddAllSounds(); // for the whole game, not only for runs

    const std::vector<const DefSprite*>& GetSprites() const { return sprites; }
    std::vector<AsciiString> GetPictures() const; // file names; doesn't include pictures of sprites
    std::vector<AsciiString> GetSounds() const;   // names in the sound bank; doesn't include streamed sounds

private:
    template <typename T>
    void AddAll();
    void FindFiles(json_t* value);
    template <typename T>
    void Collect(const Guid& guid, std::vector<const T*>& found);
    template <typename... Records>
    void Follow(const Guid& guid);

    std::unordered_set<const DefRecord*> visited;
    std::vector<const DefSprite*> sprites;
    std::vector<const DefBackground*> backgrounds;
    std::vector<const DefSoundCue*> soundCues;
    std::vector<AsciiString> pictures; // doesn't include pictures of backgrounds
};
}
