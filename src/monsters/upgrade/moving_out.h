#pragma once
// Asks before the automatic upgrade, or a whole chain of upgrades, takes its helpers from the player. Lists them, the
// greatest loss first.
//
//   question->Ask(leaving, [chosen] { UpgradeSystem::Instance()->DoAutoUpgrade(chosen); });

#include <functional>

#include "engine/ui/long_list.h"
#include "engine/ui/text.h"

namespace game {

class MonsterData;
struct RewardData;

class MovingOut final : public engine::Component {
public:
    void Ask(std::vector<std::shared_ptr<MonsterData>> leaving, std::function<void()> onConfirmed);
    void OnConfirm();

    DESCRIBE(MovingOut, base(engine::Component), fields(Title, SomebodyRare, Leaving), method(OnConfirm))

private:
    engine::Ref<engine::Text> Title, SomebodyRare;
    engine::Ref<engine::LongList> Leaving;
    std::function<void()> on_confirmed_;
};

// Names the leaving creature that is the greatest loss. Hides the text if that creature would be easy to replace.
void NameGreatestLoss(const engine::Ref<engine::Text>& text, const std::vector<std::shared_ptr<MonsterData>>& leaving,
                      const char* words = "LOC_UPGRADE_SURE_RARE");

// Tells the player that the runes of creatures that have left are in the bag. Does nothing if `returned` has no runes.
void SayRunesStayed(const std::vector<RewardData>& returned);

}  // namespace game
