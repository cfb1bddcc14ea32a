#pragma once

#include "engine/core/FileRoots.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "tests/support/TestDevice.h"

#include <optional>

// The interface alone, on a device that accepts commands but draws nothing.
//
// Its screen "boxes" has the same contents as the one that other libraries are measured with: 1,000 boxes with a
// border, in 111 panels with two rows of three cells, where every second cell contains a short text.
class BoxScreen
{
public:
    BoxScreen();
    ~BoxScreen();

    void AddScreen(const Tavrel::AsciiString& name, std::string_view contents);
    const Tavrel::FileBytes& GetFile() const { return file; } // the screen "boxes" in the form that the game loads

    // Loads a screen and shows it for two frames
    Tavrel::ComponentScreen& Show(const Tavrel::AsciiString& name = "boxes");
    void Close(const Tavrel::AsciiString& name = "boxes");
    void RunFrame();

    static double ThreadSeconds(); // CPU time of this thread so far
    double frameSeconds = 0;       // duration of the last frame, without presenting the picture
    TestDevice device;             // must outlive the interface
    std::optional<Tavrel::UserInterfaceManager> manager;

private:
    Tavrel::MemoryRoot* files;
    Tavrel::FileBytes file;
};

// All components of one type on a screen
template <typename T>
std::vector<T*> FindAll(Tavrel::Component& screen)
{
    std::vector<T*> found;
    for (Tavrel::Component* next = screen.GetFirstChild(); next; next = next->GetNextInTree(&screen))
        if (auto* component = Tavrel::GameCore::Cast<T>(next))
            found.push_back(component);
    return found;
}
