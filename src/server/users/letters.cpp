#include "server/users/letters.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/letters.h"
#include "content/util/time_text.h"
#include "data/messages/records.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_data.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/reward_strings.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "online/clock/timer_manager.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_pending_rewards.h"

namespace game {
namespace {

// Returns today's number for this player: the day on which they began is day 1.
int DayOf(const UserData& user) {
    const engine::DateTime begun =
        engine::DateTime::FromSeconds(UtilityMethods::ConvertTimeFromUnix(user.SaveCreationTime));
    return (TimerManager::GetDateTimeUTC() - begun.Date()).Days() + 1;
}

bool IsDue(const ContentLetterData& letter, const UserData& user, int trophies) {
    const bool is_won =
        letter.AfterBattle == 0 || user.GetBattleProgressBit(letter.AfterBattle, BattleTier::Normal, true);
    return is_won && DayOf(user) >= letter.AfterDay && trophies >= letter.AfterTrophies;
}

// ---- Creatures that have left the player ----
// The player's record lists those that may still write a letter, the longest away first ("12 Lake,3 Work"), and the day
// of the last such letter. Before the first letter, that is the day on which the first creature left.

constexpr const char* kAway = "Away";
constexpr const char* kLastFromAway = "LastFromAway";  // a day, counted from the year 1
constexpr int kDaysBetween = 7;                        // between two letters from creatures that have left
constexpr int kForgottenAfter = 182;                   // days until the same letter can come again
constexpr size_t kMostAway = 20;                       // creatures in the list; those longest away are dropped first

struct Friend {
    unsigned species = 0;
    NewHome home{};
};

int Today() {
    return engine::TimeSpan{TimerManager::GetDateTimeUTC().ticks}.Days();
}

std::string StoredValue(const UserData& user, const std::string& key) {
    const std::string* value = user.GenericDataValues.Find(key);
    return value ? *value : "";
}

void StoreValue(const PlayerRecords& player, UserData& user, const std::string& key, const std::string& value) {
    user.GenericDataValues.Set(key, value);
    ChangeClientCopy(player, &DataLayer::UserGameData,
                     [=](UserData& client) { client.GenericDataValues.Set(key, value); });
}

std::vector<Friend> MonstersAway(const UserData& user) {
    std::vector<Friend> friends;
    for (const std::string& entry : engine::Split(StoredValue(user, kAway), ',', engine::Empty::Drop)) {
        const std::vector<std::string> parts = engine::Split(entry, ' ');
        if (parts.size() == 2)
            friends.push_back(
                {engine::ParseNumber<unsigned>(parts[0]).value_or(0), engine::ParseEnum(parts[1], NewHome::None)});
    }
    return friends;
}

void StoreMonstersAway(const PlayerRecords& player, UserData& user, const std::vector<Friend>& friends) {
    std::vector<std::string> entries;
    for (const Friend& monster : friends)
        entries.push_back(engine::ToText(monster.species) + " " + std::string(engine::EnumName(monster.home)));
    StoreValue(player, user, kAway, engine::Join(entries, ","));
}

// ---- Letters ----

struct Due {
    const ContentLetterData* letter;
    std::optional<unsigned> writer{};  // the species, if a creature that has left writes it

