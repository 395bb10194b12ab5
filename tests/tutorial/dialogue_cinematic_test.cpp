// The pictures behind a dialogue.

#include "tutorial/dialogue/dialogue_cinematic.h"

#include "engine/anim/animated.h"
#include "game_test.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {
namespace {

// Drives the component that shows pictures behind a dialogue and reads back which one is visible.
// Two tests build it by hand through Show(), which fills its lists and then activates it; the last
// one lets a whole dialogue create it. Seen() judges both by the alpha of the two image holders.
class DialogueCinematicTest : public GameTest {
protected:
    void Show(Gender gender) {
        SignIn().gender = gender;
        // Stays inactive until the holders and sprites are set, so that the component finds them
        // when it wakes up.
        engine::Object* object = engine::Object::CreateInactive("Cinematic");
        cinematic = object->Add<DialogueCinematic>();
        for (const char* name : {"Front", "Back"})
            cinematic->ImageHolders.emplace_back(engine::Object::Create(name, object)->Add<engine::Image>());
        for (const char* color : {"#100", "#200", "#300"})
            cinematic->CinematicSpritesDefault.push_back(engine::Sprite::Parse(std::string("round:1 ") + color));
        cinematic->CinematicSpritesMale = {engine::Sprite::Parse("round:1 #900")};
        object->SetActive(true);
        engine::Loop::Step(0.25);
    }
    // The name of the picture that is fully shown; empty during a fade.
    std::string Seen() const {
        // With two holders, 1 - i is the other one. A picture counts only at exactly 1 against 0,
        // so a half-finished fade gives "".
        for (size_t i = 0; i < 2; ++i)
            if (cinematic->ImageHolders[i]->Color().a == 1 && cinematic->ImageHolders[1 - i]->Color().a == 0)
                return cinematic->ImageHolders[i]->Sprite().Name();
        return "";
    }
    engine::Ref<DialogueCinematic> cinematic;
};

TEST_F(DialogueCinematicTest, OnePictureFadesIntoTheNext) {
    Show(Gender::Female);
    EXPECT_EQ(Seen(), "round:1 #100");
    cinematic->MoveToNext();
    // After 0.5 the fade is still under way; four more steps bring it to 1.5, when it must be
    // over.
    for (int i = 0; i < 2; ++i) engine::Loop::Step(0.25);
    EXPECT_EQ(Seen(), "");
    for (int i = 0; i < 4; ++i) engine::Loop::Step(0.25);
    EXPECT_EQ(Seen(), "round:1 #200");

    cinematic->MoveToNext();
    engine::Loop::Step(0.25);
    cinematic->MoveToNext();
    EXPECT_EQ(Seen(), "round:1 #300") << "the second change skips the fade, and the last picture stays";
}

TEST_F(DialogueCinematicTest, MalePlayersSeeTheirOwnPictures) {
    Show(Gender::Male);
    EXPECT_EQ(Seen(), "round:1 #900");
}

// With the content that ships.
TEST_F(DialogueCinematicTest, TheDialogueAtNightfallShowsAllItsPictures) {
    StartGame();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    DialogueSystem::AutoContinueDelay = 4;  // long enough for each picture to fade in
    DialogueSystem::Instance()->StartDialogue("nightfall");
    std::string seen;
    ASSERT_TRUE(RunUntil([&] {
        cinematic = engine::Object::FindFirst<DialogueCinematic>();
        const std::string now = cinematic ? Seen() : "";
        // A picture stays for many frames but is added once. The length so far keeps the file
        // names apart: nightfall_0, nightfall_17, nightfall_40.
        if (!now.empty() && !seen.ends_with(now + " ")) {
            TakePicture("nightfall_" + std::to_string(seen.size()));
            seen += now + " ";
        }
        return !seen.empty() && !cinematic;
    }));
    EXPECT_EQ(seen, "painted:lakeland painted:lakeland,night painted:lakeland,stars ");
}

}  // namespace
}  // namespace game
