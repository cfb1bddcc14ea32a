#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

namespace App
{

// The options of the command line. Most are for tests and for people who edit content.
struct Options
{
    bool isOffscreen = false;         // draws into memory, without a display
    int frames = 0;                   // ends after this many frames; 0 runs until the window is closed
    std::filesystem::path screenshot; // a PNG file for the last frame
    std::filesystem::path input;      // events to play, see InputScript
    std::optional<uint32_t> seed;
    std::filesystem::path bundle;
    std::filesystem::path documents;
    bool isTablet = false;
    struct Insets
    {
        float left = 0, top = 0, right = 0, bottom = 0;
    } insets;                            // borders of the window to keep clear, in the desktop's units
    std::string screen;                  // opens only this screen
    std::string openedUrl;               // the link that has started the program
    std::optional<uint32_t> workerDelay; // milliseconds before each job of a worker; gives scripted runs workers, too
    bool isPainted = true;               // if not, drawing commands are recorded and not executed

    // Scripted runs take the same steps on any machine.
    bool HasFixedSteps() const { return isOffscreen || !input.empty(); }

    // Without workers, a job is done at the end of the frame that asks for it. So the same input shows the same
    // pictures.
    bool HasWorkers() const { return !HasFixedSteps() || workerDelay; }

    // Returns nothing if the arguments are wrong; `problem` then says why.
    static std::optional<Options> Parse(int count, const char* const* arguments, std::string& problem);
    static const char* Usage();
};

}
