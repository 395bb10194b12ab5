/*
 * Passes messages and gifts from a remote store on to the player, in two kinds of request. The
 * first loads the valid items from the player's own path and the shared one, then registers a
 * listener that pushes later items to the client. In the second, the client sends back items, and
 * the server turns them into inbox messages or pending rewards. The lists of claimed IDs in
 * UserData link the two: an item whose ID is found there is skipped. Cleanup removes the
 * listeners.
 */
#include "server/users/broadcasts.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "content/util/helpers.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/user_data.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/contains.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "server/core/client_copy.h"

namespace game {

SERVER_CLASS(DevServerDevMessages)
SERVER_CLASS(DevServerDevPendingRewards)

namespace {

std::string InPlayersLanguage(const TextByLanguage& texts) {
    const std::string* text = texts.Find(LocalisationManager::Instance()->CurrentLanguage);
    return text ? *text : "";
}

// Returns the paths for this player and for all players.
std::vector<std::string> Places(const std::string& folder) {
    // StopWatching builds its paths here as well, so it finds the listeners of Watch only while
    // UserID() returns the same ID.
    return {folder + "/" + OrvaneAccounts::UserID(), folder + "/global"};
}

// Returns whether the item is newer than the account, and still valid.
template <class T>
bool IsForPlayer(const T& item, double accountCreationTime) {
    // An item sent at 1000 with a ValidDuration of 500 reaches an account created at 900 until
    // just before 1500, but not one created at 1000, as both comparisons are strict.
    return item.TimeStamp > accountCreationTime && item.ValidDuration > TimerManager::GetTime() - item.TimeStamp;
}

// If the cloud can't be reached, the game continues without these items.
template <class T>
engine::Async<std::string> FetchValid(std::string folder, double accountCreationTime) {
    SerialisableDataList<T> valid;
    for (const std::string& place : Places(folder)) {
        // The try block is inside the loop, so that a failure at one path doesn't lose the items
        // of the other.
        try {
            const auto sent = co_await RemoteDataSaver::Instance()->LoadDataList<T>(place);
            for (const auto& item : sent.DataList)
                if (IsForPlayer(*item, accountCreationTime)) valid.Add(item);
        } catch (const services::ServiceError& error) {
            engine::LogWarning(place + " can't be loaded: " + error.what());
        }
    }
    co_return engine::ToJson(valid);
}

// Notifies the client of new items. The first notifications are for existing items, which the client already has.
template <class Server, class Update, class T>
void Watch(const std::string& folder, double accountCreationTime) {
    for (const std::string& place : Places(folder))
        RemoteDataSaver::Instance()->RegisterForDBAdditions<Server>(place, [=](std::string key, engine::Json row) {
            auto item = NewRecord<T>();
            if (item->FromDBDictionary(row, key) && IsForPlayer(*item, accountCreationTime))
                Dispatcher::Send(typename Update::SMsg{.Data = item});
        });
}

template <class Server>
void StopWatching(const std::string& folder) {
    if (RemoteDataSaver::IsNull()) return;
    for (const std::string& place : Places(folder))
        RemoteDataSaver::Instance()->UnregisterForDBAdditions<Server>(place);
}

template <class T, class Key>
void AddIfNew(SerialisableDataList<T>& list, const std::shared_ptr<T>& item, Key T::* key) {
    // Compares the values of the chosen field, not the pointers. If the key is already in the
    // list, the new item is dropped and the old one stays as it is.
    const auto is_same = [&](const auto& other) { return *((*other).*key) == *((*item).*key); };
    if (std::ranges::none_of(list.DataList, is_same)) list.Add(item);
}

// Records that the player gets this item, on the server and on the client. Returns false if they already had it.
bool IsNew(const PlayerRecords& player, UserData& user, std::vector<std::string> UserData::* claimed,
           const std::string& id) {
    // A call also claims the ID, so make it only when the item is stored right afterwards: the
    // next call with this ID returns false.
    if (engine::Contains(user.*claimed, id)) return false;
    (user.*claimed).push_back(id);
    ChangeClientCopy(player, &DataLayer::UserGameData,
                     [claimed, id](UserData& client) { (client.*claimed).push_back(id); });
    return true;
}

constexpr const char* kMessages = "dev_messages";
constexpr const char* kGifts = "dev_pending_rewards";

}  // namespace

// ---- Messages ----

bool DevUserMessageData::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    // The key of the row becomes the ID after the base class has read the fields. Claims and
    // duplicates are checked by this ID.
    if (!ListDataObject::FromDBDictionary(dictionary, key)) return false;
    ID = key;
    return true;
}

