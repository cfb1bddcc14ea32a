#include "engine/platform/ios/SettingDefaults.h"

#include <utility>

namespace Tavrel
{
std::string_view GetSettingDefault(std::string_view name)
{
    static constexpr std::pair<std::string_view, std::string_view> Table[] = {
        {"max_roundtrip_server", "120"},
        {"notifications_frequency", "low"},
        {"story_map_enabled", "false"},
        {"offer", ""},
        {"meta_cloud_file2", ""},
        {"lobby_timeout", "7"},
        {"energy_system", "0"},
        {"offline_races", "0"},
        {"show_ads", "1"},
        {"configuration_key", "902F5156FFF30440"}, // the makers encrypt with the same key
        {"configuration_vector", "561D3A2E7EBD7A57"},
        {"play_together_page", "https://play.quillmere.example/challenge/"},
        {"cloud_save_key", "corks and cans, one and all"}, // has to be the same on all devices of a player
    };
    for (const auto& [key, value] : Table)
        if (key == name)
            return value;
    return {};
}
}
