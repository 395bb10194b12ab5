#pragma once
// The parts of each chapter. Each names a scene for the town, a background for its battles, its music and its sounds.

#include "content/tables/data_table.h"
#include "content/types/sound_event.h"
#include "content/types/vocabulary.h"

namespace game {

struct SubchapterData : DataTableEntryBase {
    int Chapter = 0;
    std::string HubBundleName, HubSceneName;
    std::string HubUnlockDialogue;
    std::string CombatBGBundleName, CombatBGAssetName;
    SoundEvent AmbientBGEvent = SoundEvent::Invalid, MusicBGEvent = SoundEvent::Invalid,
               BattleMusicEvent = SoundEvent::Invalid;
    std::vector<SoundEvent> AmbientRandomSoundEvents;

    DESCRIBE(SubchapterData, base(DataTableEntryBase), after_read(OnAfterRead),
             fields(Chapter, HubBundleName, HubSceneName, HubUnlockDialogue, CombatBGBundleName, CombatBGAssetName),
             stored(AmbientBGEvent, "AmbientBG"), stored(MusicBGEvent, "MusicBG"),
             stored(BattleMusicEvent, "BattleMusic"), fields(AmbientRandomSounds))

private:
    void OnAfterRead();
    std::string AmbientRandomSounds;  // "AmbRndDrops|AmbRndSteam"
};

class SubchaptersDataTable final : public SimpleDataTableBase<SubchaptersDataTable, SubchapterData> {
public:
    // Returns -1 if the battle isn't on any node, or not in any part.
    static int GetSubchapterPID(int battlePID);
    static int GetLatestSubchapterPID(BattleTier battleTier);  // of the next battle, or of the last one if all are won
    // Returns the index of the battle's part in its chapter, from 1; 0 or -1 if there is none.
    static int GetSubSectionPID(int battlePID);

    // For an unknown part, these return AmbBgFogLoop and MusMapFog, but no battle music and no random sounds.
    SoundEvent GetAmbientForSubchapterIdx(int subchapterID) const;
    SoundEvent GetMusicForSubchapterIdx(int subchapterID) const;
    SoundEvent GetBattleMusicForSubchapterIdx(int subchapterID) const;  // MusBattleBoss for a battle with a boss
    std::vector<SoundEvent> GetAmbientRandomSoundsForSubchapterIdx(int subchapterID) const;

    DESCRIBE(SubchaptersDataTable)

protected:
    std::string TableFilePath() const override { return "config/subchapters.json"; }
};

}  // namespace game
