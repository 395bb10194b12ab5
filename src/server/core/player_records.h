#pragma once
// Lets the server read and change a player's records. Each PlayerRecords is a transaction: its changes are stored in a
// single write, and no other transaction sees them before that. Others wait until it has ended.
//
//   PlayerRecords player(userID);
//   const auto purse = co_await player.LoadData<UserCurrencyData>();      // one record; change it in place
//   const auto quests = co_await player.LoadData<PlayerQuestData>();      // a list: quests->DataList, quests->Add(...)
//   purse->SoftCurrency -= 50;
//   co_await player.PushData();                                           // stores both, if they have changed
//
// The handler of a request is given a PlayerRecords, and needn't call PushData: see request_handler.h. Pass it by value
// to functions that take part in the transaction; all copies share the loaded records. After the first load, never
// await the reply to another request: that request waits for the end of this transaction, which is a deadlock.

#include <functional>

#include "core/base/dispatcher.h"
#include "server/core/record_type.h"

namespace game {

class PlayerRecords {
public:
    explicit PlayerRecords(std::string userID);
    const std::string& UserID() const;

    // Returns a new record, or an empty list, if the player has none. Throws if the stored record can't be read.
    // Unreadable items of a list are only left out, and stay in the cloud.
    template <class T>
    engine::Async<std::shared_ptr<Stored<T>>> LoadData() const {
        return As<Stored<T>>(Load(work_, RecordTypeOf<T>(), true));
    }
    // Like LoadData, but returns null if the player has no such record. A list is never null.
    template <class T>
    engine::Async<std::shared_ptr<Stored<T>>> FindData() const {
        return As<Stored<T>>(Load(work_, RecordTypeOf<T>(), false));
    }

    // Returns the id for a new item of a numbered list. It is never the id of a row that couldn't be read.
    template <class T>
    engine::Async<int> NextID(int first = 0) const {
        return NextID(work_, RecordTypeOf<T>(), first);
    }

    // Stores all changes and ends the transaction; the next load begins a new one. If all attempts to store them fail,
    // this never returns, and the game ends with an error message. Items of a list are stored if they are new, or
    // marked as changed, which a Property does when it is set. Items that are missing from the list are deleted.
    engine::Async<void> PushData() const { return Push(work_); }

    // Sends a message to the client, or makes another call, once PushData has stored the changes. Rollback cancels
    // both.
    template <class Message>
    void Send(Message message) const {
        AfterPush([message = std::move(message)] { Dispatcher::Send(message); });
    }
    void AfterPush(std::function<void()> call) const;

    // Ends the transaction without storing anything.
    void Rollback() const;
    // Drops all loaded and cached records, so that they are fetched again. Call this after the cloud has changed them.
    void Forget() const;

private:
    struct Work;
    static engine::Async<std::shared_ptr<void>> Load(std::shared_ptr<Work> work, const RecordType& type, bool make);
    static engine::Async<int> NextID(std::shared_ptr<Work> work, const RecordType& type, int first);
    static engine::Async<void> Push(std::shared_ptr<Work> work);
    template <class Data>
    static engine::Async<std::shared_ptr<Data>> As(engine::Async<std::shared_ptr<void>> data) {
        co_return std::static_pointer_cast<Data>(co_await data);
    }

    std::shared_ptr<Work> work_;
};

}  // namespace game