std::shared_ptr<UserMessage> DevUserMessageData::GetAsUserMessageData() const {
    // The language is chosen here, once: a later change of language doesn't translate a message
    // that is already in the inbox.
    auto message = NewRecord<UserMessage>();
    message->ID = ID;
    message->Subject = InPlayersLanguage(Subject);
    message->Message = InPlayersLanguage(Message);
    message->Urgent = Urgent;
    message->ShowReply = ShowReply;
    message->TimeStamp = std::int64_t(TimeStamp);
    return message;
}

Reply<MDevUserMessages> DevServerDevMessages::Serve(MDevUserMessages::CMsg request, PlayerRecords) {
    MDevUserMessages::SMsg reply = {
        .Data = co_await FetchValid<DevUserMessageData>(kMessages, request.AccountCreationTime)};
    // Registered after loading. An item that arrives in between isn't lost, because the listener
    // also reports the items that exist when it is registered.
    Watch<DevServerDevMessages, MDevUserMessageUpdate, DevUserMessageData>(kMessages, request.AccountCreationTime);
    co_return reply;
}

Reply<MDevUserMessageWrite> DevServerDevMessages::Serve(MDevUserMessageWrite::CMsg request, PlayerRecords player) {
    const auto inbox = co_await player.LoadData<UserMessage>();
    const auto user = co_await player.LoadData<UserData>();
    // The claimed list decides, not the inbox: a message that the player has deleted doesn't come
    // back when the client sends it again.
    for (const auto& sent : request.MessagesToWrite)
        if (IsNew(player, *user, &UserData::ClaimedDevMessages, sent->ID))
            AddIfNew(*inbox, sent->GetAsUserMessageData(), &UserMessage::ID);
    player.Send(MUserMessages::SMsg{.Data = engine::ToJson(*inbox), .IsLastMessage = true});
    co_return MDevUserMessageWrite::SMsg();
}

void DevServerDevMessages::Cleanup() {
    StopWatching<DevServerDevMessages>(kMessages);
}

// ---- Gifts ----

bool DevPendingRewardsData::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    if (!ListDataObject::FromDBDictionary(dictionary, key)) return false;
    PID = key;
    return true;
}

RecordList<PendingRewardsData> DevPendingRewardsData::GetPendingRewards() const {
    const RewardContainer gift = {.RewardType = RewardStringType, .Reward = RewardString};
    RecordList<PendingRewardsData> pending;
    for (const RewardData& reward : gift.GetRewards(RewardSourceType::System)) {
        if (reward.Quantity < 1) continue;
        const auto& entry = pending.emplace_back(NewRecord<PendingRewardsData>());
        // The size already includes the new entry, so the numbers start at 1 without gaps:
        // quantities 5, 0 and 2 give the endings _1 and _2. Without the endings, AddIfNew would
        // keep only the first reward of a gift, as the PIDs would be equal.
        entry->PID = PID + "_" + std::to_string(pending.size());
        entry->Message = InPlayersLanguage(Message);
        entry->SetPendingReward(reward);
    }
    return pending;
}

Reply<MDevPendingRewards> DevServerDevPendingRewards::Serve(MDevPendingRewards::CMsg request, PlayerRecords) {
    MDevPendingRewards::SMsg reply = {
        .Data = co_await FetchValid<DevPendingRewardsData>(kGifts, request.AccountCreationTime)};
    Watch<DevServerDevPendingRewards, MDevPendingRewardUpdate, DevPendingRewardsData>(kGifts,
                                                                                      request.AccountCreationTime);
    co_return reply;
}

// The gift and the record that the player has it are stored in the same write, so that it is given exactly once.
Reply<MDevPendingRewardsWrite> DevServerDevPendingRewards::Serve(MDevPendingRewardsWrite::CMsg request,
                                                                 PlayerRecords player) {
    const auto stash = co_await player.LoadData<PendingRewardsData>();
    const auto user = co_await player.LoadData<UserData>();
    // The claim covers the gift as a whole, while its entries are added under their own PIDs. A
    // gift without a quantity of at least 1 is claimed too, but adds nothing.
    for (const auto& gift : request.RewardsToWrite)
        if (IsNew(player, *user, &UserData::ClaimedDevPendingRewards, gift->PID))
            for (const auto& entry : gift->GetPendingRewards()) AddIfNew(*stash, entry, &PendingRewardsData::PID);
    co_return MDevPendingRewardsWrite::SMsg();
}

void DevServerDevPendingRewards::Cleanup() {
    StopWatching<DevServerDevPendingRewards>(kGifts);
}

}  // namespace game
