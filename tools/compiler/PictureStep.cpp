/*
 * Turns SVG drawings into textures in three ways, chosen by folder: single pictures, atlases made
 * of a whole folder, and backgrounds with a mesh. All three begin with Draw, which parses, checks
 * and rasterises a drawing and reports its errors itself, so callers just skip a null. The atlas
 * step sorts its frames and tries growing pages until Pack accepts one. The background step scans
 * the alpha of the finished image to find out which rectangles are solid, translucent or empty.
 */
#include "engine/core/BinaryWriter.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/TextureWriter.h"
#include "engine/render/VectorImage.h"
#include "engine/render/svg/SvgParser.h"
#include "tools/compiler/DrawingCheck.h"
#include "tools/compiler/ReducedPictures.h"
#include "tools/compiler/Step.h"
#include "tools/compiler/XmlStep.h"

#include <tinyxml.h>

#include <algorithm>
#include <cmath>

namespace Tavrel::ContentCompiler
{
namespace
{
// Drawings are measured in units of the interface. On the finest phone a unit has 3.9 pixels.
constexpr float PixelsPerUnit = 4;
constexpr int LargestPage = 2048;
constexpr uint32_t AtlasPadding = 6; // on each side, so that small levels don't mix neighbours

constexpr std::string_view AtlasPrefix = "atlas_";
constexpr std::string_view BackgroundFolder = "backgrounds/";

std::string GetName(const std::string& path) { return std::filesystem::path(path).stem().string(); }
std::string GetFolder(const std::string& path) { return std::filesystem::path(path).parent_path().generic_string(); }

// Only the folder directly around the drawing counts: "art/atlas_sky/sun.svg" is in an atlas,
// "art/atlas_sky/old/sun.svg" is not.
bool IsInAtlas(const std::string& path) { return GetName(GetFolder(path)).starts_with(AtlasPrefix); }

bool IsDrawing(const std::string& path, std::string_view folder)
{
    return path.ends_with(".svg") && path.starts_with(folder);
}

bool IsPicture(const std::string& path) { return IsDrawing(path, "art/") || IsDrawing(path, "textures/"); }

uint32_t GetPixels(const TiXmlElement& root, const char* attribute, float units)
{
    double shown = units;
    // The query leaves the number alone if the attribute is missing, so the size of the view box
    // stays as the default. A width of 10.1 units becomes 40.4 pixels and is rounded up to 41. The
    // limits keep the result from being zero.
    root.QueryDoubleAttribute(attribute, &shown);
    return uint32_t(std::clamp(std::ceil(shown * PixelsPerUnit), 1.0, 65535.0));
}

// The drawing as red, green, blue and alpha, in the size of its width and height attributes, else of its view box. Null
// after an error.
std::unique_ptr<TextureImage> Draw(Job& job, const std::string& path)
{
    TiXmlDocument xml;
    if (!ReadXml(job, path, xml))
        return nullptr;
    std::unique_ptr<SvgDocument> document = ParseSvgDocument(*xml.RootElement());
    // Without a view box the drawing would be stretched, as it then ends with its outermost shape.
    if (!document || document->GetBounds().IsEmpty() || !xml.RootElement()->Attribute("viewBox"))
    {
        job.Error(path, 0, "no SVG drawing with a view box");
        return nullptr;
    }
    CheckDrawing(job, path, *xml.RootElement());
    const auto drawing = MakeSmart<VectorImage>(std::move(document));
    const uint32_t width = GetPixels(*xml.RootElement(), "width", drawing->GetBounds().Width());
    const uint32_t height = GetPixels(*xml.RootElement(), "height", drawing->GetBounds().Height());
    const std::unique_ptr<TextureImage> bitmap = drawing->Rasterise({.width = width, .height = height});
    if (!bitmap)
    {
        job.Error(path, 0, "the drawing is too large");
        return nullptr;
    }
    // GetCover and the atlas rely on four bytes per pixel with alpha last, whatever format the
    // rasteriser gave.
    return ConvertTextureImage(*bitmap, PixelFormatRgba8);
}

// A drawing outside of atlases. The game also gets the SVG, because screens can draw it at the size they need.

void CompilePicture(Job& job)
{
    if (const std::unique_ptr<TextureImage> image = Draw(job, job.GetSource()))
    {
        WriteWithReduced(job, WithExtension(job.GetSource(), ".tex"), *image);
        job.Write(job.GetSource(), job.Read(job.GetSource()));
    }
}

// A folder that becomes an atlas

struct Frame
{
    std::string name;
    std::unique_ptr<TextureImage> image;
};

// Null if larger pages would need fewer of them
SmartPtr<TextureAtlas> Pack(const std::vector<Frame>& frames, int width, int height)
{
    auto atlas = MakeSmart<TextureAtlas>(uint32_t(width), uint32_t(height), AtlasPadding, TextureAtlas::Format::Rgba8);
    for (const Frame& frame : frames)
    {
        const TextureDescriptor& size = frame.image->descriptor;
        // The frame is entered with the extension .tex, though its source is an .svg, because
        // records name pictures that way.
        const AtlasKey key = AtlasKey::FromName((frame.name + ".tex").c_str());
        if (!atlas->AddImage(frame.image->GetImage(0, 0), size.width, size.height, key))
            return nullptr;
    }
    // Several pages are only accepted at the greatest height. At any smaller size a second page
    // means that the caller should try a larger one.
    return atlas->GetPageCount() == 1 || height == LargestPage ? atlas : nullptr;
}

void CompileAtlas(Job& job)
{
    std::vector<Frame> frames;
    // A drawing that fails has reported its error in Draw and is left out here, so the others are
    // still checked in the same run.
    for (const std::string& source : job.GetSources())
        if (std::unique_ptr<TextureImage> image = Draw(job, source))
            frames.push_back({GetName(source), std::move(image)});
    // The highest first, which wastes the least space
    std::stable_sort(frames.begin(), frames.end(),
                     [](const Frame& a, const Frame& b)
                     { return a.image->descriptor.height > b.image->descriptor.height; });

    SmartPtr<TextureAtlas> atlas;
    // Tries 256x256, 512x256, 512x512, 1024x512 and so on up to 2048x2048, always the square first
    // and then twice its width. The first size that Pack accepts ends both loops, so the pages
    // stay as small as possible.
    for (int height = 256; !atlas && height <= LargestPage; height *= 2)
        for (int width = height; !atlas && width <= std::min(2 * height, LargestPage); width *= 2)
            atlas = Pack(frames, width, height);
    if (!atlas)
        return job.Error(job.GetGroup(), 0, "a drawing is larger than a page of the atlas");

    std::vector<AsciiString> pages;
    for (size_t i = 0; i < atlas->GetPageCount(); ++i)
    {
        const std::string page = job.GetGroup() + "_" + std::to_string(i) + ".tex";
        WriteWithReduced(job, page, *atlas->CopyPage(i));
        // The atlas lists its pages without a folder, as they are written next to it:
        // "art/atlas_sky_0.tex" is entered as "atlas_sky_0.tex".
        pages.push_back(std::filesystem::path(page).filename().c_str());
    }
    job.Write(job.GetGroup() + ".atlas", atlas->Save(pages));
}

// A layer of scenery: its texture, and a mesh of its solid and its translucent parts

enum class Cover : uint8_t
{
    None,
    Partial,
    Full
};

// Rectangles as corners and triangles. Each rectangle adds four corners and two triangles that
// share a diagonal, so the second one gets the indices 4, 5, 6 and 4, 6, 7.
struct CoverMesh
{
    void AddRectangle(int left, int top, int right, int bottom)
    {
        const auto first = uint16_t(corners.size());
        corners.insert(corners.end(), {{left, top}, {right, top}, {right, bottom}, {left, bottom}});
        for (const int corner : {0, 1, 2, 0, 2, 3})
            indices.push_back(uint16_t(first + corner));
    }
    void WriteTo(BinaryWriter& writer) const
    {
        // Each count goes before its array, so that a reader knows how much follows. The arrays
        // are written as they lie in memory, which makes the layout of Vector2i a part of the file
        // format.
        writer.WriteS32(int32_t(corners.size()));
        writer.WriteBytes(std::as_bytes(std::span(corners)));
        writer.WriteS32(int32_t(indices.size()));
        writer.WriteBytes(std::as_bytes(std::span(indices)));
    }

