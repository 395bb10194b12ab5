#pragma once
// Whether a chapter is open, and how far the player has come at its nodes; see node_meta_data.h.

#include "engine/base/ordered_map.h"
#include "map/node_meta_data.h"

namespace game {

struct ChapterData;

DESCRIBED_ENUM(CavernState, Locked, Unlocked, Passed, Cleared)

class ChapterMetaData final : public engine::RefTarget, public IDataObserver<UserData> {
public:
    CavernState State = CavernState::Locked;
    const game::ChapterData* ChapterData = nullptr;                             // null if the table has no such chapter
    engine::OrderedMap<int, std::shared_ptr<NodeMetaData>> PersistentNodeData;  // by PID of the node

    NodeUnlockSet UnlockNodeSet;
    std::vector<std::vector<int>> UnlockBattles;

    void Initialise(int chapterIndex);
    void ParseUnlockSet(const std::string& text);
    void SetInitialState() { State = CheckForUnlock() ? CavernState::Unlocked : CavernState::Locked; }
    bool CheckForUnlock() const;  // depends only on victories at normal difficulty

    NodeMetaData* FindNode(int nodePID) const;  // null if this chapter doesn't have it

    bool IsLocked() const { return State == CavernState::Locked; }
    bool IsUnlocked() const { return State == CavernState::Unlocked; }
    bool IsCleared() const { return State == CavernState::Passed; }
    bool IsComplete() const { return State == CavernState::Cleared; }

    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
};

}  // namespace game
