// Texts on the screen are in the player's language.
#include "content/localisation/text_localiser.h"

#include "content/localisation/localisation_manager.h"
#include "engine/core/engine_test.h"
#include "engine/ui/text.h"

using namespace game;
using engine::Object;

class TextLocaliserTest : public EngineTest {
protected:
    // Adds the RectTransform ahead of the text and returns the text, whose content the tests
    // compare.
    static engine::Text* AddText(Object* object, const char* shown) {
        object->Add<engine::RectTransform>();
        auto* text = object->Add<engine::Text>();
        text->SetContent(shown);
        return text;
    }
    // The object stays inactive until localisedID is set, so that the localiser doesn't start with
    // an empty id.
    static engine::Text* AddLocalised(const char* id) {
        Object* object = Object::CreateInactive("Label");
        engine::Text* text = AddText(object, "as designed");
        object->Add<TextLocaliser>()->localisedID = id;
        object->SetActive(true);
        return text;
    }
    // Stands in for a real load: the text is stored before IsLoaded is set, and two frames let
    // waiting localisers notice it.
    static void FinishLoading() {
        LocalisationManager::Instance()->CachedData["LOC_TITLE"].ENGLISH = "Hello";
        LocalisationManager::Instance()->IsLoaded = true;
        engine::Loop::RunFrames(2);
    }
};

TEST_F(TextLocaliserTest, TextsAppearWhenAllTextsAreLoaded) {
    const engine::Text* title = AddLocalised("LOC_TITLE");
    const engine::Text* unknown = AddLocalised("LOC_OTHER");
    const engine::Text* empty = AddLocalised("");
    const engine::Text* hidden = AddLocalised("LOC_TITLE");
    engine::Loop::RunFrames(3);
    EXPECT_TRUE(LocalisationManager::IsNull()) << "waiting doesn't create the manager";
    // A label hidden while it waits must still get its text, and one destroyed meanwhile must do
    // no harm when the texts arrive.
    hidden->GetObject()->SetActive(false);
    AddLocalised("LOC_TITLE")->GetObject()->Destroy();
    // The manager exists now but isn't loaded, so the labels must go on waiting.
    LocalisationManager::Instance();
    engine::Loop::RunFrames(2);
    EXPECT_EQ(title->Content(), "as designed");

    FinishLoading();
    EXPECT_EQ(title->Content(), "Hello");
    EXPECT_EQ(unknown->Content(), "as designed");
    // An empty id clears the label, whereas an unknown id keeps the designed text.
    EXPECT_EQ(empty->Content(), "");
    EXPECT_EQ(hidden->Content(), "Hello");
    // The localiser switches itself off once its work is done.
    EXPECT_FALSE(title->Get<TextLocaliser>()->Enabled());
    EXPECT_EQ(AddLocalised("LOC_TITLE")->Content(), "Hello") << "after loading, texts are set at once";
}

TEST_F(TextLocaliserTest, LanguageOptionShowsTheNameOfItsLanguage) {
    FinishLoading();
    // The localiser has no id of its own here. LanguageOption is added after the text is written
    // and uses that text as the id; "Moonish" has no entry and stays as it is.
    const auto show = [](const char* written) {
        Object* entry = Object::Create("Entry");
        entry->Add<TextLocaliser>();
        const engine::Text* text = AddText(entry, written);
        entry->Add<LanguageOption>();
        engine::Loop::RunFrames(2);
        return text->Content();
    };
    EXPECT_EQ(show("LOC_TITLE"), "Hello");
    EXPECT_EQ(show("Moonish"), "Moonish");
}
