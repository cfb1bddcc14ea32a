#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Delegate.h"
#include "engine/core/Mutex.h"
#include "engine/core/Rectangle.h"
#include "engine/render/BlendState.h"
#include "engine/render/Texture.h"

namespace Tavrel
{
enum class CullMode : int
{
    None,
    Clockwise,        // shows only triangles that run clockwise on the screen
    CounterClockwise, // shows only the others
};

// The renderer's public side: the frame, and the state for the next draws. Main thread, except for RunOnDrawingThread.
class IRenderer
{
public:
    enum DeviceClass : int
    {
        Phone = 2,
        Tablet = 4
    };

    IRenderer() = default;
    virtual ~IRenderer() = default;
    IRenderer(const IRenderer&) = delete;
    IRenderer& operator=(const IRenderer&) = delete;

    // Life and frame
    virtual bool Initialise() = 0; // false if the base shaders don't load; the log says why
    virtual void Shutdown() = 0;
    virtual void BeginFrame() = 0; // holds the render mutex until Unlock
    virtual void EndFrame() = 0;
    void Unlock() { mutex.unlock(); }
    bool IsInFrame() const { return isInFrame; }

    // For work that needs the GPU, from any thread: runs at once on the main thread, else at the beginning of the next
    // frame.
    void RunOnDrawingThread(Delegate<void()> job);
    void RunQueuedJobs();

    // Depth and faces
    void SetDepthTest(bool isOn) { isDepthTested = isOn; }
    void SetDepthWrite(bool isOn) { isDepthWritten = isOn; }
    void SetDepthFunc(Gpu::CompareFunction function) { depthFunction = function; }
    void SetCullMode(CullMode mode) { cullMode = mode; }
    bool GetDepthTest() const { return isDepthTested; }
    bool GetDepthWrite() const { return isDepthWritten; }
    Gpu::CompareFunction GetDepthFunc() const { return depthFunction; }
    CullMode GetCullMode() const { return cullMode; }

    // Blending; batches of the interface have their own
    void SetBlendEnable(bool isOn) { isBlending = isOn; }
    void SetBlendFunc(BlendFactor source, BlendFactor destination);
    void SetBlendFuncSeparate(BlendFactor source, BlendFactor destination, BlendFactor sourceAlpha,
                              BlendFactor destinationAlpha);
    bool GetBlendEnable() const { return isBlending; }
    BlendKey GetBlendFactors() const { return blendFactors; }
    void Set2DDefaults(); // blending by the source's alpha

    // Colours
    void SetClearColour(Colour colour) { clearColour = colour; }     // background colour of the window
    void SetDisplayColour(Colour colour) { displayColour = colour; } // multiplied with everything that is drawn
    Colour GetClearColour() const { return clearColour; }
    Colour GetDisplayColour() const { return displayColour; }

    // Size in pixels
    void SetScreenSize(int width, int height);
    void SetViewport(IntRectangle edges) { viewport = edges; }
    int GetScreenWidth() const { return screenSize.x; }
    int GetScreenHeight() const { return screenSize.y; }
    IntRectangle GetViewport() const { return viewport; }
    int GetViewportWidth() const { return viewport.Width(); }
    int GetViewportHeight() const { return viewport.Height(); }
    float GetAspect() const { return float(GetViewportWidth()) / float(GetViewportHeight()); }
    float GetInverseAspect() const { return float(GetViewportHeight()) / float(GetViewportWidth()); }
    static constexpr float GetDefaultAspect() { return 4.0f / 3.0f; }
    void SetDeviceClass(DeviceClass type) { deviceClass = type; }
    DeviceClass GetDeviceClass() const { return deviceClass; }
    bool IsTablet() const { return deviceClass == Tablet; }

    // For textures with the filter Default
    void SetDefaultMinFilter(TextureFilter filter) { defaultMinFilter = filter; }
    TextureFilter GetDefaultMinFilter() const { return defaultMinFilter; }
    static constexpr TextureFilter GetDefaultMagFilter() { return TextureFilter::Linear; }
    bool ResolveFilterLinear(TextureFilter filter) const;

protected:
    bool isInFrame = false;
    Mutex mutex;

private:
    bool isDepthTested = false;
    bool isDepthWritten = false;
    bool isBlending = false;
    Gpu::CompareFunction depthFunction = Gpu::CompareFunction::LessEqual;
    CullMode cullMode = CullMode::CounterClockwise;
    BlendKey blendFactors = BlendKeyOf(BlendMode::Alpha);

    Colour clearColour = ColourBlack;
    Colour displayColour = ColourWhite;

    IntRectangle viewport{0, 0, 640, 480};
    Vector2i screenSize;
    DeviceClass deviceClass = Phone;
    TextureFilter defaultMinFilter = TextureFilter::LinearOfNearestMipmap;
};

IRenderer& GetRenderer();
}
