#include "app/options.h"

#include <gtest/gtest.h>

TEST(Options, AreReadAndMistakesAreNamed) {
    const app::Options good = app::ParseOptions(
        {"--headless", "--seconds", "2.5", "--tap", "Play", "--tap", "Close", "--screenshot", "end.png"});
    EXPECT_EQ(good.error, "");
    EXPECT_TRUE(good.headless);
    EXPECT_EQ(good.seconds, 2.5);
    EXPECT_EQ(good.taps, (std::vector<std::string>{"Play", "Close"}));
    EXPECT_EQ(good.screenshot, "end.png");

    const std::pair<std::vector<std::string>, const char*> wrong[] = {
        {{"--loud"}, "Unknown option '--loud'"},
        {{"--headless", "--data"}, "--data FOLDER: the value is missing"},
        {{"--seconds", "soon"}, "--seconds N: 'soon' won't do"},
        {{"--seconds", "-1"}, "--seconds N: '-1' won't do"},
    };
    for (const auto& [arguments, error] : wrong) EXPECT_EQ(app::ParseOptions(arguments).error, error);
}
