#pragma once
// A slot for a helper, that is, a creature that is given up for an upgrade. An empty slot shows which creatures fit. A
// filled one can warn about its helper, for example that it wears runes.

#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_data.h"
#include "engine/ui/image.h"

namespace game {

class MonsterTile;

class MonsterUpgradeMaterial final : public engine::Component {
public:
    enum class NotificationState { None = 1, RequiresRefund, HigherRarity, Duplicate };
    NotificationState State = NotificationState::None;
    UpgradeCostType CostType = UpgradeCostType::Any;

    void Initialise(const MonsterData& selectedMonData, UpgradeCostType costType);  // empties the slot
    void AddMonster(std::shared_ptr<MonsterData> data, bool hideNotification);
    void RemoveMonster();
    bool IsEmpty() const { return !Monster; }
    std::shared_ptr<MonsterData> Monster;
    void OnTapped();

    // Returns what the player should know before this helper leaves.
    static NotificationState CalculateNotificationState(const MonsterData& data, const MonsterData& target);

    DESCRIBE(MonsterUpgradeMaterial, base(engine::Component), fields(Tile, UpgradeElement, RefundNotification, Grade),
             method(OnTapped))

private:
    void ShowRequirement();

    engine::Ref<MonsterTile> Tile;
    engine::Ref<engine::Image> UpgradeElement, Grade;
    engine::Ref<engine::Object> RefundNotification;
    std::shared_ptr<MonsterData> target_;
};

}  // namespace game
