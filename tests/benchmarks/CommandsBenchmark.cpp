// Records and commits 1,000 draws, and compares that with the OpenGL calls that they result in. Each draw has its own
// uniforms, and every fourth a different texture.
#include "platform/gpu/Device.h"
#include "platform/gpu/OffscreenSurface.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <array>

namespace
{
constexpr int DrawCount = 1000;
// FindFunction looks up sprite_v and sprite_f by these names. Uniforms takes 16 + 4 floats, which
// is the size of the uniforms array in Scene.
constexpr std::string_view Shader = R"(
struct In { float3 position [[attribute(0)]]; float2 uv [[attribute(1)]]; };
struct Out { float4 position [[position]]; float2 uv; };
struct Uniforms { float4x4 matrix; float4 colour; };
vertex Out sprite_v(In in [[stage_in]], constant Uniforms& u [[buffer(1)]])
{
    Out out;
    out.position = u.matrix * float4(in.position, 1.0) + u.colour;
    out.uv = in.uv;
    return out;
}
fragment float4 sprite_f(Out in [[stage_in]], texture2d<float> map [[texture(0)]], sampler s [[sampler(0)]])
{
    return map.sample(s, in.uv);
}
)";

// What both benchmarks draw with. Members are initialised in the order of their declaration, and
// the initialisers use earlier members: the device needs the surface, the pipeline needs the
// library, and error must exist before the calls that receive it. Destruction runs the other way
// round, so the order must stay.
struct Scene
{
    std::string error;
    std::unique_ptr<Gpu::Surface> surface = Gpu::CreateOffscreenSurface({1280, 720}, error);
    std::shared_ptr<Gpu::Device> device = Gpu::Device::Create(*surface, error);
    std::shared_ptr<Gpu::CommandQueue> queue = device->NewCommandQueue();
    std::shared_ptr<Gpu::Texture> target = device->NewTexture({Gpu::PixelFormat::Bgra8, 64, 64, true});
    std::array<std::shared_ptr<Gpu::Texture>, 2> textures = {
        device->NewTexture({Gpu::PixelFormat::Rgba8, 16, 16, false}),
        device->NewTexture({Gpu::PixelFormat::Rgba8, 16, 16, false})};
    std::shared_ptr<Gpu::Sampler> sampler = device->NewSampler({});
    std::shared_ptr<Gpu::Buffer> buffer = device->NewBuffer(4096);
    std::shared_ptr<Gpu::Library> library = device->NewLibrary(Shader, "sprite", error);
    // The vertex layout matches In of the shader: three floats from byte 0, two from byte 12, and
    // 20 bytes for each vertex.
    std::shared_ptr<Gpu::Pipeline> pipeline =
        device->NewPipeline({library->FindFunction("sprite_v"),
                             library->FindFunction("sprite_f"),
                             {{{Gpu::VertexFormat::Float3, 0}, {Gpu::VertexFormat::Float2, 12}}, 20},
                             {}},
                            error);
    std::array<float, 20> uniforms{};
};

void RecordAndCommit(benchmark::State& state)
{
    Scene scene;
    for (auto _ : state)
    {
        const std::shared_ptr<Gpu::CommandBuffer> commands = scene.queue->NewCommandBuffer();
        Gpu::RenderEncoder& encoder = commands->NewRenderEncoder({scene.target, nullptr, Gpu::LoadAction::Load, {}});
        encoder.SetFragmentSampler(scene.sampler);
        encoder.SetPipeline(scene.pipeline);
        encoder.SetVertexBuffer(scene.buffer, 0);
        for (int i = 0; i < DrawCount; ++i)
        {
            // Gives each draw different uniforms, so that none of them repeats the one before.
            scene.uniforms[0] = float(i);
            encoder.SetVertexBytes(std::as_bytes(std::span(scene.uniforms)));
            // i / 4 % 2 holds a texture for four draws: 0 to 3 use the first, 4 to 7 the second, 8
            // to 11 the first again. That makes 250 changes in 1,000 draws.
            encoder.SetFragmentTexture(scene.textures[size_t(i / 4 % 2)], 0);
            encoder.DrawIndexed(Gpu::Primitive::Triangles, 6, scene.buffer, 0);
        }
        encoder.End();
        commands->Commit();
    }
}
BENCHMARK(RecordAndCommit);

// The yardstick for RecordAndCommit: the same kind of scene, with the program taken from its
// pipeline, but direct calls without an encoder or command buffer.
void BareOpenGl(benchmark::State& state)
{
    Scene scene;
    const GLuint program = scene.pipeline->Program().Name();
    const GLint location = glGetUniformLocation(program, "vertexData");
    for (auto _ : state)
    {
        glUseProgram(program);
        glBindSampler(0, scene.sampler->Name());
        // Must be bound before the attribute pointers are set, since OpenGL stores the buffer
        // bound at that moment with each pointer.
        glBindBuffer(GL_ARRAY_BUFFER, scene.buffer->Name());
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, scene.buffer->Name());
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 20, nullptr);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, 20, reinterpret_cast<const void*>(12));
        for (int i = 0; i < DrawCount; ++i)
        {
            scene.uniforms[0] = float(i);
            // Five vectors of four floats are the 20 floats of uniforms.
            glUniform4fv(location, 5, scene.uniforms.data());
            if (i % 4 == 0)
                glBindTexture(GL_TEXTURE_2D, scene.textures[size_t(i / 4 % 2)]->Name());
            glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_SHORT, nullptr);
        }
    }
}
BENCHMARK(BareOpenGl);
}
