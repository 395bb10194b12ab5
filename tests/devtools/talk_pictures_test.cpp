/*
 * Checks that StripTags removes tags such as speed, battle and input without breaking the words
 * around them, and keeps the bold and color tags with their closing parts.
 */
#include "devtools/talk_pictures.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(TalkPictures, StripTagsKeepsOnlyWordsAndTheirStyle) {
    const std::pair<const char*, const char*> cases[] = {
        {"A <b>bold</b> <color=#ff0000>word</color><input>", "A <b>bold</b> <color=#ff0000>word</color>"},
        {"<hide><battle=0>", ""},
        {"Slow<speed=0.1>ly</speed>", "Slowly"},
    };
    for (const auto& [text, words] : cases) EXPECT_EQ(DialogueUtilitySceneController::StripTags(text), words);
}

}  // namespace
}  // namespace game
