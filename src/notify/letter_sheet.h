#pragma once
// Shows a message on paper, with a picture of its sender. Messages that are letters from people of Duskmere have little
// more than an id; their texts and faces come from the content: see content/catalogue/letters.h.

#include <memory>
#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class PendingRewardsData;
class UserMessage;

struct Letter {
    std::string sender, subject, words, date;  // as the player sees them
    engine::Sprite face;
};
Letter ReadLetter(const UserMessage& message);
// Returns the presents that came with the letter and that the player hasn't taken yet.
std::vector<std::shared_ptr<PendingRewardsData>> PresentsOf(const UserMessage& message);
// Returns the presents that the letter contained, according to the content, to show them after the player has taken
// them. Returns nothing while some can still be taken, and for messages that aren't in the content.
std::vector<std::shared_ptr<PendingRewardsData>> TakenFrom(const UserMessage& message);

// The parts that all kinds of letters have in common. A template may lack any of them.
class LetterSheet final : public engine::Component {
public:
    void Show(const Letter& letter);

    DESCRIBE(LetterSheet, base(engine::Component), fields(Sender, Date, Face, Subject, Words))

private:
    engine::Ref<engine::Text> Sender, Subject, Words, Date;
    engine::Ref<engine::Image> Face;
};

}  // namespace game
