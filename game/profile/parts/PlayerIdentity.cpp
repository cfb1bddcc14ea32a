/*
 * Stores and merges the player's name, avatar, country and unlocks; the name and the chosen avatar
 * come from the copy played longer.
 */
#include "game/profile/parts/PlayerIdentity.h"

namespace Tavrel
{
void PlayerIdentity::ListFields(ProfileFields<PlayerIdentity>& fields)
{
    fields.Add("user_name", &PlayerIdentity::name, Merge::OfLongerPlayed);
    fields.Add("user_name_first_edit", &PlayerIdentity::isNameFirstEdit, Merge::OfLongerPlayed);
    fields.Add("country_code", &PlayerIdentity::countryCode, Merge::Local);
    fields.Add("avatars", &PlayerIdentity::avatars, Merge::Joined);
    fields.Add("trophies", &PlayerIdentity::trophies, Merge::Joined);
    fields.Add("user_avatar", &PlayerIdentity::avatar, Merge::OfLongerPlayed);
}

const DefAvatar* PlayerIdentity::GetAvatar() const
{
    // The content's default stands in until an avatar is chosen.
    return avatar ? avatar.Get() : GetDefs<DefAvatar>().defaultAvatar.Get();
}

void PlayerIdentity::SetAvatar(const DefAvatar* newAvatar)
{
    // Null is ignored: the current avatar stays and no save is requested.
    if (!newAvatar)
        return;
    avatar = newAvatar;
    profile->RequestSave();
}
}
