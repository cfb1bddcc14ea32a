/*
 * Declares the writer that turns a component tree into a compiled screen. Write is the only way
 * in: it creates a writer for a single screen, has the component methods fill the records and the
 * lists, and then copies both into the final file. The members below are thus shared by all steps
 * and are complete only after the last component.
 */
#pragma once

#include "engine/core/BinaryWriter.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"
#include "engine/ui/files/ScreenFileFormat.h"

namespace Tavrel
{
// Writes compiled screens for ScreenFileReader.
class ScreenFileWriter
{
public:
    static FileBytes Write(const ComponentInstantiationDefinition& screen,
                           uint32_t byteOrder = BinaryReader::NativeOrder);

private:
    explicit ScreenFileWriter(uint32_t byteOrder) : records(byteOrder) {}

    using Description = ComponentInstantiationDefinition;

    void WriteComponents(const Description& description, int32_t parent);
    // This and the other const methods write to the given file; the rest append to the records.
    void WriteHead(BinaryWriter& file, const Description& screen) const;
    void WriteNames(BinaryWriter& file, const Description& screen) const;
    template <typename Id>
    void WriteNameList(BinaryWriter& file) const;

    void WriteProperties(const LoadedPropertyMap& properties);
    template <typename T>
    void WritePropertySection(const LoadedPropertyMap& properties);
    void WriteEvents(const Description& description);
    void WriteCommands(EventCommandId event, const std::vector<VelloUI::EventCommand>& commands);
    void WriteStates(const Description& description);
    void WriteDataBindings(const Description& description);

    void WriteAnimations(const Description& description);
    void WriteAnimation(const LoadedAnimation::Variant& variant);
    template <typename T>
    void WriteTracks(const UIAnimation& animation);
    void WriteEventTrack(const UIAnimation& animation);
    void WriteKeyHead(uint32_t time, int interpolation, bool isGhost);

    template <typename T>
    void WriteValue(const T& value);
    template <typename Id>
    void WriteName(Id name);
    void WriteSku(const SkuDefinition* sku);

    BinaryWriter records;
    // Also the number that the next component gets.
    uint32_t componentCount = 0;
    ScreenFileFormat::Names names;
    // Records already contain positions in this list, so entries may only be appended, never
    // sorted or removed.
    std::vector<const SkuDefinition*> skus;
};
}
