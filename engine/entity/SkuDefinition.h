#pragma once

#include "engine/core/AsciiString.h"

#include <cstdint>
#include <vector>

namespace Tavrel
{
// A variant of the user interface, for a kind of device. What a screen doesn't tell for one is taken from its fallback.
struct SkuDefinition
{
    AsciiString name;
    AsciiString fallback = "~default";
    int viewportWidth = 0;
    int viewportHeight = 0;
    const SkuDefinition* fallbackDefinition = nullptr;
    uint32_t index = UINT32_MAX; // in the project's list
};

// The variants of the running project: which one is shown, and which one files mean when they name none.
class Skus
{
public:
    static Skus& GetInstance();

    // Links the fallbacks and numbers the list, which must outlive its use here. Unknown names: the default variant.
    void Use(std::vector<SkuDefinition>& definitions, const AsciiString& current, const AsciiString& primary);
    void Reset();

    const SkuDefinition* GetCurrent() const { return current; }
    const SkuDefinition* GetPrimary() const { return primary; }
    const SkuDefinition* GetDefault() const { return &defaultSku; } // "~default", the end of every chain of fallbacks
    const SkuDefinition* Find(const AsciiString& name) const;       // ignores case; null if unknown

private:
    SkuDefinition defaultSku{"~default", {}};
    std::vector<SkuDefinition>* definitions = nullptr;
    const SkuDefinition* current = &defaultSku;
    const SkuDefinition* primary = &defaultSku;
};
}
