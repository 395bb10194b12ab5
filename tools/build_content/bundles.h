#pragma once
// Bundles: each folder in bundles/ travels as one file, when the game needs something of it. It is laid out like
// assets/, and its name is what the game asks for.

#include <string>
#include <unordered_set>

#include "publication.h"
#include "texts.h"

namespace builder {

void PublishBundles(const engine::Folder& sources, Publication& publication);

// Those of all atlases, in bundles and in the game itself, as "atlas/picture". Reports those that nobody can draw.
std::unordered_set<std::string> Pictures(const engine::Folder& sources, const engine::Folder& game);

// Templates and scenes of the game and its bundles, and these: "templates/card", "scenes/hub_town", "bundles/notices".
std::unordered_set<std::string> Assets(const engine::Folder& sources, const engine::Folder& game);

// What objects are called there, for lessons that name them.
std::unordered_set<std::string> Objects(const engine::Folder& sources, const engine::Folder& game);
bool IsObject(const std::unordered_set<std::string>& objects, const std::string& name);  // also "Column3"

std::unordered_set<std::string> Bodies(const Table& creatures);  // who has one: also people

// The scenes and templates in bundles, read as the game reads them. They use what lies in its package: that must be open.
void CheckObjects(const engine::Folder& sources, const Texts& texts, const std::unordered_set<std::string>& pictures);

// "painted:tile,tindersnap" needs somebody of that name who has a body, and "painted:thing,key" a thing.
// In bundles and in the game itself.
void CheckPainted(const engine::Folder& sources, const engine::Folder& game,
                  const std::unordered_set<std::string>& bodies);

}  // namespace builder
