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
class PlayerProfile;

// What a run may show and play, found by following the records. The compiler writes a bundle for each place and one for
// what all runs have in common; only what the player wears is looked up when the run starts.
class RunContent
{
public:
    static AsciiString GetBundleName(const DefLab& lab);
    static AsciiString GetBundleName(const DefGameMode& mode);
    static constexpr const char* BossRushBundle = "boss_rush";
    static constexpr const char* CommonBundle = "run";
    static std::vector<AsciiString> GetBundleNames(const RunRequest& request); // all that the run needs

    void Add(const DefRecord* record); // with all that it leads to; nothing for none
    void AddBossRush();
    void AddCommonThings();
    void AddHero(const PlayerProfile& profile);
    void AddAllSounds(); // of everything, not only of runs

    const std::vector<const DefSprite*>& GetSprites() const { return sprites; }
    std::vector<AsciiString> GetPictures() const; // by their files; those of the sprites aren't among them
    std::vector<AsciiString> GetSounds() const;   // by their names in the sound bank; without those that are streamed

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
    std::vector<AsciiString> pictures; // besides those of the backgrounds
};
}
