// The way through a part of a chapter on the world map, and its side nodes.

#include <algorithm>

#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "core/optional_parts.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/lookup.h"
#include "engine/scene/template.h"
#include "map/map_manager.h"
#include "map/worldmap/world_map_chapter.h"
#include "map/worldmap/world_map_layout.h"
#include "map/worldmap/world_map_view.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::RectTransform;
using engine::Vec2;

REGISTER(ProgressLine)
REGISTER(ProgressSegment)
REGISTER(WorldMapArrangement)
REGISTER(WorldMapNavSegment)
REGISTER(SideNodePopup)
REGISTER(WorldMapSideNode)

namespace {

Vec2 PlaceOf(const ProgressSegment& segment) {
    // Relative to the parent, so two places can be compared only if their segments share a parent
    // and anchors, as those made by LayWay() do when their templates agree.
    return segment.Get<RectTransform>()->AnchoredPosition();
}
void SetLength(const engine::Ref<engine::Object>& line, float length) {
    if (auto* rect = RectTransform::Of(line.Get())) rect->SetSize(engine::Axis::Vertical, length);
}

}  // namespace

// ---- The line ----

void ProgressLine::Initialise() {
    // Gives each segment the summed length of those before it. For places at (0, 0), (30, 40) and
    // (30, 140), the lengths are 50, 100 and 0, the distances 0, 50 and 150, and the total is 150.
    // The segments must be in their final places by now. One that comes last or before an empty
    // entry has no destination and adds nothing.
    LineTotalDistance = 0;
    for (size_t i = 0; i < LineNodes.size(); ++i) {
        if (!LineNodes[i]) continue;
        LineNodes[i]->Initialise(LineTotalDistance, i + 1 < LineNodes.size() ? LineNodes[i + 1].Get() : nullptr);
        LineTotalDistance += LineNodes[i]->FullLength;
    }
}

void ProgressLine::RefreshProgress(float progress) {
    // Every segment gets the same distance from the start and works out its own share. At 0.5 of a
    // total of 150, that is 75: a first line of 50 is full, a second of 100 is lit for 25, and a
    // third mark at 150 stays dark.
    for (const auto& segment : LineNodes)
        if (segment) segment->SetProgress(LineTotalDistance * progress);
}

Vec2 ProgressLine::GetProgressPosition() const {
    const ProgressSegment* last = nullptr;
    for (const auto& segment : LineNodes) {
        if (!segment) continue;
        last = segment.Get();
        // The first line that isn't full holds the end of the progress. Comparing floats exactly
        // works here because the clamp in SetProgress() yields FullLength itself for a full line.
        // When all are full, the loop ends on the last segment, and its place is the result.
        if (last->CurrentLength != last->FullLength) break;
    }
    return last ? last->GetProgressPosition() : Vec2();
}

void ProgressSegment::Initialise(float distanceFromStart, ProgressSegment* destinationNode) {
    NodeDistanceFromStart = distanceFromStart;
    DestinationNode = destinationNode;
    FullLength = 0;
    if (destinationNode) {
        const Vec2 way = PlaceOf(*destinationNode) - PlaceOf(*this);
        FullLength = Length(way);
        // The line graphic points up when it isn't turned, so the angle is taken from the y axis,
        // which is why x comes first. The sign makes a way to the right turn clockwise: (30, 40)
        // gives about -37 degrees, and (1, 0) gives -90.
        const float angle = -std::atan2(way.x, way.y) / engine::kToRadians;  // degrees from straight up
        for (const auto& line : {LineBackground, LineForeground})
            if (line) line->SetLocalAngles({0, 0, angle});
        // Only the background gets its full length here. The lit line gets its length from
        // SetProgress().
        SetLength(LineBackground, FullLength);
    }
    SetShown(LineBackground, destinationNode);
    SetShown(LineForeground, false);
    SetShown(NodeBackground, true);
    SetShown(NodeForeground, false);
}

void ProgressSegment::SetProgress(float currentDistance) {
    // The first mark is at distance 0, so the second condition alone would light it even without
    // any progress.
    const bool is_lit = currentDistance != 0 && currentDistance >= NodeDistanceFromStart;
    SetShown(NodeForeground, is_lit);
    if (!DestinationNode) return;
    SetShown(LineForeground, is_lit);
    // A line that isn't reached yet would get a negative length and one that is passed too long a
    // one, so both are held at the ends of the range.
    CurrentLength = std::clamp(currentDistance - NodeDistanceFromStart, 0.0f, FullLength);
    SetLength(LineForeground, CurrentLength);
}

