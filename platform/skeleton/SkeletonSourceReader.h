#pragma once

#include "platform/formats/TextReader.h"
#include "platform/skeleton/SkeletonSource.h"

namespace Skeletal
{

using Formats::TextReader;

// Reads the text of a SkeletonSource section by section.
class SkeletonSourceReader
{
public:
    explicit SkeletonSourceReader(std::string_view text) : reader(text) {}

    std::optional<SkeletonSource> Read(std::string& error);

private:
    // A key as written: its values relative to the setup pose, and how the curve passes through it
    struct Key
    {
        enum class Pace
        {
            Smooth,
            Linear, // straight to the next key
            Hold,   // stays until the next key
            Fast    // arrives and leaves at full speed, like a bouncing ball
        };

        float time = 0;
        std::vector<float> values;
        Pace pace = Pace::Smooth;
    };
    struct Section
    {
        std::string_view name;
        void (SkeletonSourceReader::*readHead)();
        void (SkeletonSourceReader::*readLine)();
    };
    static const Section Sections[];

    void ReadDrawing();
    void ReadOutline() { source.outline = reader.Number(); }
    void ReadResolution() { source.pixelsPerUnit = reader.Number(); }
    void ReadScale() { source.scale = reader.Number(); }
    void ReadNothing() {}
    void ReadBone();
    void ReadSlot();
    void ReadSkin();
    void ReadAttachment();
    void ReadAnimation();
    void ReadAnimationLine();
    void Finish();

    void ReadPlacement(BonePose& place);
    void ReadPolygon(Attachment& polygon);
    void ReadBones(std::vector<int>& bones);
    void ReadLooks(int slot);
    void ReadDrawOrder();
    void ReadEvent();
    void ReadCurves(Curves::Channel channel, const std::vector<int>& targets);
    std::vector<Key> ReadKeys(Curves::Channel channel);
    Curves MakeCurves(Curves::Channel channel, std::vector<Key> keys, float delay) const;
    void PlaceKeys(std::vector<Key>& keys, Curves::Channel channel, float delay) const;
    void CloseLoop(std::vector<Key>& keys) const;
    static Cubic MakeSpan(const std::vector<Key>& keys, size_t key, size_t part);
    static float GetSlope(const std::vector<Key>& keys, size_t key, size_t part);
    static float GetPassingSpeed(const std::vector<Key>& keys, size_t key, size_t part);
    float ReadKeyTime();
    int Find(int index, std::string_view kind, std::string_view name);

    TextReader reader;
    SkeletonSource source;
    const Section* section = nullptr;
    bool loops = false;                  // the animation being read
    std::vector<std::string> firstLooks; // for each slot
};

}
