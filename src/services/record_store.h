#pragma once
// The records of all players: one large JSON object. Each part of it has a path, such as "user_keys/7/_keys".
//
// No part of it is ever null. An object disappears with its last child. Its children are sorted: first whole numbers,
// by value, then texts. A list is a single value, which can only be written as a whole.

#include <functional>
#include <optional>
#include <string>

#include "engine/platform/files.h"
#include "services/service.h"

namespace services {

class RecordStore : public Service {
public:
    static RecordStore& Of(const std::string& environment);  // "DEV", "QA" or "LIVE"; each has its own players

    // Returns whether this folder has a file for records, or at least a copy of one. Doesn't look inside: the file may
    // not contain a player yet.
    static bool HasPlayer(const std::filesystem::path& folder);
    // Checks before the start of the game whether the records can be opened for writing. If not, the text names the
    // file and the reason. Damaged records pass this check, because the game can deal with them.
    static engine::FileStatus Check();
    // Call this while engine::WhyUnsaved reports a problem. Tries to write records again, if necessary to a new file.
    static void TryAgain();

    virtual Async<std::optional<Json>> Get(std::string path) = 0;

    virtual Async<void> Set(std::string path, Json value) = 0;  // replaces everything at this path
    virtual Async<void> Remove(std::string path) = 0;

    // Sets each of these children and leaves the others unchanged; null removes a child. Either all changes are made or
    // none. The name of a child may be a deeper path, so this changes two records:
    //   Update("", {{"user_data/7/_save", 20}, {"user_keys/7", nullptr}})
    virtual Async<void> Update(std::string path, Json children) = 0;

    // ---- Protection against damage ----
    // When the game starts, the newest intact copy replaces damaged records. Without one, Start throws DamagedRecords.
    // MakeBackup and MakeDailyBackup don't copy damaged records, but return false. The game should then end: the next
    // start returns to an older copy, and everything written since that copy is lost.
    virtual Async<bool> MakeBackup() = 0;       // call it when the game has read all records without a problem
    virtual Async<bool> MakeDailyBackup() = 0;  // call it each midnight; the game needn't read all records again first
    virtual Async<void> MarkDamaged() = 0;      // call it if a record can't be read: the next start returns to a copy
    virtual Async<void> BeginAnew() = 0;        // starts without any records; the old files are kept under other names
    // Returns whether something was lost, because a copy was used or the latest changes were damaged. This is true only
    // once, to tell the player.
    virtual Async<bool> TakeRestoreNotice() = 0;

    // Calls back for each existing child, then for each new one.
    virtual Subscription OnChildAdded(std::string path, std::function<void(std::string key, Json value)> call) = 0;
    // Calls back with the current value, then when it has changed, at most once per frame.
    virtual Subscription OnValueChanged(std::string path, std::function<void(std::optional<Json> value)> call) = 0;
};

}  // namespace services
