/*
 * Connects the widgets of the battle screen with the battle system, in both directions. On waking,
 * it hands its widgets to the battle and to the two teams, which then use them through their own
 * fields. The remaining methods pass requests from the screen on to the current battle.
 */
#include "combat/hud/battle_hud.h"

#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BattleHud)

void BattleHud::Awake() {
    // Without a battle at this moment, nothing is handed over, and Awake() doesn't try again
    // later.
    if (CombatSystemBase* battle = CombatSystemBase::Existing()) Equip(*battle);
}

void BattleHud::Equip(CombatSystemBase& battle) {
    battle.Team1UI = Left;
    battle.Team2UI = Right;
    battle.ConsumableUI = ItemsGroup;
    battle.RoundInfo = Rounds;
    battle.TurnIndicator = Turn;
    battle.RoundBannerScreenObj = Banner;
    battle.Specials = Special;
    battle.OptionButtons = Options;
    battle.SpeedUpToggle = Speed;
    battle.AutoPlayToggle = Auto;
    battle.PauseButton = PauseButton;
    battle.PauseScreen = PauseScreen;
    battle.ConsumableActivationPanel = Items;
    battle.ConsumableSelectPopup = ChooseItem;
    battle.ConsumableIconControl = Boosters;
    battle.CurrentModifierPanel = Modifiers;
    battle.ElementGuide = GuideButton;
    battle.ElementGuidePopup = Guide;
    battle.GameHelp = Help;
    battle.GameHelpScroll = HelpPage;
    battle.CombatReviver = Reviver;
    // Each pair joins a front tab with the address of the battle's field to fill, so that one loop
    // serves both sides. The button is looked up among the tab's children; without a tab, the
    // field becomes null.
    for (const auto& [front, button] : {std::pair(LeftFront, &battle.LeftPlayerCombatEffectButton),
                                        std::pair(RightFront, &battle.RightPlayerCombatEffectButton)})
        *button = front ? front->GetObject()->GetInChildren<engine::Button>() : nullptr;

    // Only the player's team gets the knock-out banner and the call-in object. A battle that lacks
    // either kind of team just skips that block.
    if (auto* team = battle.GetObject()->GetInChildren<PlayerTagTeam>(true)) {
        Equip(*team, LeftFront, LeftBench, LeftBenchTab);
        team->KOBanner = KOBanner;
        team->FullScreenTagTabObject = CallIn;
    }
    if (auto* team = battle.GetObject()->GetInChildren<AITagTeam>(true))
        Equip(*team, RightFront, RightBench, RightBenchTab);
}

void BattleHud::Equip(TagTeam& team, const engine::Ref<CombatTagTab>& front,
                      const engine::Ref<engine::RectTransform>& bench, const engine::Ref<CombatTagTab>& bench_tab) {
    team.PrimaryTagTab = front;
    team.TagTabBottomPrefab = bench_tab;
    // The bench serves twice, as the object that anchors the tabs and as the transform. If it is
    // missing, both fields become null.
    team.TagTabsBottomAnchor = bench ? bench->GetObject() : nullptr;
    team.UICanvasTransform = bench;
    team.TagTabBottomSpacing = 10;
}

// Like the methods below, does nothing when no battle exists, so a tap before or after one has no
// effect.
void BattleHud::Pause() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->Pause();
}

void BattleHud::Unpause() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->Unpause();
}

void BattleHud::GiveUp() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->TryEndBattle();
}

void BattleHud::ShowGuide() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->ShowElementGuidePopup();
}

void BattleHud::HideGuide() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->HideElementGuidePopup();
}

void BattleHud::ShowHelp() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->ShowGameHelp();
}

void BattleHud::HideHelp() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->HideGameHelp();
}

}  // namespace game
