/*
 * Loads pictures of the scenery and draws them as meshes split into a solid and a translucent
 * part. Loading scales the mesh to the unit square and stores copies of it side by side in static
 * buffers, so that drawing a row of the same picture takes one call per part. Draw converts the
 * place from world to screen coordinates for the shader and then draws both parts, or a plain quad
 * for a repeated place. The cache loads a picture on first use and replaces it in place when a
 * file changes.
 */
#include "game/gameplay/background/BackgroundPicture.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/render/IRenderer.h"
#include "engine/render/TextureLibrary.h"
#include "game/gameplay/skeleton/SpineInstance.h"

#include <array>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float Repeats = 81;        // of the same picture; odd, so that one is in the middle
constexpr float MinSolidArea = 0.3f; // share of the picture; smaller areas are drawn with the translucent ones

struct Mesh
{
    std::vector<Vector2> vertices; // three per triangle, from (0, 0) at the lower left to (1, 1)
    std::vector<uint16_t> indices;
};

Mesh ReadMesh(BinaryReader& reader, float width, float height)
{
    Mesh mesh;
    // A vertex takes 8 bytes in the file, two 32-bit numbers, and an index takes 2.
    mesh.vertices.resize(reader.ReadCount(8));
    for (Vector2& vertex : mesh.vertices)
    {
        const float x = float(reader.ReadS32());
        // Pixels become shares of the picture, and y is turned over: in a picture of 512 x 256,
        // (128, 64) becomes (0.25, 0.75).
        vertex = {x / width, 1 - float(reader.ReadS32()) / height};
    }
    mesh.indices.resize(reader.ReadCount(2));
    // An index past the vertices fails the whole file, as GetArea and the drawing use indices
    // without checking them.
    for (uint16_t& index : mesh.indices)
        if ((index = reader.ReadU16()) >= mesh.vertices.size())
            reader.Fail();
    return mesh;
}

float GetArea(const Mesh& mesh)
{
    float area = 0;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
    {
        const Vector2 corner = mesh.vertices[mesh.indices[i]];
        const Vector2 a = mesh.vertices[mesh.indices[i + 1]] - corner;
        const Vector2 b = mesh.vertices[mesh.indices[i + 2]] - corner;
        area += std::abs(a.x * b.y - a.y * b.x) / 2;
    }
    return area;
}

void Append(Mesh& mesh, const Mesh& other, float x)
{
    // Taken before the vertices are added, since the copied indices must point at the copies:
    // behind 4 vertices, 0, 1, 2 become 4, 5, 6.
    const size_t first = mesh.vertices.size();
    for (const Vector2& vertex : other.vertices)
        mesh.vertices.push_back(vertex + Vector2{x, 0});
    for (const uint16_t index : other.indices)
        mesh.indices.push_back(uint16_t(first + index));
}

const VertexLayout& GetLayout()
{
    static const VertexLayout layout = {{0, 2, VertexAttribute::Float, 0}};
    return layout;
}

struct PictureShader
{
    SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("background_render");
    // Null without the shader as well, so Draw needs to test only this pointer. It is initialised
    // from the shader, which therefore has to be declared first.
    const Uniform* values = shader ? FindShaderUniform(*shader, "values") : nullptr;
    StaticBuffer quad;
    StaticBuffer quadIndices;

    PictureShader()
    {
        constexpr Vector2 Corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        constexpr uint16_t Triangles[] = {0, 1, 2, 0, 2, 3};
        quad = CreateStaticBuffer(std::as_bytes(std::span(Corners)));
        quadIndices = CreateStaticBuffer(std::as_bytes(std::span(Triangles)));
    }
};

const PictureShader& GetPictureShader()
{
    static auto& shader = *new PictureShader; // outlives every picture
    return shader;
}
}

BackgroundPicture::BackgroundPicture(const AsciiString& name)
    : texture(GetTextureLibrary().LoadTextureByPath(name + ".etc"))
{
    if (!texture)
    {
        // Without a texture the mesh isn't loaded either; Draw then does nothing, and GetWidth
        // returns the height.
        LogOnce("{0}.etc: there is no such picture of the scenery", name);
        return;
    }
    texture->SetWrap(TextureWrap::Repeat, TextureWrap::Clamp); // or else the lower edge shows at the upper one
    LoadMesh(name + ".msh");
}

