/*
 * Describes a creature and writes one line of text for each modifier that acts on it. The panel
 * keeps a growing pool of lines: it fills them from the front, adds copies of the prefab when they
 * run out and hides those left over. Each line searches its own text for icon signs and prepares a
 * tool tip that explains them, which a tap then shows. An inactive modifier is greyed and, where a
 * reason is known, followed by it. The details of the creature go through a separate component,
 * which builds many of its localisation keys from enum names.
 */
#include "combat/hud/modifier_panel.h"

#include <regex>
#include <set>

#include "battle/battle_sound.h"
#include "combat/effects/modifier_match.h"
#include "combat/hud/combat_tag_tab.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(ModifierDescription)
REGISTER(CombatantInfoPanel)
REGISTER(CurrentModifierPanel)

namespace {

void Explain(const engine::Ref<ToolTipComponent>& tool_tip, const std::string& key) {
    if (tool_tip) tool_tip->MessageKey = key;
}

// Localisation keys are built from this, so renaming an enum value also changes the keys that are
// looked up.
template <class E>
std::string Upper(E value) {
    return engine::ToUpper(engine::EnumName(value));
}

// Returns why a modifier is inactive: it is for creatures of another category, or another one of its type is active.
// Empty for other reasons.
std::string WhyInactive(const ICombatModifierBase& modifier) {
    // Only the first failed match counts. If it isn't about the category, the result is empty,
    // even if a category match further on fails too. Reaching the end means that every match
    // passed, so another modifier of the type must be the reason.
    for (const auto& match : modifier.Matches()) {
        if (match->ModifierMatchPassed()) continue;
        const auto* other = dynamic_cast<const ModifierMatchCategory*>(match.get());
        if (!other) return {};
        return "<sprite name=" + engine::ToLower(engine::EnumName(other->Category)) + "> " +
               Localise("ICON_DESC_" + Upper(other->Category));
    }
    return Localise("LOC_BATTLE_ONE_COUNTS");
}

}  // namespace

// ---- One line ----

void ModifierDescription::SetText(const std::string& text) {
    // The tool tip is built from the content of Text, so the words have to be set first.
    SetWords(Text, text);
    SetIconDescriptionString();
}

void ModifierDescription::SetIconDescriptionString() {
    IconDescriptionString.clear();
    if (!Text) return;
    Text->SetTakesTaps(true);
    // Static, so the pattern is compiled only once. The group captures the bare name: "<sprite
    // name=fire>" gives "fire".
    static const std::regex kSign(R"(sprite name=(\w*))");
    const std::string& words = Text->Content();
    std::set<std::string> seen;
    // The iterator points into words, so the content of Text must not change during this loop.
    for (std::sregex_iterator match(words.begin(), words.end(), kSign), end; match != end; ++match) {
        const std::string sign = (*match)[1], upper = engine::ToUpper(sign);
        // Repeated signs are explained once. Repeats are compared as written, but ignored signs in
        // upper case, so entries in IgnoredSprites must be in upper case to have an effect.
        if (!seen.insert(sign).second || engine::Contains(IgnoredSprites, upper)) continue;
        // The new entry goes below the earlier ones, so the signs are explained in the order in
        // which they first appear in the text.
        IconDescriptionString = "<line-height=150%>" + IconDescriptionString + " <align=left><sprite name=" + sign +
                                "> " + Localise("ICON_DESC_" + upper) + "</align>\r\n";
    }
}

void ModifierDescription::SetLocked(bool locked, const std::string& tooltip) {
    LockedTooltip = tooltip;
    IsLocked = locked;
    if (CanvasGroup) CanvasGroup->SetAlpha(locked ? LoackedAlpha : 1);
}

void ModifierDescription::SetColor(engine::Color color) {
    if (Text) Text->SetColor(color);
}

void ModifierDescription::ShowModIconDescriptions() {
    // A locked line explains why it is locked instead of explaining its icons. With nothing to
    // say, no tool tip opens.
    const std::string& words = IsLocked ? LockedTooltip : IconDescriptionString;
    if (words.empty()) return;
    ToolTipManager::Instance()->Show(std::string(engine::Trim(words)), this, {}, false, ParentCanvas, true);
}

// ---- The creature ----

