#pragma once

namespace Gpu
{

struct Size
{
    int width = 0;
    int height = 0;

    bool IsEmpty() const { return width <= 0 || height <= 0; }
    bool operator==(const Size&) const = default;
};

// The place where finished frames are shown. The owner of the window implements it and holds the OpenGL ES 3 context;
// everything that is drawn goes through Device, which asks the surface only for what follows.
class Surface
{
public:
    virtual ~Surface() = default;

    virtual bool MakeCurrent() = 0;     // binds the context to the calling thread; false when that fails
    virtual void Swap() = 0;            // shows what was drawn into the context's own framebuffer
    virtual Size PixelSize() const = 0; // empty while there is nothing to draw into, as when the window is minimised
};

}
