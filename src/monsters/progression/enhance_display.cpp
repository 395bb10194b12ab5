// The part of EnhanceSystem that fills the screen: the creature, its strength now and later, and what a level costs.

#include <algorithm>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/promotion.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "engine/view/renderer.h"
#include "frame/nav_bar_view.h"
#include "map/farming.h"
#include "monsters/progression/ability_gain.h"
#include "monsters/progression/enhance_content.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/upgrade_system.h"
#include "navigation/state_manager.h"
#include "ui/hud/manastone_bar.h"

namespace game {

using engine::Ref;
using engine::Text;
using engine::ToUpper;

namespace {

// Turns an enumerator into the part of a localisation key that names it: Fire becomes FIRE, as in
// TOOLTIP_ELEMENT_FIRE. Renaming an enumerator therefore changes the keys that are looked up.
template <class E>
std::string Upper(E value) {
    return ToUpper(engine::EnumName(value));
}

// Borrows the element's word from the filters, for use inside a sentence about stones.
std::string StoneName(ElementType element) {
    return Localise("FILTER_" + Upper(element));
}

// The part of a price that is covered, from 0 to 1: 30 held for a cost of 40 give 0.75, and 90
// held give 1. A cost of 0 counts as covered and avoids a division by zero.
float AffordableShare(int held, int cost) {
    return cost > 0 ? float(std::min(held, cost)) / float(cost) : 1;
}

// The number held is cut off at the cost, so the text agrees with the bar: 90 stones for a cost of
// 40 read "40 / 40", 30 read "30 / 40".
void ShowStones(const Ref<Text>& words, const Ref<engine::Slider>& bar, int held, int cost) {
    SetWords(words, UtilityMethods::LocaliseNumberSeperators(std::min(held, cost)) + " / " +
                        UtilityMethods::LocaliseNumberSeperators(cost));
    if (bar) bar->SetValue(AffordableShare(held, cost));
}

// Shows by how much a number would grow, or hides the mark.
void ShowIncrease(const Ref<engine::Object>& mark, const Ref<Text>& words, bool shown, const std::string& by) {
    // The mark may be null where a text stands alone. Hidden words keep their old text, which is
    // why callers may pass a zero or negative difference along with false.
    SetShown(mark, shown);
    SetShown(words, shown);
    if (shown) SetWords(words, "+" + by);
}

}  // namespace

// Fills the whole screen for the current creature. It writes what doesn't depend on the level
// itself and leaves the rest to ShowEnhanceUI, which also loads the model. TargetMonsterContent is
// used unchecked, so it has to be set together with TargetMonster.
void EnhanceSystem::Refresh() {
    if (!ContentComponent || !TargetMonster) return;
    EnhanceContent& content = *ContentComponent;
    const MonsterData& monster = *TargetMonster;
    content.GetObject()->SetActive(true);
    SetWords(content.MonsterName, TargetMonsterContent->InterfaceName);
    if (content.MonsterRarity) content.MonsterRarity->Setup(int(*monster.Rarity));
    if (content.MonsterElementTooltip)
        content.MonsterElementTooltip->MessageKey = "TOOLTIP_ELEMENT_" + Upper(*monster.Element);
    if (content.CategoryToolTip) content.CategoryToolTip->MessageKey = "TOOLTIP_TYPE_" + Upper(*monster.Category);
    if (content.MonsterRarityTooltip)
        content.MonsterRarityTooltip->MessageKey = "TOOLTIP_RARITY_" + Upper(*monster.Rarity);
    SetPicture(content.MonsterElement, monster.ElementIcon());
    SetPicture(content.MonsterCategory, monster.MonsterCategoryIcon());
    const engine::Sprite ground = MonsterFactory::Instance()->GetMonsterElementBackground(monster.Element);
    // The background of the element comes first; the species' own picture is used if there is
    // none.
    SetPicture(content.Ground, ground ? ground : engine::FindSprite(TargetMonsterContent->BackgroundImageName));

    // Offer no upgrade while the screen for upgrades is locked.
    const bool can_rise = FeatureController::IsPlaceOpen(State::Upgrade()) &&
                          (!monster.IsAtMaxGrade() ||
                           MonsterUpgradeDataTable::Instance()->CanBeBoosted(*monster.InitData, monster.Rarity));
    // At most one of the two buttons shows: the ready one if the upgrade can be done now, the
    // plain one if it is possible in principle. A creature at its best grade still gets one while
    // it can be boosted.
    const bool now = UpgradeSystem::Instance()->CanRiseNow(monster);
    SetShown(content.StaticUpgradeReadyButton, can_rise && now);
    SetShown(content.StaticUpgradeButton, can_rise && !now);

    // Reset what belonged to the previous creature.
    SetShown(content.NotEnoughManaStonesButton, false);
    SetShown(content.ManastoneNodeLockedText, false);
    CheckLockChange = false;
    ShowEnhanceUI(true);
    // Comes last, so that listeners find the screen already filled.
    Refreshed.Raise();
}

// Redraws what depends on the level: which layout is used, the prices, the projected strength and
// the runes. It chooses between three cases: no level left at all, none left in this grade, or a
// next level to pay for. With loadMonster false the model on the screen stays, so a change of
// numbers doesn't make it load again.
void EnhanceSystem::ShowEnhanceUI(bool loadMonster) {
    if (!ContentComponent || !TargetMonster) return;
    EnhanceContent& content = *ContentComponent;
    const MonsterData& monster = *TargetMonster;
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    // Set before anything else, since the choice of layout, the bars at the top and ShowCosts all
    // read it. It depends on the level the creature has, not on the one chosen with the arrows.
    UseWildTokens = rules.IsWildManastoneLevel(monster.Level, monster.Rarity);
    SetShown(content.DefaultEnhance, !UseWildTokens);
    SetShown(content.SpecialEnhance, UseWildTokens);

    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const unsigned stone = ContentManaStoneData::GetManaStonePID(monster.Element);
    // The stones that suit all elements are filed under ElementType::All.
    const unsigned wild_stone = ContentManaStoneData::GetManaStonePID(ElementType::All);
    const engine::Sprite sign = CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::ManaStone, 1, stone);
    SetPicture(content.ManaStoneSprite, sign);
    SetPicture(UseWildTokens ? content.ManastoneCostImageInSpecial : content.ManastoneCostImage, sign);
    // The flying stones use the same picture as the price, with a size added to its name before it
    // is parsed again.
    if (auto* flight = content.Stones ? content.Stones->Get<engine::ParticleRenderer>() : nullptr)
        flight->sprite = engine::Sprite::Parse(sign.Name() + " size:72x72");
    // Both layouts get the number, though one of them is hidden.
    for (const auto& count : {content.ManaStoneCount, content.ManaStoneCountInSpecial})
        SetWords(count, WriteShortly(purse.GetCurrency(ZXObjectType::ManaStone, stone)));
    SetWords(content.WildcardManaStoneCount, WriteShortly(purse.GetCurrency(ZXObjectType::ManaStone, wild_stone)));
    SetShown(content.ProjectedLevelNormalCost, false);
    SetShown(content.ProjectedLevelWildcardCost, false);