Vec2 ProgressSegment::GetProgressPosition() const {
    const Vec2 place = PlaceOf(*this);
    return DestinationNode ? place + Normalized(PlaceOf(*DestinationNode) - place) * CurrentLength : place;
}

// ---- The places of all this in the land ----

void WorldMapArrangement::Awake() {
    // The layout measures y from the bottom of the first part, but the objects here are placed
    // within their own part. For part 3, the corner is at 1800 and the name at 2490, which leaves
    // 690.
    const Vec2 corner{0, WorldMapLayout::BottomOf(Part)};
    if (Land) Land->SetSprite(engine::Sprite::Parse("painted:world," + std::to_string(Part)));
    if (Title) Title->SetAnchoredPosition(WorldMapLayout::NameOf(Part) - corner);
    auto* part = Get<WorldMapSubsection>();
    if (!part) return;
    for (size_t i = 0; i < part->SideNodes.size(); ++i)
        if (part->SideNodes[i])
            part->SideNodes[i]->Get<RectTransform>()->SetAnchoredPosition(WorldMapLayout::SideNodeOf(Part, int(i)) -
                                                                          corner);
    // Has to happen before ProgressLine::Initialise(), which measures the segments that are added
    // here.
    if (part->MainProgressLine) LayWay(*part->MainProgressLine);
}

void WorldMapArrangement::LayWay(ProgressLine& line) {
    constexpr int kMarks = 10, kBends = 2;  // kBends: between two marks
    constexpr float kFirst = 45;            // y of the first mark
    constexpr float kPast = 8;  // the line reaches into the next part, where this part's land covers the next line
    // 900 / (10 * 3) gives a step of 30. The loop below makes 29 places from y = 45 to 885, and
    // every third one, starting with the first, is a mark: 45, 135 and so on up to 855. The next
    // part's first mark is at 945, so the spacing of 90 continues across the border.
    const float bottom = WorldMapLayout::BottomOf(Part), step = WorldMapLayout::kPartHeight / (kMarks * (kBends + 1));
    const auto add = [&](const engine::Ref<ProgressSegment>& original, float y) {
        auto* segment = engine::Copy(original, line.GetObject());
        // WayAt() needs the height in the whole land, while the segment is placed by its height in
        // this part. The x is the same in both.
        segment->Get<RectTransform>()->SetAnchoredPosition({WorldMapLayout::WayAt(bottom + y), y});
        line.LineNodes.push_back(segment);
    };
    // Segments must be added from bottom to top, because ProgressLine joins each one to the next
    // in the list. The bends at both ends carry the line to the borders of the part.
    add(Bend, 0);
    for (int i = 0; i < kMarks * (kBends + 1) - 1; ++i) add(i % (kBends + 1) ? Bend : Mark, kFirst + float(i) * step);
    add(Bend, WorldMapLayout::kPartHeight + kPast);
}

// ---- Stretches that lead to the map ----

void WorldMapNavSegment::Awake() {
    Button = Get<engine::Button>();
}

void WorldMapNavSegment::SetInteractable(bool interactable) {
    if (Button) Button->SetInteractable(interactable);
}

const WorldMapNavSegment::Colors& WorldMapNavSegment::ColorsOf(BattleTier difficulty) const {
    // Any difficulty other than these two gets the normal colors.
    return difficulty == BattleTier::Hard      ? DifficultyHard
           : difficulty == BattleTier::Extreme ? DifficultyExtreme
                                               : DifficultyNormal;
}

void WorldMapNavSegment::SetIsCurrentSegment(bool isCurrentSegment) {
    // Remembered so that UpdateDifficulty() can keep the highlight when it replaces the colors.
    IsCurrentSegment = isCurrentSegment;
    const Colors& colors = ColorsOf(UtilityMethods::User()->CurrentBattleTier());
    if (Button) Button->SetNormalColor(isCurrentSegment ? colors.highlighted : colors.normal);
}

void WorldMapNavSegment::UpdateDifficulty(BattleTier difficulty) {
    if (!Button) return;
    const Colors& colors = ColorsOf(difficulty);
    Button->SetNormalColor(IsCurrentSegment ? colors.highlighted : colors.normal);
    Button->SetHoveredColor(colors.highlighted);
    Button->SetPressedColor(colors.pressed);
    Button->SetDisabledColor(colors.disabled);
    Button->SetFadeTime(colors.fade_time);
}

