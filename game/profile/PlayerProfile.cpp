#include "game/profile/PlayerProfile.h"

#include "engine/core/Log.h"
#include "engine/platform/ios/TavrelGame.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefProfile.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveSlots.h"

namespace Tavrel
{
namespace
{
AsciiString GetGameVersion()
{
    const TavrelGame* game = GetGameInstance();
    return game ? game->GetVersion() : "";
}
}

PlayedGame::PlayedGame(int slot, bool fetchesCloud)
{
    LoadCommonProperties(profile);
    profile.Load(slot, fetchesCloud);
}

PlayerProfile::PlayerProfile() { Reset(); }

void PlayerProfile::Reset()
{
    SaveRecord::Reset();

    // What was found out about the player and his device stays.
    ProfileFacts newFacts;
    newFacts.countryCode = facts.countryCode;
    newFacts.upgradeReminderPlays = facts.upgradeReminderPlays;
    newFacts.isUpgradeReminderShown = facts.isUpgradeReminderShown;
    facts = newFacts;
    ProfileHoldings nothing;
    nothing.lastRandomHeroSkin = own.lastRandomHeroSkin;
    own = nothing;

    own.installVersion = GetGameVersion();
    own.energyTime = Now();
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        own.gameModes.emplace_back().mode = &mode;
    missions = {};
    FillMissionBag();
    FillFactoryEventBag();
    haveMaterialsChanged = true;
}

void PlayerProfile::Load(int fromSlot, bool fetchesCloud)
{
    FinishSaving();
    slot = fromSlot;
    Reset();
    if (!Read(GetProfileFileName(slot)))
        StartAnew();
    if (fetchesCloud)
        StartCloudFetch();
}

void PlayerProfile::StartAnew()
{
    const DefProfilesList& profiles = GetDefs<DefProfile>();
    if (const DefProfile* start = IsAppClip() ? profiles.appClipProfile.Get() : profiles.startProfile.Get())
        ApplyProfileDef(*start);
    else
        Log("json/profiles.json names no start_profile: a new player has nothing, and his game isn't saved");
}

void PlayerProfile::NewProfile()
{
    Reset();
    StartAnew();
    ++clearCounter;
    RequestSave(true);
}

void PlayerProfile::ApplyProfileDef(const DefProfile& definition)
{
    Reset();
    Start(definition);
    SetNumUnlocked(definition.numUnlockedJetpacks);
    SetNumPurchased(definition.numPurchasedJetpacks);
    SelectJetpack(definition.selectedJetpack.Get());
    SetUpgradeLevels(definition.healthLevel, definition.cannonLevel);
    for (const auto& start : definition.powerups)
        SetPowerupLevel(start.record.Get(), start.level);
    for (const auto& start : definition.wowMoments)
        SetWowMomentLevel(start.record.Get(), start.level);
    for (const auto& start : definition.badges)
        SetBadgeLevel(start.record.Get(), start.level);
    for (const auto& start : definition.factoryBuildings)
    {
        SetFactoryBuildingUnlocked(start.record.Get(), start.isUnlocked);
        SetFactoryBuildingLevel(start.record.Get(), start.level);
    }
    own.currencies = {definition.coins, definition.hc, definition.xp};
    own.energy = definition.energy;
    own.kudos = definition.kudos;
    facts.storyLabIndex = definition.GetStoryLabIndex();
    facts.isFactoryEventDiscovered = definition.hasDiscoveredFactoryEvent;
}

void PlayerProfile::BeginGameSession()
{
    ++own.gameSessions;
    RequestSave();
}

void PlayerProfile::FillMissionBag()
{
    missions.bag.Reset();
    for (const DefMission& mission : GetDefs<DefMission>())
        missions.bag.Add(&mission, mission.GetGuid().ToString(), 1);
    missions.bag.Restore(missions.savedBag);
}

SavedBag& PlayerProfile::GetRandomBag(const AsciiString& type, const AsciiString& id)
{
    for (NamedBag& bag : own.bags)
        if (bag.type == type && bag.id == id)
            return bag.elements;
    return own.bags.emplace_back(NamedBag{type, id, {}}).elements;
}

bool PlayerProfile::GetControlScheme(const DefControlScheme* scheme, ControlTuning& tuning) const
{
    for (const ControlTuning& known : own.controlTunings)
        if (scheme && known.scheme == scheme)
        {
            tuning = known;
            return true;
        }
    tuning = {scheme, scheme ? scheme->finger.dragMultiplier : 1, scheme ? scheme->finger.inertiaDeceleration : 0.9f};
    return false;
}

void PlayerProfile::SetControlTuning(const ControlTuning& tuning)
{
    std::erase_if(own.controlTunings, [&](const ControlTuning& known) { return known.scheme == tuning.scheme; });
    if (tuning.scheme)
        own.controlTunings.push_back(tuning);
}
}
