#pragma once
// A battle, in the story or in the arena: what it hears from the board and counts, its pauses and its speed, its
// specials and items, and all that is shown around the fight. The board knows this alone.
//
//   if (!CombatSystemBase::IsNull() && !CombatSystemBase::Instance()->Paused) ...
//
// Which teams meet, what follows a round, and what is won: TagTeamCombatSystem and PvPTeamCombatSystem.

#include <optional>
#include <string>
#include <vector>

#include "board/core/collection_system_base.h"
#include "combat/effects/combat_effect.h"
#include "combat/system/combat_flow_base.h"
#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"
#include "content/types/board_event.h"
#include "content/types/state_type.h"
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
class TagTeamCombatFlow;
class TurnIndicator;
enum class SoundEvent;
struct BattleTableEntry;

class CombatSystemBase : public ListenerHandlerSingleton<CombatSystemBase> {
public:
    struct DamageTakenEventArgs {
        CombatantBase* Combatant = nullptr;
        int Amount = 0;
        ElementType Type = ElementType::None;
    };

    // ---- What it tells the board ----
    engine::Event<CombatSystemBase*, const CombatEffectEventArgs&> PlayerCombatEffectAddedEvent,
        EnemyCombatEffectAddedEvent;
    engine::Event<int> RoundStartedEvent;
    engine::Event<> PrepareForSpecialEvent, ReturnFromSpecialEvent;
    engine::Event<> ForceProcessEvent;            // the board must collect now
    engine::Event<> CombatSequenceCompleteEvent;  // the board may take the player's next move

    // ---- What it tells the display, tutorials and dialogues ----
    engine::Event<> BattleResultShown, BattleComplete;
    bool IsResultSeen = false;  // with all its chests; what is left is the way home
    engine::Event<TagTeam*, const TagTeam::TeamTagEventArgs&> TeamTagEvent;  // of the player's team
    engine::Event<> MonsterSpecialReadyEvent, MonsterSpecialUsedEvent, PlayerSpecialReadyEvent, PlayerSpecialUsedEvent;
    engine::Event<TeamBase*, const DamageTakenEventArgs&> DamageTakenEvent;  // by the player's team
    engine::Event<TeamBase*, const DamageTakenEventArgs&> OpponentDamageTakenEvent;
    engine::Event<> BattleBoosterUsed, ElementGuideOpened, ElementGuideClosed, ConsumablePopupShown;

