/*
 * Checks number conversion, number patterns, format strings, splitting and Unicode text. Parsing
 * and Format report failure through an empty result, and Format also logs an error. Text is UTF-8,
 * but widths and character counts go by code points, not bytes.
 */
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace engine {
namespace {

TEST(Text, NumbersSurviveConversionToTextAndBack) {
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(100000.0), "100000");
    EXPECT_EQ(ToText(-0.0), "0");
    EXPECT_EQ(ToText(1e20), "1E+20");
    // Compared exactly, so the text needs enough digits to lead back to the same double.
    for (double value : {1.0 / 3, -1e-300, 123456789012345678.0, 63842515200.123})
        EXPECT_EQ(ParseNumber<double>(ToText(value)), value);
    for (float value : {1.0f / 3, 3.4e38f, 1e-40f}) EXPECT_EQ(ParseNumber<float>(ToText(value)), value);
    EXPECT_EQ(ParseNumber<unsigned long>(ToText(UINT64_MAX)), UINT64_MAX);
}

TEST(Text, ParsesOnlyTextsThatAreNumbersThroughout) {
    EXPECT_EQ(ParseNumber<int>(" +12 "), 12);
    EXPECT_EQ(ParseNumber<float>("-1.5e2"), -150.0f);
    // A number too small for a float becomes 0, whereas one too large for a double, such as 1e999,
    // is refused.
    EXPECT_EQ(ParseNumber<float>("1e-60"), 0.0f);
    for (const char* text : {"", "x", "1x", "1.0", "3000000000", "+-1", "0x10"})
        EXPECT_FALSE(ParseNumber<int>(text)) << text;
    for (const char* text : {"", "inf", "nan", "1,5", "1e999", "."}) EXPECT_FALSE(ParseNumber<double>(text)) << text;
    EXPECT_FALSE(ParseNumber<unsigned>("-1"));
    EXPECT_EQ(ParseBool(" TRUE"), true);
    EXPECT_FALSE(ParseBool("1"));
}

TEST(Text, FormatsNumbersByPattern) {
    // Halves are rounded away from zero as they read in decimal: 1.005 gives 1.01, although the
    // double is slightly less. A 0 forces a digit, while a # leaves out one that isn't needed. A
    // result that rounds to zero loses its minus sign.
    const struct {
        double value;
        const char *pattern, *text;
    } cases[] = {
        {16.666, "0.0", "16.7"},
        {59.6, "0.", "60"},
        {1.5, "0.#", "1.5"},
        {2, "0.#", "2"},
        {1.005, "0.00", "1.01"},
        {0.25, "0.0", "0.3"},
        {9.96, "0.0", "10.0"},
        {-0.04, "0.0", "0.0"},
        {0.5, "#.##", ".5"},
        {7, "00", "07"},
        {123, "00", "123"},
        {0.256, "0%", "26%"},
        {0, "0%", "0%"},
        {1234567.891, "N0", "1,234,568"},
        {1234.5, "N2", "1,234.50"},
        {-999, "N0", "-999"},
        {0.004, "F2", "0.00"},
        {5, "D3", "005"},
        {12, "x0 gold", "x12 gold"},
        {0, "0.##", "0"},
        {1e21, "0", "1000000000000000000000"},
        {100, "0", "100"},
        {0.05, "0.0#", "0.05"},
        {1000000, "#,##0.##", "1,000,000"},
    };
    for (const auto& [value, pattern, text] : cases)
        EXPECT_EQ(FormatNumber(value, pattern), text) << value << " " << pattern;
    // The decimal separator comes first, then the one for thousands.
    EXPECT_EQ(FormatNumber(1234.5f, "N1", {",", "."}), "1.234,5");
    // The magnitude is one more than an int64 can hold, and the last digits must survive.
    EXPECT_EQ(FormatNumber(INT64_MIN, "N0"), "-9,223,372,036,854,775,808");
}

TEST(Text, FillsFormatStrings) {
    EXPECT_EQ(Format("{1}-{0}", "x", std::string("y")), "y-x");
    EXPECT_EQ(Format("{0:0.0} ms ({1:0.} fps)", 16.66f, 60.2f), "16.7 ms (60 fps)");
    // "é" has two bytes but counts as one character, so three spaces are added; a negative width
    // puts them behind it.
    EXPECT_EQ(Format("[{0,4}|{0,-4}]", "é"), "[   é|é   ]");
    EXPECT_EQ(Format("{{{0}}}", 1u), "{1}");
    // An empty optional and a null pointer are filled in as nothing and don't make the format
    // fail.
    EXPECT_EQ(Format("<{0}{1}>", std::optional<std::string>(), static_cast<const char*>(nullptr)), "<>");
}

TEST(Text, FormatThatCantBeFilledGivesNothingAndALogLine) {
    LogCapture log;
    // Only index 0 has an argument here, so {1} fails just like a broken brace.
    const char* formats[] = {"{1}", "{x}", "{0", "}", "{}", "{-1}"};
    for (const char* format : formats) EXPECT_FALSE(Format(format, 1)) << format;
    EXPECT_EQ(log.Count(LogLevel::Error), int(std::size(formats)));
}

TEST(Text, SplitsAndJoins) {
    using Texts = std::vector<std::string>;
    EXPECT_EQ(Split("a,,b,", ','), (Texts{"a", "", "b", ""}));
    EXPECT_EQ(Split("a,,b,", ',', Empty::Drop), (Texts{"a", "b"}));
    // An empty text has one empty piece, not none.
    EXPECT_EQ(Split("", ','), Texts{""});
    EXPECT_EQ(Join(Texts{"a", "b"}, ", "), "a, b");
    EXPECT_EQ(Trim(" \ta b\n"), "a b");
    // Inserted text isn't searched again, or this would never end.
    EXPECT_EQ(Replace("aaa", "a", "aa"), "aaaaaa");
}

TEST(Text, HandlesAccentsOtherAlphabetsAndEmoji) {
    // "ß" becomes "SS", so changing the case can change the number of characters.
    EXPECT_EQ(ToUpper("élan straße жук"), "ÉLAN STRASSE ЖУК");
    EXPECT_EQ(ToLower("ÄΩ"), "äω");
    EXPECT_TRUE(EqualIgnoringCase("Ünit", "üNIT"));
    EXPECT_EQ(ToCharacters("a€🔥").size(), 3u);
    EXPECT_EQ(ToUtf8(ToCharacters("a€🔥")), "a€🔥");
    EXPECT_EQ(ToUtf16("🔥"), u"🔥");
    // The byte ff can't begin a character and c3 lacks its second byte; each becomes one U+FFFD.
    EXPECT_EQ(ToUtf8(ToCharacters("a\xff\xc3")), "a\uFFFD\uFFFD");
}

}  // namespace
}  // namespace engine