    // A level that costs wild stones also raises the special attack.
    SetShown(content.SpecialParent, UseWildTokens && !monster.IsAtMaxLevel() && !monster.IsAtMaxLevelForGrade());
    // If the special attack is at level 2, the texts show 2 and 3. They are written even while
    // SpecialParent is hidden.
    const int special = rules.GetSpecialAttackLevel(monster.Level, monster.Rarity);
    SetWords(content.CurrentSpecialLevel, Localise("LV_MEMBER_PANEL", special));
    SetWords(content.UpgradedSpecialLevel, Localise("LV_MEMBER_PANEL", special + 1));

    SetShown(content.LevelRoot, !monster.IsAtMaxLevel() && !monster.IsAtMaxLevelForGrade());
    SetShown(content.MaxMonster, monster.IsAtMaxLevel());
    // Hidden for all three cases; ShowCosts brings it back when there is a price to show.
    SetShown(content.ManaStoneBar, false);
    SetShown(content.MonsterRatingRoot, true);
    // Tested before the limit of the grade, because a creature at its very last level may have
    // reached that limit too and must not be told to upgrade for more levels.
    if (monster.IsAtMaxLevel()) {
        ShowNoNextLevel();
        SetShown(content.UpgradeRequired, false);
        SetShown(content.UpgradeRequiredUnavailable, false);
    } else if (monster.IsAtMaxLevelForGrade()) {
        ShowUpgradeLayout();
    } else {
        ShowLevelUpLayout();
    }
    // Has to follow the layout, since ShowLevelUpLayout chooses the projected level that the
    // comparison uses.
    UpdateProjection();
    for (const auto& slot : content.RuneSlots)
        if (slot) slot->Setup(TargetMonster, InfoRuneSlot::SlotMode::OwnedMonster, false);
    UpdateMonsterButtons();
    UpdateLock();
    if (loadMonster) {
        // Ends a load that is still running before the next begins, so that two of them never fill
        // the same place.
        model_.Stop();
        model_ = Start(LoadMonster());
    }
}

