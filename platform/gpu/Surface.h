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

// Where finished frames are shown. The window's owner implements it and holds the OpenGL ES 3 context; all drawing goes
// through Device.
class Surface
{
public:
    virtual ~Surface() = default;

    virtual bool MakeCurrent() = 0;     // binds the context to the calling thread
    virtual void Swap() = 0;            // shows the context's own framebuffer
    virtual Size PixelSize() const = 0; // empty while there is nothing to draw into, such as a minimised window
};

}
