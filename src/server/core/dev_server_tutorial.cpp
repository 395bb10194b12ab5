/*
 * Marks the requested tutorial as complete in the player's user record, which the request handler
 * stores once Serve has returned.
 */
#include "server/core/dev_server_tutorial.h"

#include "data/records/user_data.h"

namespace game {

SERVER_CLASS(DevServerTutorial)

Reply<MTutorialComplete> DevServerTutorial::Serve(MTutorialComplete::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    user->SetTutorialComplete(request.TutorialIndex);
    co_return MTutorialComplete::SMsg();
}

}  // namespace game
