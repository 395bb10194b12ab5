#pragma once
// Which panels the news show, and when: a group for each area of that screen.

#include <string>
#include <vector>

#include "content/util/avaliabilty_range.h"

namespace game {

struct LandingPanelCfg {
    std::string Prefab;       // names the template and its bundle
    std::string TargetPanel;  // a panel that is there anyway; "Container" for one that only groups others
    std::string Command;      // "Add" or "Remove" for that one
    int Priority = 0;         // lower ones come first
    game::AvaliabiltyRange AvaliabiltyRange;
    std::vector<LandingPanelCfg> AdditionalPanels;

    DESCRIBE(LandingPanelCfg, fields(Prefab, TargetPanel, Command, Priority, AvaliabiltyRange, AdditionalPanels))
};

// The first four are those of the carousel; 0 keeps its own.
struct LandingPanelGroup {
    double CarouselInterval = 0;  // seconds
    float SpeedThreshold = 0, LerpDuration = 0, ScrollTolerance = 0;
    std::vector<LandingPanelCfg> Panels;

    DESCRIBE(LandingPanelGroup, fields(CarouselInterval, SpeedThreshold, LerpDuration, ScrollTolerance, Panels))
};

}  // namespace game
