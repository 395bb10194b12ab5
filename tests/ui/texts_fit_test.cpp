// Words have room on every screen, also where a language needs longer ones.
#include "data/util/object_type.h"
#include "engine/platform/device.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "monsters/monster_collection.h"
#include "monsters/view/monster_info_panel.h"
#include "ui/frame/pop_up_handler.h"
#include "ui/landing/landing_view.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;

class TextsFitTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        engine::Device().language = "German";
        player = MadeUpPlayer::Experienced();
        player.purse->SoftCurrency = 987'654'321;
        player.purse->HardCurrency = 88'888;
        StartGame();
    }
    void TearDown() override {
        GameTest::TearDown();
        engine::Device().language = language_;
    }

    static void ExpectRoom(std::string_view where) {
        Loop::RunFrames(40);
        int texts = 0;
        for (const engine::Text* text : Object::FindAll<engine::Text>()) {
            if (text->Content().empty()) continue;
            ++texts;
            const engine::Vec2 room = text->GetRect()->Size(), taken = text->RenderedSize();
            EXPECT_FALSE(text->IsTruncated() || taken.x > room.x + 3 || taken.y > room.y * 1.3f + 3)
                << where << ": " << text->GetObject()->Name() << " '" << text->Content() << "'";
        }
        EXPECT_GT(texts, 0) << where;
    }

private:
    const std::string language_ = engine::Device().language;
};

TEST_F(TextsFitTest, OnScreens) {
    for (const State::Type screen :
         {State::Type(State::Map()), State::Type(State::Hub()), State::Type(State::Gacha()),
          State::Type(State::BoosterCollection()), State::Type(State::MonsterCollection()),
          State::Type(State::TeamBuildingPvP()), State::Type(State::WorldMap()),
          State::Type(State::TeamBuildingDrafts()), State::Type(State::PvPArena()), State::Type(State::TrophyRoad())}) {
        Open(screen);
        ExpectRoom(screen.Name());
    }
}

TEST_F(TextsFitTest, OnWhatComesOverThem) {
    Press("Face");
    ExpectRoom("the menu");
    Press("Settings");
    ExpectRoom("the settings");
    Press("Help");
    ExpectRoom("the help");
    PopUpHandler::Instance()->ShowNEC(ZXObjectType::HardCurrency, 1'000'000);
    ExpectRoom("too few gems");
    LandingView::Instance()->ShowPopup();
    ExpectRoom("the news");
    GlobalMonsterInfo::Panel()->Show(MonsterCollection::Instance()->GetMonsterData(0),
                                     MonsterInfoPanel::InfoState::MonsterCollection,
                                     InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
    ExpectRoom("a creature");
}
