#pragma once
// Battles, and the nodes of the map that start them. The sources say what a designer thinks of: who comes in which
// round, and how strong. Whatever follows from that is worked out here: the enemies of each difficulty, the ratings,
// the next battle, the way that opens a node, and where on the map a creature's tokens are found.

#include "publication.h"
#include "ratings.h"
#include "sources.h"

namespace builder {

struct Chapter {
    int index = 0;
    Table battles;
};

// The files battles/chapter_N.json, in order.
std::vector<Chapter> Chapters(Sources& sources);

// Reports values of a wrong kind, before anybody reads them.
void CheckKinds(const std::vector<Chapter>& chapters);

// The id of the text that names a battle on the map: "A1_C0_N2".
std::string NameOfBattle(const Json& battle, int chapter);

void PublishBattles(const std::vector<Chapter>& chapters, Sources& sources, const Ratings& ratings,
                    Publication& publication);

}  // namespace builder
