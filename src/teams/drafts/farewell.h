#pragma once
// The last question before somebody goes for good, with what becomes of his runes; and what a notice is about, in full.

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
    int RunePlaces = 4;  // that are shown; the others are counted
    std::vector<const ContentRuneData*> AllRunes;

    void Show(const std::vector<std::shared_ptr<MonsterData>>& monsters, const std::vector<RewardData>& rewards);
    void Cancel();
    void Donate();  // nobody wears a rune
    void DonateKeepRunes();
    void DonateLoseRunes();
    void DonateKeepRunesConfirmed();  // now he can pay for it
    void ShowPapers(int index);       // opens the papers of one of those who would go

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
