#pragma once
// The panel of the news that leads to the quests and achievements.

#include "frame/landing/landing_view_panel.h"

namespace game {

class QuestsPanel final : public LandingViewPanel {
public:
    void Initialise() override;
    bool IsSelfValid() const override;

    DESCRIBE(QuestsPanel, base(LandingViewPanel))

private:
    engine::Routine AwaitLists();
};

}  // namespace game
