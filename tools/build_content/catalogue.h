#pragma once
// Lists tables and configurations: their readable sources, and the files that the game reads. To publish a new table,
// add a line to catalogue.cpp.

#include <span>
#include <string_view>

#include "shape.h"

namespace builder {

enum class Coding { Text, Binary };

struct TableFile {
    std::string_view path;    // the path that the game asks for
    std::string_view source;  // under assets/content. May be missing: then the game gets an empty table
    Coding coding = Coding::Text;
    Shape row = AsWritten();
    bool numbered = true;  // its records have a PID
};
std::span<const TableFile> TableFiles();

// A single object, such as a configuration.
struct ObjectFile {
    std::string_view path, source;
    Coding coding = Coding::Text;
    std::string_view empty = "{}";  // what the game gets if there is no source
    Shape shape = AsWritten();
};
std::span<const ObjectFile> ObjectFiles();

// A table that the game loads in groups. Each row of the source is a group, whose member "Content" gets a file of its
// own.
struct GroupedFile {
    std::string_view path, source;
    std::string_view items;  // the list in "Content" whose PIDs identify the group; if empty, the group's own PID does
    Shape group = AsWritten(), content = AsWritten();
};
std::span<const GroupedFile> GroupedFiles();

// For the places where tokens and mana stones can be won. battles.cpp calculates these records.
inline constexpr Shape kResourcePlace = AsWritten();

// Files that the game expects, but for which there is no source yet. They are published as empty lists.
std::span<const std::string_view> EmptyLists();

// Sources that don't exist yet. All others must, or the game would silently lack what they describe.
std::span<const std::string_view> Unwritten();

}  // namespace builder
