/*
 * Builds a page of quests from the player's records and hands the collecting of rewards to
 * QuestAchievementSystem. Refresh takes the headline out of the list, draws it as a paper with a
 * track of steps, and gives the other quests a row each. Changes in the data only set
 * has_changed_; Update turns that into a Refresh once the quests are loaded and no collected
 * reward is being shown. ShowFetched sets is_fetching_ for that time and refreshes at its end. The
 * buttons work on the copies of the quests that the rows and headline_ hold.
 */
#include "meta/quests/quest_list.h"

#include <algorithm>

#include "content/localisation/localise_count.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/lookup.h"
#include "engine/anim/motion.h"
#include "engine/base/contains.h"
#include "engine/scene/atlas.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/rearrange.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "meta/quests/achievements_menu.h"
#include "meta/quests/quest_achievement_system.h"
#include "navigation/state_manager.h"
#include "rewards/hud/presents.h"
#include "server/quests/dev_server_quests.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/tool_tip_manager.h"

using engine::Object;
using engine::Text;

namespace game {

REGISTER(QuestPanel, QuestList)

namespace {

using Quests = std::vector<Quest>;

std::string ProgressLabel(int progress, int target) {
    return Localise("LOC_PROGRESS_BAR", progress, target);
}

std::string Describe(const Quest& quest) {
    return LocaliseCount(quest.Objective->DescriptionLoc, quest.Target());
}

// The rows' part of FetchAll, the button for all rewards and the chest share this test, so what
// the button offers is also what a press collects.
bool HasRewardToCollect(const Quest& quest) {
    return quest.State() == QuestPanelState::CompleteReward;
}

}  // namespace

// ---- The row of a quest ----

void QuestPanel::SetData(Quest quest) {
    data_ = std::move(quest);
    Object& self = *GetObject();
    const QuestPanelState state = data_.State();
    const bool is_done = state == QuestPanelState::Collected, waits = state == QuestPanelState::CompleteReward;
    self.Child("ToDo")->SetActive(!is_done);
    self.Child("Done")->SetActive(is_done);
    self.Get<engine::Image>()->SetSprite(engine::FindSprite(is_done ? "ui/done_card"
                                                            : waits ? "ui/chosen_card"
                                                                    : "ui/card"));
    constexpr float kRowHeight = 168, kDoneRowHeight = 104;
    self.Get<engine::LayoutElement>()->SetPreferredHeight(is_done ? kDoneRowHeight : kRowHeight);
    const std::string words = Describe(data_);
    self.Part<Text>("Done/Name").SetContent(words);
    self.Part<Text>("ToDo/Name").SetContent(words);
    if (is_done) return;

    // While a reward waits, the bar is full whatever the count says: a target of 5 gives 5 / 5 =
    // 1. Before that, a progress of 2 gives 2 / 5 = 0.4.
    const int target = data_.Target(), progress = waits ? target : data_.Progress();
    // The sprite is found by the name of the QuestType member, so renaming a member also needs a
    // renamed sprite.
    self.Part<engine::Image>("ToDo/Disc/Sign")
        .SetSprite(engine::FindSprite("errands/" + std::string(engine::EnumName(data_.Objective->QuestType))));
    self.Part<engine::Slider>("ToDo/Way").SetValue(float(progress) / float(std::max(target, 1)));
    self.Part<Text>("ToDo/Way/Label").SetContent(ProgressLabel(progress, target));
    self.Part<engine::Image>("ToDo/Way/Track/Fill")
        .SetSprite(engine::FindSprite(waits ? "ui/bar_green" : "ui/bar_gold"));
    self.Part<Presents>("ToDo/Gifts").Show(RewardReceiver::MergeRewardsByObjectID(data_.Rewards()));
    self.Child("ToDo/Fetch")->SetActive(waits);
    // A quest in progress whose type has no screen to go to gets neither button.
    self.Child("ToDo/Go")->SetActive(!waits && GetScreenOf(data_.Objective->QuestType));
}

void QuestPanel::CollectReward() {
    QuestAchievementSystem::Instance()->FetchQuest(data_);
}

void QuestPanel::GotoQuest() {
    OpenScreenOf(data_.Objective->QuestType, data_.Objective->BattleTier);
}

// ---- The page ----

void QuestList::OnEnable() {
    // If the page was hidden while ShowFetched waited, its last lines may not have run. A flag
    // left at true would keep Update from ever refreshing.
    is_fetching_ = false;
    DataLayer& data = *DataLayer::Instance();
    data.PlayerQuests.CollectionChanged.Add(this, [this](const auto&) { has_changed_ = true; });
    data.PendingRewards.CollectionChanged.Add(this, [this](const auto&) { has_changed_ = true; });
    Refresh();
    engine::Motion::ArriveInTurn(column);
    clock_ = TimerManager::AddTimer(1, 0, this, &QuestList::ShowTime);
}

void QuestList::OnDisable() {
    TimerManager::ClearTimer(clock_);
    // The data layer can be gone before this page, for instance when the game shuts down; then
    // there is nothing to unsubscribe from.
    if (DataLayer::IsNull()) return;
    DataLayer::Instance()->PlayerQuests.CollectionChanged.RemoveAll(this);
    DataLayer::Instance()->PendingRewards.CollectionChanged.RemoveAll(this);
}

// The quests of a new day arrive in many steps, so the list is rebuilt at most once a frame. It is also rebuilt
// when another seasonal event begins, because that changes the rewards of the quests.
void QuestList::Update() {
    if (season_ != UtilityMethods::ActiveSeasonalEvent()) has_changed_ = true;
    // has_changed_ stays set while a condition fails, so a change that comes too early is only put
    // off, not lost.
    if (has_changed_ && !is_fetching_ && DataLayer::Instance()->DataLoadFinished<PlayerQuestData>()) Refresh();
}

void QuestList::Refresh() {
    // Cleared before the quests are read, so that a change reported during the rebuild leads to
    // another one in the next frame.
    has_changed_ = false;
    season_ = UtilityMethods::ActiveSeasonalEvent();
    Quests quests = Quest::OfList(Type);
    const auto headline = std::ranges::find_if(quests, &Quest::IsHeadline);
    // The headline is copied before it is erased, because erasing invalidates the iterator. From
    // here on, quests holds only those that get a row and a step.
    headline_ = headline == quests.end() ? std::nullopt : std::optional(*headline);
    if (headline != quests.end()) quests.erase(headline);

    const bool has_list = headline_ || !quests.empty();
    GetObject()->Child("Nothing")->SetActive(!has_list);
    GetObject()->Child("Paper")->SetActive(headline_.has_value());
    if (headline_) ShowHeadline(*headline_, quests);
    engine::Rearrange(column.Get(), [&] { ShowRows(quests); });
    ShowFetchAllButton(quests);
    // The order matters: ShowWeek puts its entry behind the rows just placed, and ShowTime reads
    // the week_ that ShowWeek sets.
    ShowWeek();
    ShowTime();
}

// Matches rows and quests by PID, so a quest that stays also keeps its object. With rows for 3, 5
// and 7 and quests 5, 7 and 9, row 3 is destroyed, 5 and 7 are filled again and 9 is copied from
// the template. New rows go to the end of rows_; only the sibling index gives the order on the
// screen.
void QuestList::ShowRows(const Quests& quests) {
    const auto is_of = [](unsigned pid) { return [pid](const Quest& quest) { return quest.Record->PID == pid; }; };
    // Empty references are dropped too, which lets the search below use each row without a check.
    std::erase_if(rows_, [&](const auto& old) {
        if (old && std::ranges::any_of(quests, is_of(old->Data().Record->PID))) return false;
        if (old) old->GetObject()->Destroy();
        return true;
    });
    for (int place = 0; place < int(quests.size()); ++place) {
        const Quest& quest = quests[size_t(place)];
        auto found =
            std::ranges::find_if(rows_, [&](const auto& old) { return old->Data().Record->PID == quest.Record->PID; });
        if (found == rows_.end()) found = rows_.insert(rows_.end(), engine::Copy(row, column.Get()));
        (*found)->SetData(quest);
        (*found)->GetObject()->SetSiblingIndex(place);
    }
}

void QuestList::ShowHeadline(const Quest& headline, const Quests& quests) {
    Object& paper = *GetObject()->Child("Paper");
    const std::string& writer = headline.Objective->DescriptionLoc;
    const QuestPanelState state = headline.State();
    const bool is_over = state == QuestPanelState::Collected;
    // The headline's text key also names the character's picture and, with a suffix, the line that
    // tells who writes. A new headline needs all three.
    paper.Part<engine::Image>("Face/Picture").SetSprite(engine::FindSprite("errands/" + writer));
    paper.Part<Text>("Who").SetContent(Localise(writer + "_from"));
    paper.Part<Text>("Words").SetContent(Localise(is_over ? "LOC_LISTS_ALL_DONE" : writer));

    // Steps are only added, never destroyed. When there are fewer quests, the loop below hides the
    // surplus.
    while (steps_.size() < quests.size()) {
        Object* added = engine::Copy(step, paper.Child("Track/Steps"));
        added->Part<Text>("Number").SetContent(std::to_string(steps_.size() + 1));
        steps_.emplace_back(added);
    }
    // At least 1, so that a headline without other quests doesn't divide by zero.
    const float whole = float(std::max<size_t>(quests.size(), 1));
    const float apart = paper.Part<engine::RectTransform>("Track/Steps").Size().x / whole;
    const auto is_complete = [](const Quest& quest) { return quest.Record->Complete(); };
    // Only the number of completed quests counts, not which ones: if the second and fourth are
    // complete, steps 1 and 2 are ticked.
    const auto done = size_t(std::ranges::count_if(quests, is_complete));
    for (size_t i = 0; i < steps_.size(); ++i) {
        steps_[i]->SetActive(i < quests.size());
        steps_[i]->SetLocalPosition({(float(i) + 0.5f) * apart, 0, 0});
        steps_[i]->Child("Done")->SetActive(i < done);
    }
    // Ends the bar in the middle of the last ticked step. With 5 quests on a track 500 wide, the
    // steps stand at 50, 150, 250 and so on; 3 done give 2.5 / 5 = 0.5, which is 250. With none
    // done, max holds it at 0.
    paper.Part<engine::Slider>("Track/Way").SetValue(std::max(float(done) - 0.5f, 0.0f) / whole);

    const bool waits = state == QuestPanelState::CompleteReward;
    paper.Child("Track/Chest/Light")->SetActive(waits);
    // Exactly one of Waits, Still and Gone is active, whatever the state.
    paper.Child("Track/Chest/Waits")->SetActive(waits);
    paper.Child("Track/Chest/Still")->SetActive(!waits && !is_over);
    paper.Child("Track/Chest/Gone")->SetActive(is_over);
    paper.Child("Track/Gifts")->SetActive(!is_over);
    if (!is_over) paper.Part<Presents>("Track/Gifts").Show(RewardReceiver::MergeRewardsByObjectID(headline.Rewards()));
}

// If several rewards can be collected, shows one button for all of them, with their sum. If only the chest is left, the
// button opens the chest.
void QuestList::ShowFetchAllButton(const Quests& quests) {
    std::vector<RewardData> rewards;
    for (const Quest& quest : quests)
        if (HasRewardToCollect(quest)) std::ranges::move(quest.Rewards(), std::back_inserter(rewards));
    // Counts rewards, not quests, so a single quest with two rewards is enough. With just one
    // reward the button stays away, even if the chest waits, since the row has its own button.
    const bool has_several = rewards.size() > 1,
               has_chest = rewards.empty() && headline_ && HasRewardToCollect(*headline_);
    Object& button = *GetObject()->Child("FetchAll");
    const bool was_there = button.ActiveSelf();
    button.SetActive(has_several || has_chest);
    if (!button.ActiveSelf()) return;
    if (has_chest) rewards = headline_->Rewards();
    button.Part<Text>("Label").SetContent(Localise(has_chest ? "LOC_LISTS_OPEN_CHEST" : "LOC_LISTS_FETCH_ALL"));
    button.Part<Presents>("Sum").Show(RewardReceiver::MergeRewardsByObjectID(std::move(rewards)));
    // Refresh runs often, so the button makes its entrance only when it was hidden before.
    if (!was_there) engine::Motion::Arrive(&button);
}

void QuestList::ShowWeek() {
    Object* way = column->Child("Week");
    // Without this entry week_ stays empty, and ShowTime then stops after the timer of the page.
    if (!way) return;
    way->SetSiblingIndex(int(column->Children().size()));
    const Quests week = Quest::OfList(QuestGroupType::Weekly);
    const auto headline = std::ranges::find_if(week, &Quest::IsHeadline);
    week_ = headline == week.end() ? std::nullopt : std::optional(*headline);
    way->SetActive(week_.has_value());
    if (week_) way->Part<Text>("Name").SetContent(Localise(week_->Objective->DescriptionLoc));
}

void QuestList::ShowTime() {
    const double end =
        Type == QuestGroupType::Daily ? DevServerQuests::DailyExpiryTme() : DevServerQuests::WeeklyExpiryTime();
    GetObject()->Part<Text>("Paper/Timer/Label").SetContent(UtilityMethods::TimeLeft(end - TimerManager::GetTime()));
    if (!week_) return;
    // The week can run out before its record is replaced; the time left then stays at 0 instead of
    // turning negative.
    const auto left = engine::TimeSpan::FromSeconds(std::max(0.0, week_->Record->TimeRemaining()));
    column->Part<Text>("Week/Note")
        .SetContent(Localise("LOC_LISTS_WEEK_SO_FAR", week_->Progress(), week_->Target(),
                             UtilityMethods::LocaliseTimeSpanShot(left)));
}

// ---- Buttons ----

void QuestList::FetchAll() {
    std::vector<Quest> waiting;
    for (const auto& each : rows_)
        if (HasRewardToCollect(each->Data())) waiting.push_back(each->Data());
    // The button for all rewards also serves the chest, so a press with no waiting row goes there.
    if (waiting.empty()) return OpenChest();
    QuestAchievementSystem::Instance()->FetchAllQuests(Type, waiting);
}

// Has three outcomes: a waiting reward is collected, a chest still in progress gets a tip, and a
// collected one does nothing.
void QuestList::OpenChest() {
    if (!headline_) return;
    if (HasRewardToCollect(*headline_)) return QuestAchievementSystem::Instance()->FetchQuest(*headline_);
    if (headline_->State() == QuestPanelState::InProgress)
        ToolTipManager::Instance()->Show("LOC_LISTS_CHEST",
                                         GetObject()->Child("Paper/Track/Chest")->Get<engine::Button>());
}

void QuestList::GoToWeek() {
    GetObject()->GetInParents<AchievementsMenu>()->Choose(AchievementsCurrentPage::PageWeeklyQuests);
}

// The list is taken by value because the coroutine outlives the call. The rows must still hold the
// quests as they were before collecting, since the rewards are read from them; is_fetching_ keeps
// Update from rebuilding them meanwhile.
engine::Routine QuestList::ShowFetched(std::vector<unsigned> quests) {
    is_fetching_ = true;
    std::vector<RewardData> rewards;
    engine::Ref<engine::Object> from;
    for (const auto& each : rows_)
        if (each && engine::Contains(quests, *each->Data().Record->PID)) {
            // With several quests the last matching row wins, so all particles start from one
            // button.
            from = each->GetObject()->Child("ToDo/Fetch");
            std::ranges::move(each->Data().Rewards(), std::back_inserter(rewards));
        }
    ShopUserInterface& gains = *ShopUserInterface::Instance();
    // Started on ShopUserInterface, so the particles don't depend on this page staying open.
    gains.Start(gains.ShowCurrencyParticles(std::move(rewards), from));
    GetObject()->Child("FetchAll")->SetActive(false);
    constexpr float kUntilTheyLeave = 0.5f;
    // If no row matched, as when only the chest was opened, there is nothing to wait for and the
    // page refreshes at once.
    if (from) co_await engine::Seconds(kUntilTheyLeave);
    is_fetching_ = false;
    Refresh();
}

}  // namespace game
