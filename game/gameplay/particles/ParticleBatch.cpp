/*
 * Collects the vertices of several emitters and draws them from one vertex buffer. Add writes an
 * emitter's vertices behind those already there and records parts, which are stretches of
 * particles with equal page, blending and colours. Flush copies everything to the renderer and
 * makes one draw call for each part that has a page. The index buffer is fixed, which limits how
 * much can be collected between two flushes.
 */
#include "game/gameplay/particles/ParticleBatch.h"

#include "engine/render/GeometryBuffers.h"
#include "engine/render/IRenderer.h"

#include <cstring>

namespace Tavrel
{
namespace
{
// The shader and buffers for all particles.
struct ParticleShader
{
    ParticleShader();
    void Use(const SpineView& view, float depth, Colour colour, Colour darkTint) const;

    SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("particles_render");
    const Uniform* screenOffset = nullptr;
    const Uniform* zValue = nullptr;
    const Uniform* tint = nullptr;
    const Uniform* tintBlack = nullptr;
    StaticBuffer indices; // for the largest possible emitter
    VertexLayout layout = {{0, 2, VertexAttribute::Float, offsetof(Particles::Vertex, place)},
                           {4, 2, VertexAttribute::Float, offsetof(Particles::Vertex, texture)},
                           {8, 4, VertexAttribute::Byte, offsetof(Particles::Vertex, colour)}};
};

ParticleShader::ParticleShader()
{
    if (!shader)
        return;
    screenOffset = FindShaderUniform(*shader, "screenOffset");
    zValue = FindShaderUniform(*shader, "zValue");
    tint = FindShaderUniform(*shader, "tint");
    tintBlack = FindShaderUniform(*shader, "tintBlack");
    std::vector<uint16_t> corners;
    // Each particle has four vertices and two triangles: the second one uses 4, 5, 6 and 4, 6, 7.
    // The indices have 16 bits, so 4 * MaxParticles must not exceed 65536.
    for (int first = 0; first < 4 * Particles::MaxParticles; first += 4)
        for (int corner : {0, 1, 2, 0, 2, 3})
            corners.push_back(uint16_t(first + corner));
    indices = CreateStaticBuffer(std::as_bytes(std::span(corners)));
}

template <typename T>
void SetIfThere(const Uniform* uniform, const T& value)
{
    if (uniform)
        SetShaderUniform(*uniform, value);
}

void ParticleShader::Use(const SpineView& view, float depth, Colour colour, Colour darkTint) const
{
    const Vector4 dark = darkTint.ToFloats() * (1 / 255.0f);
    SetCurrentShader(*shader);
    SetIfThere(screenOffset,
               Vector4{-view.camera.x, -view.camera.y, view.screenSize.y / view.screenSize.x, 2 / view.height});
    SetIfThere(zValue, depth);
    SetIfThere(tint, colour.ToFloats() * (1 / 255.0f));
    SetIfThere(tintBlack, Vector3{dark.x, dark.y, dark.z});
    SetStaticIndices(indices);
    GetRenderer().SetBlendEnable(true);
    GetRenderer().SetDepthFunc(Gpu::CompareFunction::LessEqual);
    GetRenderer().SetDepthTest(!view.isOverlay);
}

void SetBlending(bool isAdditive)
{
    // The source colour isn't multiplied by its alpha here. The two modes differ only in how much
    // of the background's colour stays.
    GetRenderer().SetBlendFuncSeparate(BlendFactor::One,
                                       isAdditive ? BlendFactor::One : BlendFactor::OneMinusSourceAlpha,
                                       BlendFactor::SourceAlpha, BlendFactor::One);
}
}

void ParticleBatch::Add(Particles::Emitter& particles, const std::vector<SmartPtr<Texture2D>>& pages, Colour colour,
                        Colour darkTint)
{
    const size_t added = 4 * size_t(particles.GetParticleCount());
    // The index buffer reaches no further than this. If three quarters of the limit are waiting
    // and an emitter brings another half, the waiting ones are drawn first.
    if (vertices.size() + added > 4 * size_t(Particles::MaxParticles))
        Flush();
    const size_t first = vertices.size();
    vertices.resize(first + added);
    for (const Particles::Run& run : particles.WriteVertices(std::span(vertices).subspan(first)))
    {
        const Part part{pages[size_t(run.page)], run.isAdditive, colour, darkTint, run.count};
        // Only the last part is compared, which keeps the drawing order: runs of 10 and 5 with
        // page A, 3 with B and 2 with A become parts of 15, 3 and 2.
        if (!parts.empty() && parts.back().page == part.page && parts.back().isAdditive == part.isAdditive &&
            parts.back().colour == colour && parts.back().darkTint == darkTint)
            parts.back().count += run.count;
        else
            parts.push_back(part);
    }
}

void ParticleBatch::Flush()
{
    if (vertices.empty())
        return;
    // Made by the first flush that has something to draw, and never destroyed.
    static const auto& program = *new ParticleShader;
    const TransientBuffer buffer = AllocTransientVertices(uint32_t(vertices.size()), program.layout);
    if (program.shader && buffer.data)
    {
        std::memcpy(buffer.data, vertices.data(), vertices.size() * sizeof(vertices[0]));
        uint32_t first = 0;
        for (const Part& part : parts)
        {
            if (part.page)
            {
                program.Use(view, depth, part.colour, part.darkTint);
                part.page->Bind(0);
                SetBlending(part.isAdditive);
                BindTransientVertices(buffer, program.layout);
                DrawIndexedTriangles(6 * part.count, 6 * first);
            }
            // Parts without a page are counted too, or later ones would draw the wrong particles.
            // After a part of 15, the next begins at index 6 * 15 = 90.
            first += part.count;
        }
        Texture2D::Unbind(0);
    }
    // Also reached when nothing could be drawn, so that old vertices don't pile up. The vectors
    // keep their memory for the next batch.
    vertices.clear();
    parts.clear();
}
}
