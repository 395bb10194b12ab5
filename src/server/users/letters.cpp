#include "server/users/letters.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/letters.h"
#include "core/clock/timer_manager.h"
#include "data/messages/records.h"
#include "data/records/user_data.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/reward_strings.h"
#include "data/util/time_text.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/data/forms.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_pending_rewards.h"

namespace game {
namespace {

// The day on which he began is the first.
int DayOf(const UserData& user) {
    const engine::DateTime begun =
        engine::DateTime::FromSeconds(UtilityMethods::ConvertTimeFromUnix(user.SaveCreationTime));
    return (TimerManager::GetDateTimeUTC() - begun.Date()).Days() + 1;
}

bool HasItsMomentCome(const ContentLetterData& letter, const UserData& user, int trophies) {
    const bool is_won =
        letter.AfterBattle == 0 || user.GetBattleProgressBit(letter.AfterBattle, BattleTier::Normal, true);
    return is_won && DayOf(user) >= letter.AfterDay && trophies >= letter.AfterTrophies;
}

std::shared_ptr<UserMessage> Write(const ContentLetterData& letter) {
    auto message = std::make_shared<UserMessage>();
    message->ID = letter.MessageID();
    message->Subject = letter.InterfaceName;
    message->Message = letter.Words;
    message->TimeStamp = std::int64_t(TimerManager::GetTime());
    return message;
}

RecordList<PendingRewardsData> Pack(const ContentLetterData& letter) {
    auto presents =
        UtilityMethods::GetPendingRewards(letter.Present.GetRewards(RewardSourceType::System), letter.InterfaceName);
    for (size_t i = 0; i < presents.size(); ++i) presents[i]->PID = letter.MessageID() + "_" + engine::ToText(i + 1);
    return presents;
}

}  // namespace

engine::Async<void> WriteDueLetters(PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto arena = co_await player.FindData<UserPvPData>();
    std::vector<const ContentLetterData*> due;
    for (const auto& [pid, letter] : ContentLayer::GetTableContents<ContentLetterData>())
        if (!engine::Contains(user->ClaimedDevMessages, letter->MessageID()) &&
            HasItsMomentCome(*letter, *user, arena ? int(arena->Trophies) : 0))
            due.push_back(letter);
    if (due.empty()) co_return;

    const auto inbox = co_await player.LoadData<UserMessage>();
    SerialisableDataList<UserMessage> news;
    for (const ContentLetterData* letter : due) {
        user->ClaimedDevMessages.push_back(letter->MessageID());
        news.Add(Write(*letter));
        inbox->Add(Write(*letter));
        co_await DevServerPendingRewards::StashIt(player, Pack(*letter));
    }
    ChangeClientCopy(player, &DataLayer::UserGameData, [news](UserData& client) {
        for (const auto& letter : news.DataList) client.ClaimedDevMessages.push_back(letter->ID);
    });
    player.Send(MMessageUpdate::SMsg{.Data = engine::ToJson(news)});
}

}  // namespace game
