/*
 * Shows one friendling with its name, level and, if asked for, a line of text for each modifier of
 * its ability. Populate fills the widgets at once and starts a routine for the ability, which
 * waits for the effects table before it writes the lines. The lines are pooled: preloading creates
 * hidden copies, and the routine reuses them before it makes more.
 */
#include "battle/select/friendling_option.h"

#include "battle/select/team_option.h"
#include "combat/hud/modifier_panel.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(FriendlingOption)

void FriendlingOption::Populate(const ContentMonsterData& monster) {
    // The pointer is kept, and the routine gets it too, so the entry must outlive both. Level and
    // ShowLeaderAbility are read during this call and must be set before it.
    MonsterData = &monster;
    const auto record = std::make_shared<MonsterInitData>();
    record->tid = monster.PID;
    record->lvl = Level;
    record->grd = int(MonsterUpgradeDataTable::Instance()->GetGradeForRarityLevel(monster.Rarity, Level));
    if (Friendling) Friendling->Populate(MonsterFactory::Instance()->GenerateMonsterData(record), -1);
    SetWords(NameText, monster.InterfaceName);
    SetWords(SpecialText, LocaliseOr(monster.MonsterID + "_special_info"));
    SetWords(LevelText, Localise("LV_MEMBER_PANEL", Level));
    if (SelectedImage) SelectedImage->SetSprite(MonsterFactory::Instance()->GetAtlasSprite("collection_icon_selected"));
    if (ShowLeaderAbility) ability_ = DataLayer::Instance()->StartFor(this, SetupSpecialAbility(&monster));
}

void FriendlingOption::Select(bool selected) {
    if (Selected) Selected->SetActive(selected);
}

engine::Routine FriendlingOption::SetupSpecialAbility(const ContentMonsterData* monster) {
    co_await engine::Until(
        [] { return !CombatEffectsDataTable::IsNull() && CombatEffectsDataTable::Instance()->IsLoaded; });
    const CombatEffectData* effect =
        CombatEffectsDataTable::GetEffectData(engine::ParseEnum(monster->AbilityID, EffectType::Invalid));
    if (!effect || effect->Modifiers.empty() || !ModDescriptionTemplate || !SpecialModsRoot) co_return;
    size_t count = 0;
    for (const CombatModifierInstanceData& modifier : effect->Modifiers) {
        // Modifiers without levels are skipped first, since size() - 1 below would wrap around for
        // them.
        if (modifier.Levels.empty()) continue;
        if (count == SpecialModDescriptions.size())
            SpecialModDescriptions.emplace_back(engine::Copy(ModDescriptionTemplate, SpecialModsRoot));
        ModifierDescription& line = *SpecialModDescriptions[count++];
        line.GetObject()->SetActive(true);
        // Clamps to the levels that exist: with three of them, an AbilityLevel of -1 gives index
        // 0, and 5 gives index 2.
        const size_t level = std::min(size_t(std::max(AbilityLevel, 0)), modifier.Levels.size() - 1);
        const UtilityMethods::ModifierLine help = UtilityMethods::GetModifierLine(modifier, level);
        line.SetText(UtilityMethods::GetModifierString(help));
        SetWords(line.Sentence, UtilityMethods::GetModifierSentence(help));
    }
    // Hides the rest of the pool, such as the last two of five lines when three were written.
    for (; count < SpecialModDescriptions.size(); ++count) SpecialModDescriptions[count]->GetObject()->SetActive(false);
}

void FriendlingOption::PreloadModDescriptionTemplates() {
    if (!ModDescriptionTemplate || !SpecialModsRoot) return;
    // Lines that exist already count towards the total, so a second call with the same count adds
    // none.
    while (int(SpecialModDescriptions.size()) < ModDescriptionPreloadCount) {
        SpecialModDescriptions.emplace_back(engine::Copy(ModDescriptionTemplate, SpecialModsRoot));
        SpecialModDescriptions.back()->GetObject()->SetActive(false);
    }
}

void FriendlingOption::OnDestroy() {
    // The routine may still be waiting for the table, and must not write to the widgets once they
    // are gone.
    ability_.Stop();
    for (const engine::Ref<engine::Button>& button : SelectButtons)
        if (button) button->Clicked.RemoveAll();
    ModDescriptionTemplate = nullptr;
}

}  // namespace game