// Shows or hides the bars at the top that count mana stones.
void EnhanceSystem::ShowStoneBars(bool shown, ElementType element, bool wild) {
    // The element matters only when the bars are shown, so ShowNoNextLevel can pass All. The wild
    // bar appears only together with the elemental one.
    if (NavBarView::IsNull()) return;
    const NavBarView& bars = *NavBarView::Instance();
    SetShown(bars.ManastoneCurrencyBar, shown);
    if (shown && bars.ManastoneCurrencyBar) bars.ManastoneCurrencyBar->SetType(element);
    SetShown(bars.WildManastoneCurrencyBar, shown && wild);
    SetShown(bars.WildMonsterTokenCurrencyBar, false);
}

// Hides the price and the buttons: they are still shown if the creature has just reached its last level.
void EnhanceSystem::ShowNoNextLevel() {
    // Also serves ShowUpgradeLayout. ShowEnhanceUI has just shown DefaultEnhance or
    // SpecialEnhance, so this must run after that. The content isn't checked here or in the
    // layouts; ShowEnhanceUI has done so.
    EnhanceContent& content = *ContentComponent;
    for (const auto& part : {content.ManaStoneBar, content.DefaultEnhance, content.SpecialEnhance, content.LevelLocked})
        SetShown(part, false);
    SetShown(content.EnhanceButton, false);
    SetShown(content.NotEnoughManaStonesButton, false);
    SetShown(content.ManastoneNodeLockedText, false);
    ShowStoneBars(false, ElementType::All, false);
}

// For a creature whose grade allows no more levels. The price gives way to a hint at the upgrade,
// and which of the two hints shows depends on whether the upgrade can be done right now.
void EnhanceSystem::ShowUpgradeLayout() {
    EnhanceContent& content = *ContentComponent;
    SetShown(content.MonsterLevelHeader, true);
    ShowNoNextLevel();
    const bool can_rise = UpgradeSystem::Instance()->CanRiseNow(*TargetMonster);
    SetShown(content.UpgradeRequired, can_rise);
    SetShown(content.UpgradeRequiredUnavailable, !can_rise);
}

void EnhanceSystem::ShowLevelUpLayout() {
    EnhanceContent& content = *ContentComponent;
    SetShown(content.MonsterLevelHeader, true);
    SetWords(content.EnhanceButtonText, Localise("LOC_UI_BUTTON_LEVELUP"));
    ShowStoneBars(true, TargetMonster->Element, UseWildTokens);
    SetShown(content.UpgradeRequired, false);
    SetShown(content.UpgradeRequiredUnavailable, false);
    // The badge isn't tied to one creature, so what an earlier one left is cleared before this one
    // is asked.
    SetBadge(IGNType::MonsterCanLevel, false);
    if (TargetMonster->CanLevelNow()) SetBadge(IGNType::MonsterCanLevel, true);

    const bool is_open = FeatureController::IsFeatureUnlocked(Feature::LevelUp);
    SetShown(content.LevelLocked, !is_open);
    // ShowEnhanceUI has already shown LevelRoot, so it is hidden again. Returning here matters:
    // SetProjectedLevel could show EnhanceButton once more.
    if (!is_open) {
        SetShown(content.EnhanceButton, false);
        SetShown(content.LevelRoot, false);
        return;
    }
    // Begins at the very next level, which drops any higher level chosen before.
    SetProjectedLevel(TargetMonster->Level + 1);
    ShowCosts();
}

// ---- The next level ----

void EnhanceSystem::Project(int level) {
    // Changes the chosen level without a new layout. UpdateProjection reads CurrentProjectedLevel,
    // so it has to come after SetProjectedLevel.
    SetProjectedLevel(level);
    ShowCosts();
    UpdateProjection();
}

