#pragma once
// Chooses one of the player's three teams for the arena: A, B or C. Its badge says that somebody is missing there.

#include "data/records/data_object.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace game {

class CreatureTile;
class MonsterData;
class UserPvPData;

class PvPTeamPanelButton final : public engine::Component, public IDataObserver<UserPvPData> {
public:
    enum class Location { Collection, BattleSelect };  // where teams are formed; where one is picked for a fight
    Location ButtonLocation = Location::Collection;
    int TeamIndex = 0;

    bool Unselectable() const;  // for a fight it must be whole
    bool CurrentTeam() const;

    void SelectTeam();
    void TryShowQuickplayTooltip();  // says that the team could be the one that plays by itself
    void UpdateUI();
    void UpdateNotification();

    void Awake() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) override;

    DESCRIBE(PvPTeamPanelButton, base(Component),
             fields(ButtonLocation, TeamIndex, SelectedSprite, UnselectedSprite, UnselectableSprite, SelectedFontColor,
                    UnselectedFontColor, UnselectableFontColor, SelectedArrow, Button, ImageComponent, Text,
                    TeamNotification),
             method(SelectTeam, TryShowQuickplayTooltip))

private:
    engine::Sprite SelectedSprite, UnselectedSprite, UnselectableSprite;
    engine::Color SelectedFontColor, UnselectedFontColor, UnselectableFontColor;
    engine::Ref<engine::Object> SelectedArrow, TeamNotification;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Image> ImageComponent;
    engine::Ref<engine::Text> Text;
};
DESCRIBE_ENUM(PvPTeamPanelButton::Location, Collection, BattleSelect)

// A member of such a team, on a small tile.
class ArenaTeamMonster final : public engine::Component {
public:
    void ShowMonster(const MonsterData& monster, bool hideElement);
    void ShowNobody();

    DESCRIBE(ArenaTeamMonster, base(Component), fields(Tile, Crown))

private:
    engine::Ref<CreatureTile> Tile;
    engine::Ref<engine::Object> Crown;  // only on the one who leads
};

}  // namespace game
