/*
 * Loads a player's records as objects parsed from cached texts, and turns their changes into one
 * write. All copies of a PlayerRecords share one Work, whose cache pointer is set only while it
 * holds the turn. Load waits for the turn, fetches what the cache lacks and parses it. Push
 * compares the objects with their stored form, updates the cache and the cloud, and only then
 * passes the turn on, whereas Rollback passes it on and drops the objects.
 */
#include "server/core/player_records.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <unordered_set>

#include "data/storage/data_saver.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "online/exponential_fall_off.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

struct Record {
    const RecordType* type;
    std::shared_ptr<void> data;             // null if the player has no such record
    std::string text;                       // the stored form, to find out whether the record has changed
    std::unordered_set<std::string> items;  // of a list: the keys of the stored items
};

void ClearDirtyMarks(const Record& list) {
    for (IRootDataObject* item : list.type->items(list.data.get())) item->ClearDirty();
}

// Each item is added to the list before it is filled, so after a failure the last item is the one
// to drop. The keys left out are kept for NextID, which must not give them to new items.
std::shared_ptr<void> ReadRows(const RecordType& type, const engine::Json& rows, std::vector<std::string>& left_out) {
    std::shared_ptr<void> list = type.make();
    for (const auto& [key, row] : rows.items()) {
        if (type.add_item(list.get()).FromDBDictionary(row, key)) continue;
        type.drop_last(list.get());
        left_out.push_back(key);
        engine::LogError("The player's " + std::string(type.name) + " \"" + key +
                         "\" can't be read. The game continues without it, and leaves it in the cloud.");
    }
    return list;
}

// Copies the record or list from the cloud to the cache, or an empty text if the player has none.
engine::Async<void> Fetch(const RecordType& type, std::shared_ptr<CachedUserData> cache) {
    const std::string path = RemoteDataSaver::PathOf(type.name);
    const std::optional<engine::Json> stored = co_await ExponentialFallOff(
        [path, is_list = type.IsList()] {
            RemoteDataSaver* cloud = RemoteDataSaver::Instance();
            return is_list ? cloud->LoadDataListDictionary(path) : cloud->LoadDataDictionary(path);
        },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "LoadData"});
    std::vector<std::string> left_out;
    std::string text;
    if (stored) {
        const std::shared_ptr<void> data =
            type.IsList() ? ReadRows(type, *stored, left_out) : type.read(stored->dump());
        if (!data) throw DamagedRecord("the player's " + std::string(type.name));
        // Written anew from the parsed data, because TakeChanges compares this text with the
        // output of the same function. A different order of keys in the cloud's text would look
        // like a change.
        text = type.write(data.get());
    }
    cache->StoreText(type.name, text);
    cache->CachedData[std::string(type.name)].KeysLeftOut = std::move(left_out);
}

// ---- Collecting the changes of a transaction, by their path in the cloud ----

void AddWhole(engine::Json& changes, const Record& record, const std::string& text) {
    changes[RemoteDataSaver::PathOf(record.type->name)] = engine::Json::parse(text);
}

// Returns whether the list has changed. If items 1, 2 and 3 were stored and the list now holds 2,
// marked as changed, 3 and a new 4, this writes 2 and 4 and sets 1 to null, which deletes it. Rows
// that couldn't be read are not in list.items, so they aren't deleted.
bool AddItems(engine::Json& changes, const Record& list) {
    const std::string path = RemoteDataSaver::PathOf(list.type->name);
    const size_t before = changes.size();
    std::unordered_set<std::string> removed = list.items;
    for (const IRootDataObject* item : list.type->items(list.data.get())) {
        const std::string key = item->DBKey();
        removed.erase(key);
        if (item->IsPendingWrite() || !list.items.contains(key)) changes[path + key] = item->ToDBDictionary();
    }
    for (const std::string& key : removed) changes[path + key] = nullptr;
    return changes.size() != before;
}

}  // namespace

struct PlayerRecords::Work {
    const std::string user;
    std::shared_ptr<CachedUserData> cache;  // null unless it is this transaction's turn
    engine::Signal next_turn;
    engine::Async<void> turn;
    bool has_asked = false;
    std::vector<Record> records;
    std::vector<std::function<void()>> after_push;

    explicit Work(std::string user_id) : user(std::move(user_id)) {}
    // If the last copy is dropped without a push or rollback, the turn must still be passed on, or
    // other transactions would wait forever.
    ~Work() { EndTurn(); }

    void EndTurn() {
        records.clear();
        has_asked = false;
        // The exchange makes repeated calls harmless: the turn is passed on only by a Work that
        // holds it.
        if (std::exchange(cache, nullptr)) next_turn.Set();
    }

