#pragma once
// The file behind tree.h, and its copies: of the last start, of the one before, and of the last midnight, for whoever
// leaves the game open for weeks.
//
// Whatever is damaged is put aside, and the game goes on from the newest sound copy. When there is none, Open throws a
// DamagedRecords, each time, until somebody calls BeginAnew. All calls throw a ServiceError when they fail.

#include "services/local/sealed_file.h"

namespace services::records_file {

SealedFile& Open();  // that of the player's data
void BeginAnew();    // puts aside what is there
// Whether the file or one of its copies lies there. Opens nothing.
bool IsIn(const std::filesystem::path& folder);
// After a failure that engine::WhyUnsaved tells of: whether there is a way to write again, be it into a new file.
void TryAgain();

// From now on the game goes back to what the file holds now. False: it is damaged, and the copies stay as they were.
bool KeepCopy();       // at a start, when the game has read all of it
bool KeepDailyCopy();  // at midnight, when nobody has
// Something in it can't be read: the next start goes back.
void Distrust();
// Whether the file had to make way for an older one, or lacks what was saved last. Said once; a kill in between loses
// nothing.
bool TakeNewsOfOlderCopy();

}  // namespace services::records_file
