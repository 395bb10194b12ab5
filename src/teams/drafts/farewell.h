#pragma once
// Two popups of a letter: the question what happens to the runes of creatures that leave, and the help, which explains
// all criteria of a task.

#include "data/monsters/monster_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentTBChallengeData;
class ContentTBDraftData;
class PlayerTBDraftData;
class Presents;

class DraftingDonationConfirm final : public engine::Component {
public:
    engine::Ref<engine::Text> Title, DonateCostText, OverflowRunesText;
    engine::Ref<engine::Image> DonateCostIcon;
    engine::Ref<engine::Object> OverflowRunes, KeepButton, LoseButton;
    engine::Ref<Presents> DonateRunes;
    int RunePlaces = 4;  // how many runes are shown; the rest is only counted
    std::vector<const ContentRuneData*> AllRunes;

    void Show(const std::vector<std::shared_ptr<MonsterData>>& monsters);  // they must wear at least one rune
    void Cancel();
    void DonateKeepRunes();
    void DonateLoseRunes();
    void DonateKeepRunesConfirmed();  // called when the player can pay the fee for the runes

    DESCRIBE(DraftingDonationConfirm, base(engine::Component),
             fields(Title, DonateCostText, OverflowRunesText, DonateCostIcon, OverflowRunes, KeepButton, LoseButton,
                    DonateRunes, RunePlaces),
             method(Cancel, DonateKeepRunes, DonateLoseRunes))

private:
    int Fee() const;
};

class DraftHelpPopup final : public engine::Component {
public:
    engine::Ref<engine::Text> InfoText;
    engine::Ref<Presents> Rewards;

    void Show(const ContentTBChallengeData& challenge, const ContentTBDraftData& draft,
              std::shared_ptr<PlayerTBDraftData> held);
    void Hide();

    DESCRIBE(DraftHelpPopup, base(engine::Component), fields(InfoText, Rewards), method(Hide))
};

}  // namespace game
