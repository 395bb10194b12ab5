#include "screens.h"

#include <cstdio>
#include <regex>

#include "content/types/states.h"
#include "data/rules/feature_controller.h"
#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"

using game::StateManager;
namespace State = game::State;

namespace trial {
namespace {

const State::Type kScreens[] = {
    State::Shop(),       State::DailyLogin(), State::LoginCalendar(),    State::SeasonalEvent(),
    State::Incubation(), State::TrophyRoad(), State::BoosterCollection()};

// Returns whether a text may be different after a restart, because minutes have passed: "2h 14m", or in German
// "2h 14min". The price for hatching an egg at once, on the button "Knock", also depends on the time that is left.
bool MayChange(const std::string& place, const std::string& words) {
    static const std::regex time(R"(\d\W*(d|h|m|s|min|T)\b)");
    return words.empty() || engine::Contains(place, "/Knock/") || std::regex_search(words, time);
}

}  // namespace

Words ReadScreens(const std::function<void(State::Type)>& go) {
    Words all;
    for (const State::Type screen : kScreens) {
        if (!game::FeatureController::IsPlaceOpen(screen)) continue;
        go(screen);
        const game::StateRootComponent* root = StateManager::Instance()->GetRoot(screen);
        if (!root) continue;
        for (const engine::Text* text : root->GetObject()->GetAllInChildren<engine::Text>()) {
            std::string place = text->GetObject()->Path();
            if (MayChange(place, text->Content())) continue;
            while (all.contains(place)) place += '\'';
            all[place] = text->Content();
        }
    }
    return all;
}

bool AreSame(const Words& before, const Words& after) {
    for (const auto& [place, words] : before) {
        const auto now = after.find(place);
        if (now == after.end() || now->second != words)
            std::printf("%s: \"%s\", and after a restart %s\n", place.c_str(), words.c_str(),
                        now == after.end() ? "nothing" : ('"' + now->second + '"').c_str());
    }
    for (const auto& [place, words] : after)
        if (!before.contains(place)) std::printf("%s: only after a restart \"%s\"\n", place.c_str(), words.c_str());
    return before == after;
}

}  // namespace trial
