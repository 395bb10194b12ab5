#pragma once
// Publishes battles, and the map nodes that start them. The sources contain what a designer decides: which enemies come
// in which round, and how strong they are. Whatever follows from that is calculated here: the enemies of each
// difficulty, the ratings, the next battle, what opens a node, and where on the map tokens and mana stones can be won.

#include "publication.h"
#include "ratings.h"
#include "sources.h"

namespace builder {

struct Chapter {
    int index = 0;
    Table battles;
};

// Returns the contents of the files battles/chapter_N.json, in the order of their numbers.
std::vector<Chapter> Chapters(Sources& sources);

// Reports values of a wrong type, before other functions read them.
void CheckKinds(const std::vector<Chapter>& chapters);

// Returns the ID of the text with a battle's name: "A1_C0_N2".
std::string NameOfBattle(const Json& battle, int chapter);

void PublishBattles(const std::vector<Chapter>& chapters, Sources& sources, const Ratings& ratings,
                    Publication& publication);

}  // namespace builder
