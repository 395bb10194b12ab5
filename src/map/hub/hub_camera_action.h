#pragma once
// "<hub_cam=Hatchery>" in a conversation: the camera of the town moves to that building, then the conversation
// continues.

#include "map/hub/building_type.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

class HubCameraAction final : public StatementActionBase {
public:
    HubCameraAction(StatementBase* statement, std::string_view type);
    engine::Routine PerformAction() override;

    const BuildingType Type;
};

}  // namespace game
