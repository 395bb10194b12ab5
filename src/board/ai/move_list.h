#pragma once
// The moves that a search has found, each with a key of its own: its score, or the next lower number that is free. So
// of two equally good moves the one that was found first ranks higher.

#include <algorithm>
#include <array>
#include <vector>

namespace game {

class MoveList {
public:
    using Move = std::array<int, 4>;  // columns of both picks, 1 to swap the blocks, column of the drop
    struct Entry {
        int Key;
        game::MoveList::Move Move;
    };

    void Add(int score, const Move& move) {
        int key = score;
        for (const Run& run : taken_)
            if (run.low <= score && score <= run.high) key = run.low - 1;
        entries_.push_back({key, move});

        // Merge the key with adjacent runs.
        Run joined{key, key};
        std::erase_if(taken_, [&joined](const Run& run) {
            if (run.high + 1 != joined.low && run.low - 1 != joined.high) return false;
            joined = {std::min(run.low, joined.low), std::max(run.high, joined.high)};
            return true;
        });
        taken_.push_back(joined);
    }
    void Clear() {  // keeps its memory
        entries_.clear();
        taken_.clear();
    }
    bool Empty() const { return entries_.empty(); }
    const std::vector<Entry>& BestFirst() {
        std::ranges::sort(entries_, std::greater(), &Entry::Key);
        return entries_;
    }

private:
    struct Run {
        int low, high;
    };
    std::vector<Entry> entries_;
    std::vector<Run> taken_;  // runs of keys in use; no two runs are adjacent
};

}  // namespace game
