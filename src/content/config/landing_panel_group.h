#pragma once
// Panels that are added to the news, and changes to its default panels. Each area of the news has a group.

#include <string>
#include <vector>

#include "content/util/avaliabilty_range.h"

namespace game {

struct LandingPanelCfg {
    std::string Prefab;       // name of the template, and of its bundle
    std::string TargetPanel;  // PanelID of a default panel to change; "Container": none, only adds AdditionalPanels
    std::string Command;      // "Add" or "Remove" TargetPanel
    int Priority = 0;         // lower values come first
    game::AvaliabiltyRange AvaliabiltyRange;
    std::vector<LandingPanelCfg> AdditionalPanels;

    DESCRIBE(LandingPanelCfg, fields(Prefab, TargetPanel, Command, Priority, AvaliabiltyRange, AdditionalPanels))
};

// The first four fields are for the carousel; with 0 it keeps its own value.
struct LandingPanelGroup {
    double CarouselInterval = 0;  // seconds
    float SpeedThreshold = 0, LerpDuration = 0, ScrollTolerance = 0;
    std::vector<LandingPanelCfg> Panels;

    DESCRIBE(LandingPanelGroup, fields(CarouselInterval, SpeedThreshold, LerpDuration, ScrollTolerance, Panels))
};

}  // namespace game
