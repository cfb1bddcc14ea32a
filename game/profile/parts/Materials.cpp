/*
 * Counts badge materials by index, plus blueprints and stickies. Add and Spend report to the
 * profile, change the count and raise the flag that TakeChanged hands over; an index outside the
 * array does nothing.
 */
#include "game/profile/parts/Materials.h"

namespace Tavrel
{
namespace
{
// In the order of the materials array, with a name for each of its six places.
constexpr std::string_view MaterialNames[] = {"A", "B", "C", "D", "E", "F"};
}

// The sum is made in 64 bits, so it can't overflow before the clamp; 3 with -5 gives 0.
void AddCounted(int& count, int amount) { count = int(std::clamp<int64_t>(int64_t(count) + amount, 0, INT32_MAX)); }

void Materials::ListFields(ProfileFields<Materials>& fields)
{
    fields.Add("badges_materials", &Materials::materials, Merge::LargerOfPrestige, ItemsCalled("value"));
    fields.Add("blueprints", &Materials::blueprints, Merge::LargerOfPrestige);
    fields.Add("stickies", &Materials::stickies, Merge::LargerOfPrestige);
    fields.Add("daily_stickies", &Materials::dailyStickies, Merge::LargerOfPrestige);
    // Loading or merging may alter the counts; |= keeps a change that hasn't been taken yet.
    haveChanged |= !fields.IsWriting();
}

void Materials::Add(int material, int amount, EarnReason reason)
{
    if (size_t(material) >= materials.size())
        return;
    profile->ReportEarned(MaterialNames[material], amount, reason);
    AddCounted(materials[size_t(material)], amount);
    haveChanged = true;
}

void Materials::Spend(int material, int amount, SpendReason reason)
{
    if (size_t(material) >= materials.size())
        return;
    profile->ReportSpent(MaterialNames[material], amount, reason);
    AddCounted(materials[size_t(material)], -amount);
    haveChanged = true;
}

void Materials::BeginPrestige() { *this = Materials(*profile); }
}
