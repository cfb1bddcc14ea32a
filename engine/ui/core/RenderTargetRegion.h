#pragma once

#include "engine/core/Matrix44.h"
#include "engine/core/Rectangle.h"
#include "engine/render/Texture2D.h"

#include <functional>

namespace Tavrel
{
// A texture that the interface draws into, and the area of the drawing that it covers.
class RenderTargetRegion
{
public:
    void SetRect(const IntRectangle& newRect);       // another size needs another texture
    void SetTransform(const Matrix44& newTransform); // from the drawing's coordinates to the rectangle's
    const IntRectangle& GetRect() const { return rect; }
    int GetWidth() const { return rect.Width(); }
    int GetHeight() const { return rect.Height(); }
    bool IsRectValid() const { return rect.left < rect.right && rect.top < rect.bottom; }

    const SmartPtr<Texture2D>& GetTexture() const { return target; } // null before the first drawing
    bool NeedsRedraw() const { return !target || target->NeedsRedraw(); }
    void MarkNeedsRedraw();

    // Clears the texture and calls the function to draw into it. Returns false if there is no texture.
    bool Render(const std::function<void()>& draw);

private:
    SmartPtr<Texture2D> target;
    IntRectangle rect;
    Matrix44 transform;
};
}
