#pragma once
// Two popups of a letter: the confirmation before creatures leave for good, where the player also decides about their
// runes, and the help, which explains all criteria of a task.

#include "content/catalogue/reward_data.h"
#include "data/monsters/monster_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentTBChallengeData;
class ContentTBDraftData;
class CreatureTile;
class PlayerTBDraftData;
class Presents;

class DraftingDonationConfirm final : public engine::Component {
public:
    engine::Ref<engine::Text> Title, Message, DonateCostText, OverflowRunesText;
    engine::Ref<engine::Image> DonateCostIcon;
    engine::Ref<engine::Object> RunesSection, OverflowRunes, FarewellButton, KeepButton, LoseButton;
    std::vector<engine::Ref<CreatureTile>> Creatures;
    engine::Ref<Presents> Rewards, DonateRunes;
    int RunePlaces = 4;  // how many runes are shown; the rest is only counted
    std::vector<const ContentRuneData*> AllRunes;

    void Show(const std::vector<std::shared_ptr<MonsterData>>& monsters, const std::vector<RewardData>& rewards);
    void Cancel();
    void Donate();  // if the creatures wear no runes
    void DonateKeepRunes();
    void DonateLoseRunes();
    void DonateKeepRunesConfirmed();  // called when the player can pay the fee for the runes
    void ShowPapers(int index);       // shows the details of one of the creatures

    DESCRIBE(DraftingDonationConfirm, base(engine::Component),
             fields(Title, Message, DonateCostText, OverflowRunesText, DonateCostIcon, RunesSection, OverflowRunes,
                    FarewellButton, KeepButton, LoseButton, Creatures, Rewards, DonateRunes, RunePlaces),
             method(Cancel, Donate, DonateKeepRunes, DonateLoseRunes, ShowPapers))

private:
    std::vector<std::shared_ptr<MonsterData>> monsters_;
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
