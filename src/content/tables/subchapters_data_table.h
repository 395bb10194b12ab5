#pragma once
// The parts of each chapter: their scene of the town, the background of their battles, and their music and sounds.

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
    static int GetLatestSubchapterPID(BattleTier battleTier);  // the part with the player's next battle
    static int GetSubSectionPID(int battlePID);                // index of the part in its chapter, from 1; below: none

    // An unknown part has the ambience and the music of fog, but no battle music and no random sounds.
    SoundEvent GetAmbientForSubchapterIdx(int subchapterID) const;
    SoundEvent GetMusicForSubchapterIdx(int subchapterID) const;
    SoundEvent GetBattleMusicForSubchapterIdx(int subchapterID) const;  // bosses have their own music
    std::vector<SoundEvent> GetAmbientRandomSoundsForSubchapterIdx(int subchapterID) const;

    DESCRIBE(SubchaptersDataTable)

protected:
    std::string TableFilePath() const override { return "config/subchapters.json"; }
};

}  // namespace game
