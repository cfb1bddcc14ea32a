#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Formats
{

// The drawn parts of a figure, or the pictures of particles: where each lies on its page, and where it stands around
// its pivot. Its file is text:
//
//     page hero.tex 1024 512
//     part head  2 2 210 168  -60.5 -94.5  1.6
//     end
//
// A part's numbers are its rectangle on the page in pixels, the place of its upper left corner in units of the drawing,
// pivot at 0,0 and y down, and its pixels a unit. Pages hold premultiplied colours.
class Atlas
{
public:
    struct Page
    {
        std::string image;
        int width = 1;
        int height = 1;
        void* texture = nullptr; // for whoever loads the images; the atlas never looks at it
    };
    struct Part
    {
        std::string name;
        int page = 0;
        float x = 0, y = 0, width = 0, height = 0;
        float left = 0, top = 0;
        float pixelsPerUnit = 1;
    };

    // Nothing, and the reason in `error`, when the text is no whole atlas.
    static std::optional<Atlas> Read(std::string_view text, std::string& error);
    std::string Write() const;

    int Find(std::string_view part) const; // -1 when there is none

    std::vector<Page> pages;
    std::vector<Part> parts;
};

}
