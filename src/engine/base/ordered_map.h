#pragma once
// A map and a set that iterate in insertion order, because the game's rules depend on the order of nearly every table.
// A replaced value keeps its position. Loop by index with `At(i)` if entries may be added meanwhile.

#include <initializer_list>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

template <class K, class V>
class OrderedMap {
public:
    using Entry = std::pair<K, V>;
    using key_type = K;
    using mapped_type = V;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
    }

    // Returns the value of the key, adding a default one if the key is absent.
    V& operator[](const K& key) {
        auto [place, added] = places_.try_emplace(key, entries_.size());
        if (added) entries_.emplace_back(key, V());
        return entries_[place->second].second;
    }

    // Adds the value unless the key is present, and returns whether it did.
    bool TryAdd(const K& key, V value) {
        if (!places_.try_emplace(key, entries_.size()).second) return false;
        entries_.emplace_back(key, std::move(value));
        return true;
    }

    V* Find(const K& key) {
        auto place = places_.find(key);
        return place == places_.end() ? nullptr : &entries_[place->second].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    const V& at(const K& key) const {
        if (const V* value = Find(key)) return *value;
        throw std::out_of_range("OrderedMap: no such key");
    }

    bool Contains(const K& key) const { return places_.contains(key); }

    bool Remove(const K& key) {
        auto place = places_.find(key);
        if (place == places_.end()) return false;
        const size_t index = place->second;
        places_.erase(place);
        entries_.erase(entries_.begin() + long(index));
        for (size_t i = index; i < entries_.size(); ++i) places_[entries_[i].first] = i;
        return true;
    }

    void Clear() {
        places_.clear();
        entries_.clear();
    }

    Entry& At(size_t index) { return entries_[index]; }
    const Entry& At(size_t index) const { return entries_[index]; }
    size_t Size() const { return entries_.size(); }
    bool Empty() const { return entries_.empty(); }

    // Change values through these, never keys.
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

    bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

private:
    std::vector<Entry> entries_;
    std::unordered_map<K, size_t> places_;
};

template <class K>
class OrderedSet {
public:
    OrderedSet() = default;
    OrderedSet(std::initializer_list<K> keys) {
        for (const K& key : keys) Add(key);
    }

    bool Add(const K& key) { return map_.TryAdd(key, {}); }
    bool Remove(const K& key) { return map_.Remove(key); }
    bool Contains(const K& key) const { return map_.Contains(key); }
    void Clear() { map_.Clear(); }
    const K& At(size_t index) const { return map_.At(index).first; }
    size_t Size() const { return map_.Size(); }
    bool Empty() const { return map_.Empty(); }

private:
    struct Nothing {
        bool operator==(const Nothing&) const = default;
    };
    OrderedMap<K, Nothing> map_;
};

}  // namespace engine
