#pragma once
// The screen of the lists: what there is to do today and this week, and what counts for good. The template is
// "errands/lists"; the QuestAchievementSystem opens it and fetches what has been earned.

#include "engine/ui/long_list.h"
#include "engine/ui/toggle.h"
#include "navigation/state_components.h"

namespace game {

class ErrandList;

DESCRIBED_ENUM(AchievementsCurrentPage, PageInvalid, PageAchievements, PageFinished, PageDailyQuests, PageWeeklyQuests)

class AchievementsMenu final : public StateContentComponent<> {
public:
    // ---- How much waits to be fetched: for badges, whether the screen is there or not ----
    static int GetDailyNotifyCount();
    static int GetWeeklyNotifyCount();
    static int GetAchievementNotifyCount();
    static int GetAchievementAndQuestNotifyCount();
    static void HandleNotifies();  // lights the badges, or puts them out

    AchievementsCurrentPage CurrentPage = AchievementsCurrentPage::PageDailyQuests;
    void Choose(AchievementsCurrentPage page);  // as if its tab was tapped
    void RefreshUI();

    void EnterState(bool for_errands);  // where something waits; for errands never on the page of achievements
    void OnExitState();

    void ShowErrandsFetched(std::vector<unsigned> errands);
    void ShowAchievementsFetched(const std::vector<unsigned>& achievements);

    void ShowPage(int tab);  // called by the tabs
    void ClaimAll();         // all achievements that wait

    DESCRIBE(AchievementsMenu, base(engine::Component), base(StateCameras), fields(tabs, day, week, deeds, list),
             method(ShowPage, ClaimAll))

private:
    void OnListenerAwake() override;
    void ShowAchievements();
    engine::Routine ShowNextSteps();
    ErrandList* OpenList() const;

    engine::Ref<engine::ToggleGroup> tabs;
    engine::Ref<ErrandList> day, week;
    engine::Ref<engine::Object> deeds;
    engine::Ref<engine::LongList> list;
};

}  // namespace game
