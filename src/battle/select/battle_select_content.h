#pragma once
// A page of the choice: one battle, with who waits there, who goes, and what there is to win. Each page is used for
// many battles; its scroller says for which. What is chosen on it is handed to BattleSelectView, which begins the
// fight.
//
// Its parts: the battle itself in battle_select_content.cpp, what it gives in battle_select_rewards.cpp, who goes along
// in battle_select_company.cpp.

#include <optional>

#include "battle/select/battle_round.h"
#include "battle/select/key_purchaser.h"
#include "combat/team/friendling_option_data.h"
#include "content/types/states.h"
#include "core/record/data_object.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "navigation/state_components.h"

namespace game {

class ChestRewardCard;
class ConsumableSlotsPanel;
class ContentMonsterData;
class FriendlingOption;
class TeamOption;
class UserData;
class UserKeyData;
struct BattleTableEntry;
struct NodeDataTableEntry;

class BattleSelectContent final : public StateContentComponent<IStateHandler<State::BattleSelect>>,
                                  public IDataObserver<UserData>,
                                  public IDataObserver<UserKeyData>,
                                  public KeyPurchaser {
public:
    BattleSelectContent() : KeyPurchaser(static_cast<engine::Component&>(*this)) {}

    // ---- Which battle ----
    int NodePID = -1;  // -1: none
    std::shared_ptr<BattleTableEntry> PendingBattle;
    BattleTier PendingDifficulty = BattleTier::Normal;
    int PendingSubchapter = 0;
    int TotalDisplayedBattleRating = 0;
    std::optional<game::FriendlingOptionData> FriendlingOptionData;  // who helps in it
    int CurrentKeys = 0;                                             // as last seen

    void Initialise();
    void Cleanup();
    void UpdateNodeID(int nodePID);
    void Arrive();  // one part after the other, when the screen opens on it
    void Refresh();
    void SelectBattle(std::shared_ptr<BattleTableEntry> entry, BattleTier difficulty, int subchapter);

    // ---- Its parts ----
    void SetElementIcons(const BattleTableEntry& entry);
    void SetMedals();
    void SetChallenge();  // what it asks for beside the victory
    void SetupBattleRating();
    void PopulateTeamMembers();
    void SetRewardCards(const BattleTableEntry& battle, BattleTier difficulty);
    bool FillTokenBar(int battleId, BattleTier tier, const std::string& monsterRarity);  // whether all tokens are won
    void SetupRaidButtons();

    // ---- Who helps ----
    std::vector<engine::Ref<FriendlingOption>> FriendlingOptions;
    void PopulateFriendlingOptions();
    void SelectFriendling(FriendlingOption& option);
    void FriendlingPressed();
    void CloseFriendlingPressed();
    std::vector<int> SuggestedTeam, PreviousTeam;  // creatures, by id
    void PopulateSuggestedTeam();
    void SetupSuggestedTeamUI();
    bool CallForMore();  // lights up a free place when there is somebody for it
    void ApplySuggestedTeam();
    void UndoTeamSelection();

    // ---- Its buttons ----
    void BattlePressed();
    void Raid() { CheckTicketsBeforeRaidEnter(); }
    void CheckTicketsBeforeRaidEnter();
    void OpenBuyKeysPrompt();
    void Enhance();
    void EditTeamPressed();
    void CheatSkip();
    void ShowPvPOrKeyBattlePrompt();  // the chest is locked: buy keys, or win some
    void MoveToPvP();

    void OnEnterState(State::BattleSelect, State::Type previousState) override;
    void OnExitState(State::BattleSelect, State::Type nextState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserKeyData>& e) override;
    void HandleScroll(engine::Vec2 position) { CloseFriendlingPressed(); }
    void OnBoosterDeactivate(BoosterType type);

    // ---- Of the template ----
    engine::Ref<engine::Text> NodeName, NodeLabel, NodeWords;
    engine::Ref<engine::Object> NodeTypeDefault, NodeTypeBoss, NodeTypeTutorial, NodeTypeSide;
    engine::Ref<engine::RectTransform> SafeZone;

    engine::Sprite MedalInactive, MedalActive;
    std::vector<engine::Ref<engine::Image>> Medals;
    engine::Ref<engine::Object> MedalsPanel;
    engine::Ref<ToolTipComponent> Challenge;
    engine::Ref<engine::Object> ChallengeDone;
    engine::Ref<engine::Text> ChallengeTask;

    std::vector<engine::Ref<engine::RectTransform>> Enemies;  // places for them; the last one is in front
    std::vector<engine::Ref<BattleRound>> Rounds;
    std::vector<ElementalSpriteData> ElementalIcons;
    engine::Ref<engine::Object> RoundInfoPanel;

    engine::Ref<engine::Text> BattleRating, TeamRating;
    engine::Color TeamBelowBattleRating, TeamAboveBattleRating, TeamWithinBattleRating;
    engine::Color TeamWithinLowerBattleRating{1, 0.5f, 0};
    engine::Ref<engine::Object> TeamRoot, EnhanceButton;
    engine::Ref<TeamOption> TeamMemberTemplate;
    std::vector<engine::Ref<TeamOption>> TeamMembers;
    std::vector<engine::Ref<engine::Object>> FreePlaceSigns;  // below each member: somebody at home could come, too

    engine::Ref<engine::Object> FriendlingContentRoot, FriendlingPopup, Friendlings, SelectedFriendlingParent;
    engine::Ref<FriendlingOption> FriendlingOptionTemplate;
    engine::Ref<engine::ScrollView> FriendlingScroll;
    engine::Ref<engine::Image> SelectedFriendlingMonIcon;
    engine::Ref<engine::Object> UseSuggestedTeam, UsingSuggestedTeam, UndoSuggestedTeam;

    engine::Ref<engine::Object> RewardPanelParent, CommonAndTokenRewardsParent, CommonRewardsParent,
        ChanceRewardsParent, CommonRewardsGuaranteedTransform, CommonRewardsChanceTransform, ChestRewardParent,
        ChestRewardTransform, RewardChestUnavailableText;
    std::vector<engine::Ref<ChestRewardCard>> RewardCards;
    engine::Ref<ChestRewardCard> chestCard;
    engine::Ref<engine::Object> TokenRewardBarObject, TokenRewardComplete;
    engine::Ref<engine::Image> TokenRewardBar;
    engine::Ref<engine::Text> TokenRewardValue;

    engine::Ref<ConsumableSlotsPanel> Provisions;
    engine::Ref<engine::Object> ButtonsPanelParent, TeamPanelParent, RaidButton, RaidInactive, BuyKeysObject, KeyCost,
        RaidKeyCost, CheatSkipButton, SingleComptedBattle, ComingSoonDisplay;

    DESCRIBE(BattleSelectContent, base(engine::Component), base(StateCameras),
             fields(NodeName, NodeLabel, NodeWords, NodeTypeDefault, NodeTypeBoss, NodeTypeTutorial, NodeTypeSide,
                    SafeZone, MedalInactive, MedalActive, Medals, MedalsPanel, Challenge, ChallengeDone, ChallengeTask,
                    Enemies, Rounds, ElementalIcons, RoundInfoPanel, BattleRating, TeamRating, TeamBelowBattleRating,
                    TeamAboveBattleRating, TeamWithinBattleRating, TeamWithinLowerBattleRating, TeamRoot, EnhanceButton,
                    TeamMemberTemplate, FreePlaceSigns),
             fields(FriendlingContentRoot, FriendlingPopup, Friendlings, SelectedFriendlingParent,
                    FriendlingOptionTemplate, FriendlingScroll, SelectedFriendlingMonIcon, UseSuggestedTeam,
                    UsingSuggestedTeam, UndoSuggestedTeam, RewardPanelParent, CommonAndTokenRewardsParent,
                    CommonRewardsParent, ChanceRewardsParent, CommonRewardsGuaranteedTransform,
                    CommonRewardsChanceTransform, ChestRewardParent, ChestRewardTransform, RewardChestUnavailableText,
                    TokenRewardBarObject, TokenRewardComplete, TokenRewardBar, TokenRewardValue, Provisions,
                    ButtonsPanelParent, TeamPanelParent, RaidButton, RaidInactive, BuyKeysObject, KeyCost, RaidKeyCost,
                    CheatSkipButton, SingleComptedBattle, ComingSoonDisplay),
             method(BattlePressed, Raid, OpenBuyKeysPrompt, Enhance, EditTeamPressed, FriendlingPressed,
                    CloseFriendlingPressed, ApplySuggestedTeam, UndoTeamSelection, CheatSkip))

private:
    void ShowNode(const NodeDataTableEntry& node);
    void ShowCompleted();
    void ShowEnemies(const BattleTableEntry& entry);
    engine::Routine LoadEnemy(size_t place);
    void UseTeam(const std::vector<int>& members);
    void OnKeysBought() override;

    std::vector<const ContentMonsterData*> enemies_;  // who stands in those places; null: nobody
};

}  // namespace game
