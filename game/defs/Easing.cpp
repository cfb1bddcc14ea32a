#include "game/defs/Easing.h"

#include "engine/core/LerpModes.h"

namespace Tavrel
{
float ApplyEase(Ease ease, float share)
{
    static constexpr const char* Names[] = {"Linear",        "EaseInQuart",    "EaseOutQuart",    "EaseInOutQuart",
                                            "EaseInElastic", "EaseOutElastic", "EaseInOutElastic"};
    static const std::vector<int> curves = []
    {
        std::vector<int> found;
        for (const char* name : Names)
            found.push_back(LerpModes::FromName(name));
        return found;
    }();
    return size_t(ease) < curves.size() ? LerpModes::Apply(curves[size_t(ease)], share) : share;
}
}
