#pragma once
// A battle of the story.

#include <map>

#include "combat/board_event.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "core/state/state_handlers.h"
#include "rewards/reward_data.h"

namespace game {

class TagTeamCombatSystem final : public CombatSystemBase {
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
    std::vector<unsigned> OpponentMonsterPIDs;
    int RevivesUsed = 0, BlocksSwapped = 0;

    // ---- What it tells the display, tutorials and dialogues ----
    engine::Event<TagTeam*, const TagTeam::TeamTagEventArgs&> TeamTagEvent;
    engine::Event<> MonsterSpecialReadyEvent, MonsterSpecialUsedEvent, PlayerSpecialReadyEvent, PlayerSpecialUsedEvent;
    engine::Event<TeamBase*, const DamageTakenEventArgs&> OpponentDamageTakenEvent;
    engine::Event<> BattleBoosterUsed, ElementGuideOpened, ElementGuideClosed;

    // ---- What it counts ----
    engine::OrderedMap<BlockType, int> BlocksDestroyed;
    std::vector<BoardEventWrapper> BoardEvents;
    std::vector<BattleScopeWrapper> ScopedDamageTotals;
    void AddBoardEvent(BoardEvent type, int count);
    void TrackDamageDealt(int value);

    // ---- Specials and consumables ----
    void SpecialActivated();
    void OnSpecialAction();
    void ShowUIAfterSpecial();
    void HideUIForSpecial();
    void ProtagonistSpecial();
    void ForceSpecialAmount(float percentage, const std::vector<int>& indices);
    void ForceDamageAmount(float damage, const std::vector<int>& indices);
    void TriggerConsumable(unsigned pid) override;
    void SetConsumablesEnabled(bool enabled);

    // ---- Screens ----
    void TryEndBattle() override;
    void SetAutoPlayToggleEnabled(bool enabled);
    void SetSpeedToggleEnabled(bool enabled);
    void AutoplayInteractable(bool interactable);
    engine::Routine PlayBannerExit();
    void TearDownTeams();
    void SendDefeatMessage();
    void ReviveDecision(bool revive);

    void BeginCombatSequence(IGameController* sender) override {}
    void PlayerProcessStarted(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void PlayerProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void PlayerProcessCancelled(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void OpponentProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void PostOpponentCollectionSpawnComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void HandleCustomCollectionEvent(CollectionSystemBase* sender, const CollectionEventArgs& args) override;
    void HandleCollectionReward(const RewardData& rewardData) override {}
    using CombatSystemBase::Initialise;
    engine::Routine Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                               std::optional<FriendlingOptionData> friendlingOption) override;
    bool SetNextRound() override;
    void EndBattle() override;
    void TearDownMonsters() override;
    void SendBattleResults() override;
    engine::Routine PrepareForSpecial(SpecialType specialType) override;
    void ReturnFromSpecial() override;
    engine::Object* GetLeftAnchor() const override;
    engine::Object* GetRightAnchor() const override;

    DESCRIBE(TagTeamCombatSystem, base(CombatSystemBase))
};

}  // namespace game
