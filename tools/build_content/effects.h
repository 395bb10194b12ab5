#pragma once
// Publishes the effects of battles. The sources in combat/ contain what a designer decides:
//
//   "Blind": { "Modifiers": [
//       { "Type": "Accuracy", "Scope": "opponent", "Percent": [-20, -45], "Turns": 3, "Chance": 80,
//         "While": ["Element Opponent Water", "Rarity Self >= Rare"] } ] }
//
// A modifier's strength is one of Percent, Number, OfHealth (percent of the maximum health) and Effect (another effect
// that a hit adds). Two numbers are the values of the first and the last level, with even steps between them; a longer
// list has one for each level. Without Turns, a modifier acts only once, immediately; "battle" lasts to the end.

#include "publication.h"
#include "rules.h"

namespace builder {

// Also checks the effects that creatures, items and other effects name, and some that the game's code starts: each must
// exist and do something.
void PublishEffects(Sources& sources, const Names& names, Publication& publication);

}  // namespace builder
