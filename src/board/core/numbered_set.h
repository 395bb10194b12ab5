#pragma once
// A set that keeps the order of insertion: matched blocks are collected in that order. Its members know their `Number`
// on the board, so a lookup tests a single bit. clear() keeps the memory for the next use.
//
//   NumberedSet<GameBoardTile> found;
//   found.Add(tile);                    // returns whether it is new
//   for (GameBoardTile* tile : found) ...

#include <algorithm>
#include <cstdint>
#include <vector>

namespace game {

template <class T>
class NumberedSet {
public:
    bool Add(T* item) {
        const size_t word = size_t(item->Number) / 64;
        if (word >= bits_.size()) bits_.resize(word + 1);
        const uint64_t bit = uint64_t(1) << (size_t(item->Number) % 64);
        if (bits_[word] & bit) return false;
        bits_[word] |= bit;
        items_.push_back(item);
        return true;
    }
    template <class Items>
    void AddAll(const Items& items) {
        for (T* item : items) Add(item);
    }
    bool Contains(const T* item) const {
        const size_t word = size_t(item->Number) / 64;
        return word < bits_.size() && (bits_[word] >> (size_t(item->Number) % 64) & 1);
    }
    void clear() {
        items_.clear();
        std::fill(bits_.begin(), bits_.end(), 0);
    }

    size_t size() const { return items_.size(); }
    bool empty() const { return items_.empty(); }
    T* operator[](size_t index) const { return items_[index]; }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }
    const std::vector<T*>& Items() const { return items_; }

private:
    std::vector<T*> items_;
    std::vector<uint64_t> bits_;
};

}  // namespace game