// Stores the level to pay for, kept within what is possible now, and shows whether the stones
// suffice. If they do, the button to level up appears with its price; if not, ShowWayToStones
// fills its place.
void EnhanceSystem::SetProjectedLevel(int level) {
    if (!ContentComponent || !TargetMonster) return;
    EnhanceContent& content = *ContentComponent;
    const MonsterData& monster = *TargetMonster;
    const int next = monster.Level + 1, highest = monster.HighestLevelNow();
    // For a creature at level 12 that can reach 15, a wish for 11 becomes 13 and one for 20
    // becomes 15. std::clamp needs next <= highest, so this must not run for a creature without a
    // next level.
    CurrentProjectedLevel = std::clamp(level, next, highest);
    CurrentProjectedLevelIncrementOverride = 0;
    SetWords(content.ProjectedLevel, std::to_string(CurrentProjectedLevel));

    const bool enough = HasEnoughStones();
    SetShown(content.EnhanceButton, enough);
    if (content.EnhanceButtonAnimator)
        content.EnhanceButtonAnimator->Trigger(enough ? "ButtonHighlighted" : "ButtonDisabled");
    if (enough) {
        SetShown(content.NotEnoughManaStonesButton, false);
        SetShown(content.ManastoneNodeLockedText, false);
        SetWords(content.ProjectedLevelNormalCost,
                 "-" + UtilityMethods::LocaliseNumberSeperators(ElementStones().cost));
    } else {
        ShowWayToStones();
    }
    SetShown(content.ProjectedLevelNormalCost, enough);
    SetShown(content.ProjectedLevelWildcardCost, false);
    const int coins = Price().Coins;
    for (const auto& cost : {content.ProjectedLevelNormalCost, content.ProjectedLevelWildcardCost})
        if (cost) cost->SetColor(enough ? content.EnhanceCostColor : content.EnhanceCostInsufficientColor);

    SetWords(content.EnhanceCostSC, UtilityMethods::LocaliseNumberSeperators(coins));
    if (content.EnhanceCostSCSlider)
        content.EnhanceCostSCSlider->SetValue(
            AffordableShare(DataLayer::Instance()->UserCurrencyData->SoftCurrency, coins));
    // In the same example, 13 shows only the arrow up, 14 shows both and 15 only the one down. If
    // 13 is the highest level, neither shows.
    SetShown(content.ProjectedLevelDown, CurrentProjectedLevel > next);
    SetShown(content.ProjectedLevelUp, CurrentProjectedLevel < highest);
}

// Offers a battle that gives the missing stones, or else the market. If neither is open, a text says how to get stones.
// If only wild stones are missing, no battle is offered.
void EnhanceSystem::ShowWayToStones() {
    EnhanceContent& content = *ContentComponent;
    // The button and the text exclude each other: offer and explain each show one and hide the
    // other, so a switch between creatures leaves nothing behind.
    const auto offer = [&](const std::string& words) {
        SetWords(content.NotEnoughManaStonesButtonText, words);
        SetShown(content.NotEnoughManaStonesButton, true);
        if (content.NotEnoughManaStonesButton) content.NotEnoughManaStonesButton->SetInteractable(true);
        SetShown(content.ManastoneNodeLockedText, false);
    };
    const auto explain = [&](const std::string& words) {
        SetShown(content.NotEnoughManaStonesButton, false);
        if (content.NotEnoughManaStonesButton) content.NotEnoughManaStonesButton->SetInteractable(false);
        SetWords(content.ManastoneNodeLockedText, words);
        SetShown(content.ManastoneNodeLockedText, true);
    };
    ResourceNodeID = -1;  // -1 sends the player to the market; a battle that drops the stones replaces it below
    const bool is_sold = FeatureController::IsPlaceOpen(State::Shop());
    // The caller has found the stones insufficient. If those of the element suffice, it must be
    // the wild ones that are missing.
    if (ElementStones().Enough()) {
        if (is_sold) return offer(Localise("LOC_GET_WILD_STONES"));
        return explain(Localise("LOC_MANASTONES_BY_CHANCE"));
    }
    // Only the battle for the player's current tier is considered, even if the lookup finds
    // others.
    const BattleTier tier = UtilityMethods::User()->CurrentBattleTier();
    engine::OrderedMap<BattleTier, ResourceNodeData> nodes;
    const bool is_open = UtilityMethods::IsNodeAvailableForResource(
        ContentManaStoneData::GetManaStonePID(TargetMonster->Element), tier, nodes);
    const std::string stones = StoneName(TargetMonster->Element);
    const ResourceNodeData* node = nodes.Find(tier);
    // The lookup may know a battle that isn't open yet. It is not offered then, but its name is
    // used in the last text below, when there is no market either.
    if (is_open && node) {
        offer(Localise("LOC_GOTO_MANASTONES_ALT", stones));
        ResourceNodeID = node->NodePID;
    } else if (is_sold) {
        offer(Localise("LOC_BUY_MANASTONES", stones));
    } else {
        explain(node ? Localise("LOC_FUTURE_MANASTONES_ALT", stones, node->NodeDisplayName)
                     : Localise("LOC_MANASTONES_BY_CHANCE"));
    }
}

