/*
 * Turns a text file into timed input. Load parses a line at once into an Action, a function that
 * holds the values it needs, and stops at the first line that gives none; then it sorts the
 * actions by frame. Play, called with rising frame numbers, runs those that are due. Touches, keys
 * and texts become SDL events in the queue, so they take effect when the program next handles
 * events, while resize calls the window directly. Pad lines share one VirtualPad, which their
 * actions keep alive after Load has returned.
 */
#include "platform/app/InputScript.h"

#include "platform/app/Window.h"

#include <SDL.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <sstream>

namespace App
{

namespace
{

using Action = std::function<void(Window&)>; // empty if the values of the line make no sense
using Values = std::istringstream;

std::string RestOfLine(Values& values)
{
    // Skips the spaces before the text but keeps those within it, as in "Left Shift". The result
    // is empty if nothing is left.
    std::string text;
    std::getline(values >> std::ws, text);
    return text;
}

// SDL copies the event into its queue, so a local one is enough.
void Push(SDL_Event event) { SDL_PushEvent(&event); }

void PushWindowEvent(SDL_WindowEventID id)
{
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = Uint8(id);
    Push(event);
}

Action ParseTouch(Values& values)
{
    std::string phase;
    float x = 0, y = 0;
    if (!(values >> phase >> x >> y))
        return {};
    SDL_Event event{};
    event.type = phase == "down"   ? SDL_FINGERDOWN
                 : phase == "move" ? SDL_FINGERMOTION
                 : phase == "up"   ? SDL_FINGERUP
                                   : 0;
    if (event.type == 0)
        return {};
    int finger = 1;
    // Without a finger number, the read fails at the end of the line and the finger stays 1. A
    // word such as "two" fails before the end and makes the line invalid.
    if (!(values >> finger) && !values.eof())
        return {};
    event.tfinger.fingerId = finger;
    return [event, x, y](const Window& window) mutable
    {
        // The size is read when the event plays, not when the file is loaded, so an earlier resize
        // counts. At a width of 1334, an x of 667 becomes 0.5. The lower limit of 1 prevents a
        // division by zero.
        const Gpu::Size size = window.PixelSize();
        event.tfinger.x = x / float(std::max(size.width, 1));
        event.tfinger.y = y / float(std::max(size.height, 1));
        Push(event);
    };
}

Action ParseWheel(Values& values)
{
    SDL_Event event{};
    event.type = SDL_MOUSEWHEEL;
    int notches = 0;
    if (!(values >> event.wheel.mouseX >> event.wheel.mouseY >> notches))
        return {};
    // SDL counts turns upwards as positive and the script those downwards, so 1 becomes -1.
    event.wheel.y = -notches;
    return [event](Window&) { Push(event); };
}

Action ParseKey(Values& values)
{
    std::string change;
    values >> change;
    SDL_Event event{};
    event.type = change == "down" ? SDL_KEYDOWN : change == "up" ? SDL_KEYUP : 0;
    // Key names may have several words, so the name is the whole rest of the line.
    event.key.keysym.scancode = SDL_GetScancodeFromName(RestOfLine(values).c_str());
    if (event.type == 0 || event.key.keysym.scancode == SDL_SCANCODE_UNKNOWN)
        return {};
    return [event](Window&) { Push(event); };
}

// An event has room for 31 bytes, so long texts are split between characters.
void PushText(std::string_view text)
{
    while (!text.empty())
    {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        // Copies whole characters and returns their bytes. 40 ASCII letters go out as 31 and 9,
        // but two-byte letters go 30 bytes at a time, as the 31st would be half a letter.
        const size_t length = SDL_utf8strlcpy(event.text.text, std::string(text).c_str(), sizeof event.text.text);
        // Goes on by at least one byte, since the loop would never end if nothing was copied.
        text.remove_prefix(std::max<size_t>(length, 1));
        Push(event);
    }
}

Action ParseText(Values& values)
{
    const std::string text = RestOfLine(values);
    if (text.empty())
        return {};
    return [text](Window&) { PushText(text); };
}

Action ParseComposition(Values& values)
{
    // Unlike in ParseText, an empty text is valid here, because it ends the composition.
    return [text = RestOfLine(values)](Window&)
    {
        SDL_Event event{};
        event.type = SDL_TEXTEDITING_EXT;
        event.editExt.text = SDL_strdup(text.c_str()); // freed by the receiver of the event
        // Counted in characters, not bytes: "ni" gives 2, an empty selection behind the text.
        event.editExt.start = Sint32(SDL_utf8strlen(text.c_str()));
        Push(event);
    };
}

// A virtual controller. SDL reports its state like that of a real one.
class VirtualPad
{
public:
    void SetButton(SDL_GameControllerButton button, bool isDown)
    {
        PlugIn();
        SDL_JoystickSetVirtualButton(device, button, isDown);
    }

    // The rest position of triggers is the low end of their axis.
    void SetAxis(SDL_GameControllerAxis axis, float value)
    {
        PlugIn();
        // Stretches 0 to 1 over the whole axis: 0, 0.5 and 1 become -1, 0 and 1, which SDL gets as
        // -32767, 0 and 32767.
        if (IsTrigger(axis))
            value = value * 2 - 1;
        SDL_JoystickSetVirtualAxis(device, axis, Sint16(std::clamp(value, -1.0f, 1.0f) * 32767));
    }

private:
    static bool IsTrigger(SDL_GameControllerAxis axis) { return axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT; }

