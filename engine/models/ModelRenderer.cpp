/*
 * Collects the parts of a frame and draws them in an order that suits depth testing and blending.
 * Begin sets the camera, lights and time, Add queues parts with their depth, and End sorts, draws
 * and empties the queue. For each part, Draw finds the shader variant for its material, pass, skin
 * and lights, then sets the state, textures and uniforms. The queue holds pointers to geometry and
 * materials, so these must live until End. Variants are kept until the device changes.
 */
#include "engine/models/ModelRenderer.h"

#include "engine/core/FileSystem.h"
#include "engine/render/MetalRenderer.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/RenderState.h"
#include "engine/render/TextureLibrary.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
// The new colour counts zero and the existing one counts fully, so a draw changes nothing but the
// depth buffer.
constexpr BlendKey OnlyDepth = MakeBlendKey(BlendFactor::Zero, BlendFactor::One, BlendFactor::Zero, BlendFactor::One);

// Decides both the place in the drawing order and the blending. One reason is enough: a material
// with opacity 1 still counts if its texture has alpha.
bool LetsThrough(const MeshMaterial& material)
{
    return material.opacity < 1 || material.isTranslucent || material.hasTextureAlpha || material.hasVertexAlpha;
}

// Such a model fades as a whole: you can't see its far side through it.
bool FadesEvenly(const ModelRenderer::Part& part)
{
    // Alpha from a texture or from vertices varies over the surface, and writing depth first would
    // hide what lies behind the clear areas.
    return !part.skin.empty() && !part.material->hasTextureAlpha && !part.material->hasVertexAlpha;
}

bool IsMirrored(const Matrix44& matrix)
{
    // The triple product of the three axes is negative if an odd number of them is reversed: a
    // scale of (-1, 1, 1) gives -1, but (-1, -1, 1) gives 1.
    const float* m = matrix.m;
    return Vector3{m[0], m[1], m[2]}.Cross({m[4], m[5], m[6]}).Dot({m[8], m[9], m[10]}) < 0;
}

Vector4 Extend(Vector3 vector, float last) { return {vector.x, vector.y, vector.z, last}; }
}

// Camera

Matrix44 ModelCamera::LookAt(Vector3 eye, Vector3 target)
{
    // The camera looks along its negative z axis, so the third row points from the target to the
    // eye.
    const Vector3 back = (eye - target).Normalised();
    // This is the cross product of (0, 1, 0) and back, which keeps the camera level. For back =
    // (0, 0, 1) it gives (1, 0, 0), and up becomes (0, 1, 0). Eye and target have to differ in x
    // or z, as the vector is zero otherwise.
    const Vector3 right = Vector3{back.z, 0, -back.x}.Normalised();
    const Vector3 up = back.Cross(right);
    return {{right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, back.x, back.y, back.z, 0, eye.x, eye.y, eye.z, 1}};
}

Matrix44 ModelCamera::GetView() const
{
    // Inverts place by transposing its axes and projecting the eye onto them. This holds only for
    // perpendicular axes of length 1, like those from LookAt. With unturned axes and the eye at
    // (0, 0, 5), the origin gets z = -5.
    const float* m = place.m;
    const Vector3 eye = GetEye();
    const auto back = [&](int axis) { return -eye.Dot({m[4 * axis], m[4 * axis + 1], m[4 * axis + 2]}); };
    return {{m[0], m[4], m[8], 0, m[1], m[5], m[9], 0, m[2], m[6], m[10], 0, back(0), back(1), back(2), 1}};
}

Matrix44 ModelCamera::GetProjection() const
{
    // The angle is the vertical one, in radians; the width follows from the aspect. A right angle
    // gives a scale of about 1.
    const float scale = 1 / std::tan(fieldOfView / 2);
    // After the division by w, which is -z, the nearest plane has depth 0 and the farthest 1. The
    // shift is multiplied by z and so comes out of the division as a constant offset on the
    // screen.
    const float depth = farthest / (nearest - farthest);
    return {{scale / aspect, 0, 0, 0, 0, scale, 0, 0, -shift.x, -shift.y, depth, -1, 0, 0, depth * nearest, 0}};
}

ModelLights ModelLights::MakeOutdoor()
{
    // A missing file gives null, for which BindTextures uses the blank texture.
    const auto load = [](const char* path)
    { return FileSystem::GetInstance().Exists(path) ? GetTextureLibrary().LoadTextureByPath(path) : nullptr; };
    ModelLights lights;
    lights.shades = load("textures/skyworld/outdoorsky.tex");
    lights.shine = load("textures/skyworld/outdoorskyspecular.tex");
    return lights;
}

// Frame

void ModelRenderer::Begin(const ModelCamera& newCamera, const ModelLights& newLights, float seconds)
{
    camera = newCamera;
    lights = newLights;
    // Vectors are rows here, so the view applies first and the projection second.
    viewProjection = camera.GetView() * camera.GetProjection();
    time = seconds;
    items.clear();
}

