/*
 * Opens an OpenGL ES 3 context on a small off-screen buffer, so that drawing works without a
 * window. The function finds a display, a configuration and a context in turn, and hands them to a
 * surface object that owns the context and the buffer until it is destroyed.
 */
#include "platform/gpu/OffscreenSurface.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

namespace Gpu
{

namespace
{

class OffscreenSurface final : public Surface
{
public:
    OffscreenSurface(Size pixelSize, EGLDisplay eglDisplay, EGLContext eglContext, EGLSurface eglSurface)
        : size(pixelSize), display(eglDisplay), context(eglContext), surface(eglSurface)
    {
    }

    ~OffscreenSurface()
    {
        // EGL puts off destroying a context while it is current, so this thread lets go of it
        // first.
        if (eglGetCurrentContext() == context)
            eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroySurface(display, surface);
        eglDestroyContext(display, context);
    }

    bool MakeCurrent() override { return eglMakeCurrent(display, surface, surface, context); }
    // Swapping has no effect on a pbuffer; there is no second image to show.
    void Swap() override { eglSwapBuffers(display, surface); }
    Size PixelSize() const override { return size; }

private:
    Size size;
    EGLDisplay display;
    EGLContext context;
    EGLSurface surface;
};

}

std::unique_ptr<Surface> CreateOffscreenSurface(Size size, std::string& error)
{
    // Mesa's surfaceless platform needs no window system. The default display is the fallback
    // where that platform is missing.
    EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (display == EGL_NO_DISPLAY)
        display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    const EGLint configNeeds[] = {
        EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_RED_SIZE, 8, EGL_ALPHA_SIZE, 8,
        EGL_NONE};
    const EGLint surfaceSize[] = {EGL_WIDTH, size.width, EGL_HEIGHT, size.height, EGL_NONE};
    const EGLint contextVersion[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};

    EGLConfig config = nullptr;
    EGLint count = 0;
    // The order matters: a display must be initialised before use, and the bound API decides what
    // kind of context eglCreateContext makes. eglChooseConfig also succeeds when nothing matches,
    // hence the test of count.
    bool isReady = eglInitialize(display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API) &&
                   eglChooseConfig(display, configNeeds, &config, 1, &count) && count > 0;
    EGLContext context = isReady ? eglCreateContext(display, config, EGL_NO_CONTEXT, contextVersion) : EGL_NO_CONTEXT;
    if (context == EGL_NO_CONTEXT)
    {
        error = "No graphics driver with OpenGL ES 3 was found.";
        return nullptr;
    }
    EGLSurface surface = eglCreatePbufferSurface(display, config, surfaceSize);
    return std::make_unique<OffscreenSurface>(size, display, context, surface);
}

}
