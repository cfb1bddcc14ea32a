/*
 * Parses the bytes of a compiled screen into a tree of component descriptions. One object serves
 * one file, since the position in the bytes, the version, the name lists and the SKUs are members
 * that the private steps share. Component records refer to names and SKUs by index, so those lists
 * have to be read before the first component.
 */
#pragma once

#include "engine/core/BinaryReader.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"
#include "engine/ui/files/ScreenFileFormat.h"

namespace Tavrel
{
// Reads compiled screens.
class ScreenFileReader
{
public:
    static bool IsScreenFile(std::span<const std::byte> bytes);

    explicit ScreenFileReader(std::span<const std::byte> bytes) : reader(bytes) {}

    // Fills the screen's root. Returns false if the file is damaged; the components before the damage are kept.
    bool Read(ComponentInstantiationDefinition& root);

private:
    using Description = ComponentInstantiationDefinition;

    bool ReadHeader(Description& root);
    bool ReadNames(Description& root);
    template <typename Id>
    void ReadNameList();
    bool ReadComponent(Description& description, int32_t& parent);
    // Takes ownership of the components. The file stores the tree as a flat run of records, each
    // with its parent's number, and -1 stands for the root's missing parent.
    void LinkComponents(std::vector<std::unique_ptr<Description>> components, const std::vector<int32_t>& parents,
                        Description& root);

    bool ReadProperties(LoadedPropertyMap& properties);
    template <typename T>
    void ReadPropertySection(LoadedPropertyMap& properties);
    void ReadEvents(Description& description);
    std::vector<VelloUI::EventCommand> ReadCommands(EventCommandId& event);
    void ReadStates(Description& description);
    void ReadDataBindings(Description& description);

    void ReadAnimations(Description& description);
    SmartPtr<UIAnimation> ReadAnimation(AnimationId name, const SkuDefinition*& sku);
    template <typename T>
    void ReadTracks(UIAnimation& animation);
    void ReadEventTrack(UIAnimation& animation);
    bool ReadKeyHead(uint32_t& time, int& interpolation, bool& isGhost);

    template <typename T>
    T ReadValue();
    AsciiString ReadText(); // for texts that are stored in place
    template <typename Id>
    Id ReadName();
    AsciiString FindName(uint32_t table, uint32_t index);
    const SkuDefinition* ReadSku();

    BinaryReader reader;
    uint32_t version = 0;
    // An index in a record is a position in one of these lists, so their order must stay as in the
    // file.
    ScreenFileFormat::Names names;
    std::vector<const SkuDefinition*> skus; // null for SKUs that the project doesn't have
};
}
