/*
 * Starts and stops the Metal renderer and brackets each frame. Device resources are restored once
 * the device is set up and released before it goes. The built-in shader programs are requested at
 * the start, and queued jobs run after that and at the beginning of each new frame.
 */
#include "engine/render/RendererMetal.h"

#include "engine/render/MetalRenderer.h"
#include "engine/render/MetalShaderManager.h"

namespace Tavrel
{
IRenderer& GetRenderer()
{
    static auto* renderer = new RendererMetal; // static objects need it until the end
    return *renderer;
}

bool RendererMetal::Initialise()
{
    Set2DDefaults();
    MetalRenderer::instance().initialise();
    DeviceResource::RestoreAll(); // resources from another device, or from before there was one

    MetalShaderManager& shaders = MetalShaderManager::GetInstance();
    // Each result is kept first and combined at the end, so one failed program doesn't stop the
    // others from being requested.
    const bool hasTextured = shaders.GetProgram("gles1_vertex_unlit", MetalShaderManager::TexturedProgram);
    const bool hasUntextured =
        shaders.GetProgram("gles1_vertex_unlit_notexture", MetalShaderManager::UntexturedProgram);
    const bool hasSimple2D = shaders.GetProgram("gles1_vertex_simple2d", MetalShaderManager::Simple2DProgram);
    RunQueuedJobs();
    return hasTextured && hasUntextured && hasSimple2D;
}

void RendererMetal::Shutdown()
{
    DeviceResource::ReleaseAll();
    MetalRenderer::instance().destroy();
}

void RendererMetal::BeginFrame()
{
    mutex.lock();
    if (isInFrame)
        return;
    isInFrame = true;

    MetalRenderer& metal = MetalRenderer::instance();
    // An empty view leaves the earlier viewport in place.
    if (const Gpu::Size size = metal.getViewSize(); !size.IsEmpty())
        SetViewport({0, 0, size.width, size.height});
    SetDepthFunc(Gpu::CompareFunction::LessEqual);
    // Scales 0 to 255 down to 0 to 1, so 51 becomes 0.2.
    const Vector4 colour = GetClearColour().ToFloats() * (1 / 255.0f);
    metal.beginFrame({colour.x, colour.y, colour.z, colour.w});
    RunQueuedJobs();
}

void RendererMetal::EndFrame()
{
    if (!isInFrame)
        return;
    MetalRenderer::instance().endFrame();
    isInFrame = false;
}
}
