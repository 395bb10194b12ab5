#pragma once
// In the news: the way to the lists.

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
