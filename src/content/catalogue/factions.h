#pragma once
// The two houses that players join. They compete for a month at a time: that is a season.

#include <memory>

#include "content/catalogue/content_data_object.h"
#include "engine/base/date.h"

namespace game {

class RollTableBase;

class ContentFactionData : public ContentDataObject {
public:
    static constexpr unsigned FactionAPID = 3659754258, FactionBPID = 1126841000;

    std::string Leader, InterfaceDescription;
    unsigned OpposingFaction = 0;  // PID of the other house

    // Seasons are named by year and month: "2021March".
    static std::string GetCurrentSeasonID();
    static std::string GetNextSeasonID();
    static std::string GetPreviousSeasonID();
    static engine::DateTime GetSeasonStartTime(const std::string& seasonID);
    static double GetSeasonTimeRemaining();                                                     // seconds
    static std::shared_ptr<RollTableBase> SeasonReward(const std::string& seasonID, bool won);  // null if there is none
    static std::shared_ptr<RollTableBase> CurrentSeasonWinnersReward() {
        return SeasonReward(GetCurrentSeasonID(), true);
    }

    DESCRIBE(ContentFactionData, base(ContentDataObject), fields(Leader, InterfaceDescription, OpposingFaction))
};

}  // namespace game
