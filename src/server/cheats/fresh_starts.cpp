// Cheats for quests, events and calendars, and one that resets the player.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "server/cheats/dev_server_cheats.h"
#include "server/core/client_copy.h"

namespace game {
namespace {

using Event = ContentChallengeEventData;
using Quests = RecordList<PlayerQuestData>;

// The list holds pointers, so copying it alone would leave both lists sharing the same quests.
// Cloning each one keeps later changes on one side from showing up on the other.
Quests Copy(const Quests& quests) {
    Quests copies;
    for (const auto& quest : quests) copies.push_back(quest->Clone());
    return copies;
}

// Finds a task by its id, but only within challenges that are available now. The result points
// into the event, and is null for an unknown id or a task of an unavailable challenge.
const Event::Challenge::Task* FindTask(const Event& event, unsigned pid) {
    for (const Event::Challenge& challenge : event.Challenges)
        for (const Event::Challenge::Task& task : challenge.Tasks)
            if (challenge.Available() && unsigned(task.PID) == pid) return &task;
    return nullptr;
}

// The same function is run on the server's record and on the client's copy, so the two can't end
// up cleared differently.
void ClearSeason(UserData& user) {
    // This is a reference, so the assignments below change the player's own season and not a copy.
    PlayerSeasonalEventData& season = **user.SeasonalEventData;
    season.ActiveSeasonalEvent = 0;
    season.CompletedSeasonEvents = {};
    season.CurrentBoosts = 0;
}

// The zero for the active event is what the cheat for almost complete challenges reads as not
// taking part.
void ClearChallenges(UserChallengeEventData& challenges) {
    challenges.ActiveChallengeEvent = 0;
    challenges.ChallengeQuests = {};
    challenges.IgnoredChallengeTasks = {};
    challenges.CompletedChallengeEvents = {};
    challenges.CompletedChallengeEventChallenges = {};
}

}  // namespace

// ---- Quests ----

// The next start of the game adds the same quests again, without progress.
CheatReply<MCheatResetQuest> DevServerCheats::Serve(MCheatResetQuest::CMsg request, PlayerRecords player) {
    const auto quests = co_await player.LoadData<PlayerQuestData>();
    // The group isn't stored in the quest but looked up by its id. If no quest belongs to the
    // requested group, nothing is removed and the reply is the same.
    std::erase_if(quests->DataList, [&](const auto& quest) {
        return QuestObjectiveDataTable::Instance()->GetQuestGroupType(int(*quest->PID)) == request.Type;
    });
    co_return MCheatResetQuest::SMsg();
}

CheatReply<MCheatQuestAlmostComplete> DevServerCheats::Serve(MCheatQuestAlmostComplete::CMsg request,
                                                             PlayerRecords player) {
    const auto quests = co_await player.LoadData<PlayerQuestData>();
    SerialisableDataList<PlayerQuestData> changed;
    for (const auto& quest : quests->DataList) {
        if (quest->Expired() || quest->Completed || quest->Type != request.Type) continue;
        const QuestObjective* objective = QuestObjectiveDataTable::Instance()->GetQuest(int(*quest->PID));
        // Quests that are missing from the table have no goal to read, and those of the completion
        // type are left as they are.
        if (!objective || objective->QuestType == QuestType::Completion) continue;
        // A quest that needs 10 gets a progress of 9, so the player's next step finishes it.
        quest->Progress = objective->CompletionAmount - 1;
        changed.Add(quest);
    }
    // Only the changed quests are sent. If there are none, the developer is told why nothing
    // happens, and the cheat still counts as done.
    if (changed.DataList.empty())
        DeveloperMode::Tell("The player has no unfinished quest of this kind.");
    else
        player.Send(MQuestStatus::SMsg{.Data = engine::ToJson(changed)});
    co_return MCheatQuestAlmostComplete::SMsg();
}

// ---- Events ----

CheatReply<MCheatChallengeAlmostComplete> DevServerCheats::Serve(MCheatChallengeAlmostComplete::CMsg request,
                                                                 PlayerRecords player) {
    const auto progress = co_await player.LoadData<UserChallengeEventData>();
    // Without an active event there is no id to look up, so this must come before the event's
    // record is fetched.
    if (progress->ActiveChallengeEvent == 0) {
        DeveloperMode::Tell("The player isn't taking part in a challenge event.");
        co_return MCheatChallengeAlmostComplete::SMsg();
    }
    const Event& event = UtilityMethods::Record<Event>(progress->ActiveChallengeEvent);
    for (const auto& quest : *progress->ChallengeQuests) {
        // Expired and completed quests are treated like those without a task, which keeps finished
        // progress from being set back.
        const auto* task = quest->Expired() || quest->Completed ? nullptr : FindTask(event, quest->PID);
        if (!task) continue;
        // For a task that needs 20, this gives 20 if the request asks for completion, and
        // otherwise 19.
        quest->Progress = task->CompletionAmount - (request.complete ? 0 : 1);
        if (request.complete) quest->Completed = true;
    }
    // The quests were changed through their pointers and no field of the record was assigned, so
    // the record is marked as changed by hand.
    progress->SetDirty();
    // The clones are made now and kept inside the function, so it doesn't depend on the server's
    // record when it runs.
    ChangeClientCopy(player, &DataLayer::UserChallengeEventData,
                     [quests = Copy(*progress->ChallengeQuests)](UserChallengeEventData& client) {
                         client.ChallengeQuests = quests;
                     });
    co_return MCheatChallengeAlmostComplete::SMsg();
}

CheatReply<MCheatResetSeasonalEvents> DevServerCheats::Serve(MCheatResetSeasonalEvents::CMsg, PlayerRecords player) {
    ClearSeason(*co_await player.LoadData<UserData>());
    // The client's copy is cleared after the record has been loaded and cleared, so a failure to
    // load leaves the client unchanged.
    ChangeClientCopy(player, &DataLayer::UserGameData, ClearSeason);
    co_return MCheatResetSeasonalEvents::SMsg();
}

CheatReply<MCheatResetChallengeEvents> DevServerCheats::Serve(MCheatResetChallengeEvents::CMsg, PlayerRecords player) {
    ClearChallenges(*co_await player.LoadData<UserChallengeEventData>());
    ChangeClientCopy(player, &DataLayer::UserChallengeEventData, ClearChallenges);
    co_return MCheatResetChallengeEvents::SMsg();
}

// A new, empty calendar object takes the place of the old one, which drops the progress of all
// calendars at once.
CheatReply<MCheatResetLoginCalendars> DevServerCheats::Serve(MCheatResetLoginCalendars::CMsg, PlayerRecords player) {
    (co_await player.LoadData<UserData>())->CalendarData = std::make_shared<PlayerCalendarData>();
    co_return MCheatResetLoginCalendars::SMsg();
}

// If the first tutorial isn't complete, the next start replaces all records with those of a new player.
CheatReply<MCheatResetUser> DevServerCheats::Serve(MCheatResetUser::CMsg, PlayerRecords player) {
    (co_await player.LoadData<UserData>())->SetTutorialIncomplete(0);
    co_return MCheatResetUser::SMsg();
}

}  // namespace game
