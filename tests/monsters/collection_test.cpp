// The player's creatures on their screen, with the content that ships.
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/monster_data.h"
#include "monsters/tokens/token.h"
#include "start/kernel.h"

using namespace game;
using engine::Object;

class CollectionTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = MadeUpPlayer::Experienced();
        StartGame();
        Open<State::MonsterCollection>();
        engine::Loop::RunFrames(60);
    }
    static MonsterCollectionSystem& Screen() { return *MonsterCollectionSystem::Instance(); }
    static std::vector<int> Team() { return UtilityMethods::User()->UserTeamData.GetCurrentTeamData()->Members; }
    static std::string Tile(int place) {  // in the list
        return "Monster" + std::to_string(*Screen().FilteredList.at(size_t(place))->MUID) + "Button";
    }
    static int Creature(int place) { return Screen().FilteredList.at(size_t(place))->MUID; }
    // Takes one thing to another with the finger.
    static void Carry(const std::string& from, const std::string& to, int frames = 12) {
        const auto middle = [](const std::string& name) {
            const auto* rect = engine::RectTransform::Of(Object::Find(name));
            return rect ? rect->ScreenPoint(rect->Area().Center()) : engine::Vec2();
        };
        ASSERT_TRUE(engine::Finger::Drag(from, middle(to) - middle(from), frames)) << from;
    }
};

TEST_F(CollectionTest, ATapAndAButtonBringACreatureIntoTheTeam) {
    const int strongest = Creature(0), second = Creature(1), third = Creature(2);
    Press(Tile(0));
    TakePicture("choices");
    Press("Use");
    engine::Loop::RunFrames(30);
    EXPECT_EQ(Team(), (std::vector{0, strongest, -1}));
    Press(Tile(1));
    Press("Use");
    EXPECT_EQ(Team(), (std::vector{0, strongest, second}));
    engine::Loop::RunFrames(30);

    // The team is full: the player says for whom.
    Press(Tile(2));
    Press("Use");
    engine::Loop::RunFrames(60);
    TakePicture("who_goes");
    Press("TeamPanelButton1");
    EXPECT_EQ(Team(), (std::vector{third, strongest, second}));
    engine::Loop::RunFrames(30);
    TakePicture("swapped");

    // Or he thinks better of it.
    Press(Tile(3));
    Press("Use");
    engine::Loop::RunFrames(20);
    Press("Back");
    EXPECT_EQ(Team(), (std::vector{third, strongest, second}));
    engine::Loop::RunFrames(30);
    EXPECT_FALSE(SelectedToken::Selected);
    Press(Tile(3));
}

TEST_F(CollectionTest, WhoIsDroppedOnTheTeamIsThereAfterTheNextStart) {
    const int strongest = Creature(0), second = Creature(1);
    Carry(Tile(0), "TeamPanelButton2");
    engine::Loop::RunFrames(9);
    TakePicture("carried");
    engine::Loop::RunFrames(30);
    EXPECT_EQ(Team(), (std::vector{0, strongest, -1}));
    Carry(Tile(1), "TeamPanelButton1");  // in place of the first
    engine::Loop::RunFrames(40);
    EXPECT_EQ(Team(), (std::vector{second, strongest, -1}));
    Carry("TeamPanelButton1", "TeamPanelButton3");
    engine::Loop::RunFrames(40);
    EXPECT_EQ(Team(), (std::vector{-1, strongest, second}));
    Carry(Tile(4), "Sort");  // nobody takes him there
    engine::Loop::RunFrames(40);
    EXPECT_EQ(Team(), (std::vector{-1, strongest, second}));
    ASSERT_TRUE(Run([] { return !Dispatcher::Instance()->IsServerBusy(); }));

    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(Run([] { return DataLayer::UserDataInitialised; }));
    EXPECT_EQ(Team(), (std::vector{-1, strongest, second}));
}