void CombatantInfoPanel::SetCombatant(const MonsterData& monster, bool playerTeam) {
    SetWords(Name, monster.BaseData ? monster.BaseData->InterfaceName : "");
    SetWords(EnemyTeamName, Localise(playerTeam ? "LOC_BATTLE_PLAYER_TEAM" : "LOC_BATTLE_ENEMY_TEAM"));
    if (EnemyTeamName) EnemyTeamName->SetColor(playerTeam ? PlayerTeamColor : EnemyTeamColor);
    SetPicture(Portrait, monster.Thumbnail());
    SetPicture(GradeIcon, monster.GradeIcon());
    SetWords(GradeText, UtilityMethods::GetMonsterGradeLoc(monster.Grade));
    SetWords(CurrentLevelText, Localise("LV_MEMBER_PANEL", LevelWords(monster)));

    SetPicture(ElementIcon, monster.ElementIcon());
    SetWords(ElementTypeText, MonsterFactory::GetMonsterElementText(monster.Element, false));
    Explain(ElementToolTip, "TOOLTIP_ELEMENT_" + Upper(*monster.Element));

    SetPicture(ClassIcon, monster.ClassIcon());
    const std::string monster_class = monster.BaseData ? Upper(monster.BaseData->Class) : "";
    SetWords(ClassText, Localise("CLASS_" + monster_class));
    Explain(ClassToolTip, "CLASS_" + monster_class + "_INFO");

    SetPicture(CategoryIcon, monster.MonsterCategoryIcon());
    SetWords(CategoryText, MonsterFactory::GetMonsterCategoryText(monster.Category, false));
    Explain(CategoryToolTip, "TOOLTIP_TYPE_" + Upper(*monster.Category));

    if (RarityIcon) {
        const auto& stars = RarityIcon->Children();
        // Rarity counts from zero, so a rarity with the value 2 shows the children 0, 1 and 2,
        // which makes three stars. The rarity text below adds 1 for the same reason.
        for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) <= int(*monster.Rarity));
    }
    SetWords(RarityText, MonsterFactory::GetMonsterRarityText(int(*monster.Rarity) + 1));
    Explain(RarityToolTip, "TOOLTIP_RARITY_" + Upper(*monster.Rarity));
    SetWords(Rating, WriteCount(monster.Rating));
}

// ---- The panel ----

void CurrentModifierPanel::ShowPanel(bool show) {
    GetObject()->SetActive(show);
    if (show) PlayBattleSound(SoundEvent::BtnAlt);
}

void CurrentModifierPanel::PreloadDescriptionPrefabs() {
    // Lines that already exist count towards PreloadCount, so a second call adds nothing. The loop
    // also ends when AddLine can't make a copy; otherwise it would never stop.
    while (int(Descriptions.size()) < PreloadCount && AddLine()) {
    }
}

ModifierDescription* CurrentModifierPanel::AddLine() {
    ModifierDescription* line = engine::Copy(DescriptionPrefab, ContentTransform);
    if (!line) return nullptr;
    // A new line stays hidden until AddModifierDescriptions fills it, so preloaded lines don't
    // show up empty.
    line->GetObject()->SetActive(false);
    Descriptions.push_back(line);
    return line;
}

void CurrentModifierPanel::AddModifierDescriptions(const std::vector<ICombatModifierBase*>& modifiers) {
    for (size_t i = 0; i < modifiers.size(); ++i) {
        const ICombatModifierBase& modifier = *modifiers[i];
        ModifierDescription* line = i < Descriptions.size() ? Descriptions[i].Get() : AddLine();
        // Without a new line the remaining modifiers are left out. The lines filled so far stay
        // visible.
        if (!line) break;
        line->GetObject()->SetActive(true);
        // Lines are moved to the end one after another, so they appear in the order of the
        // modifiers.
        line->GetObject()->SetSiblingIndex(INT_MAX);
        line->SetColor(modifier.IsActive ? engine::Color() : engine::Color(0.7f, 0.7f, 0.7f));
        const std::string words = UtilityMethods::GetModifierString({.type = modifier.InstanceEnumType,
                                                                     .value = modifier.Value(),
                                                                     .lifetime = modifier.CurrentLifetime,
                                                                     .chance = modifier.Chance(),
                                                                     .stringValue = modifier.StringValue(),
                                                                     .valueType = modifier.ValueType,
                                                                     .scopeType = modifier.ScopeType,
                                                                     .active = modifier.IsActive});
        line->SetText(modifier.IsActive ? words : words + "   <size=33>" + WhyInactive(modifier) + "</size>");
        line->SetParentCanvas(ParentCanvas);
    }
    // Lines left from a longer list are hidden and kept for later. With 5 lines and 2 modifiers,
    // the lines at 2, 3 and 4 are hidden.
    for (size_t i = modifiers.size(); i < Descriptions.size(); ++i) Descriptions[i]->GetObject()->SetActive(false);
    if (TitleText) TitleText->SetActive(!modifiers.empty());
    if (Nothing) Nothing->SetActive(modifiers.empty());
}

void CurrentModifierPanel::SetCombatant(std::shared_ptr<MonsterData> data, bool playerTeam) {
    // Without data the panel keeps showing the previous creature.
    if (data && CombatantInfo) CombatantInfo->SetCombatant(*data, playerTeam);
}

}  // namespace game
