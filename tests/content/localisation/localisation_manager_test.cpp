#include "content/localisation_manager.h"

#include "engine/core/engine_test.h"

using namespace game;

class LocalisationManagerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        texts = LocalisationManager::Instance();
        texts->CachedData["LOC_EGG"] = {.ENGLISH = "{0} [plural|egg|eggs]!", .GERMAN = ""};
        texts->CachedData["LOC_DEC"] = {.ENGLISH = ".", .GERMAN = ","};
    }
    LocalisationManager* texts = nullptr;
};

TEST_F(LocalisationManagerTest, NoOtherLanguageStepsIn) {
    texts->CurrentLanguage = Language::German;
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG"), "");
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_OTHER"), std::nullopt);
    texts->CurrentLanguage = Language::Japanese;
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG"), std::nullopt);
}

TEST_F(LocalisationManagerTest, PluralsBeginWithTwo) {
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG", 0), "{0} egg!");
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG", 1), "{0} egg!");
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG", 2), "{0} eggs!");
}

TEST_F(LocalisationManagerTest, DecimalsAreCutAndTakeTheMarkOfTheLanguage) {
    EXPECT_EQ(texts->LocalizeDecimal(2.5, 2), "2.5");
    EXPECT_EQ(texts->LocalizeDecimal(2.567, 2), "2.56");
    EXPECT_EQ(texts->LocalizeDecimal(3.004, 2), "3");
    EXPECT_EQ(texts->LocalizeDecimal(28.999999999999996, 2), "29");
    texts->CurrentLanguage = Language::German;
    EXPECT_EQ(texts->LocalizeDecimal(-0.5, 1), "-0,5");
}
