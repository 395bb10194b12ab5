#pragma once
// The parts of each chapter: the hub, where battles are fought, and what is heard there.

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
    // -1 for a battle that is on no node, and for one outside all parts.
    static int GetSubchapterPID(int battlePID);
    static int GetLatestSubchapterPID(BattleTier battleTier);  // where the player's next battle is
    static int GetSubSectionPID(int battlePID);                // its place in the chapter, from 1

    // A part that isn't there sounds like fog.
    SoundEvent GetAmbientForSubchapterIdx(int subchapterID) const;
    SoundEvent GetMusicForSubchapterIdx(int subchapterID) const;
    SoundEvent GetBattleMusicForSubchapterIdx(int subchapterID) const;  // a boss has his own
    std::vector<SoundEvent> GetAmbientRandomSoundsForSubchapterIdx(int subchapterID) const;

    DESCRIBE(SubchaptersDataTable)

protected:
    std::string TableFilePath() const override { return "config/subchapters.json"; }
};

}  // namespace game
