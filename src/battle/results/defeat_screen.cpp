#include "battle/results/defeat_screen.h"

#include <algorithm>

#include "battle/battle_loader.h"
#include "battle/results/choices.h"
#include "battle/select/company.h"
#include "battle/select/team_option.h"
#include "bodies/figure.h"
#include "combat/system/combat_system_base.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "content/util/object_extensions.h"
#include "content/util/time_text.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/ui/letters.h"
#include "loot/battle_rollables.h"
#include "loot/rollable_managers.h"
#include "map/farming.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(DefeatScreen)
REGISTER(SurrenderScreen)

void DefeatScreen::Initialise(const std::string& commonRewardsTableName, const std::string& chestName,
                              const BattleTableEntry& battleData) {
    if (std::exchange(Populated, true)) return;
    ShowPossibleRewards(commonRewardsTableName);
    ShowChest(chestName);
    for (const engine::Ref<ChestRewardCard>& card : Cards) card->CentrePicture();
    if (ReviveAmount) ReviveAmount->SetContent(UtilityMethods::LocaliseNumberSeperators(Global::GConfig->ReviveCost));
    ShowTeam();
    RemoveUselessWays(battleData);
    ExtensionMethods::LocaliseAllTexts(this);
}

void DefeatScreen::ShowPossibleRewards(const std::string& name) {
    const auto table = name.empty() ? nullptr : BattleRewardsRollableManager::Instance()->GetTable(name);
    if (!table || !RewardsPanel) return;
    const BattleLoader& battle = *BattleLoader::Instance();
    Cards = ChestSystem::Instance()->GenerateCardsFromRollables(ForPreview(*table, battle.BattleEntry),
                                                                RewardsPanel.Get(), {.HideQuantity = true}, true);
    // No card for tokens that this battle can't drop any more because the player has won all of them, or that it never
    // drops at this difficulty because the creature is too rare.
    std::erase_if(Cards, [&battle](const engine::Ref<ChestRewardCard>& card) {
        const bool is_gone = card->Reward.RewardType == ZXObjectType::MonsterToken &&
                             !UtilityMethods::HasTokensLeft(*UtilityMethods::User(), battle.DifficultyTier,
                                                            battle.BattleEntry->PID, card->Reward.ObjectId);
        if (is_gone) card->GetObject()->Destroy();
        return is_gone;
    });
    ChestSystem::PutInOrder(Cards);
    for (const engine::Ref<ChestRewardCard>& card : Cards) {
        card->GetObject()->SetSiblingIndex(int(RewardsPanel->Children().size()));
        card->SetCanvas(ParentCanvas);
    }
}

void DefeatScreen::ShowChest(const std::string& name) {
    const bool has_chest = BattleLoader::Instance()->Key && !name.empty();
    const bool as_card = has_chest && ReviveAmount;
    if (ChestImage) ChestImage->GetObject()->SetActive(has_chest && !as_card);
    if (has_chest && !as_card && ChestImage) ChestImage->SetSprite(ChestSystem::Instance()->GetChestIcon(name));
    if (!as_card || !RewardsPanel) return;
    ChestRewardCard* card = ChestSystem::Instance()->GenerateChestCard(name, RewardsPanel.Get(), false);
    if (!card) return;
    card->GetObject()->SetSiblingIndex(0);
    card->SetCanvas(ParentCanvas);
    Cards.insert(Cards.begin(), card);
}

void DefeatScreen::ShowTeam() {
    const auto* team = UtilityMethods::User()->UserTeamData.GetCurrentTeamData();
    for (size_t i = 0; i < TeamMonsters.size(); ++i) {
        TeamOption* member = TeamMonsters[i];
        if (!member) continue;
        const int id = team && i < team->Members.size() ? team->Members[i] : -1;
        member->Populate(id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id), int(i));
        if (member->Leader) member->Leader->SetActive(false);
        if (member->MainButton) member->MainButton->GetObject()->SetActive(false);
        const engine::Object* picture = member->GetObject()->Child("Picture");
        if (auto* figure = picture && member->Monster ? picture->Get<bodies::Figure>() : nullptr)
            figure->SetCreature(MonsterFactory::GetFigure(*member->Monster->BaseData, member->Monster->Grade));
    }
    // A creature without teammates sits in the middle, beside the lantern.
    const auto is_shown = [](const engine::Ref<TeamOption>& tile) { return tile && tile->GetObject()->ActiveSelf(); };
    if (TeamMonsters.size() > 1 && std::ranges::count_if(TeamMonsters, is_shown) == 1 && is_shown(TeamMonsters[0]))
        TeamMonsters[0]->Get<engine::RectTransform>()->SetAnchoredPosition(
            TeamMonsters[1]->Get<engine::RectTransform>()->AnchoredPosition());
}

// At the first places of each difficulty, no earlier battle has been won. A player whose creatures have all fought can't
// form another team.
void DefeatScreen::RemoveUselessWays(const BattleTableEntry& lost) {
    const NodeDataTableEntry* earlier =
        NodesDataTable::Instance()->GetValue(CombatSystemBase::Instance()->EasierNode());
    const bool has_earlier = earlier && earlier->BattlePID != lost.PID &&
                             UtilityMethods::User()->GetBattleProgressBit(
                                 earlier->BattlePID, BattleLoader::Instance()->DifficultyTier, true);
    if (EasierWay && !has_earlier) EasierWay->Destroy();
    if (TeamWay && Fighters().size() == MonsterCollection::Instance()->GetMonstersList().size()) TeamWay->Destroy();
}

void DefeatScreen::OnEnable() {
    for (const engine::Ref<ChestRewardCard>& card : Cards) {
        if (!card) continue;
        // Game time stands still while the battle is paused.
        if (auto* animator = card->Get<engine::Animator>()) animator->real_time = true;
        card->ShowAtOnce();
    }
    if (Title) engine::Letters::Arrive(Title, engine::Letters::kRise);
    // The buttons lie where the board was, and none asks again: one takes gems, the others give the battle up. So they
    // appear only after even a player who makes a move every few seconds has noticed the defeat.
    constexpr float kTimeToNotice = 1.2f;   // seconds
    constexpr float kSlowestRhythm = 1.5f;  // seconds between two taps of a player who taps on and on
    Start(ShowAfterTappingStops(Choices, kSlowestRhythm, kTimeToNotice));
}

void DefeatScreen::OnClickChest() {
    ToolTipManager::Instance()->Show("TOOLTIP_CHEST", ChestImage.Get(), {}, true, ParentCanvas);
}

}  // namespace game
