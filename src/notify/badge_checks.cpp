// Looks for reasons for badges when the game starts and when the player changes screens. Some checks are repeated every
// minute. More of them are in ig_notification_system.cpp.

#include <algorithm>

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise.h"
#include "content/tables/quest_objective_data_table.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "meta/quests/achievement_panel.h"
#include "meta/quests/achievements_menu.h"
#include "monsters/progression/incubator_system.h"
#include "monsters/upgrade/upgrade_system.h"
#include "notify/ig_notification_system.h"

namespace game {
namespace {

// All zeros stand for the badge's own red: IGNotificationBadge::SetType() replaces exactly this
// colour with RedBgColor.
constexpr engine::Color kUsualColour{0, 0, 0, 0};

// Without currency data the answer is no. Any result other than False counts as a yes, while
// BeginDailyBonusTimer() skips its timer only for True.
bool CanPlayDailyBonus() {
    const auto purse = DataLayer::Instance()->UserCurrencyData;
    return purse && purse->CanPlayDailyBonus() != DailyBonusCanPlayResult::False;
}

// Serves as the condition for engine::Until. The null check comes first, because the data layer
// may not exist yet when the routines start, and the fold stops at the first type that hasn't
// loaded.
template <class... T>
bool AreLoaded() {
    return !DataLayer::IsNull() && (DataLayer::Instance()->DataLoadFinished<T>() && ...);
}

}  // namespace

// ---- Started with the game ----

engine::Routine IGNotificationSystem::RegisterAchievementAndQuestListener() {
    co_await engine::Until(AreLoaded<PlayerAchievementData, PlayerQuestData, PendingRewardsData>);
    DataLayer& data = *DataLayer::Instance();
    // The handlers work with the loaded records, so they are added only after the wait.
    // HandleNotifies() then runs once directly, because events raised before this point didn't
    // reach them.
    data.AchievementCompleteEvent.Add(this,
                                      [this](const DataLayer::PIDArgs& args) { HandleAchievementComplete(args.PID); });
    data.QuestCompleteEvent.Add(this, [this](const DataLayer::PIDArgs& args) { HandleQuestComplete(args.PID); });
    data.QuestsArrived.Add(this, [] { AchievementsMenu::HandleNotifies(); });
    AchievementsMenu::HandleNotifies();
}

void IGNotificationSystem::HandleAchievementComplete(unsigned pid) {
    const auto* achievement = ContentLayer::GetDataObject<ContentAchievementData>(pid);
    if (!achievement) return;
    // There is no banner while the quests are locked. The player finds the achievement once they can open the quests.
    if (!FeatureController::IsFeatureUnlocked(Feature::Quests)) return AchievementsMenu::HandleNotifies();
    // The banner doesn't appear here. Notify() queues it, and ShowQueued() shows it on the next
    // screen with a navigation bar. The count is passed on as the badge's number.
    Notify(IGNType::AchievementUnlocked, "IG_ACHIEVEMENTS_HEADER",
           Localise("IG_ACHIEVEMENTS_BODY", AchievementPanel::NameOf(*achievement)), kUsualColour,
           AchievementsMenu::GetAchievementAndQuestNotifyCount());
}

void IGNotificationSystem::HandleQuestComplete(unsigned pid) {
    // PIDs without a quest in the table are ignored. Quests share the badge type of achievements,
    // so whichever is completed last sets the number and replaces a banner that is still waiting.
    if (QuestObjectiveDataTable::IsNull() || !QuestObjectiveDataTable::Instance()->GetQuest(int(pid))) return;
    Notify(IGNType::AchievementUnlocked, "IG_QUEST_HEADER", Localise("IG_QUEST_BODY", ""), kUsualColour,
           AchievementsMenu::GetAchievementAndQuestNotifyCount());
}

engine::Routine IGNotificationSystem::RegisterDailyBonusListener() {
    co_await engine::Until(AreLoaded<UserCurrencyData>);
    BeginDailyBonusTimer();
    if (CanPlayDailyBonus()) Notify(IGNType::DailyBonusAvailable);
}

// A second call replaces the timer instead of adding another. If the bonus can be played already,
// no timer starts, and RegisterDailyBonusListener() lights the badge itself. Otherwise it lights
// after the time that remains until the refresh.
void IGNotificationSystem::BeginDailyBonusTimer() {
    TimerManager::ClearTimer(DailyBonusHandle);
    const auto purse = DataLayer::Instance()->UserCurrencyData;
    if (!purse || purse->CanPlayDailyBonus() == DailyBonusCanPlayResult::True) return;
    DailyBonusHandle = TimerManager::AddTimer(purse->TimeUntilDailyBonusRefresh(), 1, this,
                                              [this] { Notify(IGNType::DailyBonusAvailable); });
}

// Looks once per start. OnEnterState() clears this badge on the incubation screen, so
// OnExitState() starts the routine again to relight it if a hatchable egg is still there.
engine::Routine IGNotificationSystem::RegisterIncubationListener() {
    co_await engine::Until(AreLoaded<PlayerIncubatorData>);
    if (IncubatorSystem::HasHatchableEgg()) Notify(IGNType::IncubationFinished);
}

// ---- When the player changes screens ----

void IGNotificationSystem::CheckPlayActiveArenaSeason() {
    const DataLayer& data = *DataLayer::Instance();
    const auto arena = data.PvPData;
    if (!arena || !arena->IsSeasonExist() || !FeatureController::IsFeatureUnlocked(Feature::PlayArena)) return;
    // One call lights at most one of the two arena badges: a player who hasn't fought this season
    // is invited to play, and rewards are considered only after that. Neither badge is cleared
    // here; OnExitNavBarState() does it.
    if (!arena->SeasonData.PlayFightInSeason) return Notify(IGNType::PlayArenaSeason);
    const auto season = data.GlobalSeasonLeaderboardData;
    if (!season) return;
    const bool is_over = season->SeasonIndex != arena->SeasonIndex();  // the next visit to the arena pays its rewards
    if (is_over || !arena->GetMissingDailyRewards(data.SeasonLeaderboardRankData.get(), false, season->Day).empty())
        Notify(IGNType::PendingPvPSeasonRewards);
}

void IGNotificationSystem::CheckUpgradeableMonsters() {
    // Only lights the badge. CheckPossessions() clears it beforehand, so it goes out once no
    // monster can rise.
    if (UpgradeSystem::Instance()->CanOneOfTheBestRise()) Notify(IGNType::MonsterUpgradeable);
}

void IGNotificationSystem::CheckCanLevelUpMonsters() {
    const DataLayer& data = *DataLayer::Instance();
    const UserTeamData* team = data.UserGameData ? data.UserGameData->UserTeamData.GetCurrentTeamData() : nullptr;
    // Without a team the badge stays as it was, neither lit nor cleared.
    if (!team) return;
    // Members holds keys into PlayerMonsters. One that isn't found there is skipped and can't
    // light the badge.
    const bool can_level = std::ranges::any_of(team->Members, [&](int member) {
        const auto monster = data.PlayerMonsters.Find(member);
        return monster && monster->CanLevelNow();
    });
    SetBadge(IGNType::MonsterCanLevel, can_level);
}

void IGNotificationSystem::CheckShopSaleItems() {
    // A discount alone isn't enough: an entry with a PercentOff of 20 that isn't available in the
    // shop doesn't count. After the last sale ends, the next check clears the badge.
    const bool is_sale =
        std::ranges::any_of(ContentLayer::GetTableContents<ContentPremiumData>(), [](const auto& entry) {
            return entry.second->AvailableShop && entry.second->Available() && entry.second->PercentOff > 0;
        });
    SetBadge(IGNType::ShopSale, is_sale);
}

void IGNotificationSystem::CheckForDailyBonus() {
    if (FeatureController::IsFeatureUnlocked(Feature::Shop) && CanPlayDailyBonus())
        Notify(IGNType::DailyBonusAvailable);
}

}  // namespace game
