/*
 * Runs the OpenGL ES side of the backend: starting up, deleting objects, caching framebuffers and
 * showing frames. Start must succeed before anything else, as it records the context that Activate
 * returns to. Each commit begins by deleting what other threads have discarded, and the record of
 * applied state is then reset to match the driver. Show copies a finished picture to the window,
 * and FinishFrame keeps the processor from running too far ahead of the GPU.
 */
#include "platform/gpu/gl/GlBackend.h"

#include <algorithm>
#include <string_view>

namespace Gpu
{

std::shared_ptr<Backend> CreateGlBackend(Surface& surface, std::string& error)
{
    auto backend = std::make_shared<GlBackend>(surface);
    return backend->Start(error) ? backend : nullptr;
}

// Tests hold several contexts, and each new window makes its own one current.
void GlBackend::Activate()
{
    if (eglGetCurrentContext() != context)
        surface.MakeCurrent();
}

bool GlBackend::Start(std::string& error)
{
    // glGetString needs a current context and returns null without one.
    const char* version = surface.MakeCurrent() ? reinterpret_cast<const char*>(glGetString(GL_VERSION)) : nullptr;
    if (!version)
    {
        error = "No graphics driver was found. OpenGL ES 3 is needed; Mesa's libgl1-mesa-dri has it for every machine.";
        return false;
    }
    // Drivers older than version 3 don't know this query and leave the zero in place. Desktop
    // OpenGL may pass the number test, but its version text doesn't start with "OpenGL ES".
    GLint major = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    if (major < 3 || !std::string_view(version).starts_with("OpenGL ES"))
    {
        error = "The graphics driver offers only " + std::string(version) + "; OpenGL ES 3 is needed.";
        return false;
    }
    context = eglGetCurrentContext();
    driverName = std::string(reinterpret_cast<const char*>(glGetString(GL_RENDERER))) + ", " + version;

    GLint count = 0;
    glGetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLint i = 0; i < count; ++i)
    {
        std::string_view name = reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, static_cast<GLuint>(i)));
        // eglGetProcAddress can return a pointer even for functions the driver lacks, so the
        // extension's name decides.
        if (name == "GL_EXT_buffer_storage")
            bufferStorage = reinterpret_cast<PFNGLBUFFERSTORAGEEXTPROC>(eglGetProcAddress("glBufferStorageEXT"));
        hasAstc = hasAstc || name == "GL_KHR_texture_compression_astc_ldr";
    }
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize);
    // Rows are packed without gaps. With the default alignment of 4, an A8 row of 5 pixels would
    // be taken to fill 8 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    return true;
}

void GlBackend::BeginCommit()
{
    // Object names belong to a context, so the right one must be current before any are deleted.
    Activate();
    DeleteDiscarded();
    uploaded.clear();
    applied.vertices = nullptr; // their contents may have changed since the last commit
    applied.indices = nullptr;
}

void GlBackend::DeleteDiscarded()
{
    std::vector<DiscardedObject>& objects = TakeDiscarded();
    if (objects.empty())
        return;
    for (DiscardedObject object : objects)
        Delete(object);

    // The driver may reuse the deleted names for new objects, and the allocator their addresses.
    size_t enabledAttributes = applied.enabledAttributes;
    applied = {};
    // Deleting objects doesn't switch off vertex attributes, so this part of the record still
    // holds.
    applied.enabledAttributes = enabledAttributes;
    for (GLuint unit = 0; unit < MaxTextures; ++unit)
    {
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, 0);
        glBindSampler(unit, 0);
    }
}

void GlBackend::Delete(DiscardedObject object)
{
    switch (object.kind)
    {
    case ResourceKind::Buffer: return glDeleteBuffers(1, &object.name);
    case ResourceKind::Sampler: return glDeleteSamplers(1, &object.name);
    case ResourceKind::Shader: return glDeleteShader(object.name);
    case ResourceKind::Program: return glDeleteProgram(object.name);
    case ResourceKind::Texture: break;
    }
    // Framebuffers are found by their textures' names. One left behind would be taken for a match
    // once the driver reuses the name.
    std::erase_if(framebuffers,
                  [&](const Framebuffer& framebuffer)
                  {
                      bool isGone = framebuffer.colour == object.name || framebuffer.depth == object.name;
                      if (isGone)
                          glDeleteFramebuffers(1, &framebuffer.name);
                      return isGone;
                  });
    glDeleteTextures(1, &object.name);
}

// Only a newly made framebuffer is left bound, so the caller must bind the result itself. The same
// colour texture with and without depth gives two entries.
GLuint GlBackend::FindFramebuffer(const Texture& colour, const Texture* depth)
{
    GLuint depthName = depth ? depth->Name() : 0;
    for (const Framebuffer& framebuffer : framebuffers)
    {
        if (framebuffer.colour == colour.Name() && framebuffer.depth == depthName)
            return framebuffer.name;
    }
    Framebuffer made = {0, colour.Name(), depthName};
    glGenFramebuffers(1, &made.name);
    glBindFramebuffer(GL_FRAMEBUFFER, made.name);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour.Name(), 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depthName, 0);
    framebuffers.push_back(made);
    return made.name;
}

void GlBackend::Show(const Texture& picture, Surface& window)
{
    Size size = window.PixelSize();
    // This comes before the draw target is set, because making a framebuffer binds it for both
    // reading and drawing.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, FindFramebuffer(picture, nullptr));
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The picture starts with its top row, but OpenGL counts window rows from the bottom. The
    // target's vertical range therefore runs backwards: in a window 600 high, row 0 lands at the
    // upper edge, 600.
    glBlitFramebuffer(0, 0, picture.Width(), picture.Height(), 0, size.height, size.width, 0, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    window.Swap();
}

void GlBackend::FinishFrame()
{
    // Callers overwrite a buffer after three frames, so the driver must have read it by then.
    frames[frame] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    // The next slot holds the oldest fence, or null during the first round. Waiting on it leaves
    // the newer frames in flight.
    frame = (frame + 1) % frames.size();
    if (frames[frame])
    {
        // The flush bit sends the fence to the GPU; without it, a wait with no time limit might
        // never end.
        glClientWaitSync(frames[frame], GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
        glDeleteSync(frames[frame]);
        frames[frame] = nullptr;
    }
}

}
