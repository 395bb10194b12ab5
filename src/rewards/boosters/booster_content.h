#pragma once
// The screen of boosters: the active ones, and those that the player can use or buy.

#include <functional>

#include "navigation/state_components.h"
#include "rewards/boosters/booster_item.h"

namespace game {

class BoosterSection : public engine::Component {
public:
    std::vector<engine::Ref<BoosterItem>> Items;

    virtual void CreateList();
    virtual void RefreshList() {}
    virtual void OnActivateBoosterItem(unsigned boosterPID) {}
    virtual void OnDeactivateBoosterItem(unsigned boosterPID) {}
    virtual void OnPurchaseBoosterItem(unsigned boosterPID) {}

    DESCRIBE(BoosterSection, base(engine::Component), fields(BoosterItemTemplate, Section, ItemGrid))

protected:
    BoosterItem* Find(unsigned boosterPID) const;  // null if there is none
    void Add(unsigned boosterPID, BoosterState state);
    void Remove(BoosterItem* item);
    // Sorts the items by `place`, the lowest first, and hides the section if it is empty.
    void SortAndShow(const std::function<double(const BoosterItem&)>& place);

    engine::Ref<BoosterItem> BoosterItemTemplate;
    engine::Ref<engine::Object> Section, ItemGrid;  // the whole section; the parent of its items
};

class BoosterActiveSection final : public BoosterSection {
public:
    void CreateList() override;
    void RefreshList() override;
    void OnActivateBoosterItem(unsigned boosterPID) override;
    void OnDeactivateBoosterItem(unsigned boosterPID) override;
    void OnPurchaseBoosterItem(unsigned boosterPID) override { OnActivateBoosterItem(boosterPID); }
    void ClearTimers();

    DESCRIBE(BoosterActiveSection, base(BoosterSection))

private:
    void Arrange();  // by remaining time
};

class BoosterAvailableSection final : public BoosterSection {
public:
    void CreateList() override;
    void RefreshList() override;
    void OnActivateBoosterItem(unsigned boosterPID) override;
    void OnDeactivateBoosterItem(unsigned boosterPID) override;
    void OnPurchaseBoosterItem(unsigned boosterPID) override;

    DESCRIBE(BoosterAvailableSection, base(BoosterSection))

private:
    void Arrange();  // the player's own first, then those for sale; both in the order of the table
};

class BoosterContent final : public StateContentComponent<> {
public:
    engine::Ref<BoosterActiveSection> ActiveSection;
    engine::Ref<BoosterAvailableSection> AvailableSection;

    void Initialize();
    void ShowContent();
    void Close() { GetObject()->SetActive(false); }
    void ClearTimer();
    void OnActivateBoosterItem(unsigned boosterPID);
    void OnDeactivateBoosterItem(unsigned boosterPID);
    void OnPurchaseBooster(unsigned boosterPID);

    DESCRIBE(BoosterContent, base(engine::Component), base(StateCameras), fields(ActiveSection, AvailableSection))
};

}  // namespace game
