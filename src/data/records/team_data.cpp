/*
 * Edits and queries the player's teams, which hold only instance ids; the creatures themselves are
 * looked up in the player's collection when needed. Access to a single slot goes through one
 * range-checked lookup, so bad indexes end there. Adding or removing a member changes the slot
 * first, then the membership bit on the creature, and last writes the record. When teams are read
 * from text, AddTeams comes first and MakeThree then fixes their number.
 */
#include "data/records/team_data.h"

#include <algorithm>

#include "content/util/parsing.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/filter_bits.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"

namespace game {
namespace {

const std::vector<int> kEmptyTeam(kTeamSize, -1);

// Returns null for an empty slot, and also while there is no collection, so callers must check the
// result.
std::shared_ptr<MonsterData> Find(int muid) {
    const MonsterCollection* owned = muid == -1 ? nullptr : MonsterCollection::Instance();
    return owned ? owned->GetMonsterData(muid) : nullptr;
}

// The sum over the members that the player owns.
struct Sum {
    std::int64_t ratings = 0;  // 64 bits: a single rating can reach the limit of an int
    int members = 0;
    void Add(const UserTeamData& team) {
        for (const int muid : team.Members)
            if (const auto monster = Find(muid)) {
                ratings += monster->Rating;
                ++members;
            }
    }
};

}  // namespace

// ---- Changes ----

void TeamData::AddTeamMember(int muid, int team, int slot, bool populateEmptyTeamSlots) {
    int* place = Slot(team, slot);
    // Putting a creature where it already stands changes nothing, so the record isn't written
    // either.
    if (!place || *place == muid) return;
    const int old = *place;
    // If the new creature stands elsewhere in this team, the old one moves to that slot and keeps
    // its mark: with 5,7,-1, putting 7 in slot 0 gives 7,5,-1. Otherwise the old one leaves the
    // team and loses the mark.
    if (int* previous_slot = Slot(team, MonsterIndexInTeam(muid, team)))
        *previous_slot = old;
    else
        Mark(old, false);
    *place = muid;
    Mark(muid, true);
    if (slot == 0 && populateEmptyTeamSlots) PopulateEmptyTeamSlots(muid, team, slot);
    WriteBack();
}

void TeamData::AddTeamMemberToCurrentTeam(int muid, int slot, bool populateEmptyTeamSlots) {
    AddTeamMember(muid, CurrentTeamIndex, slot, populateEmptyTeamSlots);
}

void TeamData::PopulateEmptyTeamSlots(int muid, int team, int slot) {
    // An invalid source team stops everything; otherwise a bad index would differ from all real
    // ones, and every team would be filled.
    if (!GetTeamData(team)) return;
    for (int other = 0; other < int(Teams.size()); ++other)
        if (other != team) PopulateEmptyTeamSlot(muid, other, slot);
}

void TeamData::PopulateEmptyTeamSlot(int muid, int team, int slot) {
    // Passing false keeps the added leader from starting another round of filling through
    // AddTeamMember.
    if (GetTeamMember(team, slot) == -1) AddTeamMember(muid, team, slot, false);
}

// The slot alone decides which creature leaves; the id isn't used.
void TeamData::RemoveTeamMember(int, int team, int slot) {
    int* place = Slot(team, slot);
    if (!place) return;
    // Empties the slot and hands its former member to Mark. For a slot that was empty this is -1,
    // which Mark ignores.
    Mark(std::exchange(*place, -1), false);
    WriteBack();
}

void TeamData::SwapMonstersInCurrentTeam(int slotA, int slotB) {
    int* a = Slot(CurrentTeamIndex, slotA);
    int* b = Slot(CurrentTeamIndex, slotB);
    // Both slots must exist before anything moves. The members stay the same, so no marks change.
    if (!a || !b) return;
    std::swap(*a, *b);
    WriteBack();
}

void TeamData::ResetTeamData(int team) {
    if (UserTeamData* found = GetTeamData(team)) found->Members = kEmptyTeam;
}
void TeamData::ResetTeamData() {
    for (UserTeamData& team : Teams) team.Members = kEmptyTeam;
}

// Virtual, so that a derived set of teams can mark its members with a different bit.
std::uint64_t TeamData::MemberBit() const {
    return UtilityMethods::GetTeamBitAsFilter();
}

// Changes only this set's bit and keeps the creature's other filter bits. Creatures that the
// player doesn't own are skipped.
void TeamData::Mark(int muid, bool is_member) const {
    const auto monster = Find(muid);
    if (monster)
        monster->FilterBits = is_member ? monster->FilterBits | MemberBit() : monster->FilterBits & ~MemberBit();
}

void TeamData::WriteBack() const {
    if (SerializedTeamData) SerializedTeamData->SerializeTeams(true);
}

// ---- Members ----

UserTeamData* TeamData::GetTeamData(int index) {
    return index >= 0 && index < int(Teams.size()) ? &Teams[size_t(index)] : nullptr;
}

// The pointer leads into the vectors, so it must not be kept across a change to the size of Teams
// or Members.
int* TeamData::Slot(int team, int slot) {
    UserTeamData* found = GetTeamData(team);
    return found && slot >= 0 && slot < int(found->Members.size()) ? &found->Members[size_t(slot)] : nullptr;
}

int TeamData::GetTeamMember(int team, int slot) const {
    const int* place = const_cast<TeamData*>(this)->Slot(team, slot);
    return place ? *place : -1;
}

std::vector<int> TeamData::GetTeamMembers(int team) const {
    std::vector<int> members;
    if (const UserTeamData* found = GetTeamData(team)) members = found->Members;
    std::erase(members, -1);
    return members;
}

std::vector<int> TeamData::GetAllTeamMembers() const {
    std::vector<int> all;
    for (const UserTeamData& team : Teams) all.insert(all.end(), team.Members.begin(), team.Members.end());
    return all;
}

std::shared_ptr<MonsterData> TeamData::GetTeamMemberData(int team, int slot) const {
    return Find(GetTeamMember(team, slot));
}

bool TeamData::MonsterInAnyTeam(int muid) const {
    return std::ranges::any_of(Teams, [&](const UserTeamData& team) { return engine::Contains(team.Members, muid); });
}

// The argument's type alone selects this overload: a species passed as an int would be searched
// for as an instance id. Only owned creatures can match here, because the species is read from
// their data.
bool TeamData::MonsterInAnyTeam(unsigned species) const {
    return std::ranges::any_of(GetAllTeamMembers(), [&](int muid) {
        const auto monster = Find(muid);
        return monster && monster->TID == species;
    });
}

int TeamData::MonsterIndexInTeam(int muid, int team) const {
    const UserTeamData* found = GetTeamData(team);
    if (!found) return -1;
    const auto place = std::ranges::find(found->Members, muid);
    return place == found->Members.end() ? -1 : int(place - found->Members.begin());
}

// Walks from the creature's slot in steps of 1 or -1 and skips empty slots. In 4,-1,9 the next
// after 4 is 9, and the next after 9 is 4 again.
int TeamData::Neighbour(int muid, int team, int step) const {
    const int start = MonsterIndexInTeam(muid, team);
    if (start < 0) return -1;
    const int slots = int(GetTeamData(team)->Members.size());
    for (int slot = start;;) {
        // Adding `slots` keeps the remainder from going negative: one step back from slot 0 of 3
        // gives (0 - 1 + 3) % 3 = 2.
        slot = (slot + step + slots) % slots;
        const int member = GetTeamMember(team, slot);
        // Coming back to the start ends the loop when the other slots are all empty.
        if (slot == start || member == muid) return -1;
        if (member != -1) return member;
    }
}

// ---- Totals ----

int TeamData::GetCurrentTeamRating() const {
    const UserTeamData* team = GetCurrentTeamData();
    if (!team || team->Members.empty()) return 0;
    Sum sum;
    sum.Add(*team);
    // Divides by slots, not members: ratings of 100 and 200 beside an empty slot give 300 / 3 =
    // 100. The mean over members in GetTotalTeamRating would be 150.
    return engine::RoundToInt(float(sum.ratings) / float(team->Members.size()));
}

int TeamData::GetTotalTeamRating() const {
    Sum sum;
    for (const UserTeamData& team : Teams) sum.Add(team);
    // Guards against dividing by 0 when no member is owned. A creature that stands in two teams
    // counts twice.
    return sum.members == 0 ? 0 : engine::RoundToInt(float(sum.ratings) / float(sum.members));
}

TeamData::Count TeamData::GetTeamMembersCount(int team) const {
    const UserTeamData* found = GetTeamData(team);
    if (!found) return {-1, 0};
    Sum sum;
    sum.Add(*found);
    return {sum.members, int(found->Members.size())};
}

TeamData::Count TeamData::GetTeamMembersCount() const {
    Count all;
    // Visits existing teams only, so the -1 for a missing team never enters the sum.
    for (int team = 0; team < int(Teams.size()); ++team) {
        const Count count = GetTeamMembersCount(team);
        all.members += count.members;
        all.slots += count.slots;
    }
    return all;
}

// ---- As text ----

std::string TeamData::ToText() const {
    std::vector<std::string> teams;
    for (const UserTeamData& team : Teams) teams.push_back(UtilityMethods::ListToString(team.Members, ','));
    return engine::Join(teams, "|");
}

// Teams that are already there stay in front. Clear them before reading a text again, or MakeThree
// keeps the old three and drops the new ones.
void TeamData::AddTeams(std::string_view text) {
    for (const std::string& team : UtilityMethods::SplitToStrings(text, '|'))
        Teams.push_back({UtilityMethods::SplitToInts(team, ',')});
}

bool TeamData::MakeThree(const std::vector<int>& first) {
    if (Teams.size() == 3) return false;
    if (Teams.empty()) Teams.push_back({first});
    // Cuts from the end or fills up at the end: of five teams the first three stay, and a single
    // team gets two empty ones after it. The number of slots within a team isn't checked.
    Teams.resize(3, {kEmptyTeam});
    return true;
}

}  // namespace game
