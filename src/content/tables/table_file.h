#pragma once
// Reads the files of tables. A damaged file counts as empty, so that its table still finishes loading. The error is in
// the log by then. If a file can't be decrypted or downloaded, the player also gets an error message, which ends the
// game. After a failed download, the call never completes.

#include <algorithm>

#include "core/record/serialisable_data_list.h"
#include "engine/base/contains.h"
#include "engine/core/task.h"

namespace game {

// An entry in the list of a table's files.
struct ManifestFileHashInfo {
    std::string Filename;
    std::string Group = "Default";  // only matters to tables of the type MultiDataTableBase
    std::vector<int> PIDs;          // of the records in the file; some lists leave them out
    std::string Hash;

    std::string PageName() const;  // the file name without folders and extension
    bool Lists(int pid) const { return engine::Contains(PIDs, pid); }

    DESCRIBE(ManifestFileHashInfo, fields(Filename, Group, PIDs, Hash))
};

engine::Async<std::string> ReadTableFile(std::string path);
engine::Async<std::string> ReadPackagedTableFile(std::string path);  // reads a file that comes with the program

// Returns the items of {"DataList":[...]}.
template <class T>
std::vector<T> ParseDataList(std::string_view json, std::string_view source) {
    auto list = engine::FromJson<SerialisableDataList<T>>(json, source);
    return list ? std::move(list->DataList) : std::vector<T>();
}

}  // namespace game
