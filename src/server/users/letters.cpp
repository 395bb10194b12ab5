#include "server/users/letters.h"

#include <algorithm>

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

// The day on which the player began is day 1.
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

// ---- Creatures that have left the player ----
// The player's record lists those that may still write a letter, the longest away first ("12 Lake,3 Work"), and the day
// of the last such letter.

constexpr const char* kAway = "Away";
constexpr const char* kLastFromAway = "LastFromAway";  // a day, counted from the year 1
constexpr int kDaysBetween = 7, kForgottenAfter = 182;
constexpr size_t kMostAway = 20;

struct Friend {
    unsigned species = 0;
    NewHome home{};
};

int Today() {
    return engine::TimeSpan{TimerManager::GetDateTimeUTC().ticks}.Days();
}

std::string Kept(const UserData& user, const std::string& key) {
    const std::string* value = user.GenericDataValues.Find(key);
    return value ? *value : "";
}

void Keep(const PlayerRecords& player, UserData& user, const std::string& key, const std::string& value) {
    user.GenericDataValues.Set(key, value);
    ChangeClientCopy(player, &DataLayer::UserGameData,
                     [=](UserData& client) { client.GenericDataValues.Set(key, value); });
}

std::vector<Friend> ThoseAway(const UserData& user) {
    std::vector<Friend> friends;
    for (const std::string& entry : engine::Split(Kept(user, kAway), ',', engine::Empty::Drop)) {
        const std::vector<std::string> parts = engine::Split(entry, ' ');
        if (parts.size() == 2)
            friends.push_back(
                {engine::ParseNumber<unsigned>(parts[0]).value_or(0), engine::ParseEnum(parts[1], NewHome::None)});
    }
    return friends;
}

void KeepThoseAway(const PlayerRecords& player, UserData& user, const std::vector<Friend>& friends) {
    std::vector<std::string> entries;
    for (const Friend& one : friends)
        entries.push_back(engine::ToText(one.species) + " " + std::string(engine::EnumName(one.home)));
    Keep(player, user, kAway, engine::Join(entries, ","));
}

// ---- Letters ----

struct Due {
    const ContentLetterData* letter;
    std::optional<unsigned> writer{};  // the species, if a creature that has left writes it

    // Includes the day, since the same species can write a letter again while the first one is still in the inbox.
    std::string MessageID() const {
        return writer ? letter->MessageID(writer) + "_" + engine::ToText(Today()) : letter->MessageID();
    }
};

bool HasWritten(const UserData& user, const ContentLetterData& letter) {
    return engine::Contains(user.ClaimedDevMessages, letter.MessageID());
}

void NoteWritten(UserData& user, const std::vector<Due>& due) {
    for (const Due& one : due)
        if (!HasWritten(user, *one.letter)) user.ClaimedDevMessages.push_back(one.letter->MessageID());
}

// When a creature that has left last wrote this letter, and its species. Day 0 means never.
struct LastTime {
    int day = 0;
    std::optional<unsigned> writer{};
};

LastTime WhenWritten(const UserData& user, const ContentLetterData& letter) {
    const std::vector<std::string> parts = engine::Split(Kept(user, letter.MessageID()), ' ');
    if (parts.size() == 2)
        return {engine::ParseNumber<int>(parts[0]).value_or(1), engine::ParseNumber<unsigned>(parts[1])};
    return {.day = HasWritten(user, letter)};  // day 1 for letters that were written before days were stored
}

// Returns one letter a week, from the creature that has been away for longest and can write about its new home. Letters
// that were never written come first. After half a year, a different species can write the same letter again.
std::optional<Due> NewsFromAway(const PlayerRecords& player, UserData& user) {
    const int last = engine::ParseNumber<int>(Kept(user, kLastFromAway)).value_or(Today());
    if (Today() - last < kDaysBetween) return {};
    std::vector<Friend> friends = ThoseAway(user);
    std::optional<Due> due;
    int longest_ago = Today() - kForgottenAfter;
    for (const Friend& one : friends)
        for (const auto& [pid, letter] : ContentLayer::GetTableContents<ContentLetterData>()) {
            if (letter->From == NewHome::None || letter->From != one.home) continue;
            const LastTime written = WhenWritten(user, *letter);
            if (written.day >= longest_ago || written.writer == one.species) continue;
            longest_ago = written.day;
            due = {letter, one.species};
        }
    if (!due) return {};
    std::erase_if(friends, [&](const Friend& one) { return one.species == due->writer; });
    KeepThoseAway(player, user, friends);
    Keep(player, user, due->letter->MessageID(), engine::ToText(Today()) + " " + engine::ToText(*due->writer));
    Keep(player, user, kLastFromAway, engine::ToText(Today()));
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
            HasItsMomentCome(*letter, *user, arena ? int(arena->Trophies) : 0))
            due.push_back({letter});
    if (const auto news = NewsFromAway(player, *user)) due.push_back(*news);
    if (due.empty()) co_return;

    const auto inbox = co_await player.LoadData<UserMessage>();
    SerialisableDataList<UserMessage> news;
    NoteWritten(*user, due);
    for (const Due& one : due) {
        news.Add(Write(one));
        inbox->Add(Write(one));
        co_await DevServerPendingRewards::StashIt(player, Pack(one));
    }
    ChangeClientCopy(player, &DataLayer::UserGameData, [due](UserData& client) { NoteWritten(client, due); });
    player.Send(MMessageUpdate::SMsg{.Data = engine::ToJson(news)});
}

void SayGoodbye(const PlayerRecords& player, UserData& user,
                const std::vector<std::shared_ptr<MonsterInitData>>& leaving, NewHome home) {
    if (leaving.empty()) return;
    std::vector<Friend> friends = ThoseAway(user);
    for (const auto& one : leaving) {
        // The list has each species only once.
        std::erase_if(friends, [&](const Friend& other) { return other.species == *one->tid; });
        friends.push_back({one->tid, home});
    }
    if (friends.size() > kMostAway) friends.erase(friends.begin(), friends.end() - kMostAway);
    KeepThoseAway(player, user, friends);
    if (Kept(user, kLastFromAway).empty()) Keep(player, user, kLastFromAway, engine::ToText(Today()));
}

}  // namespace game