void ModelRenderer::Add(const Part& part)
{
    // Parts with nothing to draw are dropped. Depth is measured along the view, not as the
    // distance from the eye: looking along -z from the origin, a centre at (3, 0, -10) has depth
    // 10. It uses the camera from Begin, which therefore has to be called first.
    if (part.geometry && part.material && part.indexCount > 0)
        items.push_back(
            {part, (part.centre - camera.GetEye()).Dot(camera.GetDirection()), LetsThrough(*part.material)});
}

void ModelRenderer::End(ModelPass pass)
{
    // Opaque parts go first, from near to far, so that hidden pixels fail the depth test early.
    // Translucent ones follow from far to near, because each blends with what is already there.
    // Opaque depths 9 and 5 with translucent 3 and 8 are drawn as 5, 9, 8, 3.
    std::sort(items.begin(), items.end(),
              [](const Item& a, const Item& b)
              {
                  if (a.isTranslucent != b.isTranslucent)
                      return b.isTranslucent;
                  return a.isTranslucent ? a.depth > b.depth : a.depth < b.depth;
              });
    for (const Item& item : items)
    {
        // Writing the depth first leaves only the nearest surface to pass the test in the colour
        // draw that follows.
        if (pass == ModelPass::Colour && item.isTranslucent && FadesEvenly(item.part))
            Draw(item.part, ModelPass::Depth, false);
        Draw(item.part, pass, item.isTranslucent);
    }
    items.clear();
}

const ModelRenderer::Variant& ModelRenderer::FindVariant(ModelVariantKey key)
{
    // Programs belong to a device, so those made for an earlier one are dropped.
    if (device.lock() != MetalRenderer::instance().device())
    {
        variants.clear();
        device = MetalRenderer::instance().device();
    }
    const auto [found, isNew] = variants.try_emplace(key);
    Variant& variant = found->second;
    // This also returns a variant without a program, so a program that couldn't be had isn't
    // requested again until the device changes.
    if (!isNew)
        return variant;
    variant.program = MetalShaderManager::GetInstance().GetProgram("model_render", MetalShaderManager::AnyProgram,
                                                                   GetVariantDefines(key));
    // The names have to be in the order of Value, which indexes the results.
    static constexpr std::array<std::string_view, ValueCount> Names = {
        "worldmatrix",    "viewprojection", "eye",           "diffuse", "ambient",
        "lightdirection", "specular",       "specularplace", "rim",     "scroll",
        "omniplaces",     "omnicolours",    "bonesx",        "bonesy",  "bonesz"};
    if (variant.program)
        std::transform(Names.begin(), Names.end(), variant.values.begin(),
                       [&](std::string_view name) { return variant.program->GetUniformBlock().Find(name); });
    return variant;
}

void ModelRenderer::Draw(const Part& part, ModelPass pass, bool isTranslucent)
{
    MetalRenderer& metal = MetalRenderer::instance();
    Gpu::RenderEncoder* encoder = metal.getCurrentRenderCommandEncoder();
    const bool hasEdges = pass == ModelPass::Wireframe;
    const StaticBuffer& indices = hasEdges ? part.geometry->GetEdges() : part.geometry->GetTriangles();
    const Variant& variant = FindVariant(GetVariantKey(
        {*part.material, pass, !part.skin.empty(), part.boneWeights, lights.omniCount, part.lightmap != nullptr}));
    if (!encoder || !variant.program || !indices)
        return;
    const BlendKey blend = pass == ModelPass::Depth ? OnlyDepth
                           : isTranslucent          ? BlendKeyOf(BlendMode::Alpha)
                                                    : OpaqueBlendKey;
    encoder->SetPipeline(metal.getRenderPipeline(&GetModelVertexLayout(), *variant.program, blend));
    // Translucent parts are tested against the depth but don't write it, so they don't hide each
    // other. LessEqual rather than Less lets the colour pass draw at the very depth that the depth
    // pass has written.
    SetDepthState(*encoder, true, !isTranslucent, Gpu::CompareFunction::LessEqual);
    // Mirroring reverses the winding of the triangles, so the side to cull changes with it.
    SetCulling(*encoder, part.material->isTwoSided ? CullMode::None
                         : IsMirrored(part.world)  ? CullMode::Clockwise
                                                   : CullMode::CounterClockwise);
    encoder->SetVertexBuffer(part.geometry->GetVertices(), 0);
    BindTextures(*encoder, part);
    // Parts with the same variant share its uniform block, so it is filled again for each draw,
    // before SetUniforms passes it on.
    SetValues(variant, part);
    SetUniforms(*encoder, *variant.program);
    // Edges have six indices for a triangle's three, so start and count double: a part with 36
    // indices from 180 reads 72 from 360, at byte 720.
    const uint32_t perTriangle = hasEdges ? 2 : 1;
    encoder->DrawIndexed(hasEdges ? Gpu::Primitive::Lines : Gpu::Primitive::Triangles, part.indexCount * perTriangle,
                         indices, size_t(part.firstIndex) * perTriangle * sizeof(uint16_t));
}

