#pragma once
// The display around a fight, as a single template: assets/templates/battle/hud.json. This component hands its parts to
// the battle system and the teams, and passes taps on some buttons to the battle system. The scenes of battles connect
// the rest, such as the flying numbers.

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "engine/ui/scroll_view.h"

namespace game {

class BattleHud final : public engine::Component {
public:
    // ---- Called by its buttons ----
    void Pause();
    void Unpause();
    void GiveUp();
    void ShowGuide();
    void HideGuide();
    void ShowHelp();
    void HideHelp();

    void Awake() override;

    DESCRIBE(BattleHud, base(Component),
             fields(Rounds, Left, Right, ItemsGroup, LeftFront, RightFront, LeftBench, RightBench, LeftBenchTab,
                    RightBenchTab, Turn, Banner, KOBanner, CallIn, Special, Speed, Auto, PauseButton, Items, ChooseItem,
                    Boosters, Modifiers, GuideButton, Guide, Help, HelpPage, PauseScreen, Reviver, Options),
             method(Pause, Unpause, GiveUp, ShowGuide, HideGuide, ShowHelp, HideHelp))

private:
    void Equip(CombatSystemBase& battle);
    static void Equip(TagTeam& team, const engine::Ref<CombatTagTab>& front,
                      const engine::Ref<engine::RectTransform>& bench, const engine::Ref<CombatTagTab>& bench_tab);

    engine::Ref<engine::Object> Rounds;
    engine::Ref<engine::CanvasGroup> Left, Right, ItemsGroup;
    engine::Ref<CombatTagTab> LeftFront, RightFront, LeftBenchTab, RightBenchTab;
    engine::Ref<engine::RectTransform> LeftBench, RightBench;
    engine::Ref<TurnIndicator> Turn;
    engine::Ref<engine::Object> Banner;  // announces the rounds
    engine::Ref<KnockedOutBanner> KOBanner;
    engine::Ref<engine::Object> CallIn;
    engine::Ref<BattleSpecials> Special;
    engine::Ref<engine::Object> Options;
    engine::Ref<engine::Toggle> Speed, Auto;
    engine::Ref<engine::Button> PauseButton;
    engine::Ref<ConsumableActivationPanel> Items;
    engine::Ref<ConsumableSelectPopup> ChooseItem;
    engine::Ref<ConsumableModifierIconControl> Boosters;
    engine::Ref<CurrentModifierPanel> Modifiers;
    engine::Ref<engine::Object> GuideButton, Guide, Help, PauseScreen;
    engine::Ref<engine::ScrollView> HelpPage;
    engine::Ref<CombatReviver> Reviver;
};

}  // namespace game