    // ---- What it hears from the board, and counts: battle_records.cpp ----
    int BlocksSwapped = 0;
    engine::OrderedMap<BlockType, int> BlocksDestroyed;
    std::vector<BoardEventWrapper> BoardEvents;
    std::vector<BattleScopeWrapper> ScopedDamageTotals;
    void AddBoardEvent(BoardEvent type, int count);
    void TrackDamageDealt(int value, int ofAttack = 0);  // by the player's team; with the blows before it
    virtual void BeginCombatSequence(IGameController* sender) = 0;
    virtual void PlayerProcessStarted(CollectionSystemBase* sender, const CollectionEventArgs& args);
    virtual void PlayerProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args);
    virtual void PlayerProcessCancelled(CollectionSystemBase* sender, const CollectionEventArgs& args);
    virtual void OpponentProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args);
    virtual void PostOpponentCollectionSpawnComplete(CollectionSystemBase* sender, const CollectionEventArgs& args);
    virtual void HandleCustomCollectionEvent(CollectionSystemBase* sender, const CollectionEventArgs& args);
    virtual void HandleCollectionReward(const RewardData& rewardData) = 0;

    // ---- The battle ----
    engine::Ref<CombatFlowBase> CombatFlow;
    engine::Ref<TagTeamCombatFlow> TypedCombatFlow;  // the same
    // Null where nobody fights.
    static CombatFlowBase* CurrentFlow() { return IsNull() ? nullptr : Instance()->CombatFlow.Get(); }
    engine::Ref<PlayerTagTeam> PlayerTeam;
    engine::Ref<AITagTeam> OpponentTeam;
    TagTeam* LeftTeam() const { return PlayerTeam; }
    TagTeam* RightTeam() const { return OpponentTeam; }
    bool Initialised = false, Initialising = false;
    bool CantBeFought = false;                      // something is missing, and the log says what: the player goes back
    virtual bool IsLoaded() const { return true; }  // whether the first move is open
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
    virtual int RoundCount() const { return 0; }
    bool SetNextRound();  // false: that was the last one
    virtual void TearDownMonsters() { TearDownTeams(); }
    void TearDownTeams();
    virtual void SendBattleResults() {}
    virtual engine::Routine UnloadBoard() { co_return; }  // the result is shown without it
    virtual void OnPlayerCombatEffectAdded(const CombatEffectBase& effect) {
        PlayerCombatEffectAddedEvent.Raise(this, {&effect});
    }
    virtual void OnEnemyCombatEffectAdded(const CombatEffectBase& effect) {
        EnemyCombatEffectAddedEvent.Raise(this, {&effect});
    }
    virtual void CombatSequenceComplete() { CombatSequenceCompleteEvent.Raise(); }
    virtual void ForceProcess() { ForceProcessEvent.Raise(); }
    void InvokeRoundStartEvent(int currentRoundIndex) { RoundStartedEvent.Raise(currentRoundIndex); }

    // ---- Specials and consumables: battle_specials.cpp ----
    SoundEvent SpecialBGM{};
    bool SpecialActionHandled = false;
    void SpecialActivated();  // the player uses the one that is ready
    void ForgetSpecial();     // one that still waits for a creature: he has called another since
    // Somebody is taking over, or held blocks are on their way back. What the player taps meanwhile waits for that.
    bool IsMakingReady() const;
    bool IsSomebodyComing() const;  // that, or he has chosen somebody who still waits: the special will be his
    void ProtagonistSpecial();  // is ready now
    virtual engine::Routine PrepareForSpecial(SpecialType specialType);
    void OnSpecialAction();  // the blow of a special lands
    virtual void ReturnFromSpecial();
    void HideUIForSpecial();
    void ShowUIAfterSpecial();
    virtual void ShowAround(bool shown);  // all that surrounds the fight
    void ForceSpecialAmount(float percentage, const std::vector<int>& indices);
    void ForceDamageAmount(float damage, const std::vector<int>& indices);
    bool PurchasedConsumable = false;  // during the battle
    void TriggerConsumable(unsigned pid);
    void SetConsumablesEnabled(bool enabled);
    virtual bool AreConsumablesAllowed() const { return true; }

    // ---- Pause, speed, leaving ----
    bool Paused = false;
    virtual bool CanPause() const;
    virtual void Pause();
    virtual void PauseNoPopup();
    virtual void Unpause();
    virtual void ToggleBattleSpeed(bool speedUp);
    void BattleSpeedToggle(bool speedUp);  // by the player, who wants it so in the next battle, too
    virtual void SetBattleSpeed(float speed);
    virtual void SetCombatTimeScale(float scale);
    float BaseFixedTimeStep = 0;
    std::string AutoPlayStatusKey = "AutoPlayStatus", SpeedUpStatusKey = "SpeedUpStatus";  // preferences
    bool AutoPlayEnable() const;
    void SetAutoPlayEnable(bool enable);
    bool SpeedUpEnable() const;
    void SetSpeedUpEnable(bool enable);
    virtual void DisableAutoPlay();
    void SetAutoPlayToggleEnabled(bool enabled);
    void SetSpeedToggleEnabled(bool enabled);
    void AutoplayInteractable(bool interactable);
    virtual void TryEndBattle();  // asks whether the player gives up
    virtual void HideSurrenderScreen();
    virtual void EndBattle();  // the player gives up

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
    engine::Ref<engine::Camera> CombatCamera, BattleUICamera, BattleForegroundUICamera;
    engine::Ref<engine::Camera> OldUICamera;                    // of the screens, as long as the battle lasts
    std::vector<engine::Ref<engine::Animator>> ShakeAnimators;  // on a big hit
    engine::Ref<engine::Object> BackgroundTransform;
    std::string CombatBGAssetName, CombatBGBundleName, CombatBGAtlasName;  // the land; it may need no atlas
    virtual engine::Object* GetLeftAnchor() const;
    virtual engine::Object* GetRightAnchor() const;
    virtual void ShowDefeatScreen();
    virtual void HideDefeatScreen();
    virtual void ShowVictoryScreen() {}
    virtual void HideVictoryScreen();
    virtual void SetupPostBattleScreen() {}
    virtual engine::Routine PlayRoundBanner();
    engine::Routine PlayBannerExit();

    // ---- The choices after a defeat: to go on, or where to go: battle_results.cpp ----
    void SendDefeatMessage();
    void ReviveDecision(bool revive);
    void LoseExitMap();
    void LoseExitNode();                           // to an easier battle ...
    virtual int EasierNode() const { return -1; }  // ... which is there on the map; -1: none, as in the arena
    void LoseExitEnhance();
    void LoseExitTeam();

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
    void ShowCurrentCombatModifiers(CombatOrientation orientation);  // of who is on the field there
    void ShowSelectedCombatModifiers(CombatantBase* combatantBase);
    bool IsPageOpen() const;  // something to read lies over the fight
    void ShowGameHelp();
    void HideGameHelp();
    void ShowElementGuidePopup();
    void HideElementGuidePopup();

    void SetPauseButonEnabled(bool enabled);
    void PlayBigHitEffects();
    void PlaySfxMusicDefeat();
    void PlaySfxMusicVictory();
    void PlayJingle(bool is_won) { is_won ? PlaySfxMusicVictory() : PlaySfxMusicDefeat(); }

    static void SetPitch(float pitch);  // of all sounds of a battle, its music too

    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;
    void OnSingletonDestroy() override;

    DESCRIBE(CombatSystemBase, base(Component),
             fields(PauseButton, PauseScreen, DefeatScreenComponent, SurrenderScreenComponent, PostBattleScreenObj,
                    RoundBannerScreenObj, RewardsDrawer, TurnIndicator, CombatReviver, LeftNumberDisplay,
                    RightNumberDisplay, CombatCamera, BattleUICamera, BattleForegroundUICamera, ShakeAnimators,
                    BackgroundTransform, OptionButtons, SpeedUpToggle, AutoPlayToggle, RoundInfo, ElementGuide,
                    ElementGuidePopup, GameHelp, GameHelpScroll, Team1UI, Team2UI, ConsumableUI,
                    LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton, Specials, ConsumableActivationPanel,
                    ConsumableSelectPopup, ConsumableIconControl, CurrentModifierPanel, ItemActivationAnim,
                    BlockModifiersForBigHit, EnemyBlocksCollectedByDefaultMin, EnemyBlocksCollectedByDefaultMax,
                    PurchasedConsumable),
             method(HideSurrenderScreen, EndBattle, ReviveDecision, LoseExitMap, LoseExitNode, LoseExitEnhance,
                    LoseExitTeam))

protected:
    // ---- Setting up a battle, in this order ----
    void TakeScreens();
    void TakeTeams(TagTeamCombatFlow* flow, std::optional<FriendlingOptionData> friendlingOption);
    engine::Routine StartFlow();  // both teams have come, or a side is empty: HasBothTeams
    bool HasBothTeams() const;
    engine::Routine LoadBackground();
    void WireScreens();
    void LeaveBattle();  // gives back what it took

    SpecialType CurrentSpecial() const;
    void Leave(State::Type state);

private:
    void Begin();
    void ListenToBoard();
    void ForgetConversion();
    void ShowModifiers(const CombatantBase* combatant);  // null: of nobody
    void HandleTeamTagged(TagTeam* sender, const TagTeam::TeamTagEventArgs& e);

    engine::Routine PreSpecialAudio();
    engine::Routine PostSpecialAudio();
    engine::Routine RunConsumable(unsigned pid);
    engine::Routine SpecialOnceReady();
    engine::Routine PauseOncePossible();  // a fight that plays itself would be over when he comes back
    engine::TaskHandle looks_away_;
    engine::TaskHandle special_;  // one that was tapped too early
};

}  // namespace game
