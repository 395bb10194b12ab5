#pragma once
// Records by key, as the data layer keeps them. Tells of every record that comes, goes or is replaced.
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

    // After each change. The second one names "Count", "Keys" and "Values", in this order, whatever changed.
    engine::Event<const CollectionChange<K, V>&> CollectionChanged;
    engine::Event<std::string_view> PropertyChanged;

    // All of these take copies: what is handed in may stand in this very dictionary.

    // Throws for a key that is there.
    void Add(K key, Record record) {
        if (!records_.TryAdd(key, record)) throw std::invalid_argument("this key is in the dictionary already");
        list_.push_back(record);
        Notify(CollectionAction::Add, key, &record, nullptr);
    }

    // False when there is none.
    bool Remove(K key) {
        const Record* found = records_.Find(key);
        if (!found) return false;
        const Record record = *found;
        RemoveFromList(record);
        records_.Remove(key);
        Notify(CollectionAction::Remove, key, nullptr, &record);
        return true;
    }

    // Puts another record under a key that is there, else throws. It becomes the last one of List().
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

    const Record& operator[](const K& key) const { return records_.at(key); }  // throws when there is none
    Record Find(const K& key) const {                                          // null when there is none
        const Record* record = records_.Find(key);
        return record ? *record : nullptr;
    }
    bool ContainsKey(const K& key) const { return records_.Contains(key); }
    int Count() const { return int(list_.size()); }

    const std::vector<Record>& List() const { return list_; }  // in the order in which they came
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
