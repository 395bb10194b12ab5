#pragma once
// Records by key, as the data layer keeps them. Notifies observers when records are added, removed or replaced.
//
//   ObservableDictionary<std::string, UserMessage> messages;
//   messages.CollectionChanged.Add(this, &Inbox::OnMessagesChanged);
//   messages.Add(message->ID, message);
//   for (const auto& [id, message] : messages) ...

#include <algorithm>
#include <stdexcept>

#include "core/record/data_object.h"
#include "engine/base/ordered_map.h"

namespace game {

enum class CollectionAction { Add, Remove, Replace, Move, Reset };

template <class K, class V>
struct CollectionChange {
    CollectionAction Action;
    std::vector<std::pair<K, std::shared_ptr<V>>> NewItems = {}, OldItems = {};
};

template <class K, class V>
class ObservableDictionary {
public:
    using Record = std::shared_ptr<V>;

    // Raised after each change. PropertyChanged always names "Count", "Keys" and "Values", in this order.
    engine::Event<const CollectionChange<K, V>&> CollectionChanged;
    engine::Event<std::string_view> PropertyChanged;

    // These functions take copies, since the arguments may be part of this dictionary.

    // Throws if the key already exists.
    void Add(K key, Record record) {
        if (!records_.TryAdd(key, record)) throw std::invalid_argument("this key is in the dictionary already");
        list_.push_back(record);
        Notify(CollectionAction::Add, key, &record, nullptr);
    }

    // Returns false if there is no such key.
    bool Remove(K key) {
        const Record* found = records_.Find(key);
        if (!found) return false;
        const Record record = *found;
        RemoveFromList(record);
        records_.Remove(key);
        Notify(CollectionAction::Remove, key, nullptr, &record);
        return true;
    }

    // Replaces the record of an existing key, or throws. The new record becomes the last one in List().
    void Replace(K key, Record record) {
        Record* found = records_.Find(key);
        if (!found) throw std::out_of_range("this key is not in the dictionary");
        const Record old = std::exchange(*found, record);
        RemoveFromList(old);
        list_.push_back(record);
        Notify(CollectionAction::Replace, key, &record, &old);
    }

    void Clear() {
        list_.clear();
        records_.Clear();
        Notify(CollectionAction::Reset, K(), nullptr, nullptr);
    }

    const Record& operator[](const K& key) const { return records_.at(key); }  // throws if there is no such key
    Record Find(const K& key) const {                                          // null if there is no such key
        const Record* record = records_.Find(key);
        return record ? *record : nullptr;
    }
    bool ContainsKey(const K& key) const { return records_.Contains(key); }
    int Count() const { return int(list_.size()); }

    const std::vector<Record>& List() const { return list_; }  // in the order in which they were added
    auto begin() const { return records_.begin(); }
    auto end() const { return records_.end(); }

private:
    void RemoveFromList(const Record& record) { list_.erase(std::ranges::find(list_, record)); }

    void Notify(CollectionAction action, const K& key, const Record* added, const Record* removed) {
        if (CollectionChanged.HasSubscribers()) {
            CollectionChange<K, V> change{action};
            if (added) change.NewItems.emplace_back(key, *added);
            if (removed) change.OldItems.emplace_back(key, *removed);
            CollectionChanged.Raise(change);
        }
        if (!PropertyChanged.HasSubscribers()) return;
        for (std::string_view property : {"Count", "Keys", "Values"}) PropertyChanged.Raise(property);
    }

    engine::OrderedMap<K, Record> records_;
    std::vector<Record> list_;
};

}  // namespace game
