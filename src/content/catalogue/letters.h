#pragma once
// Letters that people of Duskmere write to a player when his moment has come: each once, and it waits for years. What
// lies beside one is kept in Lost Property.

#include "content/catalogue/content_data_object.h"
#include "rewards/reward_container.h"

namespace game {

class ContentLetterData : public ContentDataObject {
public:
    // Its name is what the letter is about.
    std::string Sender, Words;  // text ids; once prepared, the texts
    std::string Face;           // of whoever sends it: a body. Without: the player's first creature writes
    RewardContainer Present;

    // When he gets it: each of these that is set must have come.
    int AfterBattle = 0;    // of the story, won at the normal difficulty
    int AfterDay = 0;       // since he began; the first day is 1
    int AfterTrophies = 0;  // in the arena

    std::string MessageID() const;  // of the message in his inbox, as the next one
    static const ContentLetterData* Find(std::string_view messageID);

    DESCRIBE(ContentLetterData, base(ContentDataObject),
             fields(Sender, Words, Face, Present, AfterBattle, AfterDay, AfterTrophies))

protected:
    void OnPreProcess() override;
};

}  // namespace game
