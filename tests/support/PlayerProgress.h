#pragma once

namespace Tavrel
{
class PlayerProfile;
}

// The story is over, every menu is open, and there is plenty to spend.
void OpenEverything(Tavrel::PlayerProfile& profile);
