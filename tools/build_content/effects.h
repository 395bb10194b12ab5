#pragma once
// Effects of battles. The sources in combat/ say what a designer thinks of:
//
//   "Blind": { "Modifiers": [
//       { "Type": "Accuracy", "Scope": "opponent", "Percent": [-20, -45], "Turns": 3, "Chance": 80,
//         "While": ["Element Opponent Water", "Rarity Self >= Rare"] } ] }
//
// Its strength is one of Percent, Number, OfHealth (per cent of the greatest health) and Effect (another one that a hit
// brings along). Two numbers are those of the first and the last level, and the levels between follow evenly; more are
// taken as they are. Without Turns a modifier acts once, at once; "battle" lasts to the end.

#include "publication.h"
#include "rules.h"

namespace builder {

// Also checks that all who name an effect find one that does something.
void PublishEffects(Sources& sources, const Names& names, Publication& publication);

}  // namespace builder
