#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Formats
{

// The drawn parts of a figure, or the pictures of particles: their places on the pages and around their pivots. The
// file is text:
//
//     page hero.tex 1024 512
//     part head  2 2 210 168  -60.5 -94.5  1.6
//     end
//
// A part's numbers are its rectangle on the page in pixels, the position of its top left corner in drawing units (with
// the pivot at 0,0 and y pointing down), and its pixels per unit. Pages have premultiplied colours.
class Atlas
{
public:
    struct Page
    {
        std::string image;
        int width = 1;
        int height = 1;
        void* texture = nullptr; // for the code that loads the images; the atlas doesn't use it
    };
    struct Part
    {
        std::string name;
        int page = 0;
        float x = 0, y = 0, width = 0, height = 0;
        float left = 0, top = 0;
        float pixelsPerUnit = 1;
    };

    // Returns nothing if the text is invalid; `error` then says why.
    static std::optional<Atlas> Read(std::string_view text, std::string& error);
    std::string Write() const;

    int Find(std::string_view part) const; // -1 if there is none

    std::vector<Page> pages;
    std::vector<Part> parts;
};

}
