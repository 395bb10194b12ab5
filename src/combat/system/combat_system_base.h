#pragma once
// A battle, in the story or in the arena: its turns, its pauses and its speed, its screens. The board knows this alone.
//
//   if (!CombatSystemBase::IsNull() && !CombatSystemBase::Instance()->Paused) ...

#include <optional>
#include <string>
#include <vector>

#include "board/core/collection_system_base.h"
#include "combat/board_event.h"
#include "combat/effects/combat_effect.h"
#include "combat/system/combat_flow_base.h"
#include "combat/team/player_tag_team.h"
#include "data/records/bit_sets.h"
#include "engine/anim/animator.h"
#include "engine/base/date.h"
#include "engine/ui/button.h"
#include "engine/ui/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

namespace game {

class BattleChallengeBase;
class BattleSpecials;
class CombatReviver;
class ConsumableActivationPanel;
class ConsumableModifierIconControl;
class ConsumableSelectPopup;
class CurrentModifierPanel;
class DefeatScreen;
class FlyingNumbers;
class IPostBattleScreen;
class IRoundBanner;
class ItemActivationFX;
class RewardDrawer;
class SurrenderScreen;
class TurnIndicator;
struct BattleTableEntry;

class CombatSystemBase : public ListenerHandlerSingleton<CombatSystemBase> {
public:
    struct DamageTakenEventArgs {
        CombatantBase* Combatant = nullptr;
        int Amount = 0;
        ElementType Type = ElementType::None;
    };

    // ---- What it tells ----
    engine::Event<CombatSystemBase*, const CombatEffectEventArgs&> PlayerCombatEffectAddedEvent,
        EnemyCombatEffectAddedEvent;
    engine::Event<int> RoundStartedEvent;
    engine::Event<> PrepareForSpecialEvent, ReturnFromSpecialEvent;
    engine::Event<> ForceProcessEvent;            // the board must collect now
    engine::Event<> CombatSequenceCompleteEvent;  // the board may take the player's next move
    engine::Event<> BattleResultShown, BattleComplete;
    bool IsResultSeen = false;  // with all its chests; what is left is the way home
    engine::Event<TeamBase*, const DamageTakenEventArgs&> DamageTakenEvent;  // by the player's team
    engine::Event<> ConsumablePopupShown;

