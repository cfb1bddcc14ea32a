#include "game/gameplay/particles/ParticleEmitter.h"

#include "engine/core/Random.h"
#include "engine/render/GeometryBuffers.h"
#include "engine/render/IRenderer.h"
#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/skeleton/SpineInstance.h"

#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float RadiansPerDegree = std::numbers::pi_v<float> / 180;

// What all particles are drawn with.
struct ParticleShader
{
    ParticleShader();
    void Use(const SpineView& view, float depth, Colour colour, Colour darkTint) const;

    SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("particles_render");
    const Uniform* screenOffset = nullptr;
    const Uniform* zValue = nullptr;
    const Uniform* tint = nullptr;
    const Uniform* tintBlack = nullptr;
    StaticBuffer indices; // of as many rectangles as an emitter may have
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
    for (int first = 0; first < 4 * Particles::MostParticles; first += 4)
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

Rectangle GetVisibleArea(const SpineView& view)
{
    const Vector2 half{view.height / 2 * view.screenSize.x / view.screenSize.y, view.height / 2};
    return {view.camera.x - half.x, view.camera.y - half.y, view.camera.x + half.x, view.camera.y + half.y};
}

void SetBlending(bool isAdditive)
{
    GetRenderer().SetBlendFuncSeparate(BlendFactor::One,
                                       isAdditive ? BlendFactor::One : BlendFactor::OneMinusSourceAlpha,
                                       BlendFactor::SourceAlpha, BlendFactor::One);
}
}

ParticleEmitter::ParticleEmitter(SmartPtr<const ParticleFile> newFile, const Particles::EmitterData& data,
                                 ParticleOwner* newOwner)
    : file(std::move(newFile)), owner(newOwner), particles(data, Random::GetGlobal().Next())
{
}

ParticleEmitter::~ParticleEmitter() = default;

void ParticleEmitter::SetState(State newState)
{
    if (newState == state || (newState == State::Finishing && state == State::Stopped))
        return;
    const State before = std::exchange(state, newState);
    if (newState == State::Playing && before != State::Paused)
        particles.Restart();
    else if (newState == State::Finishing)
        particles.Interrupt();
    else if (newState == State::Stopped)
    {
        particles.Stop();
        if (owner)
            owner->ForgetEmitter(*this);
    }
}

void ParticleEmitter::SetPosition(Vector2 newPosition)
{
    position = newPosition;
    particles.SetPosition({position.x, position.y});
}

void ParticleEmitter::SetDirection(float degrees) { particles.SetAngle(-degrees * RadiansPerDegree); }

Rectangle ParticleEmitter::GetBounds() const
{
    const Particles::Bounds bounds = particles.GetBounds();
    return {bounds.left, bounds.top, bounds.right, bounds.bottom};
}

void ParticleEmitter::Update(float seconds)
{
    if (state != State::Playing && state != State::Finishing)
        return;
    if (owner)
        SetPosition(owner->GetElementPlacement(*this, colour));
    particles.Update(seconds);
    if (!particles.IsAlive())
        SetState(State::Stopped);
}

void ParticleEmitter::Draw(const SpineView& view, float depth)
{
    const uint32_t count = particles.GetParticleCount();
    if (isHidden || count == 0 || !GetBounds().Intersects(GetVisibleArea(view)))
        return;
    static const auto& program = *new ParticleShader;
    const TransientBuffer vertices = AllocTransientVertices(4 * count, program.layout);
    if (!program.shader || !vertices.data)
        return;
    program.Use(view, depth, colour, darkTint);
    uint32_t first = 0;
    for (const Particles::Run& run :
         particles.WriteVertices({reinterpret_cast<Particles::Vertex*>(vertices.data), 4 * size_t(count)}))
    {
        if (const SmartPtr<Texture2D>& atlas = file->atlases[size_t(run.page)])
        {
            atlas->Bind(0);
            SetBlending(run.isAdditive);
            BindTransientVertices(vertices, program.layout);
            DrawIndexedTriangles(6 * run.count, 6 * first);
        }
        first += run.count;
    }
    Texture2D::Unbind(0);
}
}
