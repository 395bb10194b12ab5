#pragma once
// Which readable file becomes which file of the game. New tables get a line here, and nothing else.

#include <span>
#include <string_view>

#include "shape.h"

namespace builder {

enum class Coding { Text, Binary };

// Rows: a table of records with numbers.
struct TableFile {
    std::string_view path;    // what the game asks for
    std::string_view source;  // under assets/content. May be missing: then the game gets an empty table
    Coding coding = Coding::Text;
    Shape row = AsWritten();
    bool numbered = true;  // its records have a PID
};
std::span<const TableFile> TableFiles();

// One object, as a configuration is.
struct ObjectFile {
    std::string_view path, source;
    Coding coding = Coding::Text;
    std::string_view empty = "{}";  // what the game gets while there is no source
    Shape shape = AsWritten();
};
std::span<const ObjectFile> ObjectFiles();

// A table that the game loads in groups. Each row of the source is a group; what it says under "Content" goes into a
// file of its own.
struct GroupedFile {
    std::string_view path, source;
    std::string_view items;  // the list in the content by whose numbers the group is found; none: by its own number
    Shape group = AsWritten(), content = AsWritten();
};
std::span<const GroupedFile> GroupedFiles();

// Records that are put together in battles.cpp.
inline constexpr Shape kResourcePlace = AsWritten();

// Files that must exist though no source fills them yet: lists without an item.
std::span<const std::string_view> EmptyLists();

}  // namespace builder
