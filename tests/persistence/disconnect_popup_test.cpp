// The message at the end of a game that can't go on.
#include "persistence/disconnect_popup.h"

#include "core/input_gate.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"
#include "engine/ui/button.h"
#include "persistence/server_connector.h"

using namespace game;
using engine::Object;

// Runs on the bare engine, without GameTest, since such an error can come before the game has
// loaded anything. The popup is found and read before a frame has run, so CriticalError has to
// build it at once.
TEST_F(EngineTest, ACriticalErrorSaysWhatItIsAndItsButtonEndsTheGame) {
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    EventSystemSingleton::LimitInput({});
    // No texts are loaded yet, so it says it in its own words.
    ServerConnector::Instance()->CriticalError(ErrorType::GCDownloadFailed, "MUserLogin", "config/levels.json");
    const Object* panel = Object::Find("DisconnectPopup")->Child("Panel");
    EXPECT_EQ(panel->Child("Title")->Get<engine::Text>()->Content(), "NETWORK ERROR");
    // 22 is the number of GCDownloadFailed. The message's id follows after a bar, and the detail
    // after an empty line.
    EXPECT_EQ(panel->Child("Message")->Get<engine::Text>()->Content(),
              "A critical error has occurred. Please restart the game. Error: 22 | MUserLogin\r\n\r\n"
              "config/levels.json");
    EXPECT_FALSE(EventSystemSingleton::Instance()->InputLimited);
    // With the event system disabled, other input is dead, but this button must still be
    // permitted.
    EventSystemSingleton::Instance()->GlobalEventSystem->SetEnabled(false);
    engine::Loop::Step();
    EXPECT_TRUE(EventSystemSingleton::PermitInput("SystemMessageOK")) << "also when a screen changes behind it";

    Object::Find("SystemMessageOK")->Get<engine::Button>()->Click();
    EXPECT_TRUE(engine::Loop::IsQuitting());
}
