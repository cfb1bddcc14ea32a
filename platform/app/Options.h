#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

namespace App
{

// What the command line asks for. Most of it serves tests and whoever edits content.
struct Options
{
    bool isOffscreen = false;         // draws into memory, without a display
    int frames = 0;                   // ends after so many frames; 0 runs until the window closes
    std::filesystem::path screenshot; // gets the last frame as PNG
    std::filesystem::path input;      // events to play, see InputScript
    std::optional<uint32_t> seed;
    std::filesystem::path bundle;
    std::filesystem::path documents;
    bool isTablet = false;
    struct Insets
    {
        float left = 0, top = 0, right = 0, bottom = 0;
    } insets;              // what of the window to keep clear, in the desktop's units
    std::string screen;    // the one screen to open
    std::string openedUrl; // the link that the program was started with
    bool isPainted = true; // without, the drawing commands are recorded and go nowhere

    // Runs that nobody steers by hand take the same steps at any speed of the machine.
    bool HasFixedSteps() const { return isOffscreen || !input.empty(); }

    // Nothing when the arguments are wrong; then problem says what is.
    static std::optional<Options> Parse(int count, const char* const* arguments, std::string& problem);
    static const char* Usage();
};

}
