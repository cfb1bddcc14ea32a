#include "engine/ui/input/InputCodes.h"

#include "engine/core/AsciiString.h"
#include "engine/core/Format.h"

#include <unordered_map>

namespace Tavrel
{
namespace
{
using App::Key;

// Keys have their numbers by the place on an old keyboard, row after row.
constexpr struct
{
    const char* name;
    int code;
    Key key;
} Keys[] = {
    {"Escape", InputCode::Escape, Key::Escape},
    {"1", 2, Key::Digit1},
    {"2", 3, Key::Digit2},
    {"3", 4, Key::Digit3},
    {"4", 5, Key::Digit4},
    {"5", 6, Key::Digit5},
    {"6", 7, Key::Digit6},
    {"7", 8, Key::Digit7},
    {"8", 9, Key::Digit8},
    {"9", 10, Key::Digit9},
    {"0", 11, Key::Digit0},
    {"Minus", 12, Key::Minus},
    {"Equals", 13, Key::Equals},
    {"Backspace", 14, Key::Backspace},
    {"Tab", 15, Key::Tab},
    {"Q", 16, Key::Q},
    {"W", 17, Key::W},
    {"E", 18, Key::E},
    {"R", 19, Key::R},
    {"T", 20, Key::T},
    {"Y", 21, Key::Y},
    {"U", 22, Key::U},
    {"I", 23, Key::I},
    {"O", 24, Key::O},
    {"P", 25, Key::P},
    {"LeftBracket", 26, Key::LeftBracket},
    {"RightBracket", 27, Key::RightBracket},
    {"Enter", InputCode::Return, Key::Return},
    {"LeftCtrl", 30, Key::LeftControl},
    {"A", 31, Key::A},
    {"S", 32, Key::S},
    {"D", 33, Key::D},
    {"F", 34, Key::F},
    {"G", 35, Key::G},
    {"H", 36, Key::H},
    {"J", 37, Key::J},
    {"K", 38, Key::K},
    {"L", 39, Key::L},
    {"Semicolon", 40, Key::Semicolon},
    {"Apostrophe", 41, Key::Apostrophe},
    {"Grave", 42, Key::Grave},
    {"LeftShift", 43, Key::LeftShift},
    {"Backslash", 44, Key::Backslash},
    {"Z", 45, Key::Z},
    {"X", 46, Key::X},
    {"C", 47, Key::C},
    {"V", 48, Key::V},
    {"B", 49, Key::B},
    {"N", 50, Key::N},
    {"M", 51, Key::M},
    {"Comma", 52, Key::Comma},
    {"Period", 53, Key::Period},
    {"Slash", 54, Key::Slash},
    {"RightShift", 55, Key::RightShift},
    {"LeftAlt", 57, Key::LeftAlt},
    {"Space", InputCode::Space, Key::Space},
    {"CapsLock", 59, Key::CapsLock},
    {"F1", 60, Key::F1},
    {"F2", 61, Key::F2},
    {"F3", 62, Key::F3},
    {"F4", 63, Key::F4},
    {"F5", 64, Key::F5},
    {"F6", 65, Key::F6},
    {"F7", 66, Key::F7},
    {"F8", 67, Key::F8},
    {"F9", 68, Key::F9},
    {"F10", 69, Key::F10},
    {"F11", 70, Key::F11},
    {"F12", 71, Key::F12},
    {"KeypadEnter", 91, Key::KeypadEnter},
    {"RightCtrl", 92, Key::RightControl},
    {"RightAlt", 93, Key::RightAlt},
    {"Home", 94, Key::Home},
    {"Up", InputCode::Up, Key::Up},
    {"PageUp", 96, Key::PageUp},
    {"Left", InputCode::Left, Key::Left},
    {"Right", InputCode::Right, Key::Right},
    {"End", 99, Key::End},
    {"Down", InputCode::Down, Key::Down},
    {"PageDown", 101, Key::PageDown},
    {"Insert", 102, Key::Insert},
    {"Delete", 103, Key::Delete},
};

constexpr struct
{
    const char* name;
    int code;
} Controls[] = {
    {"MouseAxisX", InputCode::MouseAxisX},
    {"MouseAxisY", InputCode::MouseAxisY},
    {"MouseAxisZ", 136},
    {"AccelAxisX", 185},
    {"AccelAxisY", 186},
    {"AccelAxisZ", 187},
    {"Gamepad_DPad_Up", InputCode::PadUp},
    {"Gamepad_DPad_Down", InputCode::PadDown},
    {"Gamepad_DPad_Left", InputCode::PadLeft},
    {"Gamepad_DPad_Right", InputCode::PadRight},
    {"Gamepad_A", InputCode::PadA},
    {"Gamepad_B", InputCode::PadB},
    {"Gamepad_X", InputCode::PadX},
    {"Gamepad_Y", InputCode::PadY},
    {"Gamepad_LeftShoulder", InputCode::PadLeftShoulder},
    {"Gamepad_RightShoulder", InputCode::PadRightShoulder},
    {"Gamepad_Pause", InputCode::PadPause},
    {"Gamepad_Start", InputCode::PadStart},
    {"Gamepad_Select", InputCode::PadSelect},
    {"Gamepad_LeftStickPress", InputCode::PadLeftStick},
    {"Gamepad_RightStickPress", InputCode::PadRightStick},
    {"Gamepad_LeftStickX", InputCode::PadLeftX},
    {"Gamepad_LeftStickY", InputCode::PadLeftY},
    {"Gamepad_RightStickX", InputCode::PadRightX},
    {"Gamepad_RightStickY", InputCode::PadRightY},
    {"Gamepad_LeftTrigger", InputCode::PadLeftTrigger},
    {"Gamepad_RightTrigger", InputCode::PadRightTrigger},
    {"Pointer", InputCode::Pointer},
};

constexpr struct
{
    const char* name;
    int firstCode;
    int count;
} NumberedControls[] = {
    {"MouseButton{0}", InputCode::MouseButton1, 8},
    {"Touch{0}", InputCode::Touch1, 16},
    {"TouchAxisX{0}", InputCode::TouchAxisX1, 16},
    {"TouchAxisY{0}", InputCode::TouchAxisY1, 16},
};

using Codes = std::unordered_map<uint32_t, int>;

Codes MakeCodesByName()
{
    Codes codes;
    const auto add = [&codes](const AsciiString& name, int code) { codes.emplace(name.GetHash(), code); };
    for (const auto& key : Keys)
        add(key.name, key.code);
    for (const auto& control : Controls)
        add(control.name, control.code);
    for (const auto& control : NumberedControls)
        for (int i = 0; i < control.count; ++i)
            add(Format(control.name, i + 1), control.firstCode + i);
    return codes;
}
}

int FindInputCode(std::string_view name)
{
    static const Codes codes = MakeCodesByName();
    const auto found = codes.find(AsciiString(name).GetHash());
    return found == codes.end() ? InputCode::None : found->second;
}

int GetInputCode(App::Key key)
{
    for (const auto& known : Keys)
        if (known.key == key)
            return known.code;
    return InputCode::None;
}
}
