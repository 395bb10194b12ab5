#pragma once
// A battle of the story: it is set up here, counts what happens, shows its screens, and tells the server how it ended.
// Its turns are those of TagTeamCombatFlow.

#include "combat/board_event.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "core/base/dispatcher.h"
#include "core/state/state_handlers.h"
#include "data/messages/battles.h"
#include "rewards/reward_data.h"
#include "ui/sound_event.h"

namespace game {

enum class MedalQuality;
struct RollArguments;

class TagTeamCombatSystem final : public CombatSystemBase,
                                  public IMessageHandler<MBattleRewardSeed, MsgSender::Server>,
                                  public IStateHandler<State::Battle> {
public:
    // Null in the arena, and outside of battles.
    static TagTeamCombatSystem* TypedInstance() {
        return IsNull() ? nullptr : dynamic_cast<TagTeamCombatSystem*>(Instance());
    }

    std::shared_ptr<BattleTableEntry> BattleData;
    engine::Ref<TagTeamCombatFlow> TypedCombatFlow;
    engine::Ref<PlayerTagTeam> PlayerTeam;
    engine::Ref<AITagTeam> OpponentTeam;
    TagTeam* LeftTeam() const { return PlayerTeam; }
    TagTeam* RightTeam() const { return OpponentTeam; }
    std::vector<unsigned> OpponentMonsterPIDs;  // of all rounds so far
    void NoteOpponents();                       // those of the round that begins
    int RevivesUsed = 0;

    // ---- What it tells the display, tutorials and dialogues ----
    engine::Event<TagTeam*, const TagTeam::TeamTagEventArgs&> TeamTagEvent;
    engine::Event<> MonsterSpecialReadyEvent, MonsterSpecialUsedEvent, PlayerSpecialReadyEvent, PlayerSpecialUsedEvent;
    engine::Event<TeamBase*, const DamageTakenEventArgs&> OpponentDamageTakenEvent;
    engine::Event<> BattleBoosterUsed, ElementGuideOpened, ElementGuideClosed;

    // ---- Set-up, rounds and screens: tag_team_combat_system.cpp ----
    int TutorialBattleIds = 5;  // up to this one the player learns, and has no option buttons
    engine::Ref<engine::Object> BackgroundTransform;
    engine::Ref<engine::Camera> BattleUICamera, BattleForegroundUICamera;
    engine::Ref<engine::Camera> OldUICamera;  // of the screens, as long as the battle lasts
    std::string CombatBGAssetName, CombatBGBundleName;

    using CombatSystemBase::Initialise;
    engine::Routine Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                               std::optional<FriendlingOptionData> friendlingOption) override;
    void CacheBattleAndRoundData(std::shared_ptr<BattleTableEntry> battleEntry) override;
    bool SetNextRound() override;
    engine::Routine PlayRoundBanner() override;
    engine::Routine PlayBannerExit();
    engine::Object* GetLeftAnchor() const override;
    engine::Object* GetRightAnchor() const override;
    bool CanPause() const override;
    void Pause() override;
    void Unpause() override;
    void ToggleBattleSpeed(bool speedUp) override;
    void ShowCurrentCombatModifiers(CombatOrientation orientation) override;
    void ShowSelectedCombatModifiers(CombatantBase* combatantBase) override;
    void ShowGameHelp() override;
    void HideGameHelp() override;
    void ShowElementGuidePopup() override;
    void HideElementGuidePopup() override;
    void TryEndBattle() override;
    void HideSurrenderScreen();
    void EndBattle() override;
    void SetAutoPlayToggleEnabled(bool enabled);
    void SetSpeedToggleEnabled(bool enabled);
    void AutoplayInteractable(bool interactable);
    void SetConsumablesEnabled(bool enabled) override;
    bool IsLoaded() const override;
    void TearDownTeams();
    void TearDownMonsters() override { TearDownTeams(); }
    void OnExitState(State::Battle, State::Type nextState) override;

