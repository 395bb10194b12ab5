/*
 * Fills a creature's tab, slides it in and out, and decides when it takes taps and which marks it
 * shows. A slide is a handshake with the animator: Slide() fires a trigger and waits on AnimState,
 * which TagTabAnimationEvents sets back to Idle when the animator reaches a resting state.
 * CurrentState holds the side the tab is on or heading for, and CombatantKnockedOut blocks both
 * taps and marks until the creature is revived.
 */
#include "combat/hud/combat_tag_tab.h"

#include "battle/battle_sound.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(TagTabHealNumbers)
REGISTER(CombatTagTab)
REGISTER(TagTabAnimationEvents)

// ---- The creature ----

std::string LevelWords(const MonsterData& monster) {
    // The higher of the two limits counts. With 60 for S_Plus and 50 for this monster, level 55 is
    // written as a number and level 61 as "?".
    const int highest = MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(MonsterGrade::S_Plus);
    return monster.Level <= std::max(highest, monster.MaxLevel()) ? engine::ToText(*monster.Level)
                                                                  : Localise("LOC_QUESTION");
}

void CombatTagTab::SetCombatant(CombatantBase* combatant) {
    // Null leaves the previous creature on the tab.
    if (!combatant) return;
    Combatant = combatant;
    const MonsterData& monster = *combatant->MonsterData;
    if (Name) Name->SetContent(monster.BaseData ? monster.BaseData->InterfaceName : "");
    if (Level) Level->SetContent(LevelWords(monster));
    SetRarity(monster.Rarity);
    SetElement(combatant->CombatantElement);
    SetPortraitSprite(monster.Thumbnail());
    if (GradeIcon) GradeIcon->SetSprite(monster.GradeIcon());
}

void CombatTagTab::SetRarity(ContentRarity rarity) {
    if (!RarityIcon) return;
    const auto& stars = RarityIcon->Children();
    // Rarity counts from 0, so a value of 2 lights the children 0, 1 and 2, which makes three
    // stars. The text below gets the same count through the + 1.
    for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) <= int(rarity));
    if (RarityText) RarityText->SetContent(MonsterFactory::GetMonsterRarityText(int(rarity) + 1));
}

void CombatTagTab::SetElement(ElementType element) {
    SetElementIcon(MonsterFactory::Instance()->GetMonsterInfoElementSprite(element));
    SetBackgroundSprite(MonsterFactory::Instance()->GetMonsterElementBackground(element));
    const engine::Color color = GetMonsterElementColor(element);
    // Only the hue changes. Each image keeps its own alpha, so its present transparency survives a
    // change of creature.
    for (const auto& tinted : {AdvantageFX, Flare})
        if (tinted) tinted->SetColor(color.WithAlpha(tinted->Color().a));
}

void CombatTagTab::SetPortraitSprite(const engine::Sprite& sprite) {
    if (Portrait) Portrait->SetSprite(sprite);
}

void CombatTagTab::SetBackgroundSprite(const engine::Sprite& sprite) {
    if (Background) Background->SetSprite(sprite);
}

void CombatTagTab::SetElementIcon(const engine::Sprite& sprite) {
    for (const auto& icon : {ElementIcon, ElementIcon2})
        if (icon) icon->SetSprite(sprite);
}

engine::Color CombatTagTab::GetMonsterElementColor(ElementType element) const {
    static constexpr ElementType kOrder[] = {ElementType::Dark, ElementType::Light, ElementType::Fire,
                                             ElementType::Earth, ElementType::Water};
    // The order here must match ElementColors: Earth gives 3, the fourth colour. An element that
    // isn't listed gives 5, which is past the end of a list of five and yields the default colour.
    const size_t place = size_t(std::ranges::find(kOrder, element) - std::begin(kOrder));
    return place < ElementColors.size() ? ElementColors[place] : engine::Color();
}

// ---- In and out ----

engine::Routine CombatTagTab::TransitionIn() {
    Enable();  // taps already count while it slides in
    // A tab that is already in, or has no animator, skips the slide.
    if (CurrentState != State::In && Animator) co_await Slide(State::In, "TabIn", "TabOut", SoundEvent::TagIn);
    // Asked again because a move or auto-play may have blocked the first attempt and ended since.
    // The state is checked because the tab may have been sent out during the slide.
    if (CurrentState == State::In) Enable();
}

engine::Routine CombatTagTab::TransitionOut() {
    if (CurrentState == State::Out) co_return;
    // Taps stop before the slide starts, so a leaving tab can't be chosen.
    Disable();
    EnableHighlight(false);
    if (Animator) co_await Slide(State::Out, "TabOut", "TabIn", SoundEvent::TagOut);
}

