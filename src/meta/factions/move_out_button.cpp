// A button on the details of a creature: the creature moves into the player's house, without the screen of the houses.
// The visible part of the button is its child "MoveOut".

#include "data/layer/data_layer.h"
#include "data/rules/feature_controller.h"
#include "engine/ui/button.h"
#include "meta/factions/conversion_system.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/state_manager.h"
#include "ui/popups/information_pop_up.h"

namespace game {

class MoveOutButton final : public engine::Component {
public:
    void OnEnable() override {
        const MonsterInfoPanel* details = GetObject()->GetInParents<MonsterInfoPanel>();
        const bool is_owned = details && details->MonsterData &&
                              details->CurrentState == InfoState::MonsterCollection &&
                              DataLayer::Instance()->PlayerMonsters.Find(details->MonsterData->MUID);
        GetObject()->Child("MoveOut")->SetActive(is_owned && StateManager::IsState<State::MonsterCollection>() &&
                                                 FeatureController::IsFeatureUnlocked(Feature::Faction) &&
                                                 FeatureController::IsPlaceOpen(State::Conversion()));
    }

    void Ask() {
        MonsterInfoPanel& details = *GetObject()->GetInParents<MonsterInfoPanel>();
        const std::shared_ptr<MonsterData> monster = details.MonsterData;
        if (const char* reason = ConversionSystem::WhyNot(*monster))
            return InformationPopUp::ShowInfoPopUp("LOC_DONATE_LOCKED_HEADER", reason, InformationType::Negative);
        details.Hide();
        ConversionSystem::AskToDonate({monster});
    }

    DESCRIBE(MoveOutButton, base(engine::Component), method(Ask))

private:
    using InfoState = MonsterInfoPanel::InfoState;
};
REGISTER(MoveOutButton)

}  // namespace game