// If the player can't pass the node, leads to the last main node of the chapter that they can pass.
void WorldMapNavSegment::OnClick() {
    // -1 means that no node has been assigned, and the tap does nothing.
    if (RepresentativeNodeID == -1) return;
    for (const auto& [pid, chapter] : MapManager::Instance()->PersistentChapterData) {
        const NodeMetaData* target = chapter->FindNode(RepresentativeNodeID);
        if (!target) continue;
        if (target->IsNavigable()) break;
        int furthest = -1;
        // Takes the highest PID, so it relies on the PIDs of main nodes rising along the way. If
        // 101 and 102 can be passed but 103 can't, a tap meant for 103 leads to 102. If none can
        // be passed, the ID stays as it is.
        for (const auto& [node_pid, node] : chapter->PersistentNodeData)
            if (node->NodeData && ExtensionMethods::IsMainNode(node->NodeData->NodeType) && node->IsNavigable())
                furthest = std::max(furthest, node_pid);
        if (furthest != -1) RepresentativeNodeID = furthest;
        break;
    }
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    WorldMapView::Instance()->ExitTo3DMap(RepresentativeNodeID);
}

// ---- Side nodes ----

void SideNodePopup::SetState(State state, const std::string& text) {
    const bool medals = state == State::MedalLocked;
    SetShown(MedalReqParent, medals);
    SetShown(NodeReqParent, !medals);
    if (const auto& label = medals ? MedalReqText : NodeReqText) label->SetContent(text);
}

void WorldMapSideNode::Initialise(int, int) {
    // A node without a popup doesn't listen, because OnMapScroll() uses Popup without a check.
    if (Popup) WorldMapView::Instance()->WorldMapScrolled.Add(this, &WorldMapSideNode::OnMapScroll);
}

void WorldMapSideNode::OnDestroy() {
    // The view may be gone before its side nodes when the screen is taken down, so it is asked for
    // only if it still exists.
    if (!WorldMapView::IsNull()) WorldMapView::Instance()->WorldMapScrolled.RemoveAll(this);
}

void WorldMapSideNode::Refresh() {
    const NodeDataTableEntry* entry = NodesDataTable::Instance()->GetValue(SideNodeID);
    if (!entry) return;
    const auto user = UtilityMethods::User();
    // The checks go from the broadest to the narrowest, and the first that fails decides. A node
    // in a chapter that isn't reached yet therefore shows as undiscovered, whatever its medals.
    if (ChaptersDataTable::GetLatestChapterPID(user->CurrentBattleTier()) < entry->Chapter)
        return SetState(SideNodeState::Undiscovered);
    // Exactly enough medals will do: if 30 are needed, 29 leave the node locked with "30" in the
    // popup, and 30 go on to the next check.
    if (user->medals() < entry->UnlockMedalCount) {
        // The popup is set apart from the state, because SetState() returns early when a node
        // stays locked, even if the reason has changed from medals to another node.
        if (Popup) Popup->SetState(SideNodePopup::State::MedalLocked, std::to_string(entry->UnlockMedalCount));
        return SetState(SideNodeState::Locked);
    }
    if (const std::string first = DescribeUnmetNode(*entry); !first.empty()) {
        if (Popup) Popup->SetState(SideNodePopup::State::NodeLocked, first);
        return SetState(SideNodeState::Locked);
    }
    SetState(CheckIfComplete(*entry) ? SideNodeState::Complete : SideNodeState::Unlocked);
}

void WorldMapSideNode::SetState(SideNodeState state) {
    // State starts as Invalid, so the first call from Refresh() gets through and sets all the
    // objects, however they were shown before.
    if (state == State) return;
    State = state;
    SetShown(Undiscovered, state == SideNodeState::Undiscovered);
    SetShown(Locked, state == SideNodeState::Locked);
    SetShown(Unlocked, state == SideNodeState::Unlocked);
    SetShown(Complete, state == SideNodeState::Complete);
    // Relies on the order of the enum: Unlocked and Complete come last, so both count as
    // accessible.
    for (const auto& reveal : OnAccessibleReveals) SetShown(reveal, state >= SideNodeState::Unlocked);
}

bool WorldMapSideNode::CheckIfComplete(const NodeDataTableEntry& entry) {
    const auto user = UtilityMethods::User();
    // Whether the battle is a main or a side one comes from the battle table, not from the node,
    // and selects which progress is read. The answer holds for the current difficulty only.
    const bool is_main = !BattlesDataTable::Instance()->IsSideBattle(entry.BattlePID);
    return user->GetBattleProgressBit(entry.BattlePID, user->CurrentBattleTier(), is_main);
}

void WorldMapSideNode::OnUnlockedClicked() {
    // Goes straight to this node, without the search for another one that
    // WorldMapNavSegment::OnClick() makes.
    WorldMapView::Instance()->ExitTo3DMap(SideNodeID);
}

}  // namespace game
