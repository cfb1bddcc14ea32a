#pragma once

#include "engine/core/FileRoots.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "tests/support/TestDevice.h"

#include <optional>

// The interface alone, over a device that takes commands and draws nothing.
//
// Its screen "boxes" is the one that other libraries are measured with: 1,000 boxes with a border, in 111 panels with
// two rows of three cells; every second cell holds a short text.
class BoxScreen
{
public:
    BoxScreen();
    ~BoxScreen();

    void AddScreen(const Tavrel::AsciiString& name, std::string_view contents);
    const Tavrel::FileBytes& GetFile() const { return file; } // of the boxes, as the game reads it

    // Loads it and shows it for two frames
    Tavrel::ComponentScreen& Show(const Tavrel::AsciiString& name = "boxes");
    void Close(const Tavrel::AsciiString& name = "boxes");
    void RunFrame();

    static double ThreadSeconds(); // that this thread has worked so far
    double frameSeconds = 0;       // of the last frame, without showing the picture
    TestDevice device;             // outlives the interface
    std::optional<Tavrel::UserInterfaceManager> manager;

private:
    Tavrel::MemoryRoot* files;
    Tavrel::FileBytes file;
};

// All of a screen's components of one type
template <typename T>
std::vector<T*> FindAll(Tavrel::Component& screen)
{
    std::vector<T*> found;
    for (Tavrel::Component* next = screen.GetFirstChild(); next; next = next->GetNextInTree(&screen))
        if (auto* component = Tavrel::GameCore::Cast<T>(next))
            found.push_back(component);
    return found;
}
