#pragma once

#include "game/defs/DefRecord.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Tavrel
{
// The settings of a task or an action. Each kind has its own class.
class KindSettings
{
public:
    virtual ~KindSettings() = default;
    virtual void Bind(JsonSerializer& json) = 0;
};

using SettingsMaker = std::unique_ptr<KindSettings> (*)();
inline constexpr SettingsMaker NoSettings = nullptr;

template <typename T>
std::unique_ptr<KindSettings> MakeSettings()
{
    return std::make_unique<T>();
}

// A kind of task or action, as files name it. What a run does for it is registered with it, next to the code: see
// RegisterTask and RegisterAction in game/gameplay/behavior.
struct BehaviorKind
{
    std::string_view name;
    SettingsMaker makeSettings;
};

// The kinds of tasks, or those of actions.
class BehaviorKinds
{
public:
    void Add(const BehaviorKind& kind); // it must exist as long as the program; names are unique
    const BehaviorKind* Find(std::string_view name) const;
    const std::vector<const BehaviorKind*>& GetAll() const { return kinds; }

private:
    std::vector<const BehaviorKind*> kinds;
};
BehaviorKinds& GetTaskKinds();
BehaviorKinds& GetActionKinds();

// A record that is of one of these kinds.
class DefKindRecord : public DefRecord
{
public:
    const BehaviorKind* GetKind() const { return kind; } // null if its file has none

    template <typename T>
    const T& Get() const // the settings; they must be those that the kind was registered with
    {
        if (const T* found = Find<T>())
            return *found;
        StopForWrongSettings();
    }
    template <typename T>
    const T* Find() const // null if its kind has other settings
    {
        return kind && kind->makeSettings == MakeSettings<T> ? static_cast<const T*>(settings.get()) : nullptr;
    }

protected:
    void BindKind(JsonSerializer& json, const BehaviorKinds& kinds);
    void BindSettings(JsonSerializer& json, const BehaviorKinds& kinds);

private:
    [[noreturn]] void StopForWrongSettings() const;

    const BehaviorKind* kind = nullptr;
    std::unique_ptr<KindSettings> settings; // null if the kind has none
};
}
