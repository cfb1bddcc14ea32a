/*
 * Turns the command line into an Options value. Parse looks each name up in OptionTable, whose
 * entries pair it with a function that checks the value and stores it. If that function returns
 * false, parsing stops with a message that quotes the option and its value. An option given twice
 * keeps its last value.
 */
#include "platform/app/Options.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <string_view>

namespace App
{

namespace
{

template <typename Number>
bool ReadNumber(std::string_view text, Number& number)
{
    // from_chars accepts neither blanks nor a plus sign at the start, and it stops at the first
    // character that doesn't fit. The check of `end` therefore refuses "12x", and empty text is an
    // error.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

bool ReadFrames(Options& options, std::string_view value)
{
    return ReadNumber(value, options.frames) && options.frames > 0;
}

// emplace sets the seed to 0 first, so that there is a number to read into. If reading fails,
// Parse drops all options.
bool ReadSeed(Options& options, std::string_view value) { return ReadNumber(value, options.seed.emplace()); }

bool ReadWorkers(Options& options, std::string_view value) { return ReadNumber(value, options.workerDelay.emplace()); }

bool ReadInsets(Options& options, std::string_view value)
{
    Options::Insets& insets = options.insets;
    for (float* side : {&insets.left, &insets.top, &insets.right, &insets.bottom})
    {
        // Without a further comma the whole rest is taken. "1,2,3" fails because the fourth side
        // finds empty text, and "1,2,3,4,5" because "5" is left over.
        const size_t comma = std::min(value.find(','), value.size());
        // Written this way round, the test also refuses "nan", which from_chars can read.
        if (!ReadNumber(value.substr(0, comma), *side) || !(*side >= 0))
            return false;
        value.remove_prefix(std::min(comma + 1, value.size()));
    }
    return value.empty();
}

template <auto member>
bool ReadText(Options& options, std::string_view value)
{
    options.*member = value;
    return !value.empty();
}

template <auto member>
bool Switch(Options& options, std::string_view)
{
    // The assignment yields true, so a switch can't fail.
    return options.*member = true;
}

struct Option
{
    std::string_view name;
    bool takesValue;
    bool (*read)(Options&, std::string_view value);
};

constexpr std::array OptionTable = {
    Option{"--offscreen", false, Switch<&Options::isOffscreen>},
    Option{"--tablet", false, Switch<&Options::isTablet>},
    Option{"--frames", true, ReadFrames},
    Option{"--seed", true, ReadSeed},
    Option{"--screenshot", true, ReadText<&Options::screenshot>},
    Option{"--input", true, ReadText<&Options::input>},
    Option{"--bundle", true, ReadText<&Options::bundle>},
    Option{"--documents", true, ReadText<&Options::documents>},
    Option{"--screen", true, ReadText<&Options::screen>},
    Option{"--insets", true, ReadInsets},
    Option{"--workers", true, ReadWorkers},
};

const Option* Find(std::string_view name)
{
    for (const Option& option : OptionTable)
        if (option.name == name)
            return &option;
    return nullptr;
}

}

std::optional<Options> Options::Parse(int count, const char* const* arguments, std::string& problem)
{
    Options options;
    for (int i = 1; i < count; ++i)
    {
        const std::string name = arguments[i];
        // Links are told from options by their colon and the missing dash. The last link counts.
        if (!name.starts_with('-') && name.find(':') != std::string::npos)
        {
            options.openedUrl = name;
            continue;
        }
        const Option* option = Find(name);
        if (!option)
        {
            problem = "unknown option " + name;
            return {};
        }
        // This has to come before `++i` below, which would otherwise read past the arguments.
        if (option->takesValue && i + 1 == count)
        {
            problem = name + " needs a value";
            return {};
        }
        const std::string value = option->takesValue ? arguments[++i] : "";
        if (!option->read(options, value))
        {
            problem = name + " can't take \"" + value + "\"";
            return {};
        }
    }
    return options;
}

const char* Options::Usage()
{
    return "quillmere [--offscreen] [--frames N] [--screenshot FILE] [--input FILE] [--seed N]\n"
           "          [--bundle DIR] [--documents DIR] [--tablet] [--screen NAME]\n"
           "          [--insets LEFT,TOP,RIGHT,BOTTOM] [--workers MS] [LINK]\n";
}

}
