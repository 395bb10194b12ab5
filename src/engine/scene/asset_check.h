#pragma once
// Loads every file of the package, as the game would, and tells everything that is wrong with them: a line for each
// fault. Components that this program doesn't link are unknown to it, so the game's own program is the one to ask.

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Folder;
class Object;

// What the game knows of its own scenes and templates: gets each object of each file, and the line for a fault. None
// when all is well.
using ObjectCheck = std::function<std::string(const Object& object)>;

std::vector<std::string> CheckAssets(const std::vector<ObjectCheck>& checks = {});

// Only the scenes and templates of one folder, as that of an open bundle.
std::vector<std::string> CheckObjects(const Folder& folder, const std::vector<ObjectCheck>& checks = {});

}  // namespace engine
