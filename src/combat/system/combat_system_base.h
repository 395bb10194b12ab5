#pragma once
// A battle, in the story or in the arena: reports from the board, statistics, pause and speed, specials and items, and
// the display around the fight. The board knows only this class, not those derived from it.
//
//   if (!CombatSystemBase::IsNull() && !CombatSystemBase::Instance()->Paused) ...
//
// TagTeamCombatSystem adds what only the story has, such as rewards, and PvPTeamCombatSystem what only the arena has.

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

    // ---- Events for the board and for challenges ----
    engine::Event<CombatSystemBase*, const CombatEffectEventArgs&> PlayerCombatEffectAddedEvent,
        EnemyCombatEffectAddedEvent;
    engine::Event<int> RoundStartedEvent;
    engine::Event<> PrepareForSpecialEvent, ReturnFromSpecialEvent;
    engine::Event<> ForceProcessEvent;            // a special ends the player's turn
    engine::Event<> CombatSequenceCompleteEvent;  // the board may take the player's next move

    // ---- Events for the display and for tutorials ----
    engine::Event<> BattleResultShown, BattleComplete;
    bool IsResultSeen = false;  // the player has seen the result with all its chests
    // A member of the player's team was called in. The switch may have been refused.
    engine::Event<TagTeam*, const TagTeam::TeamTagEventArgs&> TeamTagEvent;
    engine::Event<> MonsterSpecialReadyEvent, MonsterSpecialUsedEvent, PlayerSpecialReadyEvent, PlayerSpecialUsedEvent;
    engine::Event<TeamBase*, const DamageTakenEventArgs&> DamageTakenEvent;  // the player's team took damage
    engine::Event<TeamBase*, const DamageTakenEventArgs&> OpponentDamageTakenEvent;
    engine::Event<> BattleBoosterUsed, ElementGuideOpened, ElementGuideClosed, ConsumablePopupShown;

    // ---- Reports from the board, and statistics: battle_records.cpp ----
    int BlocksSwapped = 0;
    engine::OrderedMap<BlockType, int> BlocksDestroyed;
    std::vector<BoardEventWrapper> BoardEvents;
    std::vector<BattleScopeWrapper> ScopedDamageTotals;
    void AddBoardEvent(BoardEvent type, int count);
    // Counts damage to an enemy. `ofAttack`: how much damage the latest attack on that enemy has done so far.
    void TrackDamageDealt(int value, int ofAttack = 0);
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
    engine::Ref<TagTeamCombatFlow> TypedCombatFlow;  // the same object as CombatFlow
    // Null outside of battles.
    static CombatFlowBase* CurrentFlow() { return IsNull() ? nullptr : Instance()->CombatFlow.Get(); }
    engine::Ref<PlayerTagTeam> PlayerTeam;
    engine::Ref<AITagTeam> OpponentTeam;
    TagTeam* LeftTeam() const { return PlayerTeam; }
    TagTeam* RightTeam() const { return OpponentTeam; }
    bool Initialised = false, Initialising = false;
    bool CantBeFought = false;                      // set-up has failed, and the log says why; the player is sent back
    virtual bool IsLoaded() const { return true; }  // false during the opening, before the first move
    BattleTier DifficultyTier = BattleTier::Normal;
    bool IsMainPathBattle = true;
    bool FirstTimeBattle = false;
    bool MysteryBoxCollected = false;
    int CurrentRoundIndex = 0, RoundsInFight = 0;
    int BlockModifiersForBigHit = 10;
    // Limits for the number of blocks that an enemy is given instead of a move on the board.
    int EnemyBlocksCollectedByDefaultMin = 2, EnemyBlocksCollectedByDefaultMax = 5;
    std::vector<BattleChallengeBase*> CombatChallenges, PreviouslyCompletedCombatChallenges;
    engine::DateTime CombatStartTime;  // local time

    virtual engine::Routine Initialise(std::optional<FriendlingOptionData> friendlingOption);
    virtual engine::Routine Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                       std::optional<FriendlingOptionData> friendlingOption);
    virtual void CacheBattleAndRoundData(std::shared_ptr<BattleTableEntry> battleEntry) {}
    virtual int RoundCount() const { return 0; }
    bool SetNextRound();  // returns false after the last round
    virtual void TearDownMonsters() { TearDownTeams(); }
    void TearDownTeams();
    virtual void SendBattleResults() {}
    virtual engine::Routine UnloadBoard() { co_return; }  // before the result is shown
    virtual void OnPlayerCombatEffectAdded(const CombatEffectBase& effect) {
        PlayerCombatEffectAddedEvent.Raise(this, {&effect});
    }
    virtual void OnEnemyCombatEffectAdded(const CombatEffectBase& effect) {
        EnemyCombatEffectAddedEvent.Raise(this, {&effect});
    }
    virtual void CombatSequenceComplete() { CombatSequenceCompleteEvent.Raise(); }
    virtual void ForceProcess() { ForceProcessEvent.Raise(); }
    void InvokeRoundStartEvent(int currentRoundIndex) { RoundStartedEvent.Raise(currentRoundIndex); }

    // ---- Specials and consumables: mostly battle_specials.cpp ----
    SoundEvent SpecialBGM{};
    bool SpecialActionHandled = false;
    void SpecialActivated();         // uses the player's special if one is ready and they may move
    bool IsPlayerSwitching() const;  // a member of the player's team is replacing another
    void ProtagonistSpecial();       // makes the protagonist's special ready
    virtual engine::Routine PrepareForSpecial(SpecialType specialType);
    void OnSpecialAction();  // to be called when the blow of a special lands
    virtual void ReturnFromSpecial();
    void HideUIForSpecial();
    void ShowUIAfterSpecial();
    virtual void ShowAround(bool shown);  // shows or hides the display around the fight
    // `percentage`: 1 makes the special ready. `indices`: which members of the player's team.
    void ForceSpecialAmount(float percentage, const std::vector<int>& indices);
    void ForceDamageAmount(float damage, const std::vector<int>& indices);
    bool PurchasedConsumable = false;  // the player has bought one in this battle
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
    void BattleSpeedToggle(bool speedUp);  // called when SpeedUpToggle changes; also stores the speed for later battles
    virtual void SetBattleSpeed(float speed);
    virtual void SetCombatTimeScale(float scale);
    float BaseFixedTimeStep = 0;
    std::string AutoPlayStatusKey = "AutoPlayStatus", SpeedUpStatusKey = "SpeedUpStatus";  // keys in the preferences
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

    // ---- Screens; all null in a battle without graphics ----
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
    engine::Ref<engine::Camera> OldUICamera;  // the one that BattleUICamera replaces, to be restored after the battle
    std::vector<engine::Ref<engine::Animator>> ShakeAnimators;  // for a big hit
    engine::Ref<engine::Object> BackgroundTransform;
    std::string CombatBGAssetName, CombatBGBundleName, CombatBGAtlasName;  // the background; it may have no atlas
    virtual engine::Object* GetLeftAnchor() const;
    virtual engine::Object* GetRightAnchor() const;
    virtual void ShowDefeatScreen();
    virtual void HideDefeatScreen();
    virtual void ShowVictoryScreen() {}
    virtual void HideVictoryScreen();
    virtual void SetupPostBattleScreen() {}
    virtual engine::Routine PlayRoundBanner();
    engine::Routine PlayBannerExit();

    // ---- Choices after a defeat, such as a revival or the next screen: battle_results.cpp ----
    void SendDefeatMessage();
    void ReviveDecision(bool revive);
    void LoseExitMap();
    void LoseExitNode();                           // to the map, and there to EasierNode() if there is one
    virtual int EasierNode() const { return -1; }  // place on the map with an earlier battle; -1: none, as in the arena
    void LoseExitEnhance();
    void LoseExitTeam();

    // ---- The display around the fight: mostly assets/templates/battle/hud.json ----
    engine::Ref<engine::Object> OptionButtons;  // pause, speed, auto-play
    bool CanShowOptionButtons = true;           // false until the player has won the first battles
    engine::Ref<engine::Toggle> SpeedUpToggle, AutoPlayToggle;
    engine::Ref<engine::Object> RoundInfo, ElementGuide, ElementGuidePopup, GameHelp;
    engine::Ref<engine::ScrollView> GameHelpScroll;
    engine::Ref<engine::CanvasGroup> Team1UI, Team2UI, ConsumableUI;
    engine::Ref<engine::Button> LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton;
    engine::Ref<BattleSpecials> Specials;
    engine::Ref<game::ConsumableActivationPanel> ConsumableActivationPanel;
    engine::Ref<game::ConsumableSelectPopup> ConsumableSelectPopup;
    engine::Ref<ConsumableModifierIconControl> ConsumableIconControl;  // boosters; hidden after a revival
    engine::Ref<game::CurrentModifierPanel> CurrentModifierPanel;
    engine::Ref<ItemActivationFX> ItemActivationAnim;
    void ShowCurrentCombatModifiers(CombatOrientation orientation);  // of the creature on the field on that side
    void ShowSelectedCombatModifiers(CombatantBase* combatantBase);
    void ShowGameHelp();
    void HideGameHelp();
    void ShowElementGuidePopup();
    void HideElementGuidePopup();

    void SetPauseButonEnabled(bool enabled);
    void PlayBigHitEffects();
    void PlaySfxMusicDefeat();
    void PlaySfxMusicVictory();
    void PlayJingle(bool is_won) { is_won ? PlaySfxMusicVictory() : PlaySfxMusicDefeat(); }

    static void SetPitch(float pitch);  // of the sound groups Battle, Monsters and Music

    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;
    void OnSingletonDestroy() override;

    DESCRIBE(CombatSystemBase, base(Component),
             fields(DefeatScreenComponent, SurrenderScreenComponent, PostBattleScreenObj, RewardsDrawer,
                    LeftNumberDisplay, RightNumberDisplay, ShakeAnimators, BackgroundTransform, ItemActivationAnim,
                    BlockModifiersForBigHit, EnemyBlocksCollectedByDefaultMin, EnemyBlocksCollectedByDefaultMax,
                    PurchasedConsumable),
             optional(PauseButton, PauseScreen, RoundBannerScreenObj, TurnIndicator, CombatReviver, CombatCamera,
                      BattleUICamera, BattleForegroundUICamera, OptionButtons, SpeedUpToggle, AutoPlayToggle, RoundInfo,
                      ElementGuide, ElementGuidePopup, GameHelp, GameHelpScroll, Team1UI, Team2UI, ConsumableUI,
                      LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton, Specials, ConsumableActivationPanel,
                      ConsumableSelectPopup, ConsumableIconControl, CurrentModifierPanel),
             method(HideSurrenderScreen, EndBattle, ReviveDecision, LoseExitMap, LoseExitNode, LoseExitEnhance,
                    LoseExitTeam))

protected:
    // ---- Setting up a battle, in this order ----
    void TakeScreens();
    void TakeTeams(TagTeamCombatFlow* flow, std::optional<FriendlingOptionData> friendlingOption);
    engine::Routine StartFlow();  // returns when the teams have loaded; one may be empty: see HasBothTeams()
    bool HasBothTeams() const;
    engine::Routine LoadBackground();
    void WireScreens();
    void LeaveBattle();  // undoes the set-up: frees the teams, and restores camera, speed and sound

    SpecialType CurrentSpecial() const;
    void Leave(State::Type state);

private:
    void Begin();
    void ListenToBoard();
    void ForgetConversion();
    void ShowModifiers(const CombatantBase* combatant);  // null: the panel says that there are none
    void HandleTeamTagged(TagTeam* sender, const TagTeam::TeamTagEventArgs& e);

    engine::Routine PreSpecialAudio();
    engine::Routine PostSpecialAudio();
    engine::Routine RunConsumable(unsigned pid);
    // Pauses as soon as that is allowed. Otherwise a fight on auto-play could be over when the player comes back.
    engine::Routine PauseOncePossible();
    engine::TaskHandle pausing_;  // runs PauseOncePossible() while the window lacks the focus
};

}  // namespace game
