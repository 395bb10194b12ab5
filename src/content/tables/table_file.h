#pragma once
// Where tables get their files. A file that can't be had or read counts as an empty one: the log, and where need be the
// player, have been told. So every table finishes loading, and nobody waits for it in vain.

#include <algorithm>

#include "core/record/serialisable_data_list.h"
#include "engine/base/contains.h"
#include "engine/core/task.h"

namespace game {

// A line of the list that a table has of its files.
struct ManifestFileHashInfo {
    std::string Filename;
    std::string Group = "Default";  // what is loaded together, in tables that have groups
    std::vector<int> PIDs;          // of the records in it
    std::string Hash;

    std::string PageName() const;  // without folders and ending
    bool Lists(int pid) const { return engine::Contains(PIDs, pid); }

    DESCRIBE(ManifestFileHashInfo, fields(Filename, Group, PIDs, Hash))
};

engine::Async<std::string> ReadTableFile(std::string path);
engine::Async<std::string> ReadPackagedTableFile(std::string path);  // one that comes with the program

// The items of {"DataList":[...]}.
template <class T>
std::vector<T> ParseDataList(std::string_view json, std::string_view source) {
    auto list = engine::FromJson<SerialisableDataList<T>>(json, source);
    return list ? std::move(list->DataList) : std::vector<T>();
}

}  // namespace game
