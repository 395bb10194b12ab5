#pragma once
// A message as it is read: on paper, with a picture of whoever wrote it. Letters from people of Duskmere know more of
// themselves than what the inbox keeps: see content/catalogue/letters.h.

#include <memory>
#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class PendingRewardsData;
class UserMessage;

struct Letter {
    std::string sender, subject, words, date;  // in the player's language
    engine::Sprite face;
};
Letter ReadLetter(const UserMessage& message);
// What lies beside it, as long as the player hasn't taken it.
std::vector<std::shared_ptr<PendingRewardsData>> PresentsOf(const UserMessage& message);
// What lay there, once nothing does.
std::vector<std::shared_ptr<PendingRewardsData>> TakenFrom(const UserMessage& message);

// What all kinds of sheets show. Each can be left out.
class LetterSheet final : public engine::Component {
public:
    void Show(const Letter& letter);

    DESCRIBE(LetterSheet, base(engine::Component), fields(Sender, Subject, Words, Date, Face))

private:
    engine::Ref<engine::Text> Sender, Subject, Words, Date;
    engine::Ref<engine::Image> Face;
};

}  // namespace game
