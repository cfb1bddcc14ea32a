#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// The game, as the program's shell uses it.
class TavrelGame : public OptionalSingleton<TavrelGame>
{
public:
    virtual ~TavrelGame() = default;

    virtual const char* GetName() const { return "Unnamed Tavrel Game"; }
    virtual const char* GetVersion() const { return "1.0.0"; }

    // From start to end, in this order
    virtual void SetPaths(const AsciiString& /*bundle*/, const AsciiString& /*documents*/,
                          const AsciiString& /*caches*/)
    {
    }
    virtual bool Init() = 0; // false, with a line in the log, if the game can't start
    virtual bool PostInit() { return true; }
    virtual void Update(float /*seconds*/) {}
    virtual bool HasPicture() const { return true; } // if not, the window keeps showing the last one
    virtual void Render() {}
    virtual void Shutdown() {}

    virtual void SetSafeArea(int left, int right, int top, int bottom); // the borders to keep clear, in pixels
    virtual void OnResignActive() {}
    virtual void OnBecameActive() {}

    struct Insets
    {
        int left = 0, right = 0, top = 0, bottom = 0;
    };
    const Insets& GetSafeArea() const { return safeArea; }

    // The version as a text and as a number: 2.5.1 gives "0002.50.10" and 25010.
    AsciiString GetVersionText() const;
    int GetVersionNumber() const;

private:
    Insets safeArea;
};

inline TavrelGame* GetGameInstance() { return TavrelGame::GetInstance(); }
}
