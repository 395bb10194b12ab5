#include "server/arena/dev_server_leaderboard_data.h"

namespace game {

SERVER_CLASS(DevServerLeaderboardData)

}  // namespace game
