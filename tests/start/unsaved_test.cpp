// The folder with the player's records disappears during the game: the player is told, and loses nothing.

#include "core/base/dispatcher.h"
#include "data/messages/arena.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "online/orvane_accounts.h"

namespace game {
namespace {

// The tests take the player's folder away while the game runs, then cause a save that can't
// succeed.
class UnsavedTest : public GameTest {
protected:
    static const engine::Object* Notice() { return engine::Object::Find("Unsaved"); }
    // Sends the request a client would send for the signed-in user, which gives the server
    // something new to save.
    static void SetPlayerName(const std::string& name) {
        Dispatcher::Send(MPvPNameRegionUpdate::CMsg{.UserID = OrvaneAccounts::UserID(), .Name = name});
    }
};

TEST_F(UnsavedTest, ANoticeNamesTheFolderAndTheGameCanBeSavedAgain) {
    player = TestPlayer::Experienced();
    StartGame();
    const auto monsters = [] { return DataLayer::Instance()->PlayerMonsterInitData.Count(); };
    const auto before = monsters();
    const std::filesystem::path folder = engine::PlayerData().Root();
    EXPECT_FALSE(Notice());
    // The folder must go before the name changes, so that saving the new name already fails.
    std::filesystem::remove_all(folder);
    SetPlayerName("Berta");
    ASSERT_TRUE(RunUntil([] { return Notice(); }));
    engine::Loop::RunFrames(60);  // RunUntilCalm() would wait for the server, which is still trying to save
    TakePicture("unsaved");
    EXPECT_TRUE(engine::Contains(Notice()->Part<engine::Text>("Panel/Message").Content(), folder.filename().string()));
    // 3600 frames are far more than a passing message would last.
    engine::Loop::RunFrames(60 * 60);
    EXPECT_TRUE(Notice()) << "the notice must stay: the player may be looking for the drive";

    Press("SaveAgain");
    // The notice may close before the server has finished. Restarting while it is busy could lose
    // the name that is checked below.
    ASSERT_TRUE(RunUntil([] { return !Notice() && !Dispatcher::Instance()->IsServerBusy(); }));
    Restart();
    // After the restart these values can only come from the saved records.
    EXPECT_EQ(*DataLayer::Instance()->PvPData->Name, "Berta");
    EXPECT_EQ(monsters(), before);
}

}  // namespace
}  // namespace game
