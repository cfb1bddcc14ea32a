#pragma once

namespace Tavrel
{
struct SettingsRequest
{
    bool isAfterControls = false; // the player comes back from the page about controls
};
}
