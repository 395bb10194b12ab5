#pragma once
// The screen with the quests of the day, those of the week, and the achievements. Its template is "errands/lists".
// QuestAchievementSystem opens the screen and collects the rewards.

#include "engine/ui/long_list.h"
#include "engine/ui/toggle.h"
#include "navigation/state_components.h"

namespace game {

class QuestList;

DESCRIBED_ENUM(AchievementsCurrentPage, PageInvalid, PageAchievements, PageFinished, PageDailyQuests, PageWeeklyQuests)

class AchievementsMenu final : public StateContentComponent<> {
public:
    // ---- How many quests and achievements have rewards to collect, for the badges. Needs no open screen ----
    static int GetDailyNotifyCount();
    static int GetWeeklyNotifyCount();
    static int GetAchievementNotifyCount();
    static int GetAchievementAndQuestNotifyCount();
    static void HandleNotifies();  // updates the badges

    AchievementsCurrentPage CurrentPage = AchievementsCurrentPage::PageDailyQuests;
    void Choose(AchievementsCurrentPage page);  // as if its tab was tapped
    void RefreshUI();

    void EnterState();  // opens a page with rewards to collect, if there is one
    void OnExitState();

    void ShowQuestsFetched(std::vector<unsigned> quests);
    void ShowAchievementsFetched(const std::vector<unsigned>& achievements);

    void ShowPage(int tab);  // called by the tabs
    void ClaimAll();         // collects the rewards of all achievements

    DESCRIBE(AchievementsMenu, base(engine::Component), base(StateCameras), fields(tabs, day, week, deeds, list),
             method(ShowPage, ClaimAll))

private:
    void OnListenerAwake() override;
    void ShowAchievements();
    engine::Routine ShowNextSteps();
    QuestList* OpenList() const;

    engine::Ref<engine::ToggleGroup> tabs;
    engine::Ref<QuestList> day, week;
    engine::Ref<engine::Object> deeds;
    engine::Ref<engine::LongList> list;
};

}  // namespace game
