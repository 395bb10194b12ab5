#pragma once
// How far the player has come in a chapter, with all its nodes; see node_meta_data.h.

#include "engine/base/ordered_map.h"
#include "map/node_meta_data.h"

namespace game {

struct ChapterData;

DESCRIBED_ENUM(CavernState, Locked, Unlocked, Passed, Cleared)

class ChapterMetaData final : public engine::Mortal, public IDataObserver<UserData> {
public:
    CavernState State = CavernState::Locked;
    const game::ChapterData* ChapterData = nullptr;  // null when the table has no such chapter
    engine::OrderedMap<int, std::shared_ptr<NodeMetaData>> PersistentNodeData;  // by PID of the node

    NodeUnlockSet UnlockNodeSet;
    std::vector<std::vector<int>> UnlockBattles;

    void Initialise(int chapterIndex);
    void ParseUnlockSet(const std::string& text);
    void SetInitialState() { State = CheckForUnlock() ? CavernState::Unlocked : CavernState::Locked; }
    bool CheckForUnlock() const;  // by what is won at the normal difficulty, whatever is played

    NodeMetaData* FindNode(int nodePID) const;  // null when it isn't in this chapter

    bool IsLocked() const { return State == CavernState::Locked; }
    bool IsUnlocked() const { return State == CavernState::Unlocked; }
    bool IsCleared() const { return State == CavernState::Passed; }
    bool IsComplete() const { return State == CavernState::Cleared; }

    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
};

}  // namespace game
