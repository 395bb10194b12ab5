/*
 * Places a creature at a node of the main path and moves it when that node changes. LateUpdate
 * compares the result of Goal with at_; on a change it stops the running walk, shows or hides the
 * stage, and either starts Walk or jumps to the new place. Walk moves this object along the path,
 * while the hops move only the body inside it, relative to the rest_ that OnStart has stored.
 */
#include "map/land/traveller.h"

#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/core/clock.h"
#include "map/chapter_map.h"
#include "map/land/land.h"
#include "map/node.h"

namespace game {

REGISTER(Traveller)

void Traveller::OnStart() {
    const engine::Object* root = GetObject();
    while (root->Parent()) root = root->Parent();
    chapter_ = root->Get<ChapterMap>();
    rest_ = body->GetObject()->LocalPosition();
    stage->SetActive(false);
}

// Shows the first creature of the team. Returns false if there is none.
bool Traveller::ShowMonster() {
    const auto user = UtilityMethods::User();
    const UserTeamData* team = user ? user->UserTeamData.GetCurrentTeamData() : nullptr;
    if (!team) return false;
    for (const int member : team->Members) {
        const auto monster = MonsterCollection::Instance()->GetMonsterData(member);
        if (!monster) continue;
        body->SetCreature(MonsterFactory::GetFigure(*monster->BaseData, monster->Grade));
        return true;
    }
    return false;
}

// Takes the last main node before the first locked one, so Nodes must list the main nodes in the
// order of the path. With open, open, locked, the second is the goal. Side nodes neither count nor
// end the search.
const SplinePoint* Traveller::Goal() const {
    if (!chapter_ || !chapter_->PersistentData) return nullptr;
    const Node* goal = nullptr;
    for (const engine::Ref<Node>& node : chapter_->Nodes) {
        if (!node->NodeData() || !ExtensionMethods::IsMainNode(node->NodeData()->NodeType)) continue;
        if (node->PersistentData->State < NodeState::Unlocked) break;
        goal = node;
    }
    return goal ? goal->GetObject()->Parent()->Get<SplinePoint>() : nullptr;
}

// At a boss's node, the creature stands to the side: towards the middle of the land, unless there is water.
engine::Vec3 Traveller::Aside(const SplinePoint& point) {
    constexpr float kAside = 5;
    const auto* node = point.GetObject()->GetInChildren<Node>();
    const auto& battles = *BattlesDataTable::Instance();
    const int battle = node && node->NodeData() ? node->NodeData()->BattlePID : -1;
    if (!battles.IsBossBattle(battle) && !battles.IsMiniBossBattle(battle)) return {};
    const engine::Vec3 place = point.GetObject()->Position();
    // At x = 12, the creature stands at 7. Only if 7 is water and 17 isn't does it stand at 17.
    const engine::Vec3 aside{place.x > 0 ? -kAside : kAside, 0, 0};
    const Land* land = Land::Now();
    return land && land->IsWater(place + aside) && !land->IsWater(place - aside) ? aside * -1 : aside;
}

void Traveller::LateUpdate() {
    const SplinePoint* goal = Goal();
    if (goal == at_.Get()) {
        if (goal) ShowMonster();  // the team may have another first creature by now
        return;
    }
    const engine::Ref<const SplinePoint> from = std::exchange(at_, goal);
    walk_.Stop();
    stage->SetActive(goal && ShowMonster());
    if (!goal) return;
    // Only the step to the directly following point is walked. The first appearance and longer or
    // backward moves are jumps.
    if (from && from->Next() == goal)
        walk_ = Start(Walk(goal->Owner(), At(*from), At(*goal)));
    else
        GetObject()->SetPosition(goal->GetObject()->Position() + Aside(*goal));
}

Traveller::Stop Traveller::At(const SplinePoint& point) {
    return {point.Distance, Aside(point)};
}

// The stops are passed by value, so the coroutine doesn't depend on the points while it is
// suspended. The path itself can disappear on the way, which ends the loop.
engine::Routine Traveller::Walk(engine::Ref<Spline> way, Stop from, Stop to) {
    constexpr float kHigh = 170;  // height of a hop, in the creature's own units
    engine::Object* monster = body->GetObject();
    skeleton->Set("hop", true);
    co_await engine::Seconds(delay);
    for (float time = 0; time < seconds && way; co_await engine::NextFrame()) {
        time += engine::Clock::Delta();
        const float part = engine::Clamp01(time / seconds), eased = part * part * (3 - 2 * part);
        // Halfway, eased is 0.5, and 5 hops give 2.5: the middle of the third hop, where 4 * 0.5 *
        // 0.5 = 1 puts the body at its full height.
        const float hop = engine::Wrap(eased * float(hops), 1), at = engine::Lerp(from.distance, to.distance, eased);
        GetObject()->SetPosition(way->At(at) + engine::Lerp(from.aside, to.aside, eased));
        skeleton->SetMirrored(way->Tangent(at).x > 0);
        monster->SetLocalPosition(rest_ + engine::Vec3(0, part < 1 ? kHigh * 4 * hop * (1 - hop) : 0, 0));
    }
    skeleton->Set("idle", true);
}

}  // namespace game
