#pragma once
// A page of the battle selection: one battle with its enemies, the player's team and the rewards. The scroller reuses
// each page for many battles. What the player selects on it is handed to BattleSelectView, which starts the battle.
//
// battle_select_content.cpp shows the battle itself, battle_select_rewards.cpp its rewards, and
// battle_select_company.cpp the friendlings and the suggested team.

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
    std::optional<game::FriendlingOptionData> FriendlingOptionData;  // the selected friendling
    int CurrentKeys = 0;  // the player's keys at the last refresh; if there were none, updated when some arrive

    void Initialise();
    void Cleanup();
    void UpdateNodeID(int nodePID);
    void Arrive();  // animates the parts in, when the screen opens on this page
    void Refresh();
    void SelectBattle(std::shared_ptr<BattleTableEntry> entry, BattleTier difficulty, int subchapter);

    // ---- Parts of the page ----
    void SetElementIcons(const BattleTableEntry& entry);
    void SetMedals();
    void SetChallenge();
    void SetupBattleRating();
    void PopulateTeamMembers();
    void SetRewardCards(const BattleTableEntry& battle, BattleTier difficulty);
    bool FillTokenBar(int battleId, BattleTier tier, const std::string& monsterRarity);  // true: all tokens are won
    void SetupRaidButtons();

    // ---- Friendlings, and the suggested team ----
    std::vector<engine::Ref<FriendlingOption>> FriendlingOptions;
    void PopulateFriendlingOptions();
    void SelectFriendling(FriendlingOption& option);
    void FriendlingPressed();
    void CloseFriendlingPressed();
    std::vector<int> SuggestedTeam, PreviousTeam;  // ids of creatures
    void PopulateSuggestedTeam();
    void SetupSuggestedTeamUI();
    bool CallForMore();  // marks a free place if a creature could fill it; returns whether one is marked
    void ApplySuggestedTeam();
    void UndoTeamSelection();

    // ---- Buttons ----
    void BattlePressed();
    void Raid() { CheckTicketsBeforeRaidEnter(); }
    void CheckTicketsBeforeRaidEnter();
    void OpenBuyKeysPrompt();
    void Enhance();
    void EditTeamPressed();
    void CheatSkip();
    void ShowPvPOrKeyBattlePrompt();  // for a locked chest: offers keys to buy, or to win in the arena
    void MoveToPvP();

    void OnEnterState(State::BattleSelect, State::Type previousState) override;
    void OnExitState(State::BattleSelect, State::Type nextState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserKeyData>& e) override;
    void HandleScroll(engine::Vec2 position) { CloseFriendlingPressed(); }
    void OnBoosterDeactivate(BoosterType type);

    // ---- Objects and looks, most of them set by the template ----
    engine::Ref<engine::Text> NodeName, NodeLabel, NodeWords;
    engine::Ref<engine::Object> NodeTypeDefault, NodeTypeBoss, NodeTypeTutorial, NodeTypeSide;
    engine::Ref<engine::RectTransform> SafeZone;

    engine::Sprite MedalInactive, MedalActive;
    std::vector<engine::Ref<engine::Image>> Medals;
    engine::Ref<engine::Object> MedalsPanel;
    engine::Ref<ToolTipComponent> Challenge;
    engine::Ref<engine::Object> ChallengeDone;
    engine::Ref<engine::Text> ChallengeTask;

    std::vector<engine::Ref<engine::RectTransform>> Enemies;  // where they stand; the last one is in front
    std::vector<engine::Ref<BattleRound>> Rounds;
    std::vector<ElementalSpriteData> ElementalIcons;
    engine::Ref<engine::Object> RoundInfoPanel;

    engine::Ref<engine::Text> BattleRating, TeamRating;
    engine::Color TeamBelowBattleRating, TeamAboveBattleRating, TeamWithinBattleRating;
    engine::Color TeamWithinLowerBattleRating{1, 0.5f, 0};
    engine::Ref<engine::Object> TeamRoot, EnhanceButton;
    engine::Ref<TeamOption> TeamMemberTemplate;
    std::vector<engine::Ref<TeamOption>> TeamMembers;
    std::vector<engine::Ref<engine::Object>> FreePlaceSigns;  // one for each place in the team: see CallForMore()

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
             fields(NodeName, NodeLabel, NodeWords, NodeTypeBoss, NodeTypeTutorial, NodeTypeSide, MedalInactive,
                    MedalActive, Medals, MedalsPanel, Challenge, ChallengeDone, ChallengeTask, Enemies, Rounds,
                    ElementalIcons, RoundInfoPanel, BattleRating, TeamRating, TeamBelowBattleRating,
                    TeamAboveBattleRating, TeamWithinBattleRating, TeamWithinLowerBattleRating, TeamRoot, EnhanceButton,
                    TeamMemberTemplate, FreePlaceSigns),
             fields(FriendlingContentRoot, FriendlingPopup, Friendlings, SelectedFriendlingParent,
                    FriendlingOptionTemplate, FriendlingScroll, SelectedFriendlingMonIcon, UseSuggestedTeam,
                    UsingSuggestedTeam, UndoSuggestedTeam, RewardPanelParent, CommonAndTokenRewardsParent,
                    CommonRewardsParent, ChanceRewardsParent, CommonRewardsGuaranteedTransform,
                    CommonRewardsChanceTransform, ChestRewardParent, ChestRewardTransform, RewardChestUnavailableText,
                    TokenRewardBarObject, TokenRewardComplete, TokenRewardBar, TokenRewardValue, Provisions,
                    ButtonsPanelParent, TeamPanelParent, RaidButton, RaidInactive, BuyKeysObject, KeyCost, RaidKeyCost,
                    SingleComptedBattle, ComingSoonDisplay),
             optional(NodeTypeDefault, SafeZone, CheatSkipButton),
             method(BattlePressed, Raid, OpenBuyKeysPrompt, Enhance, EditTeamPressed, FriendlingPressed,
                    CloseFriendlingPressed, ApplySuggestedTeam, UndoTeamSelection, CheatSkip))

private:
    void ShowNode(const NodeDataTableEntry& node);
    void ShowCompleted();
    void ShowEnemies(const BattleTableEntry& entry);
    engine::Routine LoadEnemy(size_t place);
    void UseTeam(std::vector<int> members);  // a copy, since callers pass fields of this page
    void OnKeysBought() override;

    std::vector<const ContentMonsterData*> enemies_;  // the species at each place of Enemies; null: none
};

}  // namespace game
