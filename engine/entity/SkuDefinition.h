#pragma once

#include "engine/core/AsciiString.h"

#include <cstdint>
#include <vector>

namespace Tavrel
{
// A variant of the user interface for one kind of device. Where a screen has no values for it, those of its fallback
// are used.
struct SkuDefinition
{
    AsciiString name;
    AsciiString fallback = "~default";
    int viewportWidth = 0;
    int viewportHeight = 0;
    int workspaceWidth = 0; // the size that screens are designed for; 0: the project's
    int workspaceHeight = 0;
    const SkuDefinition* fallbackDefinition = nullptr;
    uint32_t index = UINT32_MAX; // index in the project's list
};

// The project's variants, the one that is shown, and the default for files that don't name one.
class Skus
{
public:
    static Skus& GetInstance();

    // Links the fallbacks and numbers the definitions, which must exist until the next call. Unknown names mean the
    // default variant.
    void Use(std::vector<SkuDefinition>& definitions, const AsciiString& current, const AsciiString& primary);
    void Reset();

    const SkuDefinition* GetCurrent() const { return current; }
    const SkuDefinition* GetPrimary() const { return primary; }
    const SkuDefinition* GetDefault() const { return &defaultSku; } // "~default", the last fallback of all variants
    const SkuDefinition* Find(const AsciiString& name) const;       // ignores case; null if unknown

private:
    SkuDefinition defaultSku{"~default", {}};
    std::vector<SkuDefinition>* definitions = nullptr;
    const SkuDefinition* current = &defaultSku;
    const SkuDefinition* primary = &defaultSku;
};
}