    // ---- What it hears and counts: battle_records.cpp ----
    engine::OrderedMap<BlockType, int> BlocksDestroyed;
    std::vector<BoardEventWrapper> BoardEvents;
    std::vector<BattleScopeWrapper> ScopedDamageTotals;
    void AddBoardEvent(BoardEvent type, int count) override;
    void TrackDamageDealt(int value);  // by the player's team
    void BeginCombatSequence(IGameController* sender) override {}
    void PlayerProcessStarted(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void PlayerProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void PlayerProcessCancelled(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void OpponentProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void PostOpponentCollectionSpawnComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void HandleCustomCollectionEvent(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void HandleCollectionReward(const RewardData& rewardData) override {}

    // ---- Victory, defeat and rewards: battle_results.cpp ----
    std::vector<RewardData> BattleRewards, LevelUpRewards, CommonRewards;  // as the server will grant them
    std::string CommonRewardTableName;
    std::string RewardChest;  // empty: none
    bool LuckyChestRoll = false;
    bool BattleRewardSeedReceived = false;
    engine::Routine Handle(MBattleRewardSeed::SMsg reply) override;
    void SendBattleResults() override;
    void SendDefeatMessage();
    int DefeatsInARow() const;  // of the player in this battle
    void SetupPostBattleScreen() override;
    void ShowVictoryScreen() override;
    void ShowDefeatScreen() override;
    void HideDefeatScreen() override;

    // The choices after a defeat: to go on, or where to go.
    void ReviveDecision(bool revive);
    void LoseExitMap();
    void LoseExitNode();         // to an easier battle
    void LoseExitCurrentNode();  // to the same one
    void LoseExitEnhance();
    void LoseExitTeam();

    // ---- Specials and consumables: battle_specials.cpp ----
    SoundEvent SpecialBGM = SoundEvent::Invalid;
    bool SpecialActionHandled = false;
    void SpecialActivated() override;
    engine::Routine PrepareForSpecial(SpecialType specialType) override;
    void OnSpecialAction();  // it strikes
    void ReturnFromSpecial() override;
    void ShowUIAfterSpecial();
    void HideUIForSpecial();
    void ProtagonistSpecial() override;
    void ForceSpecialAmount(float percentage, const std::vector<int>& indices);
    void ForceDamageAmount(float damage, const std::vector<int>& indices);
    void TriggerConsumable(unsigned pid) override;

    DESCRIBE(TagTeamCombatSystem, base(CombatSystemBase),
             fields(BackgroundTransform, BattleUICamera, BattleForegroundUICamera, PurchasedConsumable),
             method(ReviveDecision, LoseExitMap, LoseExitNode, LoseExitCurrentNode, LoseExitEnhance, LoseExitTeam,
                    HideSurrenderScreen, EndBattle))

protected:
    void OnAwake() override;
    void OnSingletonDestroy() override;

private:
    // ---- Set-up ----
    void TakeScreens();
    bool FindBackground();
    void TakeTeams(std::optional<FriendlingOptionData> friendlingOption);
    void TakeChallenges();
    engine::Routine StartFlow();
    engine::Routine LoadBackground();
    std::string BackgroundAtlas() const;  // empty: it has none
    void ListenToBoard();
    void WireScreens();
    void ShowModifiers(const CombatantBase* combatant);  // null: of nobody
    void HandleTeamTagged(TagTeam* sender, const TagTeam::TeamTagEventArgs& e);

    // ---- Results ----
    bool WasWonBefore(BattleTier tier) const;
    void RollChest(const RollArguments& how);
    void LimitMonsterTokens();
    MedalQuality Medal() const;
    void Leave(State::Type state);
    void ReviveDecisionConfirmed();
    void ForgetConversion();

    // ---- Specials ----
    SpecialType CurrentSpecial() const;
    engine::Routine PreSpecialAudio();
    engine::Routine PostSpecialAudio();
    void ShowAround(bool shown);  // all that surrounds the fight
    engine::Routine RunConsumable(unsigned pid);
};

}  // namespace game
