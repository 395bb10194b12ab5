#pragma once
// Places in a team that take creatures, and tiles that give them.

#include "data/records/team_data.h"
#include "engine/ui/image.h"
#include "monsters/tokens/token.h"

namespace game {

class MonsterCollectionItem;
class StatComparison;
class TeamMemberPanel;

DESCRIBED_ENUM(MonsterComparisonType, Current, Matched, Maxed)

namespace TeamSlots {

// The teams that the present screen edits: those for the arena there, else those of the story.
TeamData& Current();
int CurrentIndex();

// Whether a creature stands in one of them. In the arena those count that fight: a league of one round has one.
bool IsInTeam(int muid);

// Whether a creature may join a team: it still lives here, and in the arena nobody fights in two rounds. Taps, drags,
// suggestions and whatever is taken back ask this.
bool MayJoin(int muid, int team = CurrentIndex());

}  // namespace TeamSlots

// A creature on its way into a team.
class MonsterToken final : public TokenBase<MonsterTokenData> {
public:
    static constexpr float kFlight = 0.18f;  // seconds from where it is let go to its place
    engine::Ref<MonsterCollectionItem> MonsterItem;
    engine::Ref<game::StatComparison> StatComparison;

    void SetupToken();
    void ShowStats(MonsterComparisonType type);
    void GrabbedBy(engine::Vec2 screen_point) override;
    void Follow(engine::Vec2 screen_point) override;
    void Wait() override;

    bool IsCarried() const { return waits_since_ < 0; }
    engine::Vec2 Finger() const { return finger_; }  // on the screen

    void Update() override;

    DESCRIBE(MonsterToken, base(ITokenBase), fields(MonsterItem, StatComparison))

protected:
    void Leave(ITokenSlot* slot) override;

private:
    engine::Vec2 way_;  // the last way that the carried creature went, in units: it leans there
    engine::Vec2 finger_;
    engine::Vec2 grip_;  // from the finger to its middle; it comes to lie above the finger
    float waits_since_ = -1;
};

// A member of a team on his way to another place.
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

// A place in the team.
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

// A tile of the collection: it only gives.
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