    // ---- What it hears from the board ----
    virtual void BeginCombatSequence(IGameController* sender) = 0;
    virtual void PlayerProcessStarted(CollectionSystemBase* sender, const CollectionEventArgs& args) {}
    virtual void PlayerProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) {}
    virtual void PlayerProcessCancelled(CollectionSystemBase* sender, const CollectionEventArgs& args) {}
    virtual void OpponentProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) {}
    virtual void PostOpponentCollectionSpawnComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) {}
    virtual void HandleCustomCollectionEvent(CollectionSystemBase* sender, const CollectionEventArgs& args) {}
    virtual void HandleCollectionReward(const RewardData& rewardData) = 0;

    // ---- What the board asks of it, in every kind of battle ----
    int BlocksSwapped = 0;
    virtual bool IsLoaded() const { return true; }  // and the first move is open
    virtual void AddBoardEvent(BoardEvent type, int count) {}
    virtual void SetConsumablesEnabled(bool enabled) {}
    virtual void ProtagonistSpecial() {}  // is ready now
    virtual void SpecialActivated() {}    // the player uses the one that is ready

    // ---- The battle ----
    engine::Ref<CombatFlowBase> CombatFlow;
    bool Initialised = false, Initialising = false;
    bool CantBeFought = false;  // something is missing, and the log says what: the player goes back
    BattleTier DifficultyTier = BattleTier::Normal;
    bool IsMainPathBattle = true;
    bool FirstTimeBattle = false;
    bool MysteryBoxCollected = false;
    int CurrentRoundIndex = 0, RoundsInFight = 0;
    int BlockModifiersForBigHit = 10;
    int EnemyBlocksCollectedByDefaultMin = 2,
        EnemyBlocksCollectedByDefaultMax = 5;  // when it doesn't play on the board
    std::vector<BattleChallengeBase*> CombatChallenges, PreviouslyCompletedCombatChallenges;
    engine::DateTime CombatStartTime;  // local

    virtual engine::Routine Initialise(std::optional<FriendlingOptionData> friendlingOption);
    virtual engine::Routine Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                       std::optional<FriendlingOptionData> friendlingOption);
    virtual void CacheBattleAndRoundData(std::shared_ptr<BattleTableEntry> battleEntry) {}
    virtual bool SetNextRound() { return false; }
    virtual void EndBattle() {}
    virtual void TearDownMonsters() {}
    virtual void SendBattleResults() {}
    virtual void OnPlayerCombatEffectAdded(const CombatEffectBase& effect) {
        PlayerCombatEffectAddedEvent.Raise(this, {&effect});
    }
    virtual void OnEnemyCombatEffectAdded(const CombatEffectBase& effect) {
        EnemyCombatEffectAddedEvent.Raise(this, {&effect});
    }
    virtual void CombatSequenceComplete() { CombatSequenceCompleteEvent.Raise(); }
    virtual void ForceProcess() { ForceProcessEvent.Raise(); }
    void InvokeRoundStartEvent(int currentRoundIndex) { RoundStartedEvent.Raise(currentRoundIndex); }
    virtual engine::Routine PrepareForSpecial(SpecialType specialType);
    virtual void ReturnFromSpecial() {}

    // ---- Pause and speed ----
    bool Paused = false;
    virtual bool CanPause() const { return true; }
    virtual void Pause();
    virtual void PauseNoPopup();
    virtual void Unpause();
    virtual void ToggleBattleSpeed(bool speedUp);
    virtual void SetBattleSpeed(float speed);
    virtual void SetCombatTimeScale(float scale);
    float BaseFixedTimeStep = 0;
    std::string AutoPlayStatusKey = "AutoPlayStatus", SpeedUpStatusKey = "SpeedUpStatus";  // preferences
    bool AutoPlayEnable() const;
    void SetAutoPlayEnable(bool enable);
    bool SpeedUpEnable() const;
    void SetSpeedUpEnable(bool enable);
    virtual void DisableAutoPlay();

    // ---- Screens; a battle without pictures has none ----
    bool IsPostBattleScreen = false;
    engine::Ref<engine::Button> PauseButton;
    engine::Ref<engine::Object> PauseScreen, PostBattleScreenObj, RoundBannerScreenObj;
    engine::Ref<DefeatScreen> DefeatScreenComponent;
    engine::Ref<SurrenderScreen> SurrenderScreenComponent;
    engine::Ref<game::RewardDrawer> RewardsDrawer;
    engine::Ref<game::TurnIndicator> TurnIndicator;
    engine::Ref<game::CombatReviver> CombatReviver;
    engine::Ref<IPostBattleScreen> PostBattleScreen;
    engine::Ref<IRoundBanner> RoundBanner;
    engine::Ref<FlyingNumbers> LeftNumberDisplay, RightNumberDisplay;
    engine::Ref<engine::Camera> CombatCamera;
    std::vector<engine::Ref<engine::Animator>> ShakeAnimators;  // on a big hit
    virtual engine::Object* GetLeftAnchor() const = 0;
    virtual engine::Object* GetRightAnchor() const = 0;
    virtual void ShowCurrentCombatModifiers(CombatOrientation orientation) {}
    virtual void ShowSelectedCombatModifiers(CombatantBase* combatantBase) {}
    virtual void ShowDefeatScreen();
    virtual void HideDefeatScreen();
    virtual void ShowVictoryScreen() {}
    virtual void HideVictoryScreen();
    virtual void SetupPostBattleScreen() {}
    virtual engine::Routine PlayRoundBanner();

    // ---- The display around the fight: assets/templates/battle/hud.json ----
    engine::Ref<engine::Object> OptionButtons;  // pause, speed, auto-play
    bool CanShowOptionButtons = true;           // not in the first lessons
    engine::Ref<engine::Toggle> SpeedUpToggle, AutoPlayToggle;
    engine::Ref<engine::Object> RoundInfo, ElementGuide, ElementGuidePopup, GameHelp;
    engine::Ref<engine::ScrollView> GameHelpScroll;
    engine::Ref<engine::CanvasGroup> Team1UI, Team2UI, ConsumableUI;
    engine::Ref<engine::Button> LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton;
    engine::Ref<BattleSpecials> Specials;
    engine::Ref<game::ConsumableActivationPanel> ConsumableActivationPanel;
    engine::Ref<game::ConsumableSelectPopup> ConsumableSelectPopup;
    engine::Ref<ConsumableModifierIconControl> ConsumableIconControl;  // what works for the whole battle
    engine::Ref<game::CurrentModifierPanel> CurrentModifierPanel;
    engine::Ref<ItemActivationFX> ItemActivationAnim;
    bool PurchasedConsumable = false;  // during the battle
    virtual void TriggerConsumable(unsigned pid) {}
    virtual void ShowGameHelp() {}
    virtual void HideGameHelp() {}
    virtual void ShowElementGuidePopup() {}
    virtual void HideElementGuidePopup() {}
    virtual void TryEndBattle() {}  // asks whether the player gives up

    void SetPauseButonEnabled(bool enabled);
    void PlayBigHitEffects();
    void PlaySfxMusicDefeat();
    void PlaySfxMusicVictory();

    static void SetPitch(float pitch);  // of all sounds of a battle, its music too

    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;
    void OnSingletonDestroy() override;

    DESCRIBE(CombatSystemBase, base(Component),
             fields(PauseButton, PauseScreen, DefeatScreenComponent, SurrenderScreenComponent, PostBattleScreenObj,
                    RoundBannerScreenObj, RewardsDrawer, TurnIndicator, CombatReviver, LeftNumberDisplay,
                    RightNumberDisplay, CombatCamera, ShakeAnimators, OptionButtons, SpeedUpToggle, AutoPlayToggle,
                    RoundInfo, ElementGuide, ElementGuidePopup, GameHelp, GameHelpScroll, Team1UI, Team2UI,
                    ConsumableUI, LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton, Specials,
                    ConsumableActivationPanel, ConsumableSelectPopup, ConsumableIconControl, CurrentModifierPanel,
                    ItemActivationAnim, BlockModifiersForBigHit, EnemyBlocksCollectedByDefaultMin,
                    EnemyBlocksCollectedByDefaultMax))

private:
    void Begin();
};

}  // namespace game
