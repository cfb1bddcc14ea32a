#pragma once

namespace Tavrel
{
class PlayerProfile;
}

// Finishes the story, opens every menu, and gives the player plenty to spend.
void OpenEverything(Tavrel::PlayerProfile& profile);
