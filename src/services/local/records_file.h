#pragma once
// The file with the data of tree.h, and its copies: from the last start, from the start before, and from the last
// midnight since the start, because players may leave the game open for weeks.
//
// The newest intact copy replaces a damaged file, which is kept under another name. Without an intact copy, Open throws
// DamagedRecords until BeginAnew is called. All functions throw a ServiceError if they fail.

#include "services/local/checksummed_file.h"

namespace services::records_file {

ChecksummedFile& Open();  // opens the file in the player's data, unless it is open already
void BeginAnew();         // creates an empty file; the old ones are kept under other names
// Returns whether the folder contains the file or one of its copies. Doesn't open any of them.
bool IsIn(const std::filesystem::path& folder);
// Returns whether somebody has played in the open folder, but neither the file nor a copy has any content.
bool IsLost();
// Tries to write again after a failure, if necessary to a new file. Throws if that is still impossible.
void TryAgain();

// Make a copy of the file. If the file is damaged, they return false and leave the old copies unchanged.
bool MakeBackup();       // call it at the start, when the game has read all records
bool MakeDailyBackup();  // call it at midnight; the game needn't read all records again first
// Marks the file because a record in it can't be read. The next start then returns to a copy.
void MarkDamaged();
// Returns whether the file was replaced with an older copy, or lacks the latest changes. This is true only once. It is
// stored in the file, so it isn't forgotten if the game is killed before this call.
bool TakeRestoreNotice();

}  // namespace services::records_file
