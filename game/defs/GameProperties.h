/*
 * Keeps the game's feature switches and loose settings as plain members whose initialisers are the
 * defaults. The JSON serializer leaves a member alone when its key is missing, so a default holds
 * until a file replaces it. The smaller records declare a Bind of their own, and GameProperties
 * holds them by value, next to references to records of other kinds.
 */
#pragma once

#include "game/defs/DefBossRush.h"
#include "game/defs/DefSettings.h"

namespace Tavrel
{
// The serializer can also read an enumeration as a number, which is the position in this list, so
// new values belong at the end.
enum class AdMode
{
    PendingBags,
    Sequence
};

enum class PowerupSelectionMode
{
    None,
    Ui,
    InGame
};

struct PrestigeReward : LookReward
{
    void Bind(JsonSerializer& json);
};

// An event of the makers' other game. Notifications announce it two days before, at its start, and a week later.
struct Promotion
{
    void Bind(JsonSerializer& json);

    int64_t startTime = 0; // seconds since 1970
    AsciiString upcoming;  // keys in the text tables
    AsciiString started;
    AsciiString oneWeekLater;
};

// The position and the light of the laboratory behind the menus.
struct GameProperties3D
{
    void Bind(JsonSerializer& json);

    Vector3 screenPosition;
    Vector3 screenRotation;
    // One keeps the size as it is; a scale of zero would make the scene vanish.
    Vector3 screenScale = Vector3::One;
    std::vector<AsciiString> uiLayers;
    AsciiString uiMainLayer;
    std::vector<DefRef<Def3DModel>> labModels;
    DefRef<Def3DModel> conveyorBeltPath;
    std::vector<DefRef<Def3DModel>> conveyorBeltModels;
    Vector3 lightDirection;
    float gradientScale = 0.5f;
    bool isSpecularEnabled = true;
    Vector3 specularColour = Vector3::One;
    Vector3 specularLightPosition{0, 3, -7};
    float specularGlossiness = 16;
    std::vector<DefRef<Def3DModel>> robotWandererModels;
    DefRef<Def3DModel> robotWandererPath;
    DefRef<Def3DModel> cameraPath;
};

// Feature switches, and settings that don't belong to any record.
class GameProperties : public DefSettings<GameProperties>
{
public:
    static constexpr const char* File = "game_properties";

    void BindFile(JsonSerializer& json) override;

    bool hasDailyLogin = true;
    bool hasEndlessMode = true;
    bool hasPlayTogether = false;
    bool hasAnniversaryGift = false;
    bool hasWowSkins = true;
    bool has3DSettings = false;
    AdMode adMode = AdMode::PendingBags;
    PowerupSelectionMode powerupSelectionMode = PowerupSelectionMode::None;
    float powerupSelectionTime = 6;

    bool areAllPowerupsUnlocked = false;
    bool areAllWowsUnlocked = false;

    DefRef<DefDialogue> rememberUpgradeDialogue;
    int rememberUpgradeLastStoryLab = 0;
    int rememberUpgradeMaxPlayCounter = 0;
    DefRef<DefSoundCue> endgameBossSound;
    bool hasMedals = false;
    // The braces set the four numbers to zero; without them they would be indeterminate until a
    // file is read.
    std::array<int, 4> medalsIncreasePercent{};
    bool hasPrestige = true;
    AsciiString prestigeTitle;
    // Five entries exist from the start, filled or not, so the size doesn't tell how many the file
    // gave.
    std::array<PrestigeReward, 5> prestigeRewards;
    std::array<Picture, 5> prestigeIcons;
    bool hasComingSoonLab = true;
    Picture mainMenuBackground;
    DefRef<DefSeqTrigger> skipResultsCheckpoint;
    DefRef<DefSeqTrigger> skipPowerupsCheckpoint;
    std::vector<Promotion> promotions;
    GameProperties3D laboratory3D;
};
}
