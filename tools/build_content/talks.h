#pragma once
// Publishes conversations. They are written like a play, with all languages side by side:
//
//   "first_bridge": {
//       "Lines": [
//           { "Who": "ferryman", "Face": "startled", "en": "Duck.", "de": "Kopf runter." },
//           { "Who": "protagonist", "en": "...", "de": "...", "Then": "<wait=2>" }
//       ]
//   }
//
// A line ends when the player taps, unless "Then" says what happens instead; "First" comes before the words. Both
// contain tags from src/tutorial/dialogue/statement_tags.cpp. The player and their first creature stand on the left,
// others on the right, unless "Orientation" changes that. Other members are those of DialogueData and StatementData.

#include "sources.h"
#include "texts.h"

namespace builder {

// Reads talks/*.json, adds the words to the texts, and returns the contents of client/dialogue.json. Conversations in
// chapter_N.json are loaded when the player comes to that chapter, all others when the game starts; chapter 0 uses
// chapter_1.json, too. `game` has the templates of the speakers, with their emotions, and `objects` the names of
// objects that a conversation can highlight.
Json Talks(Sources& sources, Texts& texts, const engine::Folder& game, const std::unordered_set<std::string>& objects);

}  // namespace builder
