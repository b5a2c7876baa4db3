/*
 * Turns the command line into Options by looking up each argument in one table, whose functions
 * store a value and tell whether it is usable. A value stands behind an equals sign or in the next
 * argument. The first argument that doesn't fit ends parsing with an ArgumentError, and an option
 * given twice keeps its later value.
 */
#include "runtime/base/Options.h"

#include <algorithm>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Runtime {

namespace {

struct Option {
    std::string_view name;
    std::string_view value;  // what it takes, as the help calls it; empty for a switch
    bool (*apply)(Options&, std::string_view);
};

// "1080x1920" splits into two sides; "1080" gives only one, so both become 0 and the size is
// refused, as is a side of 0.
bool applySize(Options& options, std::string_view text) {
    const auto sides = split(text, 'x');
    const auto width = sides.size() == 2 ? parseWhole<uint16_t>(sides[0]) : std::nullopt;
    const auto height = sides.size() == 2 ? parseWhole<uint16_t>(sides[1]) : std::nullopt;
    options.width = width.value_or(0);
    options.height = height.value_or(0);
    return options.width > 0 && options.height > 0;
}

// Each function stores first and judges afterwards; a refused value is lost with the local options
// when parse() throws. For --after, unreadable text becomes -1 and so fails the same test as a
// negative number.
constexpr Option ALL[] = {
    {"--headless", "", [](Options& options, std::string_view) { return options.headless = true; }},
    {"--data", "DIR", [](Options& options, std::string_view text) { return !(options.data = text).empty(); }},
    {"--assets", "DIR", [](Options& options, std::string_view text) { return !(options.assets = text).empty(); }},
    {"--seed", "N",
     [](Options& options, std::string_view text) { return (options.seed = parseWhole<uint64_t>(text)).has_value(); }},
    {"--size", "WxH", applySize},
    {"--scene", "NAME", [](Options& options, std::string_view text) { return !(options.scene = text).empty(); }},
    {"--screenshot", "FILE",
     [](Options& options, std::string_view text) {
         options.headless = true;
         return !(options.screenshot = text).empty();
     }},
    {"--after", "SECONDS",
     [](Options& options, std::string_view text) { return (options.after = parseFloat(text).value_or(-1)) >= 0; }},
};

std::string complaintAbout(const Option& option, std::string_view value) {
    const std::string name(option.name);
    if (option.value.empty()) return name + " takes no value.";
    const std::string_view wanted = value.empty() ? "a" : "another";
    return Runtime::format("This option needs {0} value: {1} {2}", wanted, name, option.value);
}

}  // namespace

Options Options::parse(std::span<const char* const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        // Without a sign, find() gives npos, which is cut to the whole length. "--seed=7" has it
        // at 6, so the name is "--seed" and the value "7".
        const size_t equals = std::min(argument.find('='), argument.size());
        const std::string name(argument.substr(0, equals));
        const auto* option =
            std::find_if(std::begin(ALL), std::end(ALL), [&](const Option& o) { return o.name == name; });
        if (option == std::end(ALL))
            throw ArgumentError("There is no option " + name + "; ./play --help lists them all.");

        std::optional<std::string_view> value;
        if (equals < argument.size())
            value = argument.substr(equals + 1);
        else if (!option->value.empty() && i + 1 < arguments.size())
            value = arguments[++i];
        // A value must be there exactly when the option takes one, so "--headless=" is refused
        // although its value is empty.
        const bool fits = value.has_value() != option->value.empty();
        if (!fits || !option->apply(options, value.value_or("")))
            throw ArgumentError(complaintAbout(*option, value.value_or("")));
    }
    return options;
}

Options& Options::current() {
    static Options options;
    return options;
}

}  // namespace Runtime
