#pragma once
// Letters that the people of Duskmere write to a player who has reached a certain point. Each of these comes once. At
// most once a week, a creature that the player has sent away writes, too. Presents are kept in the player's stash.

#include <optional>

#include "content/catalogue/content_data_object.h"
#include "engine/data/enums.h"
#include "loot/reward_container.h"

namespace game {

// Where a creature lives after the player has sent it away: at the lake, where it works, or with the two houses.
DESCRIBED_ENUM(NewHome, None, Lake, Work, Houses)

class ContentLetterData : public ContentDataObject {
public:
    // InterfaceName is the subject of the letter.
    std::string Sender, Words;  // text ids; after PreProcess() the texts themselves
    std::string WordsID;        // the text id that Words had
    std::string Face;           // portrait of the sender; empty: the creature that writes, else the player's first one
    NewHome From{};             // only for letters from creatures that were sent away: where they live
    RewardContainer Present;

    // The player gets the letter once all of these conditions hold; 0 is no condition.
    int AfterBattle = 0;    // a battle of the story, won at normal difficulty
    int AfterDay = 0;       // days since the player began; the first day is 1
    int AfterTrophies = 0;  // trophies in the arena

    // ---- The message in the player's inbox ----
    // `writer`: species of a creature that was sent away.
    std::string MessageID(std::optional<unsigned> writer = {}) const;
    static const ContentLetterData* Find(std::string_view messageID);
    static std::optional<unsigned> WriterOf(std::string_view messageID);

    DESCRIBE(ContentLetterData, base(ContentDataObject),
             fields(Sender, Words, Face, From, Present, AfterBattle, AfterDay, AfterTrophies))

protected:
    void OnPreProcess() override;
};

}  // namespace game
