#include "loot/rollable_managers.h"

namespace game {

SYSTEM(BattleRewardsRollableManager)
SYSTEM(EggHatchingRollableManager)
SYSTEM(MonthlyBundlesRollableManager)
SYSTEM(GeneratorRollableManager)
SYSTEM(ObjectivesRollableManager)
SYSTEM(TokenMonsterSummonRollableManager)
SYSTEM(DailySpinRewardsRollableManager)
SYSTEM(SeasonalEventRollableManager)
SYSTEM(ShopDailyItemsRollableManager)
SYSTEM(GachaRewardsRollableManager)
SYSTEM(TeamBuildingRollableManager)

}  // namespace game
