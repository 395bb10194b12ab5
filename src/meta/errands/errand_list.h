#pragma once
// A list of errands, as a page of the screen: who has written it, how far it is, and a row for each errand. There is
// one for today and one for the week. The template is "errands/list".

#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "meta/errands/errand.h"
#include "online/clock/timer_manager.h"

namespace game {

// A row. What can be done about its errand depends on how far that is.
class QuestPanel final : public engine::Component {
public:
    void SetData(Errand errand);
    const Errand& Data() const { return data_; }
    void LetGo();  // what it has brought flies home

    void CollectReward();
    void GotoQuest();

    DESCRIBE(QuestPanel, base(engine::Component), method(CollectReward, GotoQuest))

private:
    Errand data_;
};

class ErrandList final : public engine::Component {
public:
    void Refresh();
    // These are the player's now: their rows show it, and then find their new places.
    engine::Routine ShowFetched(std::vector<unsigned> errands);

    void FetchAll();   // at once; the headline's chest when nothing else waits
    void OpenChest();  // of the headline
    void GoToWeek();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    DESCRIBE(ErrandList, base(engine::Component), fields(Type, row, column, step),
             method(FetchAll, OpenChest, GoToWeek))

private:
    void ShowRows(const std::vector<Errand>& errands);
    void ShowHeadline(const Errand& headline, const std::vector<Errand>& errands);
    void ShowWhatWaits(const std::vector<Errand>& errands);
    void ShowWeek();
    void ShowTime();

    QuestGroupType Type = QuestGroupType::Daily;
    engine::Ref<QuestPanel> row;
    engine::Ref<engine::Object> column, step;

    std::vector<engine::Ref<QuestPanel>> rows_;
    std::vector<engine::Ref<engine::Object>> steps_;
    std::optional<Errand> headline_;
    bool has_changed_ = false, is_fetching_ = false;
    unsigned guest_ = 0;  // of the season: errands bring his invitations
    TimerManager::TimerHandle clock_;
};

}  // namespace game
