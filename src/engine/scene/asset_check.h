#pragma once
// Loads the files of the package, as the game would, and returns a line for each fault. Components that aren't linked
// into the calling program count as unknown, so it must contain the whole game.

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Folder;
class Object;

// A check that the caller adds for scenes and templates. It gets each object of each file, and returns a line about its
// fault, or an empty text.
using ObjectCheck = std::function<std::string(const Object& object)>;

std::vector<std::string> CheckAssets(const std::vector<ObjectCheck>& checks = {});

// Checks only the scenes and templates in the folder of an open bundle.
std::vector<std::string> CheckObjects(const Folder& folder, const std::vector<ObjectCheck>& checks = {});

}  // namespace engine
