/*
 * Sets up the off-screen surface, the device and the renderer on the first call, and returns the
 * stored result on later ones.
 */
#include "tests/benchmarks/Graphics.h"

#include "engine/core/FileRoots.h"
#include "engine/render/IRenderer.h"
#include "engine/render/MetalRenderer.h"
#include "platform/gpu/OffscreenSurface.h"

using namespace Tavrel;

bool StartGraphics()
{
    static std::string error;
    static std::unique_ptr<Gpu::Surface> surface = Gpu::CreateOffscreenSurface({1280, 720}, error);
    static std::shared_ptr<Gpu::Device> device = Gpu::Device::Create(*surface, error);
    static Gpu::View view(*device, *surface);
    static const bool isReady = []
    {
        // Comes before Initialise, so that the content is mounted when the renderer starts.
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "content", 1);
        MetalRenderer::instance().setup_view(view);
        return GetRenderer().Initialise();
    }();
    return isReady;
}
