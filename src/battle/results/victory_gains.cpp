/*
 * Enters the server's reply to a victory into the player's records: rewards and costs first, then
 * keys, battle progress and quests. TakeGains does this at once for a caller that holds the reply.
 * TakeGainsLater instead leaves a LateVictory on the battle loader's object, which waits for the
 * reply and then calls TakeGains with the place it was given.
 */
#include "battle/results/victory_gains.h"

#include "battle/battle_loader.h"
#include "content/tables/battle_table_entry.h"
#include "content/util/extension_methods.h"
#include "core/base/listeners.h"
#include "core/record/serialisable_data_list.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_key_data.h"

namespace game {

namespace {

void ApplyProgress(const MBattleResult::SMsg& reply, const VictoryPlace& won) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    if (reply.MonsterTokenOnNode) {
        user.MonsterTokensProgression->AddMonsterToken(*reply.MonsterTokenOnNode);
        user.MonsterTokensProgression.Notify();
    }
    const bool on_main_path = ExtensionMethods::IsMainNode(won.battle->BattleType);
    user.SetBattleProgressBit(won.battle->PID, won.tier, on_main_path, reply.MedalAchieved);
    // Comes after the progress bit, because the highest bit it reports may be the one just set.
    DataLayer::Instance()->AddPAUConversionData(PAUConversionCondition::CompletedBattle,
                                                user.BattleProgressT1.GetHighestSetBit(), false);
    // Progress never goes back: with chapter 5 on record, a reply with 3 changes nothing and one
    // with 6 is taken.
    if (reply.CurrentChapterIndex > user.CurrentChapterIndex) user.CurrentChapterIndex = reply.CurrentChapterIndex;
    if (reply.CurrentSubchapterIndex > user.CurrentSubchapterIndex)
        user.CurrentSubchapterIndex = reply.CurrentSubchapterIndex;
    if (reply.CurrentStoryBattleIndex > user.ccb) user.ccb = reply.CurrentStoryBattleIndex;
    for (const int challenge : reply.CompleteChallengeIDs) user.SetChallengeComplete(challenge);
}

void ApplyQuests(const std::string& quests) {
    if (quests.empty()) return;
    const auto list = engine::FromJson<SerialisableDataList<PlayerQuestData>>(quests);
    if (!list) return;
    DataLayer& records = *DataLayer::Instance();
    for (const auto& quest : list->DataList) {
        const auto known = records.PlayerQuests.Find(quest->PID);
        // Read before the new progress is copied in; otherwise a quest that this victory completes
        // would look complete already and raise no event.
        const bool was_complete = known && known->Complete();
        if (known)
            known->Progress = *quest->Progress;
        else
            records.PlayerQuests.Add(quest->PID, quest);
        if (!was_complete && (known ? known : quest)->Complete()) records.QuestCompleteEvent.Raise({quest->PID});
    }
}

class LateVictory final : public ListenerHandlerComponent<IMessageHandler<MBattleResult, MsgSender::Server>> {
public:
    VictoryPlace won;
    engine::Routine Handle(MBattleResult::SMsg reply) override {
        // One reply ends the wait, even a refusal, so that a later battle's result isn't booked on
        // this place.
        Destroy();
        if (reply.Success) TakeGains(reply, won);
        co_return;
    }
    DESCRIBE(LateVictory, base(engine::Component))
};

}  // namespace

void TakeGains(const MBattleResult::SMsg& reply, const VictoryPlace& won) {
    for (const auto* rewards : {&reply.BattleRewards, &reply.CommonBattleRewards, &reply.CurrencyDecrements})
        RewardReceiver::ApplyRewards(*rewards);
    // Replaces the count rather than adding to it, so it follows the rewards.
    if (reply.Keys) DataLayer::Instance()->UserKeyData->keys = *reply.Keys;
    ApplyProgress(reply, won);
    ApplyQuests(reply.Quests);
}

// A reload of the game destroys LateVictory. That does no harm: all records then come from the server anyway.
void TakeGainsLater(VictoryPlace won) {
    if (!BattleLoader::IsNull()) BattleLoader::Instance()->GetObject()->Add<LateVictory>()->won = std::move(won);
}

}  // namespace game