void BackgroundPicture::LoadMesh(const AsciiString& file)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(file);
    // A file that can't be loaded is read as an empty one, so it ends in the same failure as a
    // damaged one.
    BinaryReader reader(bytes ? std::span<const std::byte>(*bytes) : std::span<const std::byte>());
    const float width = float(reader.ReadS32());
    const float height = float(reader.ReadS32());
    if (width <= 0 || height <= 0)
        reader.Fail();
    Mesh solidMesh = ReadMesh(reader, width, height);
    Mesh clearMesh = ReadMesh(reader, width, height);
    // Both meshes are counted together because the solid one may be merged into the other below,
    // and even then the indices of all copies must fit.
    if ((solidMesh.vertices.size() + clearMesh.vertices.size()) * MaxSideBySide > 0x10000) // indices have 16 bits
        reader.Fail();
    if (reader.HasFailed())
        return LogOnce("{0}: this mesh is missing or damaged, and its picture isn't drawn", file);
    // A solid area of 0.25, for example, moves to the translucent mesh. The solid mesh is left
    // empty, and DrawPart skips it.
    if (GetArea(solidMesh) < MinSolidArea)
        Append(clearMesh, std::exchange(solidMesh, {}), 0);
    const auto makePart = [](const Mesh& mesh) -> Part
    {
        Mesh row;
        for (int i = 0; i < MaxSideBySide; ++i)
            Append(row, mesh, float(i));
        // The buffers hold all copies but the count is that of a single one. DrawPart multiplies
        // it: with 6 indices, a row of 3 draws the first 18.
        return {CreateStaticBuffer(std::as_bytes(std::span(row.vertices))),
                CreateStaticBuffer(std::as_bytes(std::span(row.indices))), uint32_t(mesh.indices.size())};
    };
    solid = makePart(solidMesh);
    clear = makePart(clearMesh);
}

// Missing pictures leave a square gap; chunks without a width would pile up.
float BackgroundPicture::GetWidth(float height) const
{
    return texture && texture->GetHeight() > 0 ? float(texture->GetWidth()) * height / float(texture->GetHeight())
                                               : height;
}

void BackgroundPicture::Draw(const Place& place, const SpineView& view, float depth) const
{
    const PictureShader& drawing = GetPictureShader();
    if (!texture || !drawing.values)
        return;
    const float repeats = place.isRepeated ? Repeats : 1;
    // Maps the view to the range from -1 to 1. With a view height of 400 on a screen of 1600 x
    // 800, y is scaled by 0.005 and x by 0.0025, so 800 units fill the width.
    const Vector2 scale = {2 * view.screenSize.y / (view.height * view.screenSize.x), 2 / view.height};
    // The subtraction is reversed for y, so a place with a greater y comes out lower.
    const Vector2 centre = {((place.left + place.right) / 2 - view.camera.x) * scale.x,
                            (view.camera.y - place.middle) * scale.y};
    // The order is fixed by the shader's uniform. The seen edges are converted in the same way as
    // the centre's x, so that they can be compared with it.
    const std::array<Vector4, 6> values = {
        {{(place.right - place.left) * scale.x, 0, 0, place.height * repeats * scale.y},
         {repeats, repeats, repeats, repeats},
         {centre.x, centre.y, 0, 0},
         {1, 1, 1, 1},
         {depth, view.screenSize.y / view.screenSize.x, (place.seen.left - view.camera.x) * scale.x,
          (place.seen.right - view.camera.x) * scale.x},
         {0, 0, 0, 0}}};
    const float end = place.left + (place.right - place.left) * float(place.count);
    // A row of 3 from 0 with pictures 100 wide ends at 300; if only the part up to 250 is seen, it
    // is cut, and then the solid part is blended too.
    const bool isCut = place.seen.left > place.left || place.seen.right < end;
    texture->Bind(0);
    SetCurrentShader(*drawing.shader);
    SetShaderUniform(*drawing.values, values);
    if (place.isRepeated)
        DrawPart({drawing.quad, drawing.quadIndices, 6}, 1, true);
    else
    {
        DrawPart(solid, place.count, isCut);
        DrawPart(clear, place.count, true);
    }
    Texture2D::Unbind(0);
}

void BackgroundPicture::DrawPart(const Part& part, int count, bool isBlended)
{
    if (part.indexCount == 0)
        return;
    IRenderer& renderer = GetRenderer();
    renderer.SetBlendEnable(isBlended);
    // These factors for the colour expect it to be multiplied by its alpha already.
    renderer.SetBlendFuncSeparate(BlendFactor::One, BlendFactor::OneMinusSourceAlpha, BlendFactor::SourceAlpha,
                                  BlendFactor::One);
    BindStaticVertices(part.vertices, GetLayout());
    SetStaticIndices(part.indices);
    // The copies lie one after the other, so this draws the first ones of the row. The count must
    // not exceed MaxSideBySide, or it would read past the buffer.
    DrawIndexedTriangles(part.indexCount * uint32_t(count));
}

const BackgroundPicture& BackgroundPictures::Get(const AsciiString& name)
{
    // A picture that failed to load stays in the map as well, so it isn't loaded again on each
    // request.
    std::unique_ptr<BackgroundPicture>& picture = pictures[name];
    if (!picture)
        picture = std::make_unique<BackgroundPicture>(name);
    return *picture;
}

void BackgroundPictures::OnFileChanged(const AsciiString& path)
{
    // A change to either file reloads both. Assigning to the existing object keeps its address, to
    // which chunks hold pointers.
    for (const auto& [name, picture] : pictures)
        if (path.EqualsNoCase(name + ".etc") || path.EqualsNoCase(name + ".msh"))
            *picture = BackgroundPicture(name);
}
}