    Record* Find(const RecordType& type) {
        const auto found = std::ranges::find(records, &type, &Record::type);
        return found == records.end() ? nullptr : &*found;
    }

    static engine::Async<void> WaitForTurn(std::shared_ptr<Work> work) {
        engine::Signal turn = DevServerUsers::Instance()->Turn;
        co_await turn;
        work->cache = DevServerUsers::Instance()->FindCache(work->user);
        work->next_turn = turn;
        if (work->cache) co_return;
        // The turn has to be given back here, since EndTurn does nothing while the cache is null.
        turn.Set();
        throw std::runtime_error("nobody has logged in as \"" + work->user + "\"");
    }

    void ReadFromCache(const RecordType& type) {
        Record record = {.type = &type, .text = cache->LoadText(type.name)};
        if (!record.text.empty()) {
            record.data = type.read(record.text);
            if (!record.data) throw DamagedRecord("the player's " + std::string(type.name));
        } else if (type.IsList()) {
            record.data = type.make();
        }
        if (type.IsList()) {
            // Any marks left by parsing must go, or Push would write items that nobody has
            // changed.
            ClearDirtyMarks(record);
            for (const IRootDataObject* item : type.items(record.data.get())) record.items.insert(item->DBKey());
        }
        records.push_back(std::move(record));
    }

    engine::Json TakeChanges() {
        engine::Json changes = engine::Json::object();
        for (const Record& record : records) {
            if (!record.data) continue;
            if (record.type->IsList() && !AddItems(changes, record)) continue;
            const std::string text = record.type->write(record.data.get());
            if (!record.type->IsList()) {
                // A record that LoadData has just created has an empty text, so it differs and is
                // stored even if nothing in it was set.
                if (text == record.text) continue;
                AddWhole(changes, record, text);
            }
            cache->StoreText(record.type->name, text);
        }
        return changes;
    }
};

PlayerRecords::PlayerRecords(std::string userID) : work_(std::make_shared<Work>(std::move(userID))) {}

const std::string& PlayerRecords::UserID() const {
    return work_->user;
}

engine::Async<std::shared_ptr<void>> PlayerRecords::Load(std::shared_ptr<Work> work, const RecordType& type,
                                                         bool make) {
    // Only the first load queues for the turn. Loads that run at the same time await the same one,
    // as a second request from this transaction would wait for itself.
    if (!std::exchange(work->has_asked, true)) work->turn = Work::WaitForTurn(work);
    co_await work->turn;
    if (!work->Find(type)) {
        if (!work->cache->Has(type.name)) co_await Fetch(type, work->cache);
        // Searched again because another load of this type may have finished during the fetch. Two
        // objects for one record would mean that changes to one of them are lost.
        if (!work->Find(type)) work->ReadFromCache(type);
    }
    Record& record = *work->Find(type);
    if (!record.data && make) record.data = type.make();
    co_return record.data;
}

// With the keys "3" and "7" in the list and "9" left out, this returns 10. A key that isn't a
// number counts as first - 1, so it has no effect. The id isn't reserved: add the item before
// asking for another.
engine::Async<int> PlayerRecords::NextID(std::shared_ptr<Work> work, const RecordType& type, int first) {
    const std::shared_ptr<void> list = co_await Load(work, type, true);
    std::vector<std::string> keys = work->cache->CachedData[std::string(type.name)].KeysLeftOut;
    for (const IRootDataObject* item : type.items(list.get())) keys.push_back(item->DBKey());
    int next = first;
    for (const std::string& key : keys) next = std::max(next, engine::ParseNumber<int>(key).value_or(first - 1) + 1);
    co_return next;
}

engine::Async<void> PlayerRecords::Push(std::shared_ptr<Work> work) {
    if (work->cache) {
        engine::Json changes = work->TakeChanges();
        if (!changes.empty()) co_await DataSaver::WriteChangesToSave(std::move(changes));
        // Comes after the write, so the next transaction can't start before the changes are
        // stored, and before the calls below, which may therefore begin transactions of their own.
        work->EndTurn();
    }
    // The list is emptied first, so a call may register another one, which then waits for the next
    // push.
    for (const auto& call : std::exchange(work->after_push, {})) call();
}

void PlayerRecords::AfterPush(std::function<void()> call) const {
    work_->after_push.push_back(std::move(call));
}

void PlayerRecords::Rollback() const {
    work_->after_push.clear();
    work_->EndTurn();
}

// Keeps the turn, but changes not yet pushed are lost. Objects loaded earlier no longer belong to
// the transaction, so load them again before changing anything.
void PlayerRecords::Forget() const {
    work_->records.clear();
    if (work_->cache) work_->cache->CachedData.Clear();
}

}  // namespace game