// Shows held and needed stones in the layout that UseWildTokens selects. TargetMonster and the
// content are used unchecked, so callers need both.
void EnhanceSystem::ShowCosts() {
    EnhanceContent& content = *ContentComponent;
    SetShown(content.ManaStoneBar, true);
    const Stones stones = ElementStones(), wild = WildStones();
    const engine::Color color = content.ManaStoneColour(TargetMonster->Element);
    // Tints the fill of a bar with the colour of the creature's element. The bar for wild stones
    // isn't painted, as they belong to no element.
    const auto paint = [&](const Ref<engine::Image>& fill) {
        if (fill) fill->SetColor(color);
    };
    if (UseWildTokens) {
        // The bar of the layout that isn't used is emptied, here and in the other branch, so it
        // doesn't keep the share of an earlier price.
        if (content.ManaStoneCostSlider) content.ManaStoneCostSlider->SetValue(0);
        ShowStones(content.ManaStoneCostTextInSpecial, content.ManaStoneCostSliderInSpecial, stones.held, stones.cost);
        ShowStones(content.WildManaStoneCostTextInSpecial, content.WildManaStoneCostSlider, wild.held, wild.cost);
        paint(content.ManastoneCostFillImageInSpecial);
    } else {
        ShowStones(content.ManaStoneCostText, content.ManaStoneCostSlider, stones.held, stones.cost);
        paint(content.ManastoneCostFillImage);
        if (content.ManaStoneCostSliderInSpecial) content.ManaStoneCostSliderInSpecial->SetValue(0);
        if (content.WildManaStoneCostSlider) content.WildManaStoneCostSlider->SetValue(0);
    }
}

// ---- Strength now, and at the chosen level; or at the next grade, if this one allows no more levels ----

void EnhanceSystem::UpdateProjection() {
    // Compares the creature with a changed copy of itself. The changes go into a copy of InitData,
    // so the player's own creature stays as it is, and the factory works out the strength that the
    // copy would have.
    if (!TargetMonster) return;
    const std::shared_ptr<MonsterInitData> copy = TargetMonster->InitData->Copy();
    // At the very last level the copy stays unchanged, so no growth is shown. At the limit of a
    // grade it gets the next grade at the same level. Otherwise it gets the chosen level, but
    // never less than its own: a leftover choice of 3 for a creature at level 8 counts as 8.
    if (!TargetMonster->IsAtMaxLevel()) {
        if (TargetMonster->IsAtMaxLevelForGrade())
            copy->grd = *copy->grd + 1;
        else
            copy->lvl = std::max(CurrentProjectedLevel, *copy->lvl);
    }
    // The generated creature lives only until this statement ends, so SetStats must not keep the
    // pointer.
    SetStats(*TargetMonster, MonsterFactory::Instance()->GenerateMonsterData(copy).get());
}

