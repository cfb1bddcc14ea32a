/*
 * Translates names from binding files and the platform's keys into the engine's input codes. Keys
 * are listed once with platform key, code and name, so Find and Of agree on them. Numbered inputs
 * such as touches are stored as ranges, and the rest as single names. Both lookups walk the tables
 * from the start and answer 0 when nothing fits, which is clear because no row has the code 0.
 */
#include "engine/ui/input/InputCodes.h"

#include "engine/core/AsciiString.h"

#include <charconv>

namespace Tavrel::InputCode
{
namespace
{
using App::Key;

// One key, reachable both by its platform value and by its name. The name is what binding files
// contain, so changing it breaks their entries.
struct KeyRow
{
    Key key;
    int code;
    std::string_view name;
};

// In the order of a keyboard's rows
constexpr KeyRow Keys[] = {
    {Key::Escape, Escape, "Escape"},
    {Key::Digit1, 3, "1"},
    {Key::Digit2, 4, "2"},
    {Key::Digit3, 5, "3"},
    {Key::Digit4, 6, "4"},
    {Key::Digit5, 7, "5"},
    {Key::Digit6, 8, "6"},
    {Key::Digit7, 9, "7"},
    {Key::Digit8, 10, "8"},
    {Key::Digit9, 11, "9"},
    {Key::Digit0, 12, "0"},
    {Key::Minus, 13, "Minus"},
    {Key::Equals, 14, "Equals"},
    {Key::Backspace, 15, "Backspace"},
    {Key::Tab, 16, "Tab"},
    {Key::Q, 17, "Q"},
    {Key::W, 18, "W"},
    {Key::E, 19, "E"},
    {Key::R, 20, "R"},
    {Key::T, 21, "T"},
    {Key::Y, 22, "Y"},
    {Key::U, 23, "U"},
    {Key::I, 24, "I"},
    {Key::O, 25, "O"},
    {Key::P, 26, "P"},
    {Key::LeftBracket, 27, "LeftBracket"},
    {Key::RightBracket, 28, "RightBracket"},
    {Key::Return, Return, "Enter"},
    {Key::LeftControl, 30, "LeftCtrl"},
    {Key::A, 31, "A"},
    {Key::S, 32, "S"},
    {Key::D, 33, "D"},
    {Key::F, 34, "F"},
    {Key::G, 35, "G"},
    {Key::H, 36, "H"},
    {Key::J, 37, "J"},
    {Key::K, 38, "K"},
    {Key::L, 39, "L"},
    {Key::Semicolon, 40, "Semicolon"},
    {Key::Apostrophe, 41, "Apostrophe"},
    {Key::Grave, 42, "Grave"},
    {Key::LeftShift, 43, "LeftShift"},
    {Key::Backslash, 44, "Backslash"},
    {Key::Z, 45, "Z"},
    {Key::X, 46, "X"},
    {Key::C, 47, "C"},
    {Key::V, 48, "V"},
    {Key::B, 49, "B"},
    {Key::N, 50, "N"},
    {Key::M, 51, "M"},
    {Key::Comma, 52, "Comma"},
    {Key::Period, 53, "Period"},
    {Key::Slash, 54, "Slash"},
    {Key::RightShift, 55, "RightShift"},
    {Key::LeftAlt, 57, "LeftAlt"},
    {Key::Space, Space, "Space"},
    {Key::F1, 60, "F1"},
    {Key::F2, 61, "F2"},
    {Key::F3, 62, "F3"},
    {Key::F4, 63, "F4"},
    {Key::F5, 64, "F5"},
    {Key::F6, 65, "F6"},
    {Key::F7, 66, "F7"},
    {Key::F8, 67, "F8"},
    {Key::F9, 68, "F9"},
    {Key::F10, 69, "F10"},
    {Key::F11, 70, "F11"},
    {Key::F12, 71, "F12"},
    {Key::KeypadEnter, 91, "KeypadEnter"},
    {Key::RightControl, 92, "RightCtrl"},
    {Key::RightAlt, 93, "RightAlt"},
    {Key::Home, 94, "Home"},
    {Key::Up, Up, "Up"},
    {Key::PageUp, 96, "PageUp"},
    {Key::Left, Left, "Left"},
    {Key::Right, Right, "Right"},
    {Key::End, 99, "End"},
    {Key::Down, Down, "Down"},
    {Key::PageDown, 101, "PageDown"},
    {Key::Insert, 102, "Insert"},
    {Key::Delete, 103, "Delete"},
};

// Names that can be followed by a number
struct GroupRow
{
    std::string_view name;
    int first;
    int count;
};
// The ranges fill the gaps between other codes exactly: mouse buttons take 126 to 133 and
// MouseAxisX is 134, touches take 137 to 152 and TouchAxisX1 is 153. A higher count would run into
// the codes that follow.
constexpr GroupRow Groups[] = {{"MouseButton", MouseButton1, 8},
                               {"Touch", Touch1, 16},
                               {"TouchAxisX", TouchAxisX1, 16},
                               {"TouchAxisY", TouchAxisY1, 16}};

// An input without a platform key, so Of can't return it.
struct NameRow
{
    std::string_view name;
    int code;
};
// These names are matched whole and before the groups. Some codes stand here as plain numbers;
// they have to stay apart from the constants and ranges.
constexpr NameRow Others[] = {{"MouseAxisX", MouseAxisX},
                              {"MouseAxisY", MouseAxisY},
                              {"MouseAxisZ", 136},
                              {"AccelAxisX", 185},
                              {"AccelAxisY", 186},
                              {"AccelAxisZ", 187},
                              {"Gamepad_DPad_Up", PadUp},
                              {"Gamepad_DPad_Down", PadDown},
                              {"Gamepad_DPad_Left", PadLeft},
                              {"Gamepad_DPad_Right", PadRight},
                              {"Gamepad_A", PadA},
                              {"Gamepad_B", 224},
                              {"Gamepad_X", 225},
                              {"Gamepad_Y", 226},
                              {"Gamepad_LeftShoulder", 227},
                              {"Gamepad_RightShoulder", 228},
                              {"Gamepad_Pause", PadPause},
                              {"Gamepad_Start", PadStart},
                              {"Gamepad_Select", PadSelect},
                              {"Gamepad_LeftStickPress", 232},
                              {"Gamepad_RightStickPress", 233},
                              {"Gamepad_LeftStickX", PadLeftStickX},
                              {"Gamepad_LeftStickY", PadLeftStickY},
                              {"Gamepad_RightStickX", PadRightStickX},
                              {"Gamepad_RightStickY", PadRightStickY},
                              {"Gamepad_LeftTrigger", PadLeftTrigger},
                              {"Gamepad_RightTrigger", PadRightTrigger},
                              {"Pointer", Pointer}};
}

// Tries whole names first and only then splits off a number. This lets "1" find the digit key with
// code 3 and "F1" the key with code 60, although both end in digits.
int Find(std::string_view text)
{
    const AsciiString name(text);
    for (const KeyRow& row : Keys)
        if (name.EqualsNoCase(row.name))
            return row.code;
    for (const NameRow& row : Others)
        if (name.EqualsNoCase(row.name))
            return row.code;

    // Counts the characters before the trailing digits. Text of digits alone gives npos, and
    // adding 1 wraps that to 0, so the group name is empty and the whole text is the number.
    const size_t letters = text.find_last_not_of("0123456789") + 1;
    int number = 0;
    // Leaves number at 0 when there are no digits or the value doesn't fit an int; the range check
    // below then rejects it, so "Touch" alone is unknown.
    std::from_chars(text.data() + letters, text.data() + text.size(), number);
    for (const GroupRow& row : Groups)
        if (AsciiString(text.substr(0, letters)).EqualsNoCase(row.name) && number >= 1 && number <= row.count)
            return row.first + number - 1;
    return 0;
}

// Compares the platform key and not the name, so Key::Return gives 29 although its name is
// "Enter".
int Of(App::Key key)
{
    for (const KeyRow& row : Keys)
        if (row.key == key)
            return row.code;
    return 0;
}
}
