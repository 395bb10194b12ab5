/*
 * Stores the result of an arena fight as JSON and sends it again later if the server hasn't
 * counted it. Keep writes the result together with the player's numbers from before the fight,
 * Find compares these with a fresh profile, and Report rebuilds the message from what was stored.
 * Forget deletes the file.
 */
#include "data/layer/kept_fight.h"

#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/records/user_pvp_data.h"
#include "data/storage/data_saver.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "online/orvane_accounts.h"

namespace game {
namespace {

constexpr const char* kFile = "arena_fight";

}  // namespace

void KeptFight::Keep(const MPvPBattleResult::CMsg& report) {
    // The profile must still hold the numbers from before the fight. If the result had already
    // been applied, Find would later take an unrecorded fight for a recorded one.
    const UserPvPData& own = *DataLayer::Instance()->PvPData;
    const KeptFight fight = {.UserID = report.UserID,
                             .Trophies = own.Trophies,
                             .FightsToday = own.TotalBattlePlayedToday,
                             .OpponentTrophies = PvPBattleData::Instance()->Trophies,
                             .GlobalSeasonDay = report.GlobalSeasonDay,
                             .PlayerWinRounds = report.BattleResult.PlayerWinRounds,
                             .OpponentWinRounds = report.BattleResult.OpponentWinRounds};
    if (const auto status = DataSaver::Instance()->SaveJsonData(kFile, engine::ToJson(fight), true); !status)
        engine::LogError("The result of an arena fight can't be saved on this device: " + status.text);
}

void KeptFight::Forget() {
    if (const auto status = DataSaver::Instance()->DeleteData(kFile); !status)
        engine::LogError("The saved result of an arena fight can't be deleted: " + status.text);
}

std::optional<KeptFight> KeptFight::Find(const UserPvPData& profile) {
    const std::string text = DataSaver::Instance()->LoadJsonData(kFile, true);
    if (text.empty()) return std::nullopt;
    const auto fight = engine::FromJson<KeptFight>(text, "the last fight");
    // Keep the fight if it belongs to another player, who may sign in again.
    if (fight && fight->UserID != OrvaneAccounts::UserID()) return std::nullopt;
    // A fight stored at 1200 trophies and 3 fights is unreported while the profile still says 1200
    // and 3. At 1230 and 4 it has been counted. A text that can't be parsed also ends up below and
    // is deleted.
    if (fight && fight->Trophies == profile.Trophies && fight->FightsToday == profile.TotalBattlePlayedToday)
        return *fight;
    // If the fight stayed, it would seem unreported on a later day on which the profile has the same numbers.
    Forget();
    return std::nullopt;
}

void KeptFight::Report() const {
    // The opponent's trophies aren't part of the message. They go back to PvPBattleData, where
    // Keep found them.
    PvPBattleData::Instance()->Trophies = OpponentTrophies;
    MPvPBattleResult::CMsg report = {.GlobalSeasonDay = GlobalSeasonDay};
    report.BattleResult.SetResult(PlayerWinRounds, OpponentWinRounds);
    report.UserID = UserID;
    Dispatcher::Send(std::move(report));
}

}  // namespace game
