/*
 * Fills a creature's tile and leads from it to the screen where the creature grows, or to its
 * details while that screen is locked. Populate stores the creature that Enhance uses later.
 */
#include "battle/select/team_option.h"

#include "data/rules/feature_controller.h"
#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/state_manager.h"
#include "ui/monster_tile.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TeamOption)

void TeamOption::Populate(std::shared_ptr<MonsterData> monster, int index) {
    GetObject()->SetActive(monster != nullptr);
    // A hidden tile keeps its former Monster, as only a creature that isn't null replaces it.
    if (!monster) return;
    Monster = std::move(monster);
    if (auto* tile = Get<MonsterTile>()) {
        tile->Show(*Monster);
        tile->SetNew(false);
    }
    SetLevel(Monster->Level);
    if (Leader) Leader->SetActive(index == 0);
    // With an index of -1, the tile shows neither the leader's mark nor the hint that the creature
    // can grow.
    const bool is_players = index >= 0;
    if (EnhanceNotify) EnhanceNotify->SetActive(is_players && Monster->CanGrowNow());
}

void TeamOption::SetLevel(int level) {
    GetObject()->Part<engine::Text>("Level").SetContent(engine::ToText(level));
}

void TeamOption::Enhance() {
    if (!Monster) return;
    if (!FeatureController::IsPlaceOpen(State::Enhance()))  // instead, show the creature's details
        return GlobalMonsterInfo::Panel()->Show(Monster, MonsterInfoPanel::InfoState::MonsterCollection,
                                                InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
    // The target is set before the state changes, so that it is known when the screen opens.
    EnhanceSystem::Instance()->SetTargetMonster(Monster, true);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    StateManager::ChangeState<State::Enhance>();
}

}  // namespace game
