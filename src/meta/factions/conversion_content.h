#pragma once
// The screen of the two houses: their points, the rewards at the end of the month, and the creatures that can move in.
// Its template is "houses/houses", a part of the collection's screen.

#include "engine/draw/sprite.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "meta/factions/conversion_system.h"
#include "navigation/state_components.h"

namespace game {

class FactionSeasonRewards;
class FactionShopPopup;

class ConversionContent final : public engine::Component {
public:
    void Open();
    void Refresh();  // updates this month's question and its rewards, and the points of both houses
    void Close();
    void UpdateFaction();  // the points of both houses
    void ShowCandidates();
    void UpdateProjection();  // what the selected creatures would bring
    void UpdateSeasonTimer();
    void ShowMovedIn();
    void ShowSeasonEnd(ConversionSystem::PendingSeasonRewards season);

    // ---- Buttons ----
    void Donate();
    void OpenFactionShop();
    void ShowReputationToolTip();  // explains how a house wins
    void ChooseElement(int tab);   // filters the creatures; the first tab shows all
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
    int element_ = 0, order_ = 0;        // the chosen tab, and the chosen order
    std::vector<engine::Sprite> faces_;  // of both hosts, glad and fierce; keeps them in memory
};

// Asks whether the creatures should really leave for good, and what should happen to the runes that they wear.
class FactionDonationConfirm final : public engine::Component {
public:
    void Show(ConversionSystem::Monsters monsters);
    void DonateNoRunes() { DoDonate(DonationOption::NoRunes); }
    void DonateLoseRunes() { DoDonate(DonationOption::DestroyRunes); }
    void DonateKeepRunes();  // the player pays for keeping them

    DESCRIBE(FactionDonationConfirm, base(engine::Component), method(DonateNoRunes, DonateLoseRunes, DonateKeepRunes))

private:
    void ShowMonsters(engine::Object& panel);
    void DoDonate(DonationOption option);
    bool GiveUpForNextMonth();  // closes the pop-up and returns true if the month has ended
    ConversionSystem::Monsters monsters_;
    std::string season_;
};

// The pop-up at the end of a month: it says which house has won, and then opens the chest with the player's rewards.
class FactionSeasonRewards final : public engine::Component {
public:
    void Setup(ConversionSystem::PendingSeasonRewards data);
    void Collect();
    void OnDisable() override { Data = {}; }  // the player already has the rewards, even without opening the chest

    DESCRIBE(FactionSeasonRewards, base(engine::Component), method(Collect))

private:
    ConversionSystem::PendingSeasonRewards Data;
};

}  // namespace game
