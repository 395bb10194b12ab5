/*
 * Runs a screen with three tabs and counts the rewards behind their badges. Choose turns a page
 * into a tab index, the tabs call ShowPage, and ShowPage activates the page and fills the
 * achievements. The rows mirror QuestAchievementSystem::ActiveAchievements by index, so that list
 * and the rows must be rebuilt together, as ShowAchievements does. Claims for achievements go out
 * through the same system, which calls ShowAchievementsFetched when the rewards have arrived. The
 * static counters read the stored data and work without the screen.
 */
#include "meta/quests/achievements_menu.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/tables/nodes_data_table.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/feature_controller.h"
#include "engine/base/contains.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "meta/quests/achievement_panel.h"
#include "meta/quests/quest_achievement_system.h"
#include "meta/quests/quest_list.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_system.h"
#include "rewards/hud/presents.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/tool_tip_manager.h"

using engine::Text;

namespace game {

REGISTER(AchievementsMenu)

namespace {

using enum AchievementsCurrentPage;
// Choose and ShowPage both translate through this array, so an index here must mean the same tab
// in the template.
constexpr AchievementsCurrentPage kPages[] = {PageDailyQuests, PageWeeklyQuests, PageAchievements};  // in tab order

bool HasRewardToCollect(const PlayerAchievementData& achievement) {
    return achievement.Complete() && !achievement.RewardsCollected;
}

int CountWaiting(QuestGroupType type) {
    // OfList drops expired quests, so a reward that ran out no longer adds to a badge.
    return int(std::ranges::count(Quest::OfList(type), QuestPanelState::CompleteReward, &Quest::State));
}

void UpdateBadge(IGNType badge, int count) {
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    // Clearing first removes the old count, and with a count of 0 the badge stays off.
    badges.Clear(badge);
    if (count > 0) badges.Notify(badge, {}, {}, {0, 0, 0, 0}, count);
}

}  // namespace

// ---- Rewards that can be collected ----

int AchievementsMenu::GetDailyNotifyCount() {
    return CountWaiting(QuestGroupType::Daily);
}
int AchievementsMenu::GetWeeklyNotifyCount() {
    return CountWaiting(QuestGroupType::Weekly);
}
int AchievementsMenu::GetAchievementNotifyCount() {
    return int(std::ranges::count_if(DataLayer::Instance()->PlayerAchievements.List(),
                                     [](const auto& achievement) { return HasRewardToCollect(*achievement); }));
}
int AchievementsMenu::GetAchievementAndQuestNotifyCount() {
    return GetDailyNotifyCount() + GetWeeklyNotifyCount() + GetAchievementNotifyCount();
}

void AchievementsMenu::HandleNotifies() {
    UpdateBadge(IGNType::QuestDailyTab, GetDailyNotifyCount());
    UpdateBadge(IGNType::QuestWeeklyTab, GetWeeklyNotifyCount());
    UpdateBadge(IGNType::AchievementTab, GetAchievementNotifyCount());
    UpdateBadge(IGNType::AchievementUnlocked, GetAchievementAndQuestNotifyCount());
}

// ---- Pages ----

void AchievementsMenu::OnListenerAwake() {
    // The index is looked up at the moment of the tap. It hits the right achievement as long as
    // ActiveAchievements hasn't been rebuilt since the rows were filled.
    list->WhenTapped("Fetch", [](int index) {
        QuestAchievementSystem& system = *QuestAchievementSystem::Instance();
        system.FetchAchievements({system.ActiveAchievements[size_t(index)]->PID});
    });
}

void AchievementsMenu::EnterState() {
    // The object has to be active first, because RefreshUI skips pages that aren't active in the
    // hierarchy.
    GetObject()->SetActive(true);
    RefreshUI();
    HandleNotifies();
    const IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    // Needs the badges that HandleNotifies has just set. Achievements win over weekly quests, and
    // those over daily ones. With no badge, CurrentPage stays as it was left or as LoadStateData
    // set it.
    if (badges.IsNotificationActive(IGNType::AchievementTab))
        CurrentPage = PageAchievements;
    else if (badges.IsNotificationActive(IGNType::QuestWeeklyTab))
        CurrentPage = PageWeeklyQuests;
    else if (badges.IsNotificationActive(IGNType::QuestDailyTab))
        CurrentPage = PageDailyQuests;
    Choose(CurrentPage);
}

void AchievementsMenu::OnExitState() {
    for (const IGNType tab : {IGNType::AchievementTab, IGNType::QuestDailyTab, IGNType::QuestWeeklyTab})
        IGNotificationSystem::Instance()->Clear(tab);
    GetObject()->SetActive(false);
}

void AchievementsMenu::Choose(AchievementsCurrentPage page) {
    const auto found = std::ranges::find(kPages, page);
    // PageInvalid and PageFinished have no tab, so choosing them changes nothing.
    if (found != std::end(kPages)) tabs->Choose(int(found - kPages));
}

void AchievementsMenu::ShowPage(int tab) {
    if (tab < 0) return;
    const AchievementsCurrentPage page = kPages[tab];
    if (page != PageAchievements && !FeatureController::IsFeatureUnlocked(Feature::Quests)) {
        const std::string battle = engine::ToText(NodesDataTable::GetNodeDisplayID(Global::CConfig->QuestUnlockNode));
        // While the screen opens, the player hasn't tapped this tab, so there is nothing to explain.
        if (!StateManager::IsChangingState())
            ToolTipManager::Instance()->Show(Localise("LOC_OBJECTIVES_LOCKED", battle), tabs->On(), {}, false);
        // Goes through the tabs again, so that the chosen tab matches the page. This can't go
        // round in circles, because the achievements page passes the check above. CurrentPage
        // hasn't changed yet.
        return Choose(PageAchievements);
    }
    CurrentPage = page;
    day->GetObject()->SetActive(page == PageDailyQuests);
    week->GetObject()->SetActive(page == PageWeeklyQuests);
    deeds->SetActive(page == PageAchievements);
    if (page == PageAchievements) ShowAchievements();
}

QuestList* AchievementsMenu::OpenList() const {
    // The result is null when neither quest page is visible, for instance on the achievements
    // page.
    for (QuestList* page : {day.Get(), week.Get()})
        if (page->GetObject()->ActiveInHierarchy()) return page;
    return nullptr;
}

void AchievementsMenu::RefreshUI() {
    if (QuestList* page = OpenList()) page->Refresh();
    if (deeds->ActiveInHierarchy()) ShowAchievements();
}

// ---- Achievements ----

void AchievementsMenu::ShowAchievements() {
    QuestAchievementSystem& system = *QuestAchievementSystem::Instance();
    system.RefreshAchievementsList();
    list->Show(int(system.ActiveAchievements.size()), [&system](engine::Object& row, int index) {
        row.Get<AchievementPanel>()->Show(*system.ActiveAchievements[size_t(index)]);
    });

    const auto& own = DataLayer::Instance()->PlayerAchievements.List();
    // Complete() is also true for collected ones. Each step is a row of its own, so a chain of
    // five steps with two completed adds 2 to the first number and 5 to the second.
    const auto reached = int(std::ranges::count_if(own, [](const auto& record) { return record->Complete(); }));
    const auto all = int(ContentLayer::GetTableContents<ContentAchievementData>().Size());
    deeds->Part<Text>("All/Label").SetContent(Localise("LOC_LISTS_STEPS", reached, all));
    deeds->Part<engine::Slider>("All/Bar").SetValue(float(reached) / float(std::max(all, 1)));

    std::vector<RewardData> rewards;
    int waiting = 0;
    for (const ContentAchievementData* achievement : system.ActiveAchievements)
        if (achievement->CurrentState() == AchievementState::CompleteReward) {
            std::ranges::move(achievement->_Rewards(), std::back_inserter(rewards));
            ++waiting;
        }
    engine::Object& button = *deeds->Child("FetchAll");
    // A single waiting reward has its own button in the row, so the common one appears from two
    // upwards.
    button.SetActive(waiting > 1);
    constexpr float kButton = 184;  // space for the button; the list ends above it
    deeds->Part<engine::RectTransform>("List").SetOffsetMin({0, waiting > 1 ? kButton : 0});
    if (waiting > 1) button.Part<Presents>("Sum").Show(RewardReceiver::MergeRewardsByObjectID(std::move(rewards)));
}

void AchievementsMenu::ClaimAll() {
    std::vector<unsigned> waiting;
    // Reads the stored records instead of the rows on the screen. If none is waiting,
    // FetchAchievements ignores the empty list.
    for (const auto& [pid, achievement] : DataLayer::Instance()->PlayerAchievements)
        if (HasRewardToCollect(*achievement)) waiting.push_back(pid);
    QuestAchievementSystem::Instance()->FetchAchievements(std::move(waiting));
}

// ---- Collected rewards ----

void AchievementsMenu::ShowQuestsFetched(std::vector<unsigned> quests) {
    // Without a visible quest page there is nothing to animate. Take has already applied the
    // rewards by then.
    if (QuestList* page = OpenList()) page->Start(page->ShowFetched(std::move(quests)));
}

// Coins and gems fly from their row; those of several rows fly from the button that collects them all.
void AchievementsMenu::ShowAchievementsFetched(const std::vector<unsigned>& achievements) {
    if (!deeds->ActiveInHierarchy()) return;
    // This must still be the list that the rows were filled from. The collected flags have changed
    // by now, but the rebuild waits for ShowNextSteps, so index i still finds the right row.
    const auto& shown = QuestAchievementSystem::Instance()->ActiveAchievements;
    std::vector<RewardData> rewards;
    const engine::Object* from = nullptr;
    for (size_t i = 0; i < shown.size(); ++i) {
        if (!engine::Contains(achievements, shown[i]->PID)) continue;
        from = list->RowAt(int(i));
        std::ranges::move(shown[i]->_Rewards(), std::back_inserter(rewards));
    }
    ShopUserInterface& gains = *ShopUserInterface::Instance();
    // If no collected achievement is in the list, from is null and the common button is the
    // origin. With several, from holds the last match and isn't used.
    const bool is_single = achievements.size() == 1 && from;
    gains.Start(gains.ShowCurrencyParticles(rewards, is_single ? from->Child("Fetch") : deeds->Child("FetchAll")));
    Start(ShowNextSteps());
}

engine::Routine AchievementsMenu::ShowNextSteps() {
    constexpr float kUntilTheyLeave = 0.5f;
    co_await engine::Seconds(kUntilTheyLeave);
    // The player may have changed the page or left during the wait. The rebuild moves the
    // collected steps behind the others.
    if (deeds->ActiveInHierarchy()) ShowAchievements();
}

}  // namespace game
