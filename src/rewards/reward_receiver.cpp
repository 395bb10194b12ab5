#include "rewards/reward_receiver.h"

namespace game {

SYSTEM(RewardReceiver)

}  // namespace game
