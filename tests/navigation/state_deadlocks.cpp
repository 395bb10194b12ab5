#include "navigation/state_deadlocks.h"

namespace game {
namespace {

// Simulates in which order states are loaded, without loading anything.
class Rehearsal {
public:
    explicit Rehearsal(const StateTable& table) : table_(table) {}

    std::vector<std::string> Run() {
        for (const auto& [major, info] : table_)
            if (major.IsMajor()) EnterMajor(major);
        return std::move(faults_);
    }

private:
    void EnterMajor(State::Type major) {
        major_ = major;
        loaded_ = {major};
        where_ = " with " + std::string(major.Name());
        StateInfo::States waiting;
        for (bool blocking : {true, false})
            for (const auto& [state, info] : table_) {
                if (!info.HasParent(major) || info.IndependentUntilFirstOpen || info.BlockingLoad != blocking) continue;
                waiting.push_back(state);
                if (blocking) LoadAll(waiting);  // blocking states load one after the other
            }
        LoadAll(waiting);

        const engine::OrderedSet<State::Type> with_major = loaded_;
        for (const auto& [state, info] : table_) {
            if (state.IsMajor() || with_major.Contains(state)) continue;
            loaded_ = with_major;
            where_ = " over " + std::string(major.Name());
            for (State::Type needed : info.DependentOnStatesWhenIndependent)
                if (const StateInfo* other = table_.Find(needed); other && !other->HasParent(major)) Load(needed);
            Load(state);
        }
    }

    void Load(State::Type state) {
        StateInfo::States waiting = {state};
        LoadAll(waiting);
    }

    // Loads the states in parallel: each one finishes as soon as all that it needs is loaded. Those that are still left
    // in the end would wait forever.
    void LoadAll(StateInfo::States& waiting) {
        while (std::erase_if(waiting, [&](State::Type state) {
            if (FirstMissing(state)) return false;
            loaded_.Add(state);
            return true;
        })) {
        }
        for (State::Type state : waiting)
            faults_.push_back(std::string(state.Name()) + " would never load" + where_ + ": it waits for " +
                              std::string(FirstMissing(state).Name()));
        for (State::Type state : waiting) loaded_.Add(state);  // so later ones that need them aren't reported, too
        waiting.clear();
    }

    State::Type FirstMissing(State::Type state) const {
        const StateInfo& info = *table_.Find(state);
        for (State::Type needed : info.DependentOnStatesWhenIndependent) {
            const StateInfo* other = table_.Find(needed);
            if (!other || !loaded_.Contains(needed)) return needed;
            // A screen that requires a feature isn't loaded with its major state until the player has that feature.
            if (other->HasParent(major_) && other->RequiredFeatureForLoad != Feature::None &&
                other->RequiredFeatureForLoad != info.RequiredFeatureForLoad)
                return needed;
        }
        return {};
    }

    const StateTable& table_;
    State::Type major_;
    engine::OrderedSet<State::Type> loaded_;
    std::string where_;
    std::vector<std::string> faults_;
};

}  // namespace

std::vector<std::string> FindDeadlocks(const StateTable& table) {
    return Rehearsal(table).Run();
}

}  // namespace game
