#pragma once
// A chapter on the world map. Each of its parts shows the way, how far the player has come, and the side nodes. The way
// consists of stretches, which lead to the map when they are tapped.

#include "content/types/vocabulary.h"
#include "core/record/data_object.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace game {

class UserData;
enum class Gender;
struct NodeDataTableEntry;

// The player's figure at their place in the story. A tap on it leads there, even where it covers the next stretch.
class PlayerToken final : public engine::Component {
public:
    engine::Ref<engine::Object> Male, Female;
    void SetType(Gender gender);
    void OnClick();
    DESCRIBE(PlayerToken, base(engine::Component), fields(Male, Female), method(OnClick))
};

// ---- The way ----

// A mark on the way, with the line to the next one.
class ProgressSegment final : public engine::Component {
public:
    engine::Ref<engine::Object> NodeBackground, NodeForeground, LineBackground, LineForeground;
    engine::Ref<ProgressSegment> DestinationNode;
    float NodeDistanceFromStart = 0, FullLength = 0, CurrentLength = 0;

    void Initialise(float distanceFromStart, ProgressSegment* destinationNode);
    void SetProgress(float currentDistance);
    engine::Vec2 GetProgressPosition() const;

    DESCRIBE(ProgressSegment, base(engine::Component),
             fields(NodeBackground, NodeForeground, LineBackground, LineForeground))
};

class ProgressLine final : public engine::Component {
public:
    std::vector<engine::Ref<ProgressSegment>> LineNodes;
    float LineTotalDistance = 0;

    void Initialise();
    void RefreshProgress(float progress);  // 0 to 1; nothing is lit at 0
    engine::Vec2 GetProgressPosition() const;

    DESCRIBE(ProgressLine, base(engine::Component), fields(LineNodes))
};

// A stretch of the way. A tap on it leads to the map.
class WorldMapNavSegment final : public engine::Component {
public:
    struct Colors {
        engine::Color normal, highlighted, pressed, disabled;
        float fade_time = 0.1f;
        DESCRIBE(WorldMapNavSegment::Colors, fields(normal, highlighted, pressed, disabled, fade_time))
    };
    Colors DifficultyNormal, DifficultyHard, DifficultyExtreme;
    engine::Ref<engine::Button> Button;
    bool IsCurrentSegment = false;
    int RepresentativeNodeID = -1;

    void SetInteractable(bool interactable);
    void SetIsCurrentSegment(bool isCurrentSegment);
    void UpdateDifficulty(BattleTier difficulty);
    void OnClick();

    void Awake() override;

    DESCRIBE(WorldMapNavSegment, base(engine::Component), fields(DifficultyNormal, DifficultyHard, DifficultyExtreme),
             method(OnClick))

private:
    const Colors& ColorsOf(BattleTier difficulty) const;
};

// ---- Side nodes ----

class SideNodePopup final : public engine::Component {
public:
    enum class State { MedalLocked, NodeLocked };
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Object> MedalReqParent, NodeReqParent;
    engine::Ref<engine::Text> MedalReqText, NodeReqText;

    void SetState(State state, const std::string& text);
    void Show() { Animator->SetBool("Show", true); }
    void Hide() { Animator->SetBool("Show", false); }

    DESCRIBE(SideNodePopup, base(engine::Component),
             fields(Animator, MedalReqParent, MedalReqText, NodeReqParent, NodeReqText))
};

class WorldMapSideNode final : public engine::Component {
public:
    enum class SideNodeState { Invalid = -1, Undiscovered, Locked, Unlocked, Complete };
    int SideNodeID = -1;
    engine::Ref<engine::Object> Undiscovered, Locked, Unlocked, Complete;
    engine::Ref<SideNodePopup> Popup;
    std::vector<engine::Ref<engine::Object>> OnAccessibleReveals;
    SideNodeState State = SideNodeState::Invalid;

    void Initialise(int chapterID, int subsectionID);
    void Refresh();
    void SetState(SideNodeState state);
    static bool CheckIfComplete(const NodeDataTableEntry& entry);
    void OnLockedClicked() { Popup->Show(); }
    void OnUnlockedClicked();
    void OnMapScroll() { Popup->Hide(); }

    void OnDestroy() override;

    DESCRIBE(WorldMapSideNode, base(engine::Component),
             fields(SideNodeID, Undiscovered, Locked, Unlocked, Complete, Popup), optional(OnAccessibleReveals),
             method(OnLockedClicked, OnUnlockedClicked))
};

// ---- A part of a chapter ----

class WorldMapSubsection final : public engine::Component, public IDataObserver<UserData> {
public:
    int SubsectionID = -1, ChapterID = -1;
    engine::Ref<engine::Text> Name, MedalProgress;
    engine::Ref<engine::Animator> TitleAnimator;
    engine::Ref<ProgressLine> MainProgressLine;
    engine::Ref<game::PlayerToken> PlayerTokenPrefab, PlayerToken;
    std::vector<engine::Ref<WorldMapNavSegment>> NavSegments;
    std::vector<engine::Ref<WorldMapSideNode>> SideNodes;
    std::vector<engine::Ref<engine::Object>> OnCompleteReveals;
    bool IsLatestSubsection = false;

    void Initialise(int chapterID);
    void Refresh();
    void SetupMainPathDisplay(int chapterID);
    void SetupMedalCount(int chapterID);
    void PlacePlayerToken();
    void UpdateDifficultyDisplay();
    static bool IsWithinTriggerZone(float yPos);
    void OnMapScroll();
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    void OnDestroy() override;

    DESCRIBE(WorldMapSubsection, base(engine::Component),
             fields(SubsectionID, MedalProgress, TitleAnimator, MainProgressLine, PlayerTokenPrefab, NavSegments),
             optional(Name, SideNodes, OnCompleteReveals))

private:
    void ShareSegments(const std::vector<const NodeDataTableEntry*>& nodes, const NodeDataTableEntry* current);
    bool was_in_zone_ = false;  // the title was in the trigger zone at the last check
};

// Arranges a part of a chapter in the land that all parts share: its picture, the marks on its way, its name and its
// side nodes (see world_map_layout.h).
class WorldMapArrangement final : public engine::Component {
public:
    int Part = 1;  // counted from 1, through all chapters
    engine::Ref<engine::Image> Land;
    engine::Ref<engine::RectTransform> Title;
    engine::Ref<ProgressSegment> Mark, Bend;  // templates for places on the way, and for its bends between them

    void Awake() override;

    DESCRIBE(WorldMapArrangement, base(engine::Component), fields(Part, Land, Title, Mark, Bend))

private:
    void LayWay(ProgressLine& line);
};

class WorldMapChapter final : public engine::Component {
public:
    int ChapterID = -1;
    std::vector<engine::Ref<WorldMapSubsection>> ChapterSubsections;

    void Initialise(int chapterID);
    void Refresh();
    float GetFocusHeightRelativeToBottom() const;  // of the part where the player is, or else the last one

    DESCRIBE(WorldMapChapter, base(engine::Component), fields(ChapterID, ChapterSubsections))
};

}  // namespace game
