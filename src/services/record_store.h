#pragma once
// The records of all players: one large JSON object, of which each part has a path such as "user_keys/7/_keys".
//
// Nothing is ever null there. An object is there as long as there is something in it. Its children come in a fixed
// order: whole numbers first, by value, then texts. A list is one value and is written whole.

#include <functional>
#include <optional>
#include <string>

#include "engine/platform/files.h"
#include "services/service.h"

namespace services {

class RecordStore : public Service {
public:
    static RecordStore& Of(const std::string& environment);  // each has its own players: "DEV", "QA", "LIVE"

    // Whether somebody has played in this folder, even if only a copy of his records is left. Opens nothing.
    static bool HasPlayer(const std::filesystem::path& folder);
    // Whether the records can be opened and written, before the game begins. The text names file and reason. Damaged
    // ones count as fine: there is a way on from them.
    static engine::FileStatus Check();
    // After a failure that engine::WhyUnsaved tells of, which then tells if there is a way on.
    static void TryAgain();

    virtual Async<std::optional<Json>> Get(std::string path) = 0;

    virtual Async<void> Set(std::string path, Json value) = 0;  // in place of all that was there
    virtual Async<void> Remove(std::string path) = 0;

    // Sets each of these children and leaves the others alone; null removes one. All of it happens, or nothing. Deeper
    // paths may stand for a child, so Update("", {{"user_data/7/_save", 20}, {"user_keys/7", nullptr}}) changes two
    // records at once.
    virtual Async<void> Update(std::string path, Json children) = 0;

    // ---- Against damage ----
    // A start that finds damaged records goes back to the newest copy. Without a sound one it throws DamagedRecords.
    // Nothing damaged becomes a copy: then these two give false, and whatever is written from now on will be lost.
    virtual Async<bool> KeepCopy() = 0;       // all that is there could be read
    virtual Async<bool> KeepDailyCopy() = 0;  // nobody has read all of it since
    virtual Async<void> Distrust() = 0;       // something can't be read: the next start goes back
    virtual Async<void> BeginAnew() = 0;      // as if nobody had ever played; what is damaged is put aside
    // Whether something was lost by going back. True once: the player should hear of it.
    virtual Async<bool> TakeNewsOfOlderCopy() = 0;

    // Tells first what is there now, child by child, then what is added.
    virtual Subscription OnChildAdded(std::string path, std::function<void(std::string key, Json value)> call) = 0;
    // Tells first what is there now, then each change of it.
    virtual Subscription OnValueChanged(std::string path, std::function<void(std::optional<Json> value)> call) = 0;
};

}  // namespace services
