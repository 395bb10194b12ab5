/*
 * Fills the stat texts, icons and arrows for one creature, or for one measured against another.
 * ShowStats() chooses the path: without a second creature it shows the first alone, otherwise it
 * first raises or matches them as the comparison type asks. Both paths write the plain values
 * through ShowBase() and then set colours and arrows. Awake() stores the look from before any of
 * this, and OnDisable() puts it back.
 */
#include "teams/stat_comparison.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "monsters/progression/ability_gain.h"

namespace game {

REGISTER(StatComparison)

namespace {

using Monster = StatComparison::Monster;

// Builds a new creature from a copy of the record, so the changed grade and level stay out of the
// original's record. If the factory returns nothing, the creature is shown as it is.
Monster Grown(const Monster& monster, MonsterGrade grade, int level) {
    const auto record = monster->InitData->Copy();
    record->grd = int(grade);
    record->lvl = level;
    const Monster grown = MonsterFactory::Instance()->GenerateMonsterData(record);
    return grown ? grown : monster;
}

Monster Maxed(const Monster& monster) {
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    const MonsterGrade grade = rules.GetMaximumGradeForRatity(monster->Rarity);
    return Grown(monster, grade, rules.GetMaxLevelForGrade(grade));
}

// Returns the creature at the level and grade of `other`, as far as its rarity allows them.
Monster Matched(const Monster& monster, const MonsterData& other) {
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    // The grade is limited first because the highest level depends on it. If `other` has grade 5
    // but this rarity ends at grade 4, the result has grade 4 and at most the top level of grade
    // 4.
    const MonsterGrade grade = std::clamp(*other.Grade, rules.GetMinimumGradeForRarity(monster->Rarity),
                                          rules.GetMaximumGradeForRatity(monster->Rarity));
    return Grown(monster, grade, std::clamp(*other.Level, 1, rules.GetMaxLevelForGrade(grade)));
}

}  // namespace

void StatComparison::Awake() {
    if (Rating) RatingColor = Rating->Color();
    if (!Level) return;
    LevelColor = Level->Color();
    OriginalLevelText = Level->Content();
}

void StatComparison::OnDisable() {
    if (Rating) Rating->SetColor(RatingColor);
    if (!Level) return;
    Level->SetColor(LevelColor);
    Level->SetContent(OriginalLevelText);
}

void StatComparison::ShowStats(Monster primary, Monster secondary, MonsterComparisonType type) {
    if (!primary) return;
    if (!secondary) return ShowIndividualStats(primary, type);
    if (type == MonsterComparisonType::Maxed) {
        primary = Maxed(primary);
        secondary = Maxed(secondary);
    } else if (type == MonsterComparisonType::Matched) {
        // Only the first creature is rebuilt; the second stays as it is, since it sets the grade
        // and level to match.
        primary = Matched(primary, *secondary);
    }
    ShowComparedStats(*primary, *secondary);
}

void StatComparison::ShowBase(const MonsterData& monster) {
    if (Attack) Attack->SetContent(WriteCount(monster.Attack));
    if (Health) Health->SetContent(WriteCount(monster.Health));
    if (Luck) Luck->SetContent(LocalisationManager::Instance()->LocalizePercent(monster.Ability));
    if (Grade) Grade->SetSprite(monster.GradeIcon());
    if (Grade)
        Grade->GetObject()->Part<engine::Text>("Label").SetContent(UtilityMethods::GetMonsterGradeLoc(monster.Grade));
    if (Rating) Rating->SetContent(WriteCount(monster.Rating));
    if (AbilityIcon)
        AbilityIcon->SetSprite(MonsterFactory::Instance()->GetMonsterClassStatIcon(monster.BaseData->Class));
    for (const auto& animator : StatTextAnimators)
        if (animator) animator->Play("generic_value_update_bounce");
}

void StatComparison::ShowIndividualStats(Monster primary, MonsterComparisonType type) {
    if (type == MonsterComparisonType::Maxed) primary = Maxed(primary);
    ShowBase(*primary);
    for (const auto& text : {Attack, Health, Luck})
        if (text) text->SetColor(NeutralColor);
    for (const auto& arrow : {ArrowAttack, ArrowHealth, ArrowLuck})
        if (arrow) arrow->GetObject()->SetActive(false);
    if (Level) Level->SetContent(Localise("LV_MEMBER_PANEL", *primary->Level));
}

engine::Color StatComparison::ColorOf(float difference) const {
    return difference > 0 ? IncreaseColor : difference < 0 ? DecreaseColor : NeutralColor;
}

void StatComparison::ShowComparedStats(const MonsterData& primary, const MonsterData& secondary) {
    ShowBase(primary);
    const auto compare = [this](const engine::Ref<engine::Text>& text, const engine::Ref<engine::Image>& arrow,
                                float difference) {
        if (text) text->SetColor(ColorOf(difference));
        if (!arrow) return;
        // Equal values hide the arrow, so it doesn't matter that the next line then picks
        // DownArrow.
        arrow->GetObject()->SetActive(difference != 0);
        arrow->SetSprite(difference > 0 ? UpArrow : DownArrow);
    };
    compare(Attack, ArrowAttack, float(primary.Attack - secondary.Attack));
    compare(Health, ArrowHealth, float(primary.Health - secondary.Health));
    // Taking the gain in both directions and subtracting makes the result symmetric: swapping the
    // creatures only flips the sign, and two equal abilities give 0, so no arrow.
    compare(Luck, ArrowLuck,
            AbilityGain(secondary.Ability, primary.Ability) - AbilityGain(primary.Ability, secondary.Ability));
    if (Rating) Rating->SetColor(ColorOf(float(primary.Rating - secondary.Rating)));
    if (!Level) return;
    Level->SetContent(Localise("LV_MEMBER_PANEL", *primary.Level));
    // Level 12 against 10 gives 2 and IncreaseColor. An equal level gets its stored colour back,
    // not NeutralColor as the other stats do.
    const int higher = primary.Level - secondary.Level;
    Level->SetColor(higher == 0 ? LevelColor : ColorOf(float(higher)));
}

}  // namespace game
