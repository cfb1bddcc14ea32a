#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace App
{

class Window;

// Events from a file, for runs that nobody steers by hand. They enter where the window's own do. A line holds the
// number of a frame, counted from 1, an event and its values; a line that begins with # is a remark:
//
//     10 touch down 667 308      a finger, at a place in pixels; a second finger has its number after the place
//     11 touch move 700 308
//     12 touch up 700 308
//     20 key down Left Shift     keys by their names on a US keyboard
//     20 key up Left Shift
//     30 compose ni              what an input method shows before it settles; nothing ends it
//     31 text Nina
//     40 pad a down              a controller: a b x y, dpup ..., leftshoulder ..., back start
//     41 pad leftx -0.5          its axes: leftx lefty rightx righty, lefttrigger righttrigger
//     50 resize 800 600
//     60 minimise
//     61 restore
//     62 picture flight.png      the frame as it is drawn then
//     70 quit
class InputScript
{
public:
    // Nothing when the file can't be read or a line is wrong; then problem names file and line.
    static std::optional<InputScript> Load(const std::filesystem::path& file, std::string& problem);

    void Play(int frame, Window& window);

private:
    struct Event
    {
        int frame;
        std::function<void(Window&)> play;
    };

    std::vector<Event> events; // in the order of their frames
    size_t next = 0;
};

}
