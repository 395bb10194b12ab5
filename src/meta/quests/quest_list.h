#pragma once
// The page with the quests of the day, and the one with those of the week: the character who has written the list, its
// overall progress, and a row for each quest. The template is "errands/list".

#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "meta/quests/quest.h"
#include "online/clock/timer_manager.h"

namespace game {

// The row of a quest, with a button that collects the reward or leads to where the quest is done.
class QuestPanel final : public engine::Component {
public:
    void SetData(Quest quest);
    const Quest& Data() const { return data_; }

    void CollectReward();
    void GotoQuest();

    DESCRIBE(QuestPanel, base(engine::Component), method(CollectReward, GotoQuest))

private:
    Quest data_;
};

class QuestList final : public engine::Component {
public:
    void Refresh();
    // Shows that the rewards of these quests have been collected, and then sorts the rows again.
    engine::Routine ShowFetched(std::vector<unsigned> quests);

    void FetchAll();   // collects the rewards of all rows; if there are none, calls OpenChest()
    void OpenChest();  // collects the headline's reward, or explains the chest if it can't be opened yet
    void GoToWeek();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    DESCRIBE(QuestList, base(engine::Component), fields(Type, row, column, step), method(FetchAll, OpenChest, GoToWeek))

private:
    void ShowRows(const std::vector<Quest>& quests);
    void ShowHeadline(const Quest& headline, const std::vector<Quest>& quests);
    void ShowFetchAllButton(const std::vector<Quest>& quests);
    void ShowWeek();
    void ShowTime();

    QuestGroupType Type = QuestGroupType::Daily;
    engine::Ref<QuestPanel> row;
    engine::Ref<engine::Object> column, step;

    std::vector<engine::Ref<QuestPanel>> rows_;
    std::vector<engine::Ref<engine::Object>> steps_;
    std::optional<Quest> headline_, week_;  // week_: the headline of the week, on the page of the day
    bool has_changed_ = false, is_fetching_ = false;
    unsigned season_ = 0;  // PID of the seasonal event when the list was last filled; a new event changes the rewards
    TimerManager::TimerHandle clock_;
};

}  // namespace game
