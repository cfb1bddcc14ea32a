#include "game/gameplay/background/BackgroundPicture.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/render/IRenderer.h"
#include "engine/render/TextureLibrary.h"
#include "game/gameplay/skeleton/SpineInstance.h"

#include <array>

namespace Tavrel
{
namespace
{
constexpr float Repeats = 81; // of a picture that repeats; odd, so that one lies in the middle

const VertexLayout& GetLayout()
{
    static const VertexLayout layout = {{0, 2, VertexAttribute::Float, 0}};
    return layout;
}

struct PictureShader
{
    SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("background_render");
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
    if (texture)
        LoadMesh(name + ".msh");
    else
        LogOnce("{0}.etc: there is no such picture of the scenery", name);
}

void BackgroundPicture::LoadMesh(const AsciiString& file)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(file);
    BinaryReader reader(bytes ? std::span<const std::byte>(*bytes) : std::span<const std::byte>());
    const float width = float(reader.ReadS32());
    const float height = float(reader.ReadS32());
    if (width <= 0 || height <= 0)
        reader.Fail();
    solid = ReadPart(reader, width, height);
    clear = ReadPart(reader, width, height);
    if (!reader.HasFailed())
        return;
    solid = clear = {};
    LogOnce("{0}: this mesh is missing or damaged, and its picture isn't drawn", file);
}

BackgroundPicture::Part BackgroundPicture::ReadPart(BinaryReader& reader, float width, float height)
{
    std::vector<Vector2> vertices(reader.ReadCount(8));
    for (Vector2& vertex : vertices)
    {
        const float x = float(reader.ReadS32());
        vertex = {x / width, 1 - float(reader.ReadS32()) / height};
    }
    std::vector<uint16_t> indices(reader.ReadCount(2));
    for (uint16_t& index : indices)
        if ((index = reader.ReadU16()) >= vertices.size())
            reader.Fail();
    if (reader.HasFailed())
        return {};
    return {CreateStaticBuffer(std::as_bytes(std::span(vertices))),
            CreateStaticBuffer(std::as_bytes(std::span(indices))), uint32_t(indices.size())};
}

// One that isn't there leaves a square gap: pieces without any width would pile up.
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
    const Vector2 scale = {2 * view.screenSize.y / (view.height * view.screenSize.x), 2 / view.height};
    const Vector2 centre = {((place.left + place.right) / 2 - view.camera.x) * scale.x,
                            (view.camera.y - place.middle) * scale.y};
    const std::array<Vector4, 6> values = {
        {{(place.right - place.left) * scale.x, 0, 0, place.height * repeats * scale.y},
         {repeats, repeats, repeats, repeats},
         {centre.x, centre.y, 0, 0},
         {1, 1, 1, 1},
         {depth, view.screenSize.y / view.screenSize.x, 0, 0},
         {0, 0, 0, 0}}};
    texture->Bind(0);
    SetCurrentShader(*drawing.shader);
    SetShaderUniform(*drawing.values, values);
    if (place.isRepeated)
        DrawPart({drawing.quad, drawing.quadIndices, 6}, true);
    else
    {
        DrawPart(solid, false);
        DrawPart(clear, true);
    }
    Texture2D::Unbind(0);
}

void BackgroundPicture::DrawPart(const Part& part, bool isBlended)
{
    if (part.indexCount == 0)
        return;
    IRenderer& renderer = GetRenderer();
    renderer.SetBlendEnable(isBlended);
    renderer.SetBlendFuncSeparate(BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha, BlendFactor::SourceAlpha,
                                  BlendFactor::One);
    BindStaticVertices(part.vertices, GetLayout());
    SetStaticIndices(part.indices);
    DrawIndexedTriangles(part.indexCount);
}

const BackgroundPicture& BackgroundPictures::Get(const AsciiString& name)
{
    std::unique_ptr<BackgroundPicture>& picture = pictures[name];
    if (!picture)
        picture = std::make_unique<BackgroundPicture>(name);
    return *picture;
}
}
