#include "app/options.h"

#include <functional>
#include <ranges>

#include "devtools/straight_to_screen.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"

namespace app {
namespace {

struct Option {
    const char* name;
    const char* value;  // name of the value that follows; null for a switch
    const char* meaning;
    std::function<void(Options&, const std::string&)> take;  // sets `error` if the value is wrong
    bool for_players = false;                                // otherwise for developers
};

template <double Options::* Field>
void TakeSeconds(Options& options, const std::string& value) {
    options.*Field = engine::ParseNumber<double>(value).value_or(0);
    if (options.*Field <= 0) options.error = "'" + value + "' isn't a number above 0";
}

template <std::string Options::* Field>
void Take(Options& options, const std::string& value) {
    options.*Field = value;
}

template <bool Options::* Field>
void Switch(Options& options, const std::string&) {
    options.*Field = true;
}

template <game::State::Type Options::* Field, auto Suits>
void TakeScreen(Options& options, const std::string& value) {
    options.*Field = game::State::Type::Find(value);
    if (std::invoke(Suits, options.*Field)) return;
    std::vector<std::string_view> screens;
    for (const game::State::Type& screen : game::State::Type::Tags())
        if (std::invoke(Suits, screen)) screens.push_back(screen.Name());
    options.error = "'" + value + "' isn't one of " + engine::Join(screens, ", ");
}

void TakeDate(Options& options, const std::string& value) {
    options.date = engine::ParseDate(value, engine::Zone::Utc);
    if (!options.date) options.error = "'" + value + "' isn't a date; expected for example 2027-01-04T23:59";
}

void TakeTap(Options& options, const std::string& value) {
    options.taps.push_back(value);
}

void TakeOrder(Options& options, const std::string& value) {
    options.orders.push_back(value);
    options.developers = true;
}

const std::vector<Option>& All() {
    static const std::vector<Option> options = {
        {"--data", "FOLDER", "keep your progress in this folder", Take<&Options::data>, true},
        {"--help", nullptr, "show this list", Switch<&Options::help>, true},
        {"--version", nullptr, "show the version of the game", Switch<&Options::version>, true},
        {"--headless", nullptr, "run without a window and without sound", Switch<&Options::headless>},
        {"--seconds", "N", "quit after N seconds of play", TakeSeconds<&Options::seconds>},
        {"--offline", "N", "have no network connection for the first N seconds", TakeSeconds<&Options::offline>},
        {"--fast", nullptr, "run as fast as this machine can instead of in real time", Switch<&Options::fast>},
        {"--screenshot", "FILE.png", "save a picture of the last frame", Take<&Options::screenshot>},
        {"--film", "FILE.png", "save a sheet with small pictures of the last 50 moments", Take<&Options::film>},
        {"--apart", "N", "seconds between two pictures of --film; 0.1 if not given", TakeSeconds<&Options::apart>},
        {"--large", nullptr, "with --film: larger pictures, but only the last 18", Switch<&Options::large>},
        {"--beginner", nullptr, "let the computer play as a beginner would; without --data, with your own progress",
         Switch<&Options::beginner>},
        {"--developers", nullptr, "let F1 open a console that can change everything", Switch<&Options::developers>},
        {"--do", "COMMAND",
         "run this console command, e.g. \"level 20; fight 31\"; can be repeated;\n"
         "                          turns on --developers",
         TakeOrder},
        {"--frames", "FILE.csv", "save how long each frame took, and on which screen", Take<&Options::frames>},
        {"--music", "FILE.csv", "save which music was heard in each second", Take<&Options::music>},
        {"--date", "DATE", "start the game's clock at this time in UTC, e.g. 2027-01-04T23:59", TakeDate},
        {"--tap", "NAME", "tap the object with this name as soon as possible; can be repeated", TakeTap},
        {"--screen", "NAME",
         "open this screen, e.g. Map, as a temporary player with some of everything;\n"
         "                          --do and --tap begin once it is open, --seconds when --do is done",
         TakeScreen<&Options::screen, game::OpensAnytime>},
        {"--until", "SCREEN",
         "quit when this screen is open, e.g. Map, and --do is done; exit code 1 if that never happens",
         TakeScreen<&Options::until, &game::State::Type::NeedsDefinition>},
        {"--scene", "NAME", "open this scene instead of the game, e.g. gallery", Take<&Options::scene>},
    };
    return options;
}

std::string Usage(const Option& option) {
    return option.value ? std::string(option.name) + " " + option.value : option.name;
}

// Otherwise "--data --headless" would create a folder called "--headless".
bool IsNoValue(const std::string& argument) {
    return argument.empty() || argument.starts_with("--");
}

}  // namespace

Options ParseOptions(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size() && options.error.empty(); ++i) {
        const Option* known = nullptr;
        for (const Option& option : All())
            if (arguments[i] == option.name) known = &option;
        if (!known) {
            options.error = "Unknown option '" + arguments[i] + "'" +
                            engine::DidYouMean(arguments[i], std::views::transform(All(), &Option::name));
        } else if (known->value && (i + 1 == arguments.size() || IsNoValue(arguments[i + 1]))) {
            options.error = Usage(*known) + ": the value is missing";
        } else {
            known->take(options, known->value ? arguments[++i] : "");
            if (!options.error.empty()) options.error = Usage(*known) + ": " + options.error;
        }
    }
    const bool saves_picture = !options.screenshot.empty() || !options.film.empty();
    if (options.error.empty() && options.headless && saves_picture && options.seconds == 0 && !options.until)
        options.error =
            "The picture is saved when the game ends, so --headless also needs --seconds N or --until SCREEN";
    return options;
}

std::string OptionList() {
    std::string for_players = "For players:\n", for_developers = "For developers:\n";
    for (const Option& option : All()) {
        std::string usage = "  " + Usage(option);
        usage.resize(26, ' ');
        (option.for_players ? for_players : for_developers) += usage + option.meaning + "\n";
    }
    return for_players + "\nKeys: Esc goes back, Enter and Space go on, F11 or Alt+Enter switches to full screen.\n\n" +
           for_developers;
}

}  // namespace app
