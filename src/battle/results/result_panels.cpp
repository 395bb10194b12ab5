/*
 * Fills panels with creatures and their experience, in two independent ways. The panel for one
 * creature hands its levels and gain to a FillBar, which does the filling. The team's panels
 * instead remember a level in InitialisePanel, and IncreaseXPBar later compares it with the
 * collection, so they have to be initialised before the levels rise there.
 */
#include "battle/results/result_panels.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/player_levels.h"
#include "engine/anim/motion.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"

namespace game {

REGISTER(BattleResultPlayerMonsterPanel)
REGISTER(BattleResultTimeline)
REGISTER(MonsterExpPanel)
REGISTER(ExperienceScreen)

// ---- One creature ----

void BattleResultPlayerMonsterPanel::Initialise(const MonsterData& monsterData, int xpReward) {
    const std::vector<float> levels = UtilityMethods::GetMonsterXPLevelsForXPAddition(monsterData, xpReward);
    SetWords(MonsterName, monsterData.BaseData->InterfaceName);
    if (Rarity) Rarity->Setup(int(monsterData.BaseData->Rarity));
    if (Element) Element->SetSprite(MonsterFactory::Instance()->GetMonsterElementIcon(monsterData.Element));
    if (Picture)
        Picture->SetSprite(MonsterFactory::Instance()->GetMonsterSprite(*monsterData.BaseData, monsterData.Grade));
    // Each entry after the first is a level gained: {100, 120, 150} raises a creature of level 7
    // to 9. So monsterData must still hold the old level. The cast to int keeps an empty list from
    // wrapping around before max turns it into 0.
    const int gained = std::max(int(levels.size()) - 1, 0);
    const std::string words = LocaliseOr("LV_MEMBER_PANEL");
    SetWords(Level, words.empty() ? "" : StringUtil::BuildStringFormat(words, monsterData.Level + gained));
    if (!XPBar) return;
    XPBar->Initialise(0, levels, float(xpReward));
    SetWords(XPBar->XPText, Localise("RESULTS_TOTAL_XP", xpReward));
}

void BattleResultPlayerMonsterPanel::SetStanding(bool standing) {
    if (!Picture) return;
    Picture->SetColor(standing ? engine::Color() : engine::Color(0.55f, 0.5f, 0.75f));
    Picture->GetObject()->SetLocalScale(standing ? engine::Vec3(1, 1, 1) : engine::Vec3(1.06f, 0.8f, 1));
}

// ---- A bar with a timeline of its own ----

void BattleResultTimeline::SetPlayerXPToAdd(float cxp, std::vector<float> rxpValues, float xp) {
    if (PlayerFillBar) PlayerFillBar->Initialise(cxp, std::move(rxpValues), xp);
}

void BattleResultTimeline::OnStart() {
    if (Director) Director->Stop();
    // Set while the timeline is stopped, because the bar derives its times when a run begins. From
    // 0, 750 of 1000 fills three quarters of the bar, in three quarters of the clip.
    SetPlayerXPToAdd(0, {1000}, 750);
    if (Director) Director->Play();
}

// ---- The team with its levels ----

void MonsterExpPanel::InitialisePanel(const MonsterData* data) {
    if (!data) return;
    if (monsterType) monsterType->SetSprite(MonsterFactory::Instance()->GetMonsterElementIcon(data->Element));
    if (monsterImage)
        monsterImage->SetSprite(MonsterFactory::Instance()->GetMonsterSprite(*data->BaseData, data->Grade));
    SetWords(monsterName, data->BaseData->InterfaceName);
    SetWords(monsterLevel, engine::ToText(*data->Level));
    SetShown(levelUpText, false);
    for (const auto& line : {monsterExpName, monsterExpLevel})
        if (line) line->GetObject()->SetActive(false);
    // The id is kept instead of the pointer, so that IncreaseXPBar looks up the creature's data
    // afresh.
    InitialLevel = data->Level;
    MonsterDataUID = data->MUID;
}

engine::Routine MonsterExpPanel::IncreaseXPBar() {
    const auto monster = MonsterCollection::Instance()->GetMonsterData(MonsterDataUID);
    if (!monster || !monsterExpBar) co_return;
    // From level 4 to 6, the bar fills twice, the text goes to 5 and 6, and the bar ends empty.
    // InitialLevel rises along, so another call plays only levels not shown yet. FullBarFillTime
    // has to be above 0 for the loop to end.
    for (int levels = monster->Level - InitialLevel; levels > 0;) {
        if (monsterExpBar->FillAmount() < 1) {
            monsterExpBar->SetFillAmount(monsterExpBar->FillAmount() + FullBarFillTime * engine::Clock::Delta());
            co_await engine::EndOfFrame();
            continue;
        }
        monsterExpBar->SetFillAmount(0);
        SetWords(monsterLevel, engine::ToText(++InitialLevel));
        if (LevelUpAnimator) LevelUpAnimator->Trigger("play");
        --levels;
    }
}

void ExperienceScreen::Initialise(int XP) {
    const auto* team = UtilityMethods::User()->UserTeamData.GetCurrentTeamData();
    size_t place = 0;
    for (const auto& panel : {monster1, monster2, monster3}) {
        const int member = team && place < team->Members.size() ? team->Members[place] : -1;
        // Counted before the check for a missing panel, so that the others keep their own places
        // in the team. A member of -1 is an empty place, and hides its panel.
        ++place;
        if (!panel) continue;
        panel->GetObject()->SetActive(member != -1);
        if (member != -1) panel->InitialisePanel(MonsterCollection::Instance()->GetMonsterData(member).get());
    }
    SetShown(monsterFriend, false);
    SetWords(totalExpValue, WriteCount(XP));
}

engine::Routine ExperienceScreen::IncreaseXPBars() {
    co_await engine::Seconds(XPAwardAnimationWait);
    // Each routine is awaited before the next begins, so the bars fill one after another. Panels
    // hidden for empty places are passed over.
    for (const engine::Ref<MonsterExpPanel> panel : {monster1, monster2, monster3})
        if (panel && panel->GetObject()->ActiveInHierarchy()) co_await panel->IncreaseXPBar();
}

}  // namespace game