void ModelRenderer::BindTextures(Gpu::RenderEncoder& encoder, const Part& part) const
{
    const auto find = [&](MeshMaterial::TextureSlot slot) { return part.material->textures[slot].texture.Get(); };
    Texture2D* const toon = find(MeshMaterial::Toon);
    // The position in this array is the texture index in the shader, so the order matters. A
    // material's own toon texture replaces the shades of the lights.
    Texture2D* const textures[] = {find(MeshMaterial::Diffuse),
                                   find(MeshMaterial::SecondDiffuse),
                                   toon ? toon : lights.shades.Get(),
                                   find(MeshMaterial::GlossMap),
                                   lights.shine.Get(),
                                   part.lightmap};

    MetalRenderer& metal = MetalRenderer::instance();
    // The diffuse texture decides how coordinates wrap; without one they are clamped.
    const Texture2D* leading = textures[0];
    encoder.SetFragmentSampler(metal.getSamplerDescriptor(TextureFilter::Linear, TextureFilter::Linear,
                                                          leading ? leading->GetHorizontalWrap() : TextureWrap::Clamp,
                                                          leading ? leading->GetVerticalWrap() : TextureWrap::Clamp));
    // Empty places get the blank texture, so that none from an earlier draw stays bound.
    for (int i = 0; i < int(std::size(textures)); ++i)
        encoder.SetFragmentTexture(textures[i] ? textures[i]->GetGpuTexture() : metal.blankTexture(), i);
}

void ModelRenderer::SetValues(const Variant& variant, const Part& part)
{
    UniformBlock& block = variant.program->GetUniformBlock();
    const auto set = [&](Value which, const auto& value)
    {
        if (variant.values[which])
            block.Set(*variant.values[which], value);
    };
    // The fourth components carry separate numbers, such as opacity with the diffuse colour and
    // the power with the specular one.
    const MeshMaterial& material = *part.material;
    const float shine = lights.isShineOn ? material.specularLevel : 0;
    set(World, part.world);
    set(ViewProjection, viewProjection);
    set(Eye, Extend(camera.GetEye(), 1));
    set(Diffuse, Extend(material.diffuseColour, material.opacity));
    set(Ambient, Extend(material.ambientColour * material.ambientLevel, lights.shadeLevel));
    set(LightDirection, Extend(-lights.direction.Normalised(), 0));
    const Vector3 shineColour = {material.specularColour.x * lights.shineColour.x,
                                 material.specularColour.y * lights.shineColour.y,
                                 material.specularColour.z * lights.shineColour.z};
    set(Specular, Extend(shineColour * shine, material.specularPower));
    set(SpecularPlace, Extend(lights.shinePlace, 1));
    set(Rim, Extend(material.rimColour * material.rimScale, material.rimPower));
    // Textures repeat, and small numbers stay exact.
    set(Scroll, Vector4{std::fmod(material.scrollU * time, 1.0f), std::fmod(material.scrollV * time, 1.0f), 0, 0});

    // All the entries are sent, however many lights are in use; omniCount has its effect through
    // the choice of variant.
    std::array<Vector4, ModelLook::MaxOmniLights> places;
    std::array<Vector4, ModelLook::MaxOmniLights> colours;
    for (size_t i = 0; i < places.size(); ++i)
    {
        places[i] = Extend(lights.omnis[i].place, lights.omnis[i].reach);
        colours[i] = Extend(lights.omnis[i].colour, 1);
    }
    set(OmniPlaces, places);
    set(OmniColours, colours);
    // SetBones uses all three bone values without testing them, so they have to be found together.
    if (variant.values[BonesX])
        SetBones(variant, part);
}

void ModelRenderer::SetBones(const Variant& variant, const Part& part)
{
    // Bones beyond this number are not sent.
    constexpr size_t MaxBones = 60;
    std::array<Vector4, MaxBones> columns[3];
    const size_t count = std::min(part.skinBones.size(), MaxBones);
    for (size_t i = 0; i < count; ++i)
    {
        // Vertices number the bones within the draw, and skinBones turns that into an index into
        // the whole skin: with {7, 12}, bone 1 uses skin[12].
        const float* m = part.skin[part.skinBones[i]].m;
        // Each vector is a column of the matrix, so its dot product with (x, y, z, 1) gives one
        // coordinate. The fourth column isn't needed, which saves a quarter of the data.
        for (int axis = 0; axis < 3; ++axis)
            columns[axis][i] = {m[axis], m[4 + axis], m[8 + axis], m[12 + axis]};
    }
    for (int axis = 0; axis < 3; ++axis)
        variant.program->GetUniformBlock().Set(*variant.values[size_t(BonesX + axis)],
                                               std::as_bytes(std::span(columns[axis]).first(count)));
}
}
