#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Rectangle.h"
#include "engine/render/Texture2D.h"

namespace Tavrel
{
// An advertisement. Screens show its picture; anything on top of that, such as a link, it places itself.
class Advertisement : public RefCountedBase
{
public:
    virtual SmartPtr<Texture2D> GetTexture() const = 0; // null if there is no picture yet
    // Both rectangles are in pixels. `place` is null while the advertisement can't be seen.
    virtual void Place(const Rectangle& viewport, const Rectangle* place) = 0;
};

// Supplies advertisements. A service registers itself with Install; the game also runs without one.
class IAdvertisingServiceAggregate
{
public:
    virtual ~IAdvertisingServiceAggregate() = default;
    virtual SmartPtr<Advertisement> FindAdvertisement(const AsciiString& placement) = 0; // null if there is none

    static IAdvertisingServiceAggregate* GetInstance() { return instance; }
    static void Install(IAdvertisingServiceAggregate* service) { instance = service; }

private:
    static inline IAdvertisingServiceAggregate* instance = nullptr;
};
}
