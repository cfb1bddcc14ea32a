/*
 * Draws named parts of SVG drawings into bitmaps, packs them onto one texture page and writes that
 * page with an atlas of where each part is. DrawAll reads the drawings and makes a Picture for
 * each name with Draw and Trim; MakePage then places the pictures. The atlas entry travels inside
 * its Picture: Draw sets offset and scale, Trim corrects the offset, and MakePage adds position
 * and size. Mistakes in the sources are gathered as job errors, so that one run shows many of
 * them, and CompileParts writes nothing if there are any.
 */
#include "tools/compiler/DrawnParts.h"

#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureWriter.h"
#include "engine/render/svg/AggVectorRenderer.h"
#include "engine/render/svg/SvgParser.h"
#include "tools/compiler/DrawingCheck.h"
#include "tools/compiler/XmlStep.h"

#include <tinyxml.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Tavrel::ContentCompiler
{
namespace
{
using Formats::Atlas;

constexpr uint32_t PageWidth = 1024;
constexpr uint32_t SmallestPage = 64;
constexpr uint32_t LargestPage = 2048;
constexpr uint32_t Gap = 1; // pixels around each part, so that filtering doesn't mix neighbours
constexpr size_t PixelSize = 4;

// The pixels are red, green, blue, alpha, premultiplied.
struct Picture
{
    Atlas::Part part;
    int width = 0;
    int height = 0;
    std::vector<std::byte> pixels;

    std::byte* At(int x, int y) { return pixels.data() + (size_t(y) * size_t(width) + size_t(x)) * PixelSize; }
};

Picture Draw(const SvgNode& node, const std::string& name, const DrawnParts& parts)
{
    constexpr float Room = 32; // for outlines and thick lines, which the bounds don't include
    // The style only points to its stroke, so both paints have to outlive the drawing.
    static const SvgPaint Ink = {SvgPaint::Kind::Colour, {0xFF221C3D}, {}, nullptr};
    static const SvgPaint NoLine;
    const Rectangle bounds = node.GetTransformedBounds();
    const float scale = parts.pixelsPerUnit;
    const float left = std::floor(bounds.left - Room), top = std::floor(bounds.top - Room);

    Picture picture;
    picture.part = {name, 0, 0, 0, 0, 0, left, top, scale};
    // With bounds from -10.5 to 20 and 2 pixels per unit, left is floor(-42.5) = -43 and the width
    // is (20 + 32 + 43) * 2 = 190.
    picture.width = int(std::ceil((bounds.right + Room - left) * scale));
    picture.height = int(std::ceil((bounds.bottom + Room - top) * scale));
    picture.pixels.resize(size_t(picture.width) * size_t(picture.height) * PixelSize);
    AggVectorRenderer renderer(picture.pixels, picture.width, picture.height);
    SvgRenderStyle style;
    style.stroke = parts.outline > 0 ? &Ink : &NoLine;
    style.strokeWidth = parts.outline;
    style.lineCap = LineCap::Round;
    style.lineJoin = LineJoin::Round;
    // Moves left,top to pixel 0,0. With left at -43 and a scale of 2, the pivot at x = 0 lands on
    // pixel 86.
    style.transform = {scale, 0, 0, scale, -left * scale, -top * scale};
    node.Draw(style, renderer);
    for (size_t i = 0; i < picture.pixels.size(); i += PixelSize) // the renderer writes blue first
        std::swap(picture.pixels[i], picture.pixels[i + 2]);
    return picture;
}

// Removes the empty rows and columns around a part, except for one at each side. Without it the outline looks jagged
// when the part is rotated.
Picture Trim(Picture picture)
{
    constexpr int Edge = 2;
    // The box starts inside out, so the first visible pixel sets all four sides. right and bottom
    // are one past the last visible pixel.
    int left = picture.width, top = picture.height, right = 0, bottom = 0;
    for (int y = 0; y < picture.height; ++y)
    {
        for (int x = 0; x < picture.width; ++x)
        {
            if (picture.At(x, y)[3] == std::byte(0))
                continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    }
    // Up to two empty pixels stay at each side, fewer where the picture ends. Visible columns 40
    // to 59 give 38 and 62, so a width of 24.
    left = std::max(left - Edge, 0);
    top = std::max(top - Edge, 0);
    right = std::min(right + Edge, picture.width);
    bottom = std::min(bottom + Edge, picture.height);

    Picture trimmed;
    trimmed.part = picture.part;
    // The offset is in units of the drawing, not in pixels: 38 columns cut off at 2 pixels per
    // unit move it by 19. Without this the part would shift against its pivot.
    trimmed.part.left += float(left) / picture.part.pixelsPerUnit;
    trimmed.part.top += float(top) / picture.part.pixelsPerUnit;
    // If no pixel is visible, the box is still inside out, and max keeps the size from becoming
    // negative.
    trimmed.width = std::max(right - left, 0);
    trimmed.height = std::max(bottom - top, 0);
    trimmed.pixels.resize(size_t(trimmed.width) * size_t(trimmed.height) * PixelSize);
    for (int y = 0; y < trimmed.height; ++y)
        std::memcpy(trimmed.At(0, y), picture.At(left, top + y), size_t(trimmed.width) * PixelSize);
    return trimmed;
}

std::vector<std::unique_ptr<SvgDocument>> ReadDrawings(Job& job, const DrawnParts& parts)
{
    std::vector<std::unique_ptr<SvgDocument>> documents;
    for (const std::string& path : parts.drawings)
    {
        if (!job.Exists(path))
        {
            job.Error(job.GetSource(), 0, "there is no " + path);
            continue;
        }
        TiXmlDocument xml;
        if (!ReadXml(job, path, xml))
            continue;
        if (std::unique_ptr<SvgDocument> document = ParseSvgDocument(*xml.RootElement()))
            documents.push_back(std::move(document));
        else
            job.Error(path, 0, "it isn't an SVG drawing");
        // Runs even if the parser refused the drawing, so that both kinds of error show at once.
        CheckDrawing(job, path, *xml.RootElement());
    }
    return documents;
}

std::vector<Picture> DrawAll(Job& job, const DrawnParts& parts)
{
    const std::vector<std::unique_ptr<SvgDocument>> documents = ReadDrawings(job, parts);
    std::vector<Picture> pictures;
    for (const auto& [name, place] : parts.names)
    {
        const SvgNode* node = nullptr;
        // If several drawings have the name, the first one in the list wins.
        for (const auto& document : documents)
            if (!node)
                node = document->FindElement(std::string_view(name));
        if (node)
            pictures.push_back(Trim(Draw(*node, name, parts)));
        else if (documents.size() == parts.drawings.size()) // or it may be in one that can't be read
            job.Error(place.file, place.line, "no drawing has a part \"" + name + '"');
    }
    return pictures;
}

// Packs the parts onto the smallest page that holds them all. Returns nothing if there is none.
std::unique_ptr<TextureImage> MakePage(std::vector<Picture>& pictures, Atlas& atlas)
{
    // Tall parts go first, as is usual in packing. Parts of equal height keep the order of their
    // names, so the same input is packed in the same order.
    std::stable_sort(pictures.begin(), pictures.end(),
                     [](const Picture& a, const Picture& b) { return a.height > b.height; });
    for (uint32_t height = SmallestPage; height <= LargestPage; height *= 2)
    {
        // The pages tried are, width by height, 128x64, 256x128, 512x256, 1024x512, 1024x1024 and
        // 1024x2048.
        const uint32_t width = std::min(height * 2, PageWidth);
        TextureAtlas packer(width, height, Gap, TextureAtlas::Format::Rgba8);
        for (size_t i = 0; i < pictures.size() && packer.GetPageCount() <= 1; ++i)
        {
            Picture& picture = pictures[i];
            const AtlasNode* node =
                packer.AddImage(picture.pixels, uint32_t(picture.width), uint32_t(picture.height), {i + 1, 0});
            if (!node)
                break;
            // The node has fractions of the page: a u0 of 0.25 on a page 512 wide is pixel 128.
            picture.part.x = node->u0 * float(width);
            picture.part.y = node->v0 * float(height);
            picture.part.width = float(picture.width);
            picture.part.height = float(picture.height);
            atlas.parts.push_back(picture.part);
        }
        // The page count is tested again because the last picture may have opened a second page
        // after the loop's own test.
        if (atlas.parts.size() == pictures.size() && packer.GetPageCount() == 1)
            return packer.CopyPage(0);
        // The next size starts over, so positions from this try must go.
        atlas.parts.clear();
    }
    return nullptr;
}
}

std::optional<Atlas> CompileParts(Job& job, const std::string& path, const DrawnParts& parts)
{
    std::vector<Picture> pictures = DrawAll(job, parts);
    // Errors that the job had before this call stop it too.
    if (job.HasErrors())
        return std::nullopt;
    Atlas atlas;
    const std::unique_ptr<TextureImage> page = MakePage(pictures, atlas);
    if (!page)
    {
        job.Error(job.GetSource(), 0, "the parts don't fit on one page; lower the resolution");
        return std::nullopt;
    }
    // The atlas names its page without the folder: for "ui/cat" that is "cat.tex".
    const std::string image = std::filesystem::path(path).filename().string() + ".tex";
    atlas.pages.push_back({image, page->descriptor.width, page->descriptor.height, nullptr});
    job.Write(path + ".atlas", atlas.Write());
    job.Write(path + ".tex", TextureWriter::WriteCompactFormat(*page));
    return atlas;
}
}
