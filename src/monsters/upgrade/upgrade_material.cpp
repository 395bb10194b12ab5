/*
 * Runs one slot for a helper, which shows either what the upgrade asks for or the creature that
 * was put in. Initialise has to come first, because it creates target_, which both displays depend
 * on. AddMonster works out in State what the player should know about using up this helper, and
 * OnTapped picks its tooltip from that during a confirmation. While helpers are still being
 * chosen, a tap goes to UpgradeContent instead.
 */
#include "monsters/upgrade/upgrade_material.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "engine/anim/motion.h"
#include "monsters/upgrade/upgrade_content.h"
#include "monsters/upgrade/upgrade_system.h"
#include "ui/monster_tile.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(MonsterUpgradeMaterial)

void MonsterUpgradeMaterial::Initialise(const MonsterData& selectedMonData, UpgradeCostType costType) {
    CostType = costType;
    // The slot builds a creature of its own from a copy of the data and doesn't keep the caller's
    // reference. RemoveMonster draws the requirement from target_ and CostType, so it has to come
    // last.
    target_ = MonsterFactory::Instance()->GenerateMonsterData(selectedMonData.InitData->Copy());
    RemoveMonster();
}

void MonsterUpgradeMaterial::AddMonster(std::shared_ptr<MonsterData> data, bool hideNotification) {
    Monster = std::move(data);
    // Reads through Monster, as data is null after the move. hideNotification hides only the mark;
    // State is set regardless, for OnTapped.
    State = CalculateNotificationState(*Monster, *target_);
    SetShown(RefundNotification, !hideNotification && State != NotificationState::None);
    SetShown(UpgradeElement, false);
    SetShown(Grade, false);
    // Undoes the 0.4 that ShowRequirement may have set.
    engine::Motion::SetFade(Tile, 1);
    Tile->Show(*Monster);
    Tile->SetNew(false);
}

void MonsterUpgradeMaterial::RemoveMonster() {
    Monster = nullptr;
    State = NotificationState::None;
    SetShown(RefundNotification, false);
    ShowRequirement();
}

// Shows what fits: a certain grade of the same species or of the same element. Shows nothing if any creature fits.
void MonsterUpgradeMaterial::ShowRequirement() {
    MonsterFactory& factory = *MonsterFactory::Instance();
    const MonsterGrade grade =
        MonsterUpgradeDataTable::Instance()->ConfigData.UpgradeDataByGrade.at(target_->Grade).CostGrade;
    if (CostType == UpgradeCostType::SameMonster)
        Tile->ShowKind(*target_->BaseData, grade);
    else
        Tile->ShowEmpty();
    // A required species is dimmed, which sets it apart from a helper that is really in the slot.
    engine::Motion::SetFade(Tile, CostType == UpgradeCostType::SameMonster ? 0.4f : 1);
    SetShown(UpgradeElement, CostType == UpgradeCostType::SameElement);
    SetPicture(UpgradeElement, target_->ElementIcon());
    SetShown(Grade, CostType == UpgradeCostType::SameElement);
    SetPicture(Grade, factory.GetGradeIcon(grade));
    if (Grade) Grade->GetObject()->Part<engine::Text>("Label").SetContent(UtilityMethods::GetMonsterGradeLoc(grade));
}

MonsterUpgradeMaterial::NotificationState MonsterUpgradeMaterial::CalculateNotificationState(
    const MonsterData& data, const MonsterData& target) {
    const UpgradeCostType type =
        MonsterUpgradeDataTable::Instance()->ConfigData.UpgradeDataByGrade.at(target.Grade).CostType;
    // The first match wins. For a cost of SameElement, a level 5 helper of the target's own
    // species and rarity gives Duplicate, not RequiresRefund. A cost of SameMonster skips both of
    // these checks.
    if (type != UpgradeCostType::SameMonster && data.Rarity > *target.Rarity) return NotificationState::HigherRarity;
    if (type == UpgradeCostType::SameElement && data.TID == *target.TID) return NotificationState::Duplicate;
    const auto runes = data.Runes();
    // Runes may contain null entries, which don't count. A level 1 creature without runes gives
    // None.
    const bool has_things = data.Level > 1 || std::ranges::any_of(runes, [](const auto* rune) { return rune; });
    return has_things ? NotificationState::RequiresRefund : NotificationState::None;
}

void MonsterUpgradeMaterial::OnTapped() {
    UpgradeSystem& system = *UpgradeSystem::Instance();
    using enum UpgradeSystem::UpgradeState;
    if (system.CurrentState == MonsterSelected && system.Content) return system.Content->HandleMaterialTap(*this);
    if (system.CurrentState != UpgradeConfirmation && system.CurrentState != BoostConfirmation) return;
    const char* text = nullptr;
    // A scaler of 0.8 picks the first text, and exactly 1 the second. With State at None, text
    // stays null and no tooltip appears.
    if (State == NotificationState::RequiresRefund)
        text = Global::GConfig->UpgradeManaStoneRefundScaler < 1 ? "TOOLTIP_UPGRADE_REFUND_DUE_B"
                                                                 : "TOOLTIP_UPGRADE_REFUND_DUE";
    if (State == NotificationState::Duplicate) text = "TOOLTIP_UPGRADE_REFUND_DUPE_MON";
    if (State == NotificationState::HigherRarity) text = "TOOLTIP_UPGRADE_REFUND_HIGH_MON";
    if (text) ToolTipManager::Instance()->Show(text, this);
}

}  // namespace game
