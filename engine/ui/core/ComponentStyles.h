#pragma once

#include "engine/ui/files/ComponentInstantiationDefinition.h"

#include <unordered_map>

namespace Tavrel
{
// The styles of the interface. Each has its own file, unless an override file defines them all.
class ComponentStyles
{
public:
    explicit ComponentStyles(const AsciiString& interfaceRoot) : folder(interfaceRoot + "/styles/") {}

    // Null if there is no such file. "~default.x" always means the original x, even if x is overridden.
    static constexpr std::string_view OriginalPrefix = "~default.";
    const ComponentInstantiationDefinition* Find(const AsciiString& name);
    static constexpr size_t DeepestStyle = 16; // styles that are nested deeper must be based on each other
    void Reload(const AsciiString& name);

    // Takes effect with the next call of ApplyRequestedOverride. An empty path removes the override.
    void RequestOverrideFile(const AsciiString& path) { requestedFile = path; }
    void ApplyRequestedOverride();
    void ReloadOverrideFile(); // call it when the file has changed
    const AsciiString& GetOverrideFile() const { return overrideFile; }

private:
    using Styles = std::unordered_map<AsciiString, std::unique_ptr<ComponentInstantiationDefinition>>;

    static Styles ReadOverrideFile(const AsciiString& path);
    void Reapply(const Styles& changed); // updates all components that use one of them
    std::vector<AsciiString> FindUsed(DefaultId style, const Styles& changed);

    AsciiString folder;
    Styles styles; // null for names without a file
    Styles overrides;
    AsciiString overrideFile;
    std::optional<AsciiString> requestedFile;
    bool hasOverrideFileChanged = false;
};
}
