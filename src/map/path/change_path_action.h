#pragma once
// "<change_path=2>" in a conversation: the camera of the map switches to that path.

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

class ChangePathAction final : public StatementActionBase {
public:
    ChangePathAction(StatementBase* statement, std::string_view targetPath);
    engine::Routine PerformAction() override;

    const int tp;  // index of the path; -1: none
};

}  // namespace game