// Writes the present values, and beside them by how much newMonster is better. Without a
// newMonster the creature is compared with itself, which hides the growth.
void EnhanceSystem::SetStats(const MonsterData& originalMonster, const MonsterData* newMonster) {
    if (!ContentComponent) return;
    EnhanceContent& content = *ContentComponent;
    const MonsterData &now = originalMonster, &then = newMonster ? *newMonster : originalMonster;
    const ContentMonsterData& species = *now.BaseData;
    MonsterFactory& factory = *MonsterFactory::Instance();
    SetWords(content.Attack, WriteCount(now.Attack));
    SetWords(content.Health, WriteCount(now.Health));
    SetWords(content.Ability, LocalisationManager::Instance()->LocalizePercent(now.Ability));
    SetPicture(content.AbilityIcon, factory.GetMonsterClassStatIcon(species.Class));
    ShowIncrease(content.IncreasedAttack, content.AttackIncrease, then.Attack > now.Attack,
                 WriteCount(then.Attack - now.Attack));
    ShowIncrease(content.IncreasedHealth, content.HealthIncrease, then.Health > now.Health,
                 WriteCount(then.Health - now.Health));
    // Not a plain difference, which could contradict the numbers shown: from 0.0668 to 0.0832 it
    // would read 1.6%, though the screen says 6.6% now and 8.3% later. AbilityGain returns 0.0175
    // here, which reads 1.7%.
    const float ability = AbilityGain(now.Ability, then.Ability);
    ShowIncrease(content.IncreasedAbility, content.AbilityIncrease, ability > 0,
                 LocalisationManager::Instance()->LocalizePercent(ability));
    // Unlike attack, health and ability, the rating shows growth only if the creature can also
    // gain a level.
    const bool will_rise = then.Rating > now.Rating && now.CanLevelUp();
    for (const auto& words : {content.RatingIncrease, content.RatingIncreaseSpecial})
        ShowIncrease(nullptr, words, will_rise, WriteCount(then.Rating - now.Rating));
    SetWords(content.Rating, WriteCount(now.Rating));
    SetWords(content.RatingInSpecial, WriteCount(now.Rating));

    SetPicture(content.Class, now.ClassIcon());
    // The class names three texts: for one called Healer, the keys would be CLASS_HEALER_INFO,
    // TOOLTIP_HEALER and HEALER_ABILITY_NAME.
    const std::string kind = Upper(species.Class);
    if (content.ClassToolTip) content.ClassToolTip->MessageKey = "CLASS_" + kind + "_INFO";
    if (content.AbilityToolTip) content.AbilityToolTip->MessageKey = "TOOLTIP_" + kind;
    SetWords(content.AbilityName, Localise(kind + "_ABILITY_NAME"));
    SetWords(content.MonsterLevel, Localise("LV_MEMBER_PANEL", *now.Level));
    SetWords(content.ProjectedLevelCurrentLevel, std::to_string(*now.Level));
    SetPicture(content.MonsterGradeImage, now.GradeIcon());
    SetWords(content.MonsterGradeText, UtilityMethods::GetMonsterGradeLoc(now.Grade));
}

// ---- The model ----

engine::Routine EnhanceSystem::LoadMonster() {
    // Clears the old model first, then waits for the screen change and for the new model. Either
    // wait may outlast the screen or the choice of creature, so what was true before a co_await is
    // checked again after it.
    UnloadMonster();
    // Local copies, because the members may point to another creature or screen by the time the
    // routine goes on.
    const Ref<EnhanceContent> content = ContentComponent;
    const std::shared_ptr<const MonsterData> monster = TargetMonster;
    // Hides the arrows and the preview while there is no model to show.
    SetShown(content->NextMonsterButton, false);
    SetShown(content->PrevMonsterButton, false);
    SetShown(content->MaxGradeContainer, false);
    SetShown(content->LoadingWidget, true);
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    // The screen may have been closed during the wait.
    if (!content || !content->TargetMonsterRoot) co_return;
    // Each model gets a parent of its own. UnloadMonster destroys it, so that a model which loads too late isn't shown.
    place_ = engine::Object::Create("Place", content->TargetMonsterRoot.Get());
    place_->Add<engine::RectTransform>();
    // place_ may belong to a later load by the time the model arrives; this copy still refers to
    // the parent made here.
    const Ref<engine::Object> place = place_;
    const Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(
        monster, place, {.scaleFactor = 320, .dynamicScale = true});
    // If UnloadMonster has destroyed the place meanwhile, the model came too late and must not
    // become the current one.
    if (!content || !place) co_return;
    content->TargetMonsterObject = model ? model : place;  // without a model, its place counts as the creature
    SetShown(content->LoadingWidget, false);
    SetShown(content->MaxGradeContainer, true);
    // The arrows were hidden for the load, so the state of the buttons is worked out again.
    UpdateMonsterButtons();
}

// Removes the model, or calls off one that is still on its way, and resets the preview.
// LoadMonster begins with it, so it has to cope with there being no model yet.
void EnhanceSystem::UnloadMonster() {
    if (!ContentComponent) return;
    // The factory gets the model back before its parent is destroyed below. It may itself be gone
    // already, hence the check.
    if (ContentComponent->TargetMonsterObject && !MonsterFactory::IsNull())
        MonsterFactory::Instance()->UnloadMonsterModel(ContentComponent->TargetMonsterObject.Get(), true);
    ContentComponent->TargetMonsterObject = nullptr;
    if (place_) place_->Destroy();
    // If ShowingMaxPreview stayed true, SetPreview(true) would return at once for the next
    // creature, and its preview would not appear.
    ContentComponent->ShowingMaxPreview = ContentComponent->MaxPreviewButtonDown = false;
}

}  // namespace game
