/*
 * Shows on the world map how far the player has come at the current battle tier. A chapter passes
 * Initialise and Refresh on to its parts. Each part compares its campaign nodes with the latest
 * battle, and from that sets its progress line, token and segments. Refresh also decides
 * IsLatestSubsection, which the focus height of the chapter relies on, so it has to run first.
 * Parts listen to scrolling and to changes of the user data from Initialise until OnDestroy.
 */
#include "map/worldmap/world_map_chapter.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/lookup.h"
#include "engine/scene/template.h"
#include "map/map_manager.h"
#include "map/worldmap/world_map_view.h"

namespace game {

REGISTER(PlayerToken)
REGISTER(WorldMapChapter)
REGISTER(WorldMapSubsection)

namespace {

BattleTier Tier() {
    return UtilityMethods::User()->CurrentBattleTier();
}

}  // namespace

void PlayerToken::SetType(Gender gender) {
    SetShown(Male, gender != Gender::Female);
    SetShown(Female, gender == Gender::Female);
}

void PlayerToken::OnClick() {
    // The token must be below a WorldMapSubsection, as PlacePlayerToken puts it, because the
    // result isn't checked.
    const auto* part = GetObject()->GetInParents<WorldMapSubsection>();
    for (const auto& stretch : part->NavSegments)
        if (stretch && stretch->IsCurrentSegment) return stretch->OnClick();
}

// ---- A chapter ----

void WorldMapChapter::Initialise(int) {
    for (const auto& part : ChapterSubsections)
        if (part) part->Initialise(ChapterID);
}

void WorldMapChapter::Refresh() {
    for (const auto& part : ChapterSubsections)
        if (part) part->Refresh();
}

float WorldMapChapter::GetFocusHeightRelativeToBottom() const {
    const WorldMapSubsection* focus = nullptr;
    // Stops changing at the first part that is the latest one. If there is none, the last part
    // remains, and without any parts the height is 0.
    for (const auto& part : ChapterSubsections)
        if (part && !(focus && focus->IsLatestSubsection)) focus = part.Get();
    return focus ? focus->GetObject()->LocalPosition().y : 0;
}

// ---- A part of a chapter ----

void WorldMapSubsection::Initialise(int chapterID) {
    ChapterID = chapterID;
    for (const auto& node : SideNodes)
        if (node) node->Initialise(chapterID, SubsectionID);
    if (MainProgressLine) MainProgressLine->Initialise();
    UpdateDifficultyDisplay();
    Refresh();
    WorldMapView::Instance()->WorldMapScrolled.Add(this, &WorldMapSubsection::OnMapScroll);
    if (!DataLayer::IsNull()) DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
}

void WorldMapSubsection::OnDestroy() {
    // Either singleton may already be gone when the scene is taken down, so both are checked
    // first.
    if (!WorldMapView::IsNull()) WorldMapView::Instance()->WorldMapScrolled.RemoveAll(this);
    if (!DataLayer::IsNull()) DataLayer::Instance()->DeregisterDataTypeObserver<UserData>(this);
}

void WorldMapSubsection::Refresh() {
    // PlacePlayerToken makes a new copy each time, so the old one has to go or tokens would pile
    // up.
    if (PlayerToken) PlayerToken->GetObject()->Destroy();
    SetupMainPathDisplay(ChapterID);
    SetupMedalCount(ChapterID);
    const bool is_open = ChaptersDataTable::GetLatestChapterPID(Tier()) >= ChapterID;
    for (const auto& segment : NavSegments)
        if (segment) segment->SetInteractable(is_open);
    for (const auto& node : SideNodes)
        if (node) node->Refresh();
    if (TitleAnimator) {
        // Remembers the state that is triggered here, so that OnMapScroll triggers again only
        // after a change.
        was_in_zone_ = IsWithinTriggerZone(TitleAnimator->GetObject()->Position().y);
        TitleAnimator->Trigger(was_in_zone_ ? "Active" : "Idle");
    }
}

void WorldMapSubsection::SetupMainPathDisplay(int chapterID) {
    std::vector<const NodeDataTableEntry*> nodes;
    for (const NodeDataTableEntry* node : NodesDataTable::Instance()->GetNodesForChapter(chapterID))
        if (node->Subsection == SubsectionID && UtilityMethods::IsCampaignBattle(node->NodeType)) nodes.push_back(node);
    // The order by PID is taken as the order along the path. Both the progress and the shares of
    // the segments depend on it.
    std::ranges::stable_sort(nodes, {}, &NodeDataTableEntry::PID);
    if (nodes.empty()) return;

    const int latest = BattlesDataTable::GetLatestBattlePID(Tier());
    const auto found = std::ranges::find(nodes, latest, &NodeDataTableEntry::BattlePID);
    const NodeDataTableEntry* current = found == nodes.end() ? nullptr : *found;
    IsLatestSubsection = current;
    // If the third of eight nodes has the latest battle, three are reached and the line shows 3/8.
    // If no node has it, this number is one too high and the next line replaces it: with 0 when
    // the latest battle comes before this part, otherwise with all nodes.
    size_t reached = size_t(found - nodes.begin()) + 1;
    if (!current) reached = latest < nodes.front()->BattlePID ? 0 : nodes.size();

    const bool is_behind = !IsLatestSubsection && reached == nodes.size();
    for (const auto& reveal : OnCompleteReveals) SetShown(reveal, is_behind);
    if (MainProgressLine) MainProgressLine->RefreshProgress(float(reached) / float(nodes.size()));
    // Follows RefreshProgress, because the token is placed at the progress position of the line.
    if (IsLatestSubsection) PlacePlayerToken();
    ShareSegments(nodes, current);
}

// Gives each segment the same number of nodes, and the last one also the remainder.
void WorldMapSubsection::ShareSegments(const std::vector<const NodeDataTableEntry*>& nodes,
                                       const NodeDataTableEntry* current) {
    if (NavSegments.empty()) return;
    const size_t count = nodes.size();
    // Eight nodes on three segments give shares of 2, 2 and 4. With fewer nodes than segments the
    // share is 0, and all but the last segment represent the first node.
    size_t share = count / NavSegments.size(), start = 0;
    for (size_t i = 0; i < NavSegments.size(); ++i) {
        if (i + 1 == NavSegments.size()) share = count - start;
        const auto first = nodes.begin() + ptrdiff_t(start), last = first + ptrdiff_t(share);
        const bool has_current = current && std::find(first, last, current) != last;
        if (WorldMapNavSegment* segment = NavSegments[i].Get()) {
            // Without the current node, the middle of the share stands for the segment: for the
            // share of 4 that starts at 4, this is node 6.
            segment->RepresentativeNodeID = has_current ? current->PID : nodes[start + share / 2]->PID;
            segment->SetIsCurrentSegment(has_current);
        }
        // Also counts for an empty entry, so that the segments after it keep their own nodes.
        start += share;
    }
}

void WorldMapSubsection::SetupMedalCount(int chapterID) {
    const auto* chapter = MapManager::Instance()->PersistentChapterData.Find(chapterID);
    if (!chapter || !MedalProgress) return;
    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    const auto user = UtilityMethods::User();
    int earned = 0, available = 0;
    for (const auto& [pid, node] : (*chapter)->PersistentNodeData) {
        if (!node->NodeData || node->NodeData->Subsection != SubsectionID) continue;
        const int battle = node->NodeData->BattlePID;
        // Battles that don't exist at this tier count neither as earned nor as available.
        if (battles.IsBattleTierExcluded(battle, Tier())) continue;
        const MedalQuality medal = user->GetBattleMedalEarned(battle, Tier(), !battles.IsSideBattle(battle));
        if (medal <= MedalQuality::Gold) earned += int(medal);  // CompletedStarless is above Gold, but has no medals
        // Two usual battles with medals worth 2 and 1 show as "3/6". A battle that can only be
        // completed once adds nothing to the second number.
        if (!battles.IsSingleCompleteBattle(battle)) available += 3;
    }
    MedalProgress->SetContent(StringUtil::BuildStringFormat("{0}/{1}", earned, available));
}

void WorldMapSubsection::PlacePlayerToken() {
    if (!PlayerTokenPrefab || !MainProgressLine) return;
    PlayerToken = engine::Copy(PlayerTokenPrefab, MainProgressLine->GetObject());
    // The copy is a child of the progress line, so the position is relative to the line.
    if (auto* rect = engine::RectTransform::Of(PlayerToken->GetObject()))
        rect->SetAnchoredPosition(MainProgressLine->GetProgressPosition());
    PlayerToken->SetType(UtilityMethods::User()->gender);
}

void WorldMapSubsection::UpdateDifficultyDisplay() {
    for (const auto& segment : NavSegments)
        if (segment) segment->UpdateDifficulty(Tier());
}

void WorldMapSubsection::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Reacts only to the tier, and only for the very object that is the current user.
    if (e.Property != "CurrentBattleTier" || &e.Data != UtilityMethods::User().get()) return;
    UpdateDifficultyDisplay();
    Refresh();
    // Refresh has just updated IsLatestSubsection for the new tier, so only a part that now has
    // the latest battle moves the map.
    if (IsLatestSubsection) WorldMapView::Instance()->Start(WorldMapView::Instance()->RefreshMapPosition());
}

bool WorldMapSubsection::IsWithinTriggerZone(float yPos) {
    const WorldMapView& view = *WorldMapView::Instance();
    // Without both markers no height is in the zone, and titles stay idle.
    return view.HideTriggerTop && view.HideTriggerBot && yPos > view.HideTriggerBot->Position().y &&
           yPos < view.HideTriggerTop->Position().y;
}

void WorldMapSubsection::OnMapScroll() {
    if (!TitleAnimator) return;
    const bool is_in_zone = IsWithinTriggerZone(TitleAnimator->GetObject()->Position().y);
    // Triggers only when the title crosses an edge of the zone, not with every scroll event inside
    // it.
    if (is_in_zone != was_in_zone_) TitleAnimator->Trigger(is_in_zone ? "Active" : "Idle");
    was_in_zone_ = is_in_zone;
}

}  // namespace game
