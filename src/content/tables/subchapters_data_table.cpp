/*
 * Finds which part of a chapter a battle belongs to, and which sounds go with that part. The path
 * runs from battle to node to chapter, whose SubchapterPIDs lead to a row here; the sound look-ups
 * then take that row's PID.
 */
#include "content/tables/subchapters_data_table.h"

#include "battle/battle_loader.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/parsing.h"

namespace game {

SYSTEM(SubchaptersDataTable)

void SubchapterData::OnAfterRead() {
    // Splits the text once on reading, so that look-ups can return the finished list.
    AmbientRandomSoundEvents = UtilityMethods::SplitToSoundEvents(AmbientRandomSounds, '|');
}

int SubchaptersDataTable::GetSubchapterPID(int battlePID) {
    const NodeDataTableEntry* node = NodesDataTable::Instance()->GetNodeForBattle(battlePID);
    const ChapterData* chapter = node ? ChaptersDataTable::Instance()->GetValue(node->Chapter) : nullptr;
    // Subsection counts from 1 and the vector from 0: with three PIDs, 3 gives index 2, while 0
    // and 4 give -1.
    if (!chapter || node->Subsection <= 0 || node->Subsection > int(chapter->SubchapterPIDs.size())) return -1;
    return chapter->SubchapterPIDs[size_t(node->Subsection - 1)];
}

int SubchaptersDataTable::GetLatestSubchapterPID(BattleTier battleTier) {
    return GetSubchapterPID(BattlesDataTable::GetLatestBattlePID(battleTier));
}

int SubchaptersDataTable::GetSubSectionPID(int battlePID) {
    const NodeDataTableEntry* node = NodesDataTable::Instance()->GetNodeForBattle(battlePID);
    // This is the position within the chapter, not the PID of a row in this table.
    return node ? node->Subsection : -1;
}

SoundEvent SubchaptersDataTable::GetAmbientForSubchapterIdx(int subchapterID) const {
    const SubchapterData* part = GetValue(subchapterID);
    return part ? part->AmbientBGEvent : SoundEvent::AmbBgFogLoop;
}

SoundEvent SubchaptersDataTable::GetMusicForSubchapterIdx(int subchapterID) const {
    const SubchapterData* part = GetValue(subchapterID);
    return part ? part->MusicBGEvent : SoundEvent::MusMapFog;
}

SoundEvent SubchaptersDataTable::GetBattleMusicForSubchapterIdx(int subchapterID) const {
    // Tests IsNull() first because music may be requested while no BattleLoader exists.
    const auto battle = BattleLoader::IsNull() ? nullptr : BattleLoader::Instance()->BattleEntry;
    // A boss battle overrides the music of the part, even if subchapterID is unknown.
    if (battle && battle->BattleType == BattleType::Boss) return SoundEvent::MusBattleBoss;
    const SubchapterData* part = GetValue(subchapterID);
    return part ? part->BattleMusicEvent : SoundEvent::Invalid;
}

std::vector<SoundEvent> SubchaptersDataTable::GetAmbientRandomSoundsForSubchapterIdx(int subchapterID) const {
    const SubchapterData* part = GetValue(subchapterID);
    return part ? part->AmbientRandomSoundEvents : std::vector<SoundEvent>();
}

}  // namespace game
