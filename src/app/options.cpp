/*
 * Turns the command line into an Options value, with one table behind both parsing and the help
 * text. ParseOptions compares the words with the table's entries and calls the function of the one
 * that matches, which reads its value from the same reader. Problems aren't thrown but end up as
 * text in options.error, which the caller has to check before using the rest.
 */
#include "app/options.h"

#include <functional>

#include "devtools/straight_to_screen.h"
#include "engine/base/options.h"
#include "engine/base/text.h"

namespace app {
namespace {

// The usage text is also what ParseOptions matches against, so changing the option's name there
// changes what the player has to type.
struct Option {
    const char* usage;
    const char* meaning;
    void (*take)(Options&, engine::OptionReader&);
    bool for_players = false;  // otherwise for developers
};

// The field is a template argument, so each instance is a plain function that fits the pointer in
// Option, and the table can be constexpr.
template <double Options::* Field>
void TakeSeconds(Options& options, engine::OptionReader& words) {
    options.*Field = words.Positive();
}

// If the option is repeated, the last text replaces the earlier ones, unlike --tap and --do, which
// collect theirs.
template <std::string Options::* Field>
void Take(Options& options, engine::OptionReader& words) {
    options.*Field = words.Text();
}

template <bool Options::* Field>
void Switch(Options& options, engine::OptionReader&) {
    options.*Field = true;
}

// Suits decides which screens are allowed. It may be a free function, as for --screen, or a member
// function of the type, as for --until; std::invoke calls both alike.
template <game::State::Type Options::* Field, auto Suits>
void TakeScreen(Options& options, engine::OptionReader& words) {
    options.*Field = game::State::Type::Find(words.Text());
    if (std::invoke(Suits, options.*Field)) return;
    std::vector<std::string_view> screens;
    // The message lists the screens that pass the same test, so it can't disagree with what is
    // accepted.
    for (const game::State::Type& screen : game::State::Type::Tags())
        if (std::invoke(Suits, screen)) screens.push_back(screen.Name());
    words.Refuse("isn't one of " + engine::Join(screens, ", "));
}

void TakeDate(Options& options, engine::OptionReader& words) {
    options.date = words.Date();
}

void TakeTap(Options& options, engine::OptionReader& words) {
    options.taps.push_back(words.Text());
}

void TakeOrder(Options& options, engine::OptionReader& words) {
    options.orders.push_back(words.Text());
    // Set here so that --do works without --developers on the command line.
    options.developers = true;
}

// The order here is the order in the help text, within each of its two groups. An option is listed
// for developers unless its last value is true.
constexpr Option kOptions[] = {
    {"--data FOLDER", "keep your progress in this folder", Take<&Options::data>, true},
    {"--help", "show this list", Switch<&Options::help>, true},
    {"--version", "show the version of the game", Switch<&Options::version>, true},
    {"--headless", "run without a window and without sound", Switch<&Options::headless>},
    {"--seconds N", "quit after N seconds of play", TakeSeconds<&Options::seconds>},
    {"--offline N", "have no network connection for the first N seconds", TakeSeconds<&Options::offline>},
    {"--fast", "run as fast as this machine can instead of in real time", Switch<&Options::fast>},
    {"--screenshot FILE.png", "save a picture of the last frame", Take<&Options::screenshot>},
    {"--film FILE.png", "save a sheet with small pictures of the last 50 moments", Take<&Options::film>},
    {"--apart N", "seconds between two pictures of --film; 0.1 if not given", TakeSeconds<&Options::apart>},
    {"--large", "with --film: larger pictures, but only the last 18", Switch<&Options::large>},
    {"--beginner", "let the computer play as a beginner would; without --data, with your own progress",
     Switch<&Options::beginner>},
    {"--developers", "let F1 open a console that can change everything", Switch<&Options::developers>},
    {"--do COMMAND",
     "run this console command, e.g. \"level 20; fight 31\"; can be repeated;\n"
     "                          turns on --developers",
     TakeOrder},
    {"--frames FILE.csv", "save how long each frame took, and on which screen", Take<&Options::frames>},
    {"--music FILE.csv", "save which music was heard in each second", Take<&Options::music>},
    {"--date DATE", "start the game's clock at this time in UTC, e.g. 2027-01-04T23:59", TakeDate},
    {"--tap NAME", "tap the object with this name as soon as possible; can be repeated", TakeTap},
    {"--screen NAME",
     "open this screen, e.g. Map, as a temporary player with some of everything;\n"
     "                          --do and --tap begin once it is open, --seconds when --do is done",
     TakeScreen<&Options::screen, game::OpensAnytime>},
    {"--until SCREEN", "quit when this screen is open, e.g. Map, and --do is done; exit code 1 if that never happens",
     TakeScreen<&Options::until, &game::State::Type::NeedsDefinition>},
    {"--scene NAME", "open this scene instead of the game, e.g. gallery", Take<&Options::scene>},
};

}  // namespace

Options ParseOptions(const std::vector<std::string>& arguments) {
    Options options;
    engine::OptionReader words(arguments);
    while (words.Next())
        for (const Option& option : kOptions)
            if (words.Is(option.usage)) option.take(options, words);
    options.error = words.Fault();
    // Without a window nobody can close the game, so a picture that is saved at the end needs
    // something that ends the run. For example, --headless --film a.png is refused, but adding
    // --seconds 5 makes it valid. An earlier fault is kept, because this check runs only if there
    // is none.
    const bool saves_picture = !options.screenshot.empty() || !options.film.empty();
    if (options.error.empty() && options.headless && saves_picture && options.seconds == 0 && !options.until)
        options.error =
            "The picture is saved when the game ends, so --headless also needs --seconds N or --until SCREEN";
    return options;
}

std::string OptionList() {
    std::string for_players = "For players:\n", for_developers = "For developers:\n";
    for (const Option& option : kOptions) {
        std::string usage = std::string("  ") + option.usage;
        // Pads the usage to a column of 26 characters: "  --version" has 11 and gets 15 spaces. A
        // usage of more than 24 characters would be cut off. The second lines of long meanings in
        // the table are indented by hand to match, so change them together.
        usage.resize(26, ' ');
        (option.for_players ? for_players : for_developers) += usage + option.meaning + "\n";
    }
    return for_players + "\nKeys: Esc goes back, Enter and Space go on, F11 or Alt+Enter switches to full screen.\n\n" +
           for_developers;
}

}  // namespace app
