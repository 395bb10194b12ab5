/*
 * Checks which player names count as profane, given a short list of bad words, an additional list
 * and a list of exceptions. The fixture puts these words into three tables of the content layer,
 * and the tests then ask ProfanityTable about whole names. They cover separators, repeated
 * letters, digits and sounds that stand for letters, and the time that a name made of digits
 * takes.
 */
#include "content/catalogue/profanity_table.h"

#include <chrono>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/words.h"
#include "engine/core/engine_test.h"

using namespace game;

namespace {

class ProfanityTableTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ContentLayer& content = *ContentLayer::Instance();
        for (const char* word : {"mudface", "wobble", "quince", "Turnip", ""}) Add<ContentProfanityData>(word);
        Add<ContentAdditionalProfanityData>("grime");
        Add<ContentWhitelistProfanityData>("mr. wobble");
        // Add asks for the table again for each word, so 5 rows show that AddTable returns the
        // same one each time.
        ASSERT_EQ(content.GetTableContents<ContentProfanityData>().Size(), 5);
    }
    template <class T>
    static void Add(const std::string& word) {
        auto& table = ContentLayer::Instance()->AddTable<T>();
        // The number of rows so far serves as PID, which gives 0, 1, 2 and so on without repeats.
        table.Add(unsigned(table.ContentData.Size())).Word = word;
    }
};

}  // namespace

TEST_F(ProfanityTableTest, BadWordsAreFoundInDisguise) {
    // A digit can have several readings: 1 is an i in "gr1me" but an l in "w0bb1e". The exception
    // "mr. wobble" ignores capitals but needs its dot, so "mr wobble" is still profane. "Rosemary"
    // passes although the list contains an empty word, which must not match everything.
    const std::pair<const char*, bool> cases[] = {
        {"Mudface", true},     {"xmudfacex", true},   {"m.u-d f'a,c e", true}, {"muddface", true},
        {"muudddface", true},  {"mvdface", false},    {"mudf4c3", true},       {"44udface", true},  // 44 means m
        {"vvobble", true},     {"w088le", true},      {"w0bb1e", true},        {"mudphace", true},  // ph means f
        {"mudfake", true},     {"kwince", true},      {"9wince", true},  // 9w, then qw, then qu
        {"gr1me", true},       {"g12ime", true},                         // 12 means r
        {"Turnip", true},      {"turnip", false},  // listed with a capital, so it must match exactly
        {"mr. wobble", false}, {"Mr. Wobble", false}, {"mr wobble", true},     {"", false},
        {" .-", false},        {"Rosemary", false},
    };
    for (const auto& [name, profane] : cases)
        EXPECT_EQ(ProfanityTable::Instance()->IsWordProfane(name), profane) << name;
}

TEST_F(ProfanityTableTest, NameOfTwelveDigitsIsCheckedQuickly) {
    // Each spelling must be checked only once. Otherwise there would be 7e10 to check.
    const auto start = std::chrono::steady_clock::now();
    // The pair 12 can be read as one letter or digit by digit, and it occurs twice here, so the
    // number of spellings multiplies.
    EXPECT_FALSE(ProfanityTable::Instance()->IsWordProfane("123456789012"));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(60));
}
