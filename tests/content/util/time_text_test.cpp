/*
 * Checks how durations and numbers are turned into short localised texts, and how backend times
 * are converted. The fixture fills the shared localisation table with brief patterns before each
 * test, and the helpers look their units and separators up there. The expected texts therefore
 * show which entries were used and in which order.
 */
#include "content/util/time_text.h"

#include "content/localisation/localisation_manager.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"

using namespace game;
using namespace game::UtilityMethods;

class TimeTextTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // The space and the separators get unusual characters, so a helper that wrote its own
        // instead of the localised ones would be noticed.
        for (const auto& [id, text] : {std::pair("LOC_TIME_DAY", "{0}d"),
                                       {"LOC_TIME_HOUR", "{0}h"},
                                       {"LOC_TIME_MINUTE", "{0}m"},
                                       {"LOC_TIME_SECOND", "{0}s"},
                                       {"LOC_TIME_SPACE", "_"},
                                       {"LOC_NUM_ABBREV_THOUSAND", "{0}K"},
                                       {"LOC_NUM_ABBREV_MILLION", "{0}M"},
                                       {"LOC_NUM_ABBREV_BILLION", "{0}B"},
                                       {"LOC_SEP", "'"},
                                       {"LOC_DEC", ","}})
            LocalisationManager::Instance()->CachedData[id].ENGLISH = text;
    }

    static TimeSpan Span(int days, int hours, int minutes, int seconds) {
        // 24.0 makes the whole calculation floating-point; Span(2, 3, 0, 0) is 51 hours, or 183600
        // seconds.
        return TimeSpan::FromSeconds(((days * 24.0 + hours) * 60 + minutes) * 60 + seconds);
    }
};

TEST_F(TimeTextTest, ShowsTheLargestUnitsWithoutZeros) {
    EXPECT_EQ(GetLocalisedTimeString(Span(0, 0, 0, 0), 2), "0s");
    // The zero minutes are left out and don't use up one of the two units, so the seconds still
    // appear.
    EXPECT_EQ(GetLocalisedTimeString(Span(0, 1, 0, 30), 2), "1h_30s");
    // A negative rest counts as no time left.
    EXPECT_EQ(TimeLeft(-5), "0s");
    EXPECT_EQ(GetLocalisedTimeString(Span(2, 3, 0, 0), 1), "2d");
    // With true, zeros are kept and counted, so the three units start at days even though those
    // are 0.
    EXPECT_EQ(GetLocalisedTimeString(Span(0, 0, 5, 0), 3, true), "0d_0h_5m");
}

TEST_F(TimeTextTest, ShowsTheTwoLargestUnits) {
    // Units that don't fit are cut off, not rounded. Leaving out zeros affects 0m after hours and
    // 0s after minutes, but 0h after days stays. The long form separates with plain spaces instead
    // of LOC_TIME_SPACE.
    const struct {
        TimeSpan span;
        const char *two, *without_zero, *one, *three;
    } cases[] = {
        {Span(2, 0, 5, 6), "2d_0h", "2d_0h", "2d", "2d 0h 5m"}, {Span(0, 1, 0, 7), "1h_0m", "1h", "1h", "1h 0m 7s"},
        {Span(0, 0, 3, 0), "3m_0s", "3m", "3m", "3m 0s"},       {Span(0, 0, 3, 4), "3m_4s", "3m_4s", "3m", "3m 4s"},
        {Span(0, 0, 0, 59), "59s", "59s", "59s", "59s"},
    };
    for (const auto& [span, two, without_zero, one, three] : cases) {
        EXPECT_EQ(LocaliseTimeSpan(span), two);
        EXPECT_EQ(LocaliseTimeSpan(span, true), without_zero);
        EXPECT_EQ(LocaliseTimeSpanShot(span), one);
        EXPECT_EQ(LocaliseTimeSpanLong(span), three);
    }
}

TEST_F(TimeTextTest, LongNumbersAreShortened) {
    // Shortening starts at 10000 and keeps three significant digits without trailing zeros. 999499
    // is still 999K, but 999999 would round to 1000K and so moves up to 1M. INT32_MIN has no
    // positive counterpart in an int, so its sign can't simply be removed in that type.
    const struct {
        int number;
        const char* text;
    } cases[] = {{0, "0"},         {9999, "9999"},     {-42, "-42"},         {10000, "10K"},
                 {12345, "12,3K"}, {-25500, "-25,5K"}, {29000, "29K"},       {999499, "999K"},
                 {999999, "1M"},   {1234567, "1,23M"}, {INT32_MAX, "2,15B"}, {INT32_MIN, "-2,15B"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(GetLocalisedNumberAbbreviation(number), text);
    EXPECT_EQ(LocaliseNumberSeperators(999), "999");
    EXPECT_EQ(LocaliseNumberSeperators(1234567), "1'234'567");
}

TEST_F(TimeTextTest, AMissingTextIsReported) {
    LocalisationManager::Instance()->CachedData.Clear();
    // The capture has to exist before the call whose message it should hold.
    engine::LogCapture log;
    LocaliseTimeSpanShot(Span(1, 0, 0, 0));
    EXPECT_TRUE(log.Has("LOC_TIME_DAY"));
}

TEST_F(TimeTextTest, BackendMillisecondsBecomeGameSeconds) {
    EXPECT_EQ(ConvertTimeFromUnix(0), 62135596800.0);
    // 1500.4 milliseconds count as 1500, so 1.5 seconds are added to the result for 0.
    EXPECT_DOUBLE_EQ(ConvertTimeFromUnix(1500.4), 62135596801.5);
}
