#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/UnlockList.h"

namespace Tavrel
{
// What others see of the player: name, avatar and trophies.
class PlayerIdentity
{
public:
    explicit PlayerIdentity(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<PlayerIdentity>& fields);

    const DefAvatar* GetAvatar() const;
    void SetAvatar(const DefAvatar* newAvatar); // saves

    AsciiString name = "User";
    bool isNameFirstEdit = true; // the player hasn't chosen a name yet
    AsciiString countryCode;
    UnlockList<DefAvatar> avatars;
    UnlockList<DefTrophy> trophies;
    const DefTrophy* newTrophy = nullptr; // won in the last run; the results tell the player and clear it

private:
    Neighbour<ProfileContext> profile;
    DefRef<DefAvatar> avatar;
};
}
