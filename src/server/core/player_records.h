#pragma once
// How the server reads and changes what a player has. One piece of work is all or nothing: what it changes is stored
// together, and until then nobody sees it. Whoever comes meanwhile waits for his turn.
//
//   PlayerRecords player(userID);
//   const auto purse = co_await player.LoadData<UserCurrencyData>();      // one record, to be changed in place
//   const auto quests = co_await player.LoadData<PlayerQuestData>();      // a list: quests->DataList, quests->Add(...)
//   purse->SoftCurrency -= 50;
//   co_await player.PushData();                                           // stores both, if they have changed
//
// A request's handler gets one and needs no PushData: see request_handler.h. Pass it on by value to whatever takes part
// in the work; everybody gets the same objects. While you hold loaded records, don't wait for the reply to another
// request: it waits for you.

#include <functional>

#include "core/base/dispatcher.h"
#include "server/core/record_type.h"

namespace game {

class PlayerRecords {
public:
    explicit PlayerRecords(std::string userID);
    const std::string& UserID() const;

    // A new record, or an empty list, when the player has none. One that can't be read ends the work with an exception.
    template <class T>
    engine::Async<std::shared_ptr<Stored<T>>> LoadData() const {
        return As<Stored<T>>(Load(work_, RecordTypeOf<T>(), true));
    }
    // The same, but null when there is none.
    template <class T>
    engine::Async<std::shared_ptr<Stored<T>>> FindData() const {
        return As<Stored<T>>(Load(work_, RecordTypeOf<T>(), false));
    }

    // For a new item of a list that is numbered. Not even a row that can't be read loses its place to it.
    template <class T>
    engine::Async<int> NextID(int first = 0) const {
        return NextID(work_, RecordTypeOf<T>(), first);
    }

    // Stores what has changed and ends the work: what is loaded afterwards begins a new one. Never ends when the cloud
    // can't be reached; the player is told then. Of a list those items are stored that are marked as changed, as the
    // properties of records do by themselves, and those that are gone are removed.
    engine::Async<void> PushData() const { return Push(work_); }

    // Once that is stored: a message for the client, or something else that must not happen before.
    template <class Message>
    void Send(Message message) const {
        AfterPush([message = std::move(message)] { Dispatcher::Send(message); });
    }
    void AfterPush(std::function<void()> call) const;

    // Ends the work without storing anything.
    void GiveUp() const;
    // The cloud has changed them by itself: what was loaded is forgotten, and comes from there again.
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
