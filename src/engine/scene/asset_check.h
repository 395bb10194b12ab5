#pragma once
// Loads the files of the package, as the game would, and returns a line for each fault. Components that aren't linked
// into the calling program count as unknown, so the game's own program has to call this.

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Folder;
class Object;

// A check that the game adds for its own scenes and templates. It gets each object of each file, and returns the line
// for a fault, or an empty text.
using ObjectCheck = std::function<std::string(const Object& object)>;

std::vector<std::string> CheckAssets(const std::vector<ObjectCheck>& checks = {});

// Checks only the scenes and templates of one folder, such as that of an open bundle.
std::vector<std::string> CheckObjects(const Folder& folder, const std::vector<ObjectCheck>& checks = {});

}  // namespace engine
