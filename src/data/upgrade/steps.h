#pragma once
// Each step upgrades a save from one version to the next; its name has both numbers.
//
// Never change a step that has already upgraded a player's save, or else saves of the same version will differ.

#include "data/upgrade/stored_save.h"

namespace game {

void SaveUpgrade_4_5(StoredSave& save);
void SaveUpgrade_5_6(StoredSave& save);
void SaveUpgrade_6_7(StoredSave& save);
void SaveUpgrade_7_8(StoredSave& save);
void SaveUpgrade_8_9(StoredSave& save);
void SaveUpgrade_9_10(StoredSave& save);
void SaveUpgrade_10_11(StoredSave& save);
void SaveUpgrade_11_12(StoredSave& save);
void SaveUpgrade_12_13(StoredSave& save);
void SaveUpgrade_13_14(StoredSave& save);
void SaveUpgrade_14_15(StoredSave& save);
void SaveUpgrade_15_16(StoredSave& save);
void SaveUpgrade_16_17(StoredSave& save);
void SaveUpgrade_17_18(StoredSave& save);
void SaveUpgrade_18_19(StoredSave& save);
void SaveUpgrade_19_20(StoredSave& save);

}  // namespace game
