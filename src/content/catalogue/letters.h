#pragma once
// Letters that people of Duskmere write to a player when his moment has come: each once, and it waits for years. What
// lies beside one is kept in Lost Property. Some are written, one a week, by creatures that he has sent away.

#include <optional>

#include "content/catalogue/content_data_object.h"
#include "engine/data/enums.h"
#include "loot/reward_container.h"

namespace game {

// Where a creature lives that has left the player: at the lake, where it has work, or with the two houses.
DESCRIBED_ENUM(NewHome, None, Lake, Work, Houses)

class ContentLetterData : public ContentDataObject {
public:
    // Its name is what the letter is about.
    std::string Sender, Words;  // text ids; once prepared, the texts
    std::string WordsID;        // the id of the words, as TrackingID is that of the name
    std::string Face;           // of whoever sends it: a body. Without: the player's first creature writes
    NewHome From{};             // or one that lives there now, whoever that is
    RewardContainer Present;

    // When the player gets it: each of these that is set must have come.
    int AfterBattle = 0;    // of the story, won at the normal difficulty
    int AfterDay = 0;       // since he began; the first day is 1
    int AfterTrophies = 0;  // in the arena

    // ---- The message in his inbox ----
    std::string MessageID(std::optional<unsigned> writer = {}) const;  // the species of who was sent away and writes
    static const ContentLetterData* Find(std::string_view messageID);
    static std::optional<unsigned> WriterOf(std::string_view messageID);

    DESCRIBE(ContentLetterData, base(ContentDataObject),
             fields(Sender, Words, Face, From, Present, AfterBattle, AfterDay, AfterTrophies))

protected:
    void OnPreProcess() override;
};

}  // namespace game
