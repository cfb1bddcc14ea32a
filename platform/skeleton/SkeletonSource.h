#pragma once

#include "platform/skeleton/SkeletonData.h"

namespace Skeletal
{

// A skeleton as people write it; see content/skeletons/README.md. Lengths are in units of the drawing, y points down,
// angles are in degrees clockwise, as drawing programs show them. Animations are relative to the setup pose.
class SkeletonSource
{
public:
    // Returns nothing if the text has errors; `error` contains the line and the reason.
    static std::optional<SkeletonSource> Read(std::string_view text, std::string& error);

    int GetLine(size_t attachment) const { return placements[attachment].line; } // of the text

    // Gives every region and mesh its vertices. False if the atlas lacks a part.
    bool FitTo(const Atlas& atlas, std::string& error);

    std::vector<std::string> drawings; // files with the parts, in the same folder
    float outline = 5;                 // width of the parts' outline
    float pixelsPerUnit = 1;           // resolution of the parts
    float scale = 1;                   // units of the skeleton in one unit of the drawing
    SkeletonData data;

private:
    friend class SkeletonSourceReader;

    // Where an attachment sits on its slot's bone, and which bones bend it
    struct Placement
    {
        BonePose place;
        std::vector<int> bones;
        int columns = 0, rows = 0;
        int slot = 0;
        int line = 0;
    };

    void BendMesh(Attachment& mesh, const Placement& placement) const;

    std::vector<Placement> placements; // for each attachment
};

}
