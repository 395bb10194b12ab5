#pragma once
// The screen of boosters: those that run, the next to end first, and those that the player can use or buy.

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
    BoosterItem* Find(unsigned boosterPID) const;  // null when there is none
    void Add(unsigned boosterPID, BoosterState state);
    void Remove(BoosterItem* item);
    // The lowest first. Hidden without any.
    void SortAndShow(const std::function<double(const BoosterItem&)>& place);

    engine::Ref<BoosterItem> BoosterItemTemplate;
    engine::Ref<engine::Object> Section, ItemGrid;  // the whole; where they stand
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
    void Arrange();  // the next to end first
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
    void Arrange();  // the player's own first, each in the order of the table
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
