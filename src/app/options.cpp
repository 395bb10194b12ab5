#include "app/options.h"

#include <functional>

#include "content/types/state_type.h"
#include "engine/base/date.h"
#include "engine/base/text.h"

namespace app {
namespace {

struct Option {
    const char* name;
    const char* value;  // what stands behind it; none for a switch
    const char* meaning;
    std::function<bool(Options&, const std::string&)> take;  // false: not a sensible value
};

template <double Options::*Field>
bool TakeSeconds(Options& options, const std::string& value) {
    const std::optional<double> seconds = engine::ParseNumber<double>(value);
    if (!seconds || *seconds <= 0) return false;
    options.*Field = *seconds;
    return true;
}

template <std::string Options::*Field>
bool Take(Options& options, const std::string& value) {
    options.*Field = value;
    return !value.empty();
}

template <bool Options::*Field>
bool Switch(Options& options, const std::string&) {
    return options.*Field = true;
}

bool TakeScreen(Options& options, const std::string& value) {
    options.screen = value;
    if (game::State::Type::Find(value).NeedsDefinition()) return true;
    std::vector<std::string_view> screens;
    for (const game::State::Type& screen : game::State::Type::Tags())
        if (screen.NeedsDefinition()) screens.push_back(screen.Name());
    options.error = "There is no screen '" + value + "', only " + engine::Join(screens, ", ");
    return false;
}

bool TakeDate(Options& options, const std::string& value) {
    options.date = value;
    return engine::ParseDate(value, engine::Zone::Utc).has_value();
}

bool TakeTap(Options& options, const std::string& value) {
    options.taps.push_back(value);
    return !value.empty();
}

bool TakeOrder(Options& options, const std::string& value) {
    options.orders.push_back(value);
    options.developers = true;
    return !value.empty();
}

const std::vector<Option>& All() {
    static const std::vector<Option> options = {
        {"--headless", nullptr, "without a window and without sound", Switch<&Options::headless>},
        {"--seconds", "N", "end after N seconds of play", TakeSeconds<&Options::seconds>},
        {"--offline", "N", "without a connection for the first N seconds", TakeSeconds<&Options::offline>},
        {"--fast", nullptr, "step time as fast as this machine can", Switch<&Options::fast>},
        {"--screenshot", "FILE.png", "write the last picture there", Take<&Options::screenshot>},
        {"--film", "FILE.png", "write a sheet of the last 50 pictures there, small ones", Take<&Options::film>},
        {"--apart", "N", "so many seconds between two of them; 0.1", TakeSeconds<&Options::apart>},
        {"--large", nullptr, "the last 18 instead, and larger", Switch<&Options::large>},
        {"--beginner", nullptr, "somebody who is new to the game plays it", Switch<&Options::beginner>},
        {"--developers", nullptr, "the game for those who make it: F1 opens a console that can change everything",
         Switch<&Options::developers>},
        {"--do", "COMMAND", "the same, and begin with this in the console; repeat it for more: \"level 20; fight 31\"",
         TakeOrder},
        {"--frames", "FILE.csv", "write there how long each frame took, and on which screen", Take<&Options::frames>},
        {"--music", "FILE.csv", "write there which music was heard in each second", Take<&Options::music>},
        {"--data", "DIR", "keep the player's data in this folder", Take<&Options::data>},
        {"--date", "DATE", "as if it were then, in UTC: 2027-01-04T23:59", TakeDate},
        {"--tap", "NAME", "tap the object of that name as soon as it can be tapped; repeat it for more", TakeTap},
        {"--screen", "NAME",
         "open this screen as a player who has some of everything, and forget him afterwards: Map. Seconds and taps "
         "count from there",
         TakeScreen},
        {"--until", "SCREEN", "end when this screen is open, with code 1 if it never was: Map", Take<&Options::until>},
        {"--scene", "NAME", "start with another scene: gallery", Take<&Options::scene>},
        {"--help", nullptr, "show this list", Switch<&Options::help>},
    };
    return options;
}

std::string Usage(const Option& option) {
    return option.value ? std::string(option.name) + " " + option.value : option.name;
}

}  // namespace

Options ParseOptions(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size() && options.error.empty(); ++i) {
        const Option* known = nullptr;
        for (const Option& option : All())
            if (arguments[i] == option.name) known = &option;
        if (!known) {
            options.error = "Unknown option '" + arguments[i] + "'";
        } else if (known->value && i + 1 == arguments.size()) {
            options.error = Usage(*known) + ": the value is missing";
        } else if (const std::string value = known->value ? arguments[++i] : "";
                   !known->take(options, value) && options.error.empty()) {
            options.error = Usage(*known) + ": '" + value + "' won't do";
        }
    }
    return options;
}

std::string OptionList() {
    std::string list;
    for (const Option& option : All()) {
        std::string usage = "  " + Usage(option);
        usage.resize(26, ' ');
        list += usage + option.meaning + "\n";
    }
    return list;
}

}  // namespace app
