// Quests and most drafts last a day or a week. The player's lists are updated when the client requests them.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/tables/quest_objective_data_table.h"
#include "data/layer/data_layer.h"
#include "data/records/player_quest_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_data.h"
#include "engine/base/random.h"
#include "online/clock/timer_manager.h"
#include "server/core/date_seed.h"
#include "server/quests/dev_server_quests.h"
#include "server/users/dev_server_users.h"
#include "teams/drafts/draft_rules.h"

namespace game {
namespace {

// Brings the player's quests and drafts up to date at the moment they are requested; no timer does
// it. Both requests wait for their content tables, remove what has expired or left the content,
// fill the gaps and return the whole list as JSON. Removal has to come first, because new entries
// are added only where none is left. Times are in seconds, so kWeek is 604800.
constexpr double kDay = 86400, kWeek = 7 * kDay;

bool IsOpen(Feature feature) {
    return FeatureController::IsFeatureUnlocked(feature, DataLayer::Instance()->UserGameData.get());
}

// ---- Quests ----

using Quests = SerialisableDataList<PlayerQuestData>;

// Adds a group of quests only if the player has none of this type left. The random numbers are
// seeded with the first day of the period, so rolling again within that period starts from the
// same seed.
void RollQuests(Quests& quests, QuestGroupType type, engine::DateTime first_day, double expiry) {
    const auto is_of_type = [&](const auto& quest) { return quest->Type == type; };
    if (std::ranges::any_of(quests.DataList, is_of_type)) return;
    engine::Random chance(DateSeed(first_day));
    const auto group = QuestObjectiveDataTable::Instance()->RollQuestGroup(type, &chance);
    if (!group) return;
    for (const QuestObjective& objective : group->objectives) {
        // Objectives whose condition fails are left out, so the player may get fewer quests than
        // the group has.
        if (!objective.Conditional.CheckCondition()) continue;
        auto quest = NewRecord<PlayerQuestData>();
        quest->PID = unsigned(objective.PID);
        quest->Type = type;
        quest->Expiry = expiry;
        quests.Add(quest);
    }
}

// ---- Drafts ----

using Drafts = SerialisableDataList<PlayerTBDraftData>;

// Starts a draft from the beginning, for new and expired ones alike. Normal drafts get no expiry,
// weekly ones last until the end of the current week, and daily ones until the end of today, with
// a seed made from today's date.
void Renew(PlayerTBDraftData& draft, DraftType type) {
    draft.CompletedPIDS = {};
    draft.HasExpiry = type != DraftType::Normal;
    if (type == DraftType::Weekly) draft.Expiry = TimerManager::StartOfWeek() + kWeek;
    if (type != DraftType::Daily) return;
    draft.Expiry = TimerManager::StartOfDay() + kDay;
    draft.DailySeed = DateSeed(TimerManager::UtcNow());
}

// Returns whether the player keeps the draft. An expired one is renewed if it is on offer again.
bool KeepDraft(PlayerTBDraftData& draft) {
    const auto* content = ContentLayer::GetDataObject<ContentTBDraftData>(draft.PID);
    if (!content) return false;
    if (content->DraftType == DraftType::Normal) return content->Available();
    // A draft that is still available is kept as it is, with its progress. Only after this test
    // can Renew clear CompletedPIDS.
    if (draft.Available()) return true;
    const bool is_its_day = content->Day == TimerManager::UtcNow().DayOfWeek();
    // An expired daily draft comes back only on its own weekday: one for Monday is renewed on a
    // Monday and dropped on a Tuesday. Weekly drafts pass this test on any day.
    if (content->DraftType == DraftType::Daily && !is_its_day) return false;
    return Renew(draft, content->DraftType), true;
}

void AddDrafts(Drafts& drafts, const UserData& user, DraftType type) {
    for (const auto& [pid, content] : ContentLayer::GetTableContents<ContentTBDraftData>()) {
        const auto is_this = [pid = pid](const auto& draft) { return draft->PID == pid; };
        // Skips drafts already in the list, so that a kept or renewed one isn't added twice.
        if (content->DraftType != type || std::ranges::any_of(drafts.DataList, is_this) ||
            !TeamBuildingSystemUtils::IsOnOffer(*content, user))
            continue;
        auto draft = NewRecord<PlayerTBDraftData>();
        draft->PID = pid;
        Renew(*draft, type);
        drafts.Add(draft);
    }
}

}  // namespace

Reply<MUserQuests> DevServerUsers::Serve(MUserQuests::CMsg, PlayerRecords player) {
    co_await engine::Until([] { return QuestObjectiveDataTable::Instance()->IsInitialised; });
    const auto quests = co_await player.LoadData<PlayerQuestData>();
    std::erase_if(quests->DataList, [](const auto& quest) {
        return quest->Expired() || !QuestObjectiveDataTable::Instance()->QuestExists(int(*quest->PID));
    });
    const double tomorrow = DevServerQuests::DailyExpiryTme();
    if (IsOpen(Feature::Quests)) {
        const engine::DateTime today = TimerManager::GetDateTimeUTC();
        RollQuests(*quests, QuestGroupType::Daily, today, tomorrow);
        // Going back by the weekday's number gives the same date all week: day 3 goes back three
        // days and day 4 goes back four. The weekly seed therefore stays the same until the week
        // changes.
        RollQuests(*quests, QuestGroupType::Weekly, today.AddDays(-int(today.DayOfWeek())),
                   DevServerQuests::WeeklyExpiryTime());
    }
    co_return MUserQuests::SMsg{.Data = engine::ToJson(*quests), .QuestRefreshTimestamp = tomorrow};
}

Reply<MUserDrafts> DevServerUsers::Serve(MUserDrafts::CMsg, PlayerRecords player) {
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    const auto drafts = co_await player.LoadData<PlayerTBDraftData>();
    const auto user = co_await player.LoadData<UserData>();
    std::erase_if(drafts->DataList, [](const auto& draft) { return !KeepDraft(*draft); });
    for (const DraftType type : {DraftType::Normal, DraftType::Daily, DraftType::Weekly})
        AddDrafts(*drafts, *user, type);
    co_return MUserDrafts::SMsg{.Data = engine::ToJson(*drafts)};
}

}  // namespace game
