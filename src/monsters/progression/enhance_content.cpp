/*
 * Connects the growth screen's buttons and animations to the EnhanceSystem, which holds the
 * creature and does the work. Most handlers just pass the press on; the tooltips, the way to the
 * shop and the preview of the best grade are dealt with here. For the preview,
 * MaxGradePreviewButton turns pointer events into calls on EnhanceContent, and these end in
 * SetPreview, which changes the look of the model but not the creature's data.
 */
#include "monsters/progression/enhance_content.h"

#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "data/monsters/monster_factory.h"
#include "engine/core/clock.h"
#include "engine/ui/event_system.h"
#include "frame/nav_bar_view.h"
#include "monsters/progression/enhance_system.h"
#include "navigation/state_manager.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(EnhanceContent)
REGISTER(EnhanceAnimator)
REGISTER(MaxGradePreviewButton)

namespace {

// Dereferences the instance without a check, so an EnhanceSystem has to exist before a button or
// an animation calls in here.
EnhanceSystem& System() {
    return *EnhanceSystem::Instance();
}

// Gives the model the look of a grade. The species record is needed for that, so without one the
// model stays as it is.
void Dress(const engine::Ref<engine::Object>& model, MonsterGrade grade) {
    if (System().TargetMonsterContent) MonsterFactory::SetGrade(model.Get(), *System().TargetMonsterContent, grade);
}

// While the player holds "+" or "-", the level keeps changing. Letting go must not count as one more tap.
void IgnoreRelease() {
    // If no pointer is down, there is no release to come and nothing to consume.
    engine::EventSystem* events = engine::EventSystem::Current();
    if (events && engine::Input::IsPointerDown()) events->ConsumePress();
}

}  // namespace

void EnhanceContent::OnListenerAwake() {
    // Keeps the colour the text has in the template, before SetProjectedLevel paints over it.
    if (ProjectedLevelNormalCost) EnhanceCostColor = ProjectedLevelNormalCost->Color();
}

engine::Color EnhanceContent::ManaStoneColour(ElementType element) const {
    switch (element) {
        case ElementType::Light:
            return LightManaStoneColour;
        case ElementType::Dark:
            return DarkManaStoneColour;
        case ElementType::Fire:
            return FireManaStoneColour;
        case ElementType::Earth:
            return EarthManaStoneColour;
        // Water, and also whatever has no colour of its own, such as All.
        default:
            return WaterManaStoneColour;
    }
}

// ---- Called by the buttons ----

void EnhanceContent::EnhancePressed() {
    System().EnhancePressed();
}
void EnhanceContent::NotEnoughManaStonesButtonPressed() {
    System().NotEnoughManaStonesButtonPressed();
}
void EnhanceContent::ProjectLevelIncrementButtonPressed() {
    IgnoreRelease();
    System().ProjectLevelIncrementButtonPressed();
}
void EnhanceContent::ProjectLevelDecrementButtonPressed() {
    IgnoreRelease();
    System().ProjectLevelDecrementButtonPressed();
}
void EnhanceContent::UpgradeButtonPressed() {
    System().UpgradePressed();
}
void EnhanceContent::NotEnoughTokensButtonPressed() {
    System().GotoTokensPressed();
}
void EnhanceContent::NextMonsterPressed() {
    System().NextMonster();
}
void EnhanceContent::PrevMonsterPressed() {
    System().PrevMonster();
}
void EnhanceContent::TeamLeaderButtonPressed() {
    System().TeamLeaderButtonPressed();
}
void EnhanceContent::ShowMonsterInfo() {
    System().ShowMonsterInfo();
}
void EnhanceContent::ShopPressed() {
    StateManager::ChangeState<State::Shop>();
}
void EnhanceContent::ToggleLock() {
    System().ToggleLock();
}

// Puts the tooltip at the counter of the layout in use: UseWildTokens also decides which of the
// two layouts ShowEnhanceUI shows. For a Fire creature the key is TOOLTIP_REWARD_MANASTONE_FIRE.
void EnhanceContent::ManaStonePressed() {
    const Ref<engine::Text>& at = System().UseWildTokens ? ManaStoneCountInSpecial : ManaStoneCount;
    if (!System().TargetMonsterContent || !at) return;
    const std::string element = engine::ToUpper(engine::EnumName(System().TargetMonsterContent->Element));
    ToolTipManager::Instance()->Show(Localise("TOOLTIP_REWARD_MANASTONE_" + element), at.Get(), {}, false);
}

// The text depends on the species alone, so the current and the upgraded picture give the same
// words at different places.
void EnhanceContent::ShowSpecialToolTip(const Ref<engine::Image>& at) const {
    if (!System().TargetMonsterContent || !at) return;
    const std::string& kind = System().TargetMonsterContent->MonsterID;
    ToolTipManager::Instance()->Show(Localise(kind + "_special_name") + " \n " + Localise(kind + "_special_info"),
                                     at.Get(), {}, false);
}

// ---- The preview of the best grade ----

void EnhanceContent::SetPreview(bool shown) {
    // Does nothing if the model already has the wanted look, so repeated enter and exit events
    // don't dress it again. Ending the preview goes back to the grade in the creature's data.
    if (ShowingMaxPreview == shown || !System().TargetMonster) return;
    ShowingMaxPreview = shown;
    Dress(TargetMonsterObject, shown ? MonsterGrade::S : *System().TargetMonster->Grade);
}

void EnhanceContent::MaxGradePreviewDown() {
    // Remembers that the button is held, so that sliding off it ends the preview and sliding back
    // on resumes it. Hovering without a press changes nothing.
    MaxPreviewButtonDown = true;
    SetPreview(true);
}
void EnhanceContent::MaxGradePreviewUp() {
    MaxPreviewButtonDown = false;
    SetPreview(false);
}
void EnhanceContent::MaxGradePreviewPointerEnter() {
    if (MaxPreviewButtonDown) SetPreview(true);
}
void EnhanceContent::MaxGradePreviewPointerExit() {
    if (MaxPreviewButtonDown) SetPreview(false);
}

void MaxGradePreviewButton::OnPress(const engine::PointerEventData&) {
    pressed_at_ = engine::Clock::RealNow();
    Content->MaxGradePreviewDown();
}
void MaxGradePreviewButton::OnRelease(const engine::PointerEventData&) {
    constexpr double kMaxTapTime = 0.4;  // seconds
    Content->MaxGradePreviewUp();
    // A short press counts as a tap and gets an explanation: 0.25 s shows the tooltip, 0.6 s was a
    // look at the preview and doesn't.
    if (engine::Clock::RealNow() - pressed_at_ < kMaxTapTime)
        ToolTipManager::Instance()->Show("TOOLTIP_AT_ITS_BEST", this);
}

// ---- Called by animations ----

void EnhanceAnimator::OnFinishUpdateAnimation() {
    if (!NavBarView::IsNull() && !NavBarView::Instance()->TopBarActive) NavBarView::Instance()->ShowTopBar(true);
}

void EnhanceAnimator::OnAnimFinished() {
    System().CheckDraftEnhanceTargets();
}

// Reads the grade at the moment the animation gets here, so a new grade must be in TargetMonster
// by then, or the model keeps its old look.
void EnhanceAnimator::TriggerSkinChange() {
    if (System().ContentComponent && System().TargetMonster)
        Dress(System().ContentComponent->TargetMonsterObject, *System().TargetMonster->Grade);
}

void EnhanceAnimator::TriggerMonsterHop() {
    System().Hop();
}

}  // namespace game
