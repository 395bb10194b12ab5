// Files may only include files of their own layer and of lower ones. src/floors.txt lists the layers and exceptions.

#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

#include "engine/base/text.h"
#include "engine/platform/files.h"

namespace {

constexpr const char* kWhatToDo =
    "\nWhat to do: move the file, or what it needs, to where it belongs. Often that is a small header of types, like"
    "\nthose in content/types/. Or let the upper side listen to an event (GameSession::ReloadGame), or declare a "
    "function"
    "\nbelow and define it above (data/layer/badges.h). If all that is harder to follow than an include, add this"
    "\none to src/floors.txt, with the reason.\n";

struct Floors {
    // The transparent comparison std::less<> allows lookups with other string types without making
    // a std::string.
    std::map<std::string, int, std::less<>> height;  // the layer of each folder; 1 is the lowest
    std::set<std::string> exceptions;                // "file.cpp <- header.h"
};

// Reads the layers from the lowest up, one per line. Lines with # are comments, and those with "
// <- " are exceptions.
Floors ReadFloors() {
    Floors floors;
    int height = 0;
    const std::string text = engine::Folder("src", true).Read("floors.txt").bytes;
    for (const std::string& line : engine::Split(text, '\n', engine::Empty::Drop)) {
        if (line.starts_with("#")) continue;
        if (line.find(" <- ") != std::string::npos) {
            floors.exceptions.insert(line);
            continue;
        }
        // Comments and exceptions have been skipped by now, so they don't raise the height.
        // Folders on the same line share a height and may include each other.
        ++height;
        for (const std::string& folder : engine::Split(line, ' ', engine::Empty::Drop)) floors.height[folder] = height;
    }
    return floors;
}

// "ui/audio/audio_manager.h" gives "ui". A name without a slash comes back whole, because substr
// then runs to the end.
std::string FolderOf(const std::string& file) {
    return file.substr(0, file.find('/'));
}

}  // namespace

TEST(Floors, NoFileIncludesAHigherLayer) {
    const Floors floors = ReadFloors();
    const engine::Folder code("src", true);
    // multiline lets ^ match at each line's start. Includes in angle brackets aren't looked at.
    const std::regex include(R"re(^#include "([^"]+)")re", std::regex::multiline);
    // A copy to cross off: each exception that is used is erased, and what remains at the end is
    // out of date.
    std::set<std::string> exceptions = floors.exceptions;
    for (const std::string& file : code.List()) {
        // Files directly in src, such as floors.txt, belong to no layer.
        if (file.find('/') == std::string::npos) continue;
        const auto own = floors.height.find(FolderOf(file));
        ASSERT_NE(own, floors.height.end()) << "src/floors.txt doesn't say where " << FolderOf(file) << " stands";
        const std::string text = code.Read(file).bytes;
        for (std::sregex_iterator found(text.begin(), text.end(), include), end; found != end; ++found) {
            const std::string header = (*found)[1];
            const auto other = floors.height.find(FolderOf(header));
            ASSERT_NE(other, floors.height.end())
                << "src/" << file << ": \"" << header << "\" begins with no folder of src/";
            if (other->second <= own->second) continue;
            // erase returns how many entries it removed, so 0 means that this include isn't a
            // listed exception.
            if (exceptions.erase(file + " <- " + header)) continue;
            ADD_FAILURE() << "src/" << file << " includes " << header << ", but " << own->first << " stands below "
                          << other->first << "." << kWhatToDo;
        }
    }
    for (const std::string& line : exceptions) ADD_FAILURE() << "No longer needed in src/floors.txt: " << line;
}
