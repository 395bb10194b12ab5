#pragma once
// Tabs that each choose one of the player's three teams, for the story or for the arena.

#include "core/record/data_object.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class TeamData;
class UserData;
class UserPvPData;

// The base of the tabs for the story and of those for the arena.
class TeamTab : public engine::Component {
public:
    enum class Location { Collection, BattleSelect };  // where teams are put together; where one is picked for a battle
    Location ButtonLocation = Location::Collection;
    int TeamIndex = 0;

    bool Unselectable() const;  // a team with an empty place can't be picked for a battle
    bool CurrentTeam() const;

    void SelectTeam();
    void TryShowQuickplayTooltip();  // says that this team fights next, if it is full and another one is current
    void UpdateUI();

    void Awake() override;

    DESCRIBE(TeamTab, base(Component),
             fields(ButtonLocation, TeamIndex, SelectedSprite, UnselectedSprite, UnselectableSprite, SelectedFontColor,
                    UnselectedFontColor, UnselectableFontColor, Button, Text),
             optional(SelectedArrow, ImageComponent), method(SelectTeam, TryShowQuickplayTooltip))

protected:
    virtual const TeamData& Teams() const = 0;
    virtual Property<int>& ActiveTeam() const = 0;
    std::string Label() const { return std::string(1, char('A' + TeamIndex)); }

    engine::Ref<engine::Text> Text;

private:
    bool HasGap() const;

    engine::Sprite SelectedSprite, UnselectedSprite, UnselectableSprite;
    engine::Color SelectedFontColor, UnselectedFontColor, UnselectableFontColor;
    engine::Ref<engine::Object> SelectedArrow;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Image> ImageComponent;  // the tab's own image, unless a template names another
};
DESCRIBE_ENUM(TeamTab::Location, Collection, BattleSelect)

class TeamPanelButton final : public TeamTab, public IDataObserver<UserData> {
public:
    void Awake() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(TeamPanelButton, base(TeamTab))

private:
    const TeamData& Teams() const override;
    Property<int>& ActiveTeam() const override;
};

// Has a badge while its team isn't full.
class PvPTeamPanelButton final : public TeamTab, public IDataObserver<UserPvPData> {
public:
    void UpdateNotification();

    void Awake() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) override;

    DESCRIBE(PvPTeamPanelButton, base(TeamTab), fields(TeamNotification))

private:
    const TeamData& Teams() const override;
    Property<int>& ActiveTeam() const override;

    engine::Ref<engine::Object> TeamNotification;
};

class TeamButton final : public engine::Component {
public:
    engine::Ref<engine::Image> ActiveImage, InactiveImage;
    engine::Ref<engine::Button> SelectButton;
    bool IsActive = false;

    void Activate() { Set(true); }
    void Deactivate() { Set(false); }

    DESCRIBE(TeamButton, base(engine::Component), fields(ActiveImage, InactiveImage, IsActive), optional(SelectButton),
             method(Activate, Deactivate))

private:
    void Set(bool active);
};

}  // namespace game