    // Includes the day, since a species can write the same letter again while the first one is still in the inbox.
    std::string MessageID() const {
        return writer ? letter->MessageID(writer) + "_" + engine::ToText(Today()) : letter->MessageID();
    }
};

bool HasWritten(const UserData& user, const ContentLetterData& letter) {
    return engine::Contains(user.ClaimedDevMessages, letter.MessageID());
}

void NoteWritten(UserData& user, const std::vector<Due>& due) {
    for (const Due& entry : due)
        if (!HasWritten(user, *entry.letter)) user.ClaimedDevMessages.push_back(entry.letter->MessageID());
}

// The last day on which a creature wrote a certain letter, and its species. Day 0 means never.
struct LastTime {
    int day = 0;
    std::optional<unsigned> writer{};
};

LastTime WhenWritten(const UserData& user, const ContentLetterData& letter) {
    const std::vector<std::string> parts = engine::Split(StoredValue(user, letter.MessageID()), ' ');
    if (parts.size() == 2)
        return {engine::ParseNumber<int>(parts[0]).value_or(1), engine::ParseNumber<unsigned>(parts[1])};
    return {.day = HasWritten(user, letter)};  // day 1 for letters that were written before days were stored
}

// Returns a letter from a creature about its new home, at most one a week. Letters that were never written come first,
// from the creature that has been away for longest. After half a year, another species can write the same letter.
std::optional<Due> NewsFromAway(const PlayerRecords& player, UserData& user) {
    const int last = engine::ParseNumber<int>(StoredValue(user, kLastFromAway)).value_or(Today());
    if (Today() - last < kDaysBetween) return {};
    std::vector<Friend> friends = MonstersAway(user);
    std::optional<Due> due;
    int longest_ago = Today() - kForgottenAfter;
    for (const Friend& monster : friends)
        for (const auto& [pid, letter] : ContentLayer::GetTableContents<ContentLetterData>()) {
            if (letter->From == NewHome::None || letter->From != monster.home) continue;
            const LastTime written = WhenWritten(user, *letter);
            if (written.day >= longest_ago || written.writer == monster.species) continue;
            longest_ago = written.day;
            due = {letter, monster.species};
        }
    if (!due) return {};
    std::erase_if(friends, [&](const Friend& monster) { return monster.species == due->writer; });
    StoreMonstersAway(player, user, friends);
    StoreValue(player, user, due->letter->MessageID(), engine::ToText(Today()) + " " + engine::ToText(*due->writer));
    StoreValue(player, user, kLastFromAway, engine::ToText(Today()));
    return due;
}

std::shared_ptr<UserMessage> Write(const Due& due) {
    const ContentLetterData& letter = *due.letter;
    auto message = std::make_shared<UserMessage>();
    message->ID = due.MessageID();
    message->Subject = letter.TrackingID;
    message->Message = letter.WordsID;
    message->TimeStamp = std::int64_t(TimerManager::GetTime());
    return message;
}

RecordList<PendingRewardsData> Pack(const Due& due) {
    const ContentLetterData& letter = *due.letter;
    auto presents =
        UtilityMethods::GetPendingRewards(letter.Present.GetRewards(RewardSourceType::System), letter.TrackingID);
    for (size_t i = 0; i < presents.size(); ++i) presents[i]->PID = due.MessageID() + "_" + engine::ToText(i + 1);
    return presents;
}

}  // namespace

engine::Async<void> WriteDueLetters(PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto arena = co_await player.FindData<UserPvPData>();
    std::vector<Due> due;
    for (const auto& [pid, letter] : ContentLayer::GetTableContents<ContentLetterData>())
        if (letter->From == NewHome::None && !HasWritten(*user, *letter) &&
            IsDue(*letter, *user, arena ? int(arena->Trophies) : 0))
            due.push_back({letter});
    if (const auto news = NewsFromAway(player, *user)) due.push_back(*news);
    if (due.empty()) co_return;

    const auto inbox = co_await player.LoadData<UserMessage>();
    SerialisableDataList<UserMessage> written;
    NoteWritten(*user, due);
    for (const Due& entry : due) {
        written.Add(Write(entry));
        inbox->Add(Write(entry));
        co_await DevServerPendingRewards::StashIt(player, Pack(entry));
    }
    ChangeClientCopy(player, &DataLayer::UserGameData, [due](UserData& client) { NoteWritten(client, due); });
    player.Send(MMessageUpdate::SMsg{.Data = engine::ToJson(written)});
}

void SayGoodbye(const PlayerRecords& player, UserData& user,
                const std::vector<std::shared_ptr<MonsterInitData>>& leaving, NewHome home) {
    if (leaving.empty()) return;
    std::vector<Friend> friends = MonstersAway(user);
    for (const auto& monster : leaving) {
        // The list has each species only once.
        std::erase_if(friends, [&](const Friend& other) { return other.species == *monster->tid; });
        friends.push_back({monster->tid, home});
    }
    if (friends.size() > kMostAway) friends.erase(friends.begin(), friends.end() - kMostAway);
    StoreMonstersAway(player, user, friends);
    if (StoredValue(user, kLastFromAway).empty()) StoreValue(player, user, kLastFromAway, engine::ToText(Today()));
}

}  // namespace game