    std::vector<Vector2i> corners;
    std::vector<uint16_t> indices;
};

constexpr int CellSize = 40; // in pixels

// Looks at the alpha of each pixel from left and top up to, but not including, right and bottom.
// Full needs 255 everywhere and None needs 0 everywhere; a single 254 among solid pixels already
// makes the cell Partial. The image must have four bytes per pixel.
Cover GetCover(const TextureImage& image, int left, int top, int right, int bottom)
{
    const std::span<const std::byte> pixels = image.GetImage(0, 0);
    bool hasClear = false;
    bool hasSolid = false;
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
        {
            const auto alpha = uint8_t(pixels[(size_t(y) * image.descriptor.width + size_t(x)) * 4 + 3]);
            hasClear |= alpha < 255;
            hasSolid |= alpha > 0;
        }
    return !hasSolid ? Cover::None : hasClear ? Cover::Partial : Cover::Full;
}

FileBytes MakeMesh(const TextureImage& image)
{
    const int width = image.descriptor.width;
    const int height = image.descriptor.height;
    CoverMesh solid;
    CoverMesh translucent;
    for (int top = 0; top < height; top += CellSize)
    {
        const int bottom = std::min(top + CellSize, height);
        int start = 0;
        Cover run = Cover::None;
        // The loop goes one cell beyond the right edge, where the cover counts as None, so that
        // the last run is closed too. In an image 100 wide with the cells Full, Full and Partial,
        // the change at 80 adds a solid rectangle from 0 to 80, and the extra turn at 120 adds a
        // translucent one from 80 to 100. Runs aren't joined across rows.
        for (int left = 0;; left += CellSize) // joins neighbours of the same kind
        {
            const Cover cover =
                left < width ? GetCover(image, left, top, std::min(left + CellSize, width), bottom) : Cover::None;
            if (cover != run || left >= width)
            {
                if (run != Cover::None)
                    (run == Cover::Full ? solid : translucent).AddRectangle(start, top, std::min(left, width), bottom);
                start = left;
                run = cover;
            }
            if (left >= width)
                break;
        }
    }
    BinaryWriter writer;
    // The order is the file format: width, height, the solid mesh, then the translucent one.
    writer.WriteS32(width);
    writer.WriteS32(height);
    solid.WriteTo(writer);
    translucent.WriteTo(writer);
    return writer.TakeBytes();
}

void CompileBackground(Job& job)
{
    const std::unique_ptr<TextureImage> image = Draw(job, job.GetSource());
    if (!image)
        return;
    // Texture and mesh come from the same image, so the corners of the mesh are pixels of this
    // texture.
    job.Write(WithExtension(job.GetSource(), ".etc"), TextureWriter::WriteCompactFormat(*image));
    job.Write(WithExtension(job.GetSource(), ".msh"), MakeMesh(*image));
}

// This step and the next share the same drawings and differ only in IsInAtlas, so none of them is
// compiled twice.
const RegisterStep pictures({.name = "pictures",
                             .version = 3,
                             .groupOf = [](const std::string& path)
                             { return IsPicture(path) && !IsInAtlas(path) ? path : std::string(); },
                             .compile = CompilePicture});
// All drawings of a folder return the same group and so end up in one job. CompileAtlas also
// builds the paths of its output from this name.
const RegisterStep atlases({.name = "atlases",
                            .version = 3,
                            .groupOf = [](const std::string& path)
                            { return IsPicture(path) && IsInAtlas(path) ? GetFolder(path) : std::string(); },
                            .compile = CompileAtlas});
const RegisterStep backgrounds({.name = "backgrounds",
                                .version = 2,
                                .groupOf = [](const std::string& path)
                                { return IsDrawing(path, BackgroundFolder) ? path : std::string(); },
                                .compile = CompileBackground});
}
}
