/*
 * Feeds argument lists to ParseOptions and compares the fields it fills or the error it returns,
 * where an empty error means success.
 */
#include "app/options.h"

#include <gtest/gtest.h>

TEST(Options, AreReadAndMistakesAreNamed) {
    // --tap may be repeated, and its values are kept in order.
    const app::Options good = app::ParseOptions(
        {"--headless", "--seconds", "2.5", "--tap", "Play", "--tap", "Close", "--screenshot", "end.png"});
    EXPECT_EQ(good.error, "");
    EXPECT_TRUE(good.headless);
    EXPECT_EQ(good.seconds, 2.5);
    EXPECT_EQ(good.taps, (std::vector<std::string>{"Play", "Close"}));
    EXPECT_EQ(good.screenshot, "end.png");

    // An option that needs a value doesn't swallow the next option: "--data" before "--headless"
    // counts as missing its value. Yet "-1" is taken as a value and then refused as a number. A
    // near miss such as "--headles" gets a suggestion, while "--volume" gets none.
    const std::pair<std::vector<std::string>, const char*> wrong[] = {
        {{"--volume"}, "Unknown option '--volume'"},
        {{"--headles"}, "Unknown option '--headles'; did you mean \"--headless\"?"},
        {{"--headless", "--data"}, "--data FOLDER: the value is missing"},
        {{"--data", ""}, "--data FOLDER: the value is missing"},
        {{"--data", "--headless"}, "--data FOLDER: the value is missing"},
        {{"--headless", "--screenshot", "end.png"},
         "The picture is saved when the game ends, so --headless also needs --seconds N or --until SCREEN"},
        {{"--seconds", "soon"}, "--seconds N: 'soon' isn't a number above 0"},
        {{"--seconds", "-1"}, "--seconds N: '-1' isn't a number above 0"},
        {{"--date", "soon"}, "--date DATE: 'soon' isn't a date; expected for example 2027-01-04T23:59"},
    };
    for (const auto& [arguments, error] : wrong) EXPECT_EQ(app::ParseOptions(arguments).error, error);
    // Otherwise the game would run forever, because this screen never opens.
    EXPECT_TRUE(app::ParseOptions({"--until", "Mapp"}).error.starts_with("--until SCREEN: 'Mapp' isn't one of Map, "));
    // Only a nest or a hatchery opens this screen, with the creature that hatches.
    EXPECT_TRUE(app::ParseOptions({"--screen", "Hatch"}).error.starts_with("--screen NAME: 'Hatch' isn't one of Map"));
}
