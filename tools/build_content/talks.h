#pragma once
// What people say. A talk is written like a play, its words beside each other in all languages:
//
//   "first_bridge": {
//       "Lines": [
//           { "Who": "ferryman", "Face": "startled", "en": "Duck.", "de": "Kopf runter." },
//           { "Who": "protagonist", "en": "...", "de": "...", "Then": "<wait=2>" }
//       ]
//   }
//
// A line ends with a tap of the player, unless "Then" says what happens instead; "First" comes before its words. Both
// have the tags of src/tutorial/dialogue/statement_tags.cpp. Whoever is with the player stands on the left, others on
// the right, unless "Orientation" says so. Other members are those of DialogueData and StatementData.

#include "sources.h"
#include "texts.h"

namespace builder {

// Reads talks/*.json: those of chapter_N.json are there while the player is in that chapter, all others always. The
// words go to the texts; gives what client/dialogue.json holds. What speakers can feel stands in the game's templates,
// and there are the objects that a talk lights up.
Json Talks(Sources& sources, Texts& texts, const engine::Folder& game, const std::unordered_set<std::string>& objects);

}  // namespace builder
