/*
 * Brings the signed-in player's save up to date, one version at a time. RunSaveUpgrade reads the
 * user record and compares its version; if steps are due, Upgrade waits for the game's content,
 * loads the records into one StoredSave and passes it through the steps in order. The steps edit
 * only this copy in memory, and the loop stores the changes after each of them. An exception on
 * the way ends in a critical error, and the caller never resumes.
 */
#include "data/upgrade/save_upgrade_controller.h"

#include "content/catalogue/content_layer.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/storage/data_saver.h"
#include "data/upgrade/steps.h"
#include "data/upgrade/upgrade_messages.h"
#include "engine/base/log.h"
#include "engine/platform/preferences.h"
#include "online/exponential_fall_off.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"

using engine::Async;
using engine::Json;

namespace game {
namespace {

struct Step {
    int target_version;  // the step upgrades saves of this version to the next one
    void (*process)(StoredSave& save);
};
// Keep the steps in ascending order and without gaps. The loop in Upgrade runs from the first step
// that is due to the end of the table, and RunSaveUpgrade takes the last entry for the newest
// version that can be upgraded.
constexpr Step kSteps[] = {
    {4, SaveUpgrade_4_5},    {5, SaveUpgrade_5_6},    {6, SaveUpgrade_6_7},    {7, SaveUpgrade_7_8},
    {8, SaveUpgrade_8_9},    {9, SaveUpgrade_9_10},   {10, SaveUpgrade_10_11}, {11, SaveUpgrade_11_12},
    {12, SaveUpgrade_12_13}, {13, SaveUpgrade_13_14}, {14, SaveUpgrade_14_15}, {15, SaveUpgrade_15_16},
    {16, SaveUpgrade_16_17}, {17, SaveUpgrade_17_18}, {18, SaveUpgrade_18_19}, {19, SaveUpgrade_19_20},
};

// Doesn't finish while the cloud can't be reached. Otherwise the player would seem to have no save.
Async<std::optional<Json>> Load(std::string path) {
    // The lambda holds its own copy of the path, so it can be called again for each retry.
    return ExponentialFallOff(
        [path] { return RemoteDataSaver::Instance()->LoadDataDictionary(path); },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "RunSaveUpgrade"});
}

// Loads the records one after another and keys them by path. A missing record becomes a JSON null,
// so each path has an entry.
template <class... Record>
Async<std::map<std::string, Json>> LoadAll() {
    std::map<std::string, Json> records;
    for (std::string path : {RemoteDataSaver::PathOf<Record>()...})
        records[path] = (co_await Load(path)).value_or(nullptr);
    co_return records;
}

// If damaged files have cost the player their latest progress, tells them so.
Async<void> TellOfOlderCopy() {
    if (!co_await RemoteDataSaver::Instance()->DefaultDatabase->TakeRestoreNotice()) co_return;
    // This fixed key differs from those of the steps, which contain the user ID and version, so
    // neither message replaces the other.
    upgrade_messages::Queue("ListUpgradeMessage:older_copy", {"LOC_OLDER_COPY_HEADER", {"LOC_OLDER_COPY_BODY"}});
    engine::Preferences::Save();
}

// Steps look up species, leagues and grade rules. Without these tables they would find nothing and
// convert creatures wrongly.
bool HasContent() {
    return ContentLayer::Instance()->IsInitialised && MonsterUpgradeDataTable::Instance()->IsLoaded &&
           BattlesDataTable::Instance()->IsInitialised && LocalisationManager::Instance()->IsLoaded;
}

Async<void> Upgrade(int version) {
    co_await engine::Until(HasContent);
    // The shift leaves 31 bits of the hash, so the number is never negative as an int. It is the
    // same for a player at each start.
    StoredSave save(
        co_await LoadAll<UserData, UserCurrencyData, MonsterInitData, PlayerAchievementData, PendingRewardsData,
                         PlayerQuestData, PlayerIncubatorData, UserPvPData, UserBoosterData, UserKeyData>(),
        int(engine::Fnv1a32(OrvaneAccounts::UserID()) >> 1));
    for (const Step& step : kSteps) {
        // A save of version 17 skips the steps up to 16, then runs 17, 18 and 19 and ends as
        // version 20.
        if (step.target_version < version) continue;
        step.process(save);
        Json& user = save.Of<UserData>();
        // Copy the old version before it is overwritten: after step 16, "_p_save" is 16 and
        // "_save" is 17.
        user["_p_save"] = user["_save"];
        user["_save"] = step.target_version + 1;
        // Store messages first: if the game is closed before the save is stored, the step runs again and replaces them.
        for (const UpgradeMessage& message : std::exchange(save.messages, {}))
            upgrade_messages::Queue(
                "ListUpgradeMessage:" + OrvaneAccounts::UserID() + "-" + std::to_string(step.target_version), message);
        engine::Preferences::Save();
        // The new version number is stored together with the step's changes, so a save can't claim
        // a step that it lacks. The next step waits for this write.
        co_await DataSaver::WriteChangesToSave(save.TakeChanges());
    }
}

}  // namespace

int SaveUpgradeController::ServerSaveVersion() {
    return ServerConnector::Instance()->VersionToServer->SaveVersion;
}

Async<void> SaveUpgradeController::RunSaveUpgrade() {
    const std::optional<Json> user = co_await Load(RemoteDataSaver::PathOf<UserData>());
    // This isn't awaited, so the notice doesn't hold up the upgrade.
    TellOfOlderCopy();
    if (!user || !user->is_object() || !user->contains("_save")) co_return;
    const auto version = int(NumberIn(*user, "_save"));
    // Versions above the last step's target, so 20 and later, have no step to run.
    if (version == ServerSaveVersion() || version > std::rbegin(kSteps)->target_version) co_return;

    ServerConnector::Instance()->ShowSaveMigrationPopup(true);
    // The error is kept as text, so that the popup is closed both after success and after failure.
    std::string failure;
    try {
        co_await Upgrade(version);
    } catch (const std::exception& error) {
        failure = error.what();
    }
    ServerConnector::Instance()->ShowSaveMigrationPopup(false);
    if (failure.empty()) co_return;
    engine::LogError("A save of version " + std::to_string(version) + " can't be upgraded: " + failure);
    ServerConnector::Instance()->CriticalError(ErrorType::ProcessSaveUpgrade, "", "");
    co_await Async<void>();  // never finishes, so that the game can't use this save
}

}  // namespace game
