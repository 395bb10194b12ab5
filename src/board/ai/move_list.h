#pragma once
// The moves that were thought of, each under a number of its own: its score, or the next lower number that is free. So
// of two equally good ones that which was found first stands higher.

#include <algorithm>
#include <array>
#include <vector>

namespace game {

class MoveList {
public:
    using Move = std::array<int, 4>;  // column of the first pick, of the second, whether to swap them, where to drop
    struct Entry {
        int Key;
        game::MoveList::Move Move;
    };

    void Add(int score, const Move& move) {
        int key = score;
        for (const Run& run : taken_)
            if (run.low <= score && score <= run.high) key = run.low - 1;
        entries_.push_back({key, move});

        // It joins the numbers beside it.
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
    std::vector<Run> taken_;  // numbers without a gap between them; no two touch
};

}  // namespace game
