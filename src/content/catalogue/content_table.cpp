/*
 * Fills a table from parsed text or from ready-made records. Both ways hand records of the right
 * kind to Insert, which makes them findable or sets them aside as cohort variants, and end with
 * PostLoad. ApplyCohortData later puts matching variants in place of base records. Only records_
 * owns the inserted records; look-ups and variants point into it.
 */
#include "content/catalogue/content_table.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"

namespace game {
namespace {

void ReportRecord(const ContentDataObject& record, std::string_view problem) {
    engine::Log(engine::LogLevel::Error, "Content",
                std::string(engine::TypeOfObject(record).Name()) + " " + std::to_string(record.PID) + ": " +
                    std::string(problem));
}

}  // namespace

// Unlike binary files, text files don't name the kind of each record. It is that of the table.
void ContentTableBase::PopulateTableInternal(std::string_view json, std::string_view source) {
    const engine::TypeInfo& type = *engine::TypeRegistry::Instance().Find(kind_);
    const std::unique_ptr<engine::Json> file = engine::ParseJson(json, source);
    ContentRecords records;
    if (file && file->contains("DataList")) {
        engine::DataContext context{.source = std::string(source)};
        const engine::Reader list((*file)["DataList"], context);
        records.reserve(list.Size());
        for (size_t i = 0; i < list.Size(); ++i) {
            engine::Reader row = list.At(i);
            void* record = type.Create();
            // The list owns the record before it is read, so an exception from Read can't leak it.
            records.emplace_back(
                static_cast<ContentDataObject*>(type.Cast(record, engine::TypeOf<ContentDataObject>())));
            type.Read(record, row);
        }
    }
    // If parsing failed or DataList is missing, the list is empty, and the table still counts as
    // loaded.
    PopulateTableInternal(std::move(records));
}

void ContentTableBase::PopulateTableInternal(ContentRecords records) {
    for (auto& record : records) {
        if (!record) continue;
        const ContentDataObject& row = *record;
        // The type must match exactly: even a derived type is rejected, and freed with the list.
        if (typeid(row) == kind_) {
            Insert(std::move(record));
        } else {
            ReportRecord(row, "this record is in the file of another type of record");
        }
    }
    IsLoaded = true;
    PostLoad();
}

void ContentTableBase::Insert(std::unique_ptr<ContentDataObject> record) {
    // Preparation comes first because it can change the PID used below. A record that fails here
    // is logged but still inserted.
    try {
        record->PreProcess();
    } catch (const std::exception& error) {
        ReportRecord(*record, error.what());
    }
    if (!record->CohortName.empty()) {
        ContentCohortWrapper& variants = CohortData[record->PID];
        // The first variant of a PID sets the cohort name for all its variants.
        if (variants.Overrides.empty()) variants.CohortName = record->CohortName;
        variants.Overrides.push_back(record.get());
    } else if (GetObject(record->PID)) {
        ReportRecord(*record, "this record is ignored, because an earlier one has the same number");
    } else {
        Show(*record);
    }
    records_.push_back(std::move(record));
}

void ContentTableBase::ApplyCohortData() {
    const auto user = UtilityMethods::User();
    for (const auto& cohort : user ? user->CohortData : RecordList<PlayerCohortData>()) {
        const auto is_for_player = [&](const ContentDataObject* record) {
            return engine::Contains(record->_CohortGroups, *cohort->CohortValue);
        };
        for (const auto& [pid, variants] : CohortData) {
            if (variants.CohortName != *cohort->CohortName) continue;
            const auto variant = std::ranges::find_if(variants.Overrides, is_for_player);
            // If several of the player's cohorts match, the last one wins.
            if (variant != variants.Overrides.end()) Show(**variant);
        }
    }
    // The variants stay alive in records_, but a second call finds nothing left to apply, even if
    // the first had no user.
    CohortData.Clear();
}

}  // namespace game
