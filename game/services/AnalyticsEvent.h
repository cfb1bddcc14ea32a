#pragma once

#include "engine/core/AsciiString.h"
#include "game/defs/EnumNames.h"

#include <functional>
#include <span>
#include <variant>
#include <vector>

namespace Tavrel
{
struct AnalyticsParam
{
    AsciiString name;
    std::variant<int, AsciiString> value;
};

// An event with its parameters, in the order in which they were added
class AnalyticsEvent
{
public:
    explicit AnalyticsEvent(std::string_view name) : name(name) {}

    AnalyticsEvent& Add(const char* param, int value) { return Append(param, value); }
    AnalyticsEvent& Add(const char* param, bool value) { return Append(param, int(value)); }
    AnalyticsEvent& Add(const char* param, const AsciiString& value) { return Append(param, value); }
    template <typename E>
    requires std::is_enum_v<E> AnalyticsEvent& Add(const char* param, E value)
    {
        return Append(param, AsciiString(NameOf(value)));
    }

    const AsciiString name;
    std::vector<AnalyticsParam> params;

private:
    AnalyticsEvent& Append(const char* param, std::variant<int, AsciiString> value)
    {
        params.push_back({param, std::move(value)});
        return *this;
    }
};

// Receives all events, once the player has agreed to be counted. Nothing leaves the machine; tests can listen here.
struct AnalyticsSink
{
    static AnalyticsSink& Get();
    static const AnalyticsSink& GetAllowed(); // without listeners until the player has agreed

    std::function<void(const AsciiString& event, std::span<const AnalyticsParam> params)> onEvent;
    std::function<void(const AsciiString& property, const AsciiString& value)> onUserProperty;
    std::function<void(const AsciiString& screen)> onScreen;
};
}
