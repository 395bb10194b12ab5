#pragma once
// Drag and drop for teams: tiles of the collection give creatures, places in a team take and give them.

#include "data/records/team_data.h"
#include "engine/ui/image.h"
#include "monsters/tokens/token.h"

namespace game {

class MonsterCollectionItem;
class StatComparison;
class TeamMemberPanel;

DESCRIBED_ENUM(MonsterComparisonType, Current, Matched, Maxed)

namespace TeamSlots {

// Returns the teams that the current screen edits: the arena's teams in the arena, else those of the story.
TeamData& Current();
int CurrentIndex();

// Whether a creature is in one of the teams that Current() returns. In the arena, this ignores teams that don't fight,
// as in a league with only one round.
bool IsInTeam(int muid);

// Whether a creature may join a team: the player still has it, and, in the arena, it isn't in the team of another
// round. Taps, drags, suggestions and undo all follow this rule.
bool MayJoin(int muid, int team = CurrentIndex());

}  // namespace TeamSlots

// A creature that the player is moving into a team.
class MonsterToken final : public TokenBase<MonsterTokenData> {
public:
    static constexpr float kFlightSeconds = 0.18f;  // to its place, when it is let go
    engine::Ref<MonsterCollectionItem> MonsterItem;
    engine::Ref<game::StatComparison> StatComparison;

    void SetupToken();
    void ShowStats(MonsterComparisonType type);
    void GrabbedBy(engine::Vec2 screen_point) override;
    void Follow(engine::Vec2 screen_point) override;
    void Wait() override;

    bool IsCarried() const { return floating_for_ < 0; }
    engine::Vec2 Finger() const { return finger_; }  // in screen coordinates

    void Update() override;

    DESCRIBE(MonsterToken, base(ITokenBase), fields(MonsterItem, StatComparison))

protected:
    void Leave(ITokenSlot* slot) override;

private:
    engine::Vec2 movement_;  // the latest movement, which fades out; the creature tilts with it
    engine::Vec2 finger_;
    engine::Vec2 grip_;        // from the finger to the creature's middle; moves towards kAboveFinger
    float floating_for_ = -1;  // seconds that it has been floating without a finger; -1: a finger carries it
};

// Stands for a place in a team, and not for a creature. At present no slot accepts it.
class TeamMemberToken final : public TokenBase<IndexTokenData> {
public:
    std::vector<engine::Sprite> BGSprites;
    engine::Ref<engine::Image> BG;

    bool CheckDepositInternal(const ITokenSlot& slot) const override;
    void SetBGSprite();

    DESCRIBE(TeamMemberToken, base(ITokenBase), fields(BGSprites, BG))
};

class MonsterSlot : public TokenSlotBase<MonsterTokenData> {
protected:
    ITokenBase* GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) override;
};

class TeamMemberSlot final : public MonsterSlot {
public:
    engine::Ref<TeamMemberPanel> OwningMemberPanel;
    std::shared_ptr<MonsterData> TeamMemberData;

    void Awake() override { TokenOffset = {0, 100}; }
    bool CanGive() const override;

    DESCRIBE(TeamMemberSlot, base(ITokenSlot), fields(OwningMemberPanel))

private:
    std::shared_ptr<TokenData> GenerateTokenDataInternal() const override;
    ITokenBase* GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) override;
    void HandleFailedTokenDepositInternal(const TokenEventArgs& e) override;
    void HandleSuccessfulTokenDepositInternal(const TokenEventArgs&) override { TeamMemberData = nullptr; }
    void InitialiseSlotInternal(const std::shared_ptr<TokenData>& data) override;
    void PopulateSlotInternal(ITokenBase& token) override;
};

// A tile of the collection. It gives its creature, but takes none.
class TeamMemberMonsterSlot final : public MonsterSlot {
public:
    engine::Ref<MonsterCollectionItem> OwningMonsterCollectionItem;

    bool CanGive() const override;
    bool CheckType(const ITokenBase&) const override { return false; }

    DESCRIBE(TeamMemberMonsterSlot, base(ITokenSlot), fields(OwningMonsterCollectionItem))

private:
    std::shared_ptr<TokenData> GenerateTokenDataInternal() const override;
    ITokenBase* GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) override;
    void HandleFailedTokenDepositInternal(const TokenEventArgs& e) override;
    void HandleSuccessfulTokenDepositInternal(const TokenEventArgs& e) override;
};

}  // namespace game