engine::Routine CombatTagTab::Slide(State to, const char* trigger, const char* other, SoundEvent sound) {
    // Set before the wait, so that a second call during the slide already sees where the tab is
    // going.
    CurrentState = to;
    // Set by hand, since the animator may not have left its resting state yet. With Idle still in
    // place, the loop below would end at once.
    AnimState = State::Transition;
    // A trigger still pending from the opposite slide could send the tab straight back.
    Animator->ResetTrigger(other);
    Animator->Trigger(trigger);
    PlayBattleSound(sound);
    while (AnimState != State::Idle) co_await engine::NextFrame();
}

void SlideTab(CombatTagTab* tab, engine::Routine (CombatTagTab::*slide)()) {
    if (tab && tab->GetObject()->ActiveInHierarchy()) tab->Start((tab->*slide)());
}

// The animator of a hidden tab restarts without telling the tab. If the state weren't reset here, routines that wait
// for the tab would hang.
void CombatTagTab::OnDisable() {
    AnimState = State::Idle;
}

void CombatTagTab::OnEnable() {
    // Puts a tab that is out directly into its resting state, without a slide.
    if (CurrentState == State::Out && Animator) Animator->Play("Out");
}

void TagTabAnimationEvents::Tell(const engine::Animator& animator, TagTabState state) {
    // Looked up on the first event and kept for later ones.
    if (!OwningTagTab) OwningTagTab = animator.Get<CombatTagTab>();
    if (OwningTagTab) OwningTagTab->AnimState = state;
}

void CombatTagTab::Enable() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const DropController* controller = board ? board->Controller() : nullptr;
    // A failed condition leaves the button as it was. To block taps, call Disable().
    if (!controller || !Button || CombatantKnockedOut || board->AutoPlay || controller->HasStartedMove()) return;
    Button->SetInteractable(true);
}

void CombatTagTab::Disable() {
    if (Button) Button->SetInteractable(false);
}

// ---- State and marks ----

void CombatTagTab::CombatantKO() {
    if (KnockedOut) KnockedOut->SetActive(true);
    if (SpecialReady) SpecialReady->SetActive(false);
    CombatantKnockedOut = true;
    EnableElementalAdvantage(false);
    EnableHighlight(false);
    Disable();
}

void CombatTagTab::CombatantRevive() {
    if (KnockedOut) KnockedOut->SetActive(false);
    // Must come before Enable(), which refuses a fallen creature. The marks stay hidden until they
    // are next requested.
    CombatantKnockedOut = false;
    Enable();
}

void CombatTagTab::EnableElementalAdvantage(bool enable) {
    ShowUnlessKnockedOut(ElementAdvantage ? ElementAdvantage->GetObject() : nullptr, enable);
}

void CombatTagTab::EnableHighlight(bool enable) {
    ShowUnlessKnockedOut(HighlightObj, enable);
}

void CombatTagTab::ShowUnlessKnockedOut(engine::Object* mark, bool shown) const {
    // For a fallen creature even a request to show hides the mark.
    if (mark) mark->SetActive(shown && !CombatantKnockedOut);
}

void CombatTagTab::EnableSpecialReady(bool enable) {
    // Requests are ignored during a knock-out, because CombatantKO() has already hidden this mark.
    if (SpecialReady && !CombatantKnockedOut) SpecialReady->SetActive(enable);
}

void CombatTagTab::ShowMonsterInfo() {
    if (CurrentState == State::Out) return;  // the player can't see whose tab it is
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->ShowSelectedCombatModifiers(Combatant);
}

void CombatTagTab::ShowHealFX(int healValue) {
    if (HealFX) HealFX->PlayTagTabHealFX(healValue);
}

void TagTabHealNumbers::PlayTagTabHealFX(int value) {
    const bool is_up = HealNumber.Anim && !HealNumber.Anim->IsIn("Idle");
    // A heal of 30 on an idle tab starts the animation with 30. Another 20 while it is visible
    // changes the text to 50 without restarting it.
    TotalValue = is_up ? TotalValue + value : value;
    // A heal of zero starts nothing, but it may pass while a number is up, where it leaves the sum
    // unchanged.
    if (!is_up && value < 1) return;
    if (HealNumber.TextBox) HealNumber.TextBox->SetContent(WriteCount(TotalValue));
    if (is_up || !HealNumber.Anim) return;
    if (GlowFX) GlowFX->Trigger("ShowFX");
    HealNumber.Anim->SetEnabled(true);
    HealNumber.Anim->Trigger("Play");
}

}  // namespace game