    void PlugIn()
    {
        // The pad is plugged in by the first pad event that plays, so a script without pad lines
        // adds no controller.
        if (device)
            return;
        int index = 0;
        while (index < SDL_NumJoysticks() && !SDL_JoystickIsVirtual(index)) // another script may have plugged it in
            ++index;
        if (index == SDL_NumJoysticks())
            index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
        device = SDL_JoystickOpen(index);
        // These calls come after device is set, because SetAxis calls PlugIn again. A trigger left
        // at the middle of its axis would count as half pulled.
        SetAxis(SDL_CONTROLLER_AXIS_TRIGGERLEFT, 0);
        SetAxis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 0);
    }

    SDL_Joystick* device = nullptr; // closed by SDL when it ends
};

Action ParsePad(Values& values, const std::shared_ptr<VirtualPad>& pad)
{
    std::string control, value;
    values >> control >> value;

    // Name and value have to fit together: "a down" is a button and "leftx -0.5" an axis, but "a
    // 0.5" is neither.
    const SDL_GameControllerButton button = SDL_GameControllerGetButtonFromString(control.c_str());
    if (button != SDL_CONTROLLER_BUTTON_INVALID && (value == "down" || value == "up"))
        return [pad, button, isDown = value == "down"](Window&) { pad->SetButton(button, isDown); };

    const SDL_GameControllerAxis axis = SDL_GameControllerGetAxisFromString(control.c_str());
    Values number(value);
    float position = 0;
    if (axis != SDL_CONTROLLER_AXIS_INVALID && number >> position)
        return [pad, axis, position](Window&) { pad->SetAxis(axis, position); };
    return {};
}

Action ParseResize(Values& values)
{
    Gpu::Size size;
    if (!(values >> size.width >> size.height) || size.IsEmpty())
        return {};
    return [size](Window& window) { window.Resize(size); };
}

// An event, too, so that the picture shows what the events before it have done
Action ParsePicture(Values& values)
{
    const std::string file = RestOfLine(values);
    if (file.empty())
        return {};
    return [file](Window&)
    {
        SDL_Event event{};
        event.type = SDL_USEREVENT;
        event.user.data1 = SDL_strdup(file.c_str()); // freed by the receiver of the event
        Push(event);
    };
}

// The events that a window manager sends when a window is minimised
void Minimise()
{
    PushWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
}

void Restore()
{
    PushWindowEvent(SDL_WINDOWEVENT_RESTORED);
    PushWindowEvent(SDL_WINDOWEVENT_FOCUS_GAINED);
}

void PushPlain(SDL_EventType type)
{
    SDL_Event event{};
    event.type = type;
    Push(event);
}

Action ParseEvent(const std::string& name, Values& values, const std::shared_ptr<VirtualPad>& pad)
{
    if (name == "touch")
        return ParseTouch(values);
    if (name == "wheel")
        return ParseWheel(values);
    if (name == "key")
        return ParseKey(values);
    if (name == "text")
        return ParseText(values);
    if (name == "compose")
        return ParseComposition(values);
    if (name == "pad")
        return ParsePad(values, pad);
    if (name == "resize")
        return ParseResize(values);
    if (name == "picture")
        return ParsePicture(values);
    if (name == "minimise")
        return [](Window&) { Minimise(); };
    if (name == "restore")
        return [](Window&) { Restore(); };
    if (name == "quit")
        return [](Window&) { PushPlain(SDL_QUIT); };
    if (name == "lowmemory")
        return [](Window&) { PushPlain(SDL_APP_LOWMEMORY); };
    // An unknown name gives an empty Action, which Load reports with the number of the line.
    return {};
}

}

std::optional<InputScript> InputScript::Load(const std::filesystem::path& file, std::string& problem)
{
    std::ifstream stream(file);
    if (!stream)
    {
        problem = file.string() + " can't be read";
        return {};
    }

    InputScript script;
    const auto pad = std::make_shared<VirtualPad>();
    std::string line;
    for (int number = 1; std::getline(stream, line); ++number)
    {
        Values values(line);
        if ((values >> std::ws).eof() || values.peek() == '#')
            continue;
        int frame = 0;
        std::string name;
        values >> frame >> name;
        // If the line doesn't begin with a number, frame is 0 and the line is refused. Otherwise
        // the event's parser reads on in the same stream, right behind the name.
        Action play = frame > 0 ? ParseEvent(name, values, pad) : Action();
        if (!play)
        {
            problem = file.string() + ":" + std::to_string(number) + ": no event: " + line;
            return {};
        }
        script.events.push_back({frame, std::move(play)});
    }
    // The sort must be stable, so that events of the same frame, such as a key going down and up,
    // keep their order in the file.
    std::stable_sort(script.events.begin(), script.events.end(),
                     [](const Event& first, const Event& second) { return first.frame < second.frame; });
    return script;
}

void InputScript::Play(int frame, Window& window)
{
    // Events of frames that were skipped are played late, not dropped: after frame 10, a call with
    // 12 also plays those of 11.
    for (; next < events.size() && events[next].frame <= frame; ++next)
        events[next].play(window);
}

}
