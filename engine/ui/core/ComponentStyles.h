#pragma once

#include "engine/ui/files/ComponentInstantiationDefinition.h"

#include <unordered_map>

namespace Tavrel
{
// The styles of the interface: each a file, unless one file for all of them takes its place.
class ComponentStyles
{
public:
    explicit ComponentStyles(const AsciiString& interfaceRoot) : folder(interfaceRoot + "/styles/") {}

    // Null if there is no such file. "~default.x" is the file's style, even while x is replaced.
    const ComponentInstantiationDefinition* Find(const AsciiString& name);
    static constexpr size_t DeepestStyle = 16; // beyond it styles are based on each other
    void Reload(const AsciiString& name);

    // Takes effect with the next call of ApplyRequestedOverride; an empty path ends the replacing.
    void RequestOverrideFile(const AsciiString& path) { requestedFile = path; }
    void ApplyRequestedOverride();
    void ReloadOverrideFile(); // it has changed
    const AsciiString& GetOverrideFile() const { return overrideFile; }

private:
    using Styles = std::unordered_map<AsciiString, std::unique_ptr<ComponentInstantiationDefinition>>;

    static Styles ReadOverrideFile(const AsciiString& path);
    void Reapply(const Styles& changed); // to all components that one of them concerns
    std::vector<AsciiString> FindUsed(DefaultId style, const Styles& changed);

    AsciiString folder;
    Styles styles; // nothing for a name that has no file
    Styles overrides;
    AsciiString overrideFile;
    std::optional<AsciiString> requestedFile;
    bool hasOverrideFileChanged = false;
};
}
