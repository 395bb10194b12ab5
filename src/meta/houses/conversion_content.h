#pragma once
// What is seen of the two houses: how they stand, what both will be paid, and who would like to move in. The template
// is "houses/houses", a part of the collection's.

#include "engine/draw/sprite.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "meta/houses/conversion_system.h"
#include "navigation/state_components.h"

namespace game {

class FactionSeasonRewards;
class FactionShopPopup;

class ConversionContent final : public engine::Component {
public:
    void Open();
    void Refresh();  // all that depends on the month
    void Close();
    void UpdateFaction();     // the standings
    void ShowCandidates();
    void UpdateProjection();  // what the chosen ones would bring
    void UpdateSeasonTimer();
    void ShowMovedIn(const std::vector<RewardData>& results);
    void ShowSeasonEnd(ConversionSystem::PendingSeasonRewards season);

    // ---- Its buttons ----
    void Donate();
    void OpenFactionShop();
    void ShowReputationToolTip();  // how the quarrel is decided
    void ChooseElement(int tab);   // of those who would like to move in; the first shows all
    void ChooseOrder(int order);

    void OnStart() override;

    DESCRIBE(ConversionContent, base(engine::Component), fields(friends, order, seasonEnd, shop),
             method(Donate, OpenFactionShop, ShowReputationToolTip, ChooseElement, ChooseOrder))

private:
    void UpdateSeasonReward();
    engine::Routine PaintAllMoods();

    engine::Ref<engine::LongList> friends;
    engine::Ref<engine::Dropdown> order;
    engine::Ref<FactionSeasonRewards> seasonEnd;
    engine::Ref<FactionShopPopup> shop;
    ConversionSystem::Monsters candidates_;
    int element_ = 0, order_ = 0;        // as chosen above them
    std::vector<engine::Sprite> faces_;  // of both hosts, glad and fierce
};

// Asks before somebody moves out for good, and what becomes of the runes that he wears.
class FactionDonationConfirm final : public engine::Component {
public:
    void Show(ConversionSystem::Monsters monsters);
    void DonateNoRunes() { DoDonate(DonationOption::NoRunes); }
    void DonateLoseRunes() { DoDonate(DonationOption::DestroyRunes); }
    void DonateKeepRunes();  // for their price

    DESCRIBE(FactionDonationConfirm, base(engine::Component), method(DonateNoRunes, DonateLoseRunes, DonateKeepRunes))

private:
    void ShowWho(engine::Object& panel);
    void DoDonate(DonationOption option);
    bool GiveUpForNextMonth();  // what it has promised was for the last one
    ConversionSystem::Monsters monsters_;
    std::string season_;
};

// Which house was right, and what the player gets for it.
class FactionSeasonRewards final : public engine::Component {
public:
    void Setup(ConversionSystem::PendingSeasonRewards data);
    void Collect();
    void OnDisable() override { Data = {}; }  // the player has left without a look, and has the rewards all the same

    DESCRIBE(FactionSeasonRewards, base(engine::Component), method(Collect))

private:
    ConversionSystem::PendingSeasonRewards Data;
};

}  // namespace game
