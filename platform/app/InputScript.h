#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace App
{

class Window;

// Plays events from a file. They go the same way as those of a real window. Each line has the number of a frame, from
// 1, an event and its values. Lines that begin with # are comments.
//
//     10 touch down 667 308      a finger, at a position in pixels; a second finger has its number after that
//     11 touch move 700 308
//     12 touch up 700 308
//     15 wheel 667 308 1         the mouse wheel, turned down by a notch at this position; -1 turns it up
//     20 key down Left Shift     a key, by its name on a US keyboard
//     20 key up Left Shift
//     30 compose ni              an input method's composition; without a text it ends
//     31 text Nina
//     40 pad a down              a controller: a b x y, dpup ..., leftshoulder ..., back start
//     41 pad leftx -0.5          its axes: leftx lefty rightx righty, lefttrigger righttrigger
//     50 resize 800 600
//     60 minimise
//     61 restore
//     62 picture flight.png      saves this frame
//     70 quit
class InputScript
{
public:
    // Returns nothing if the file can't be read or has an error; `problem` then contains file and line.
    static std::optional<InputScript> Load(const std::filesystem::path& file, std::string& problem);

    void Play(int frame, Window& window);

private:
    struct Event
    {
        int frame;
        std::function<void(Window&)> play;
    };

    std::vector<Event> events; // sorted by frame
    size_t next = 0;
};

}
