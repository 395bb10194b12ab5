#include "content/catalogue/content_table.h"

#include <algorithm>

#include "data/layer/data_layer.h"
#include "engine/base/log.h"

namespace game {
namespace {

void ReportRecord(const ContentDataObject& record, std::string_view problem) {
    engine::Log(engine::LogLevel::Error, "Content",
                std::string(engine::TypeOfObject(record).Name()) + " " + std::to_string(record.PID) + ": " +
                    std::string(problem));
}

}  // namespace

void ContentTableBase::Keep(std::unique_ptr<ContentDataObject> record) {
    records_.push_back(std::move(record));
}

void ContentTableBase::File(std::unique_ptr<ContentDataObject> record) {
    try {
        record->PreProcess();
    } catch (const std::exception& error) {
        ReportRecord(*record, error.what());
    }
    if (!record->CohortName.empty()) {
        ContentCohortWrapper& variants = CohortData[record->PID];
        if (variants.Overrides.empty()) variants.CohortName = record->CohortName;
        variants.Overrides.push_back(record.get());
    } else if (GetObject(record->PID)) {
        ReportRecord(*record, "another record has this number, and stays");
    } else {
        Show(*record);
    }
    Keep(std::move(record));
}

void ContentTableBase::FinishLoading() {
    IsLoaded = true;
    PostLoad();
}

void ContentTableBase::ApplyCohortData() {
    const auto user = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserGameData;
    for (const auto& cohort : user ? user->CohortData : RecordList<PlayerCohortData>()) {
        const auto is_for_player = [&](const ContentDataObject* record) {
            return std::ranges::find(record->_CohortGroups, *cohort->CohortValue) != record->_CohortGroups.end();
        };
        for (const auto& [pid, variants] : CohortData) {
            if (variants.CohortName != *cohort->CohortName) continue;
            const auto variant = std::ranges::find_if(variants.Overrides, is_for_player);
            if (variant != variants.Overrides.end()) Show(**variant);
        }
    }
    CohortData.Clear();
}

}  // namespace game
