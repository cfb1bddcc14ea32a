#pragma once

#include "platform/skeleton/SkeletonData.h"

namespace Skeletal
{

// A skeleton as people write it. Lengths are in units of the drawing, y down, angles in degrees clockwise, as the
// drawing program shows them; everything that animations do is told from the setup pose. content/skeletons/README.md is
// the manual.
class SkeletonSource
{
public:
    // Nothing, and line and reason in `error`, when the text can't be understood.
    static std::optional<SkeletonSource> Read(std::string_view text, std::string& error);

    // Gives every region and mesh its vertices. False when the atlas lacks a part.
    bool FitTo(const Atlas& atlas, std::string& error);

    std::vector<std::string> drawings; // the files that hold the parts, beside this one
    float outline = 5;                 // width of the parts' outline
    float pixelsPerUnit = 1;           // in which the parts are drawn
    float scale = 1;                   // units of the skeleton for one of the drawing
    SkeletonData data;

private:
    friend class SkeletonSourceReader;

    // Where an attachment stands on its slot's bone, and which bones bend it.
    struct Placement
    {
        BonePose place;
        std::vector<int> bones;
        int columns = 0, rows = 0;
        int slot = 0;
    };

    void BendMesh(Attachment& mesh, const Placement& placement) const;

    std::vector<Placement> placements; // one for each attachment
};

}
