#pragma once
// Publishes bundles: the game downloads each folder in bundles/ as one file when it needs something in it. Such a
// folder is laid out like assets/, and the game asks for it by its name.

#include <string>
#include <unordered_set>

#include "publication.h"
#include "texts.h"

namespace builder {

void PublishBundles(const engine::Folder& sources, Publication& publication);

// Returns the pictures of all atlases, in bundles and in the game itself, as "atlas/picture". Reports pictures that
// can't be shown.
std::unordered_set<std::string> Pictures(const engine::Folder& sources, const engine::Folder& game);

// Returns the templates and scenes of the game and its bundles, and the bundles: "templates/card", "scenes/hub_town",
// "bundles/notices".
std::unordered_set<std::string> Assets(const engine::Folder& sources, const engine::Folder& game);

// Returns the names of all objects in the templates and scenes of the game and its bundles.
std::unordered_set<std::string> Objects(const engine::Folder& sources, const engine::Folder& game);
// Also returns true for names that the game puts together with a number, such as "Column3".
bool IsObject(const std::unordered_set<std::string>& objects, const std::string& name);

std::unordered_set<std::string> Bodies(const Table& monsters);  // names of all creatures and people that have a body

// Checks the scenes and templates in bundles by reading them as the game does. They use the game's package, which must
// be open.
void CheckObjects(const engine::Folder& sources, const Texts& texts, const std::unordered_set<std::string>& pictures);

// Checks the names of rows in the game's own scenes and templates, and in currency_icons.json. Bundles can't have any.
void CheckRowNames(const engine::Folder& sources, const engine::Folder& game, const Sources& rows);

// Checks that "painted:tile,tindersnap" names a creature or person that has a body, and "painted:thing,key" a thing, in
// bundles and in the game itself.
void CheckPainted(const engine::Folder& sources, const engine::Folder& game,
                  const std::unordered_set<std::string>& bodies);

}  // namespace builder
