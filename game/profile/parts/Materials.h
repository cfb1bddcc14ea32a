#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

#include <utility>

namespace Tavrel
{
void AddCounted(int& count, int amount); // clamped to 0 and the highest int

// What badges, wow moments and stickers are made of: materials "A" to "F", blueprints and stickies.
class Materials
{
public:
    explicit Materials(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<Materials>& fields);

    int Get(int material) const { return materials[size_t(std::clamp(material, 0, 5))]; }
    void Add(int material, int amount, EarnReason reason);
    void Spend(int material, int amount, SpendReason reason);
    bool TakeChanged() { return std::exchange(haveChanged, false); } // for the screen that shows them

    int GetBlueprints() const { return blueprints; }
    void AddBlueprints(int amount) { AddCounted(blueprints, amount); }
    void SpendBlueprints(int amount) { AddCounted(blueprints, -amount); }

    int GetStickies() const { return stickies; }
    void AddStickies(int amount) { AddCounted(stickies, amount); }
    void SpendStickies(int amount) { AddCounted(stickies, -amount); }
    int GetDailyStickies() const { return dailyStickies; }
    void AddDailyStickies(int amount) { dailyStickies += amount; }
    void BeginDay() { dailyStickies = 0; }

    void BeginPrestige();

private:
    Neighbour<ProfileContext> profile;
    std::array<int, 6> materials{};
    bool haveChanged = true;
    int blueprints = 0;
    int stickies = 0;
    int dailyStickies = 0;
};
}
