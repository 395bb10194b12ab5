/*
 * Compares a creature with its upgraded self and asks the player to confirm the step. AfterUpgrade
 * builds the second creature from a changed copy of the record, and Show and GetUnlocks work out
 * the differences between the two. SetMonster fills the pop-up with them and opens it. The answer
 * goes to UpgradeSystem, which carries out the upgrade or steps back.
 */
#include "monsters/upgrade/upgrade_confirmation.h"

#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/ui/popup.h"
#include "monsters/progression/ability_gain.h"
#include "monsters/upgrade/moving_out.h"
#include "monsters/upgrade/upgrade_material.h"
#include "monsters/upgrade/upgrade_system.h"
#include "monsters/view/monster_info_panel.h"
#include "ui/monster_tile.h"

namespace game {

REGISTER(UpgradeChanges)
REGISTER(UpgradeConfirmation)

namespace {

const MonsterUpgradeDataTable& Grades() {
    return *MonsterUpgradeDataTable::Instance();
}

}  // namespace

// ---- What an upgrade changes ----

std::shared_ptr<MonsterData> UpgradeChanges::AfterUpgrade(const MonsterData& monster) {
    const auto record = monster.InitData->Copy();
    // Only the copy is raised, never the creature that was passed in. At the highest grade the
    // copy keeps its grade, so GetUnlocks finds nothing new.
    if (!monster.IsAtMaxGrade()) record->grd = *record->grd + 1;
    return MonsterFactory::Instance()->GenerateMonsterData(record);
}

UpgradeChanges::Unlocks UpgradeChanges::GetUnlocks(const MonsterData& now, const MonsterData& then) {
    const int runes = Grades().GetMaxRunesForGrade(then.Grade);
    // A rune slot counts as new only if the grade allows more runes and the creature has that many
    // slots. If the limit rises from 2 to 3, a creature with 3 slots gains one, but a creature
    // with 2 doesn't. In the same way, a higher limit for abilities counts only if this kind of
    // creature has a skill with that number.
    return {.rune = runes > Grades().GetMaxRunesForGrade(now.Grade) && runes <= now.MaxRuneSlots(),
            .skin = MonsterFactory::GetLook(then.Grade) > MonsterFactory::GetLook(now.Grade),
            .ability = Grades().GetMaxAbilitesForGrade(then.Grade) > Grades().GetMaxAbilitesForGrade(now.Grade) &&
                       FindSkill(*now.BaseData, Grades().GetMaxAbilitesForGrade(then.Grade))};
}

const CombatModifierInstanceData* UpgradeChanges::FindSkill(const ContentMonsterData& kind, int number) {
    const auto* effect = CombatEffectsDataTable::GetEffectData(engine::ParseEnum(kind.AbilityID, EffectType::Invalid));
    if (!effect) return nullptr;
    for (const CombatModifierInstanceData& modifier : effect->Modifiers)
        if (IsSkillOfMonster(modifier) && --number == 0) return &modifier;
    return nullptr;
}

// Shows each value before the upgrade, or after it if `has_risen`, with the gain beside it.
void UpgradeChanges::Show(const MonsterData& now, const MonsterData& then, bool has_risen) {
    const auto number = [&](const std::string& part, int before, int after) {
        // The gain is the same in both views: for 120 and 150, the text is 120 with +30 before the
        // upgrade and 150 with +30 after it.
        ShowOne(part, WriteCount(has_risen ? after : before), float(after - before), WriteCount(after - before));
    };
    number("Level", now.MaxLevelForGrade(), then.MaxLevelForGrade());
    number("Attack", now.Attack, then.Attack);
    number("Health", now.Health, then.Health);
    const float gain = AbilityGain(now.Ability, then.Ability);
    const LocalisationManager& texts = *LocalisationManager::Instance();
    ShowOne("Ability", texts.LocalizePercent(has_risen ? then.Ability : now.Ability), gain,
            texts.LocalizePercent(gain));
    auto& ability = GetObject()->Part<engine::Image>("Ability/Sign");
    ability.SetSprite(MonsterFactory::Instance()->GetMonsterClassStatIcon(now.BaseData->Class));
    GetObject()
        ->Part<engine::Text>("Ability/Name")
        .SetContent(Localise(engine::ToUpper(engine::EnumName(now.BaseData->Class)) + "_ABILITY_NAME"));

    const MonsterInitData& record = has_risen ? *then.InitData : *now.InitData;
    GetObject()->Child("Attack/Boosted")->SetActive(record.BoostAttack > 0);
    GetObject()->Child("Health/Boosted")->SetActive(record.BoostHealth > 0);
    GetObject()->Child("Ability/Boosted")->SetActive(record.BoostAbility > 0);
}

void UpgradeChanges::MarkFullBoosts(const MonsterInitData& monster) {
    const MaximumBoostData& most = Grades().ConfigData.MaxBoostData;
    GetObject()->Child("Attack/Full")->SetActive(monster.BoostAttack >= most.Attack);
    GetObject()->Child("Health/Full")->SetActive(monster.BoostHealth >= most.Health);
    GetObject()->Child("Ability/Full")->SetActive(monster.BoostAbility >= most.Ability);
}

void UpgradeChanges::ShowOne(const std::string& part, const std::string& value, float gain, const std::string& gained) {
    GetObject()->Part<engine::Text>(part + "/Value").SetContent(value);
    auto& more = GetObject()->Part<engine::Text>(part + "/More");
    // Hidden without a gain, so the plus sign is never seen before a zero or a negative number.
    more.GetObject()->SetActive(gain > 0);
    more.SetContent("+" + gained);
}

// ---- The question ----

void UpgradeConfirmation::SetMonster(std::shared_ptr<MonsterData> toUpgrade,
                                     std::vector<std::shared_ptr<MonsterData>> upgradeMaterials) {
    const MonsterData& now = *toUpgrade;
    // Throws if the table has no entry for this grade. The creature must not be null either, as it
    // has already been dereferenced.
    const UpgradeData& step = Grades().ConfigData.UpgradeDataByGrade.at(now.Grade);
    const bool is_boost = Grades().CanBeBoosted(*now.InitData, now.Rarity);
    // An upgrade with too few helpers leaves the pop-up untouched and closed: 2 don't do if the
    // step costs 3. A boost has no such minimum.
    if (!is_boost && int(upgradeMaterials.size()) < step.CostAmount) return;
    // Goes through the places on the screen and hides those left over. Helpers beyond the last
    // place aren't drawn, but still count towards the chance and the title.
    for (size_t i = 0; i < UpgradeMaterials.size(); ++i) {
        const bool is_taken = i < upgradeMaterials.size();
        SetShown(UpgradeMaterials[i], is_taken);
        if (!is_taken) continue;
        UpgradeMaterials[i]->Initialise(now, step.CostType);
        UpgradeMaterials[i]->AddMonster(upgradeMaterials[i], false);
    }
    const auto then = UpgradeChanges::AfterUpgrade(now);
    if (MonsterCurrent) MonsterCurrent->Show(now);
    if (MonsterUpgraded) MonsterUpgraded->Show(*then);
    SetWords(CurrentRating, WriteCount(now.Rating));
    SetWords(UpgradedRating, WriteCount(then->Rating));
    if (Changes) Changes->Show(now, *then);
    const auto unlocks = UpgradeChanges::GetUnlocks(now, *then);
    SetShown(RuneSlotUnlocked, unlocks.rune);
    SetShown(SkinUnlocked, unlocks.skin);
    SetShown(AbilityUnlocked, unlocks.ability);
    // The table gives a fraction and the text wants whole percent: 0.25 becomes 25.
    SetWords(SuccessChance,
             Localise("LOC_ITEM_PCT_OFF",
                      engine::RoundToInt(Grades().CalculateBoostPercentage(now, upgradeMaterials) * 100)));
    SetWords(BoostAmount, Localise("LOC_BOOST_INFO", engine::RoundToInt(step.BoostAmount * 100)));

    SetWords(Title, LocaliseForm("LOC_UPGRADE_SURE", int(upgradeMaterials.size())));
    NameGreatestLoss(SomebodyRare, upgradeMaterials);
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
}

void UpgradeConfirmation::OnConfirm() {
    UpgradeSystem::Instance()->DoUpgrade();
}

void UpgradeConfirmation::OnCancel() {
    UpgradeSystem& system = *UpgradeSystem::Instance();
    using enum UpgradeSystem::UpgradeState;
    // Here UpgradeConfirmation is the state brought in by the using enum line, not this class. The
    // check stops a late tap from taking the system a step back when it has already left the
    // question.
    if (system.CurrentState == UpgradeConfirmation || system.CurrentState == BoostConfirmation)
        system.OnSubStateBackButtonPressed();
}

}  // namespace game
