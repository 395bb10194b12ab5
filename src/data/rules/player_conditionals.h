#pragma once
// Conditions in content records that depend on the player.

#include <string>

#include "content/catalogue/generic_conditional.h"
#include "content/types/vocabulary.h"
#include "data/rules/feature_controller.h"

namespace game {

class UserCurrencyData;
class UserData;

// These two provide the player's records. Until these have been loaded, they provide empty ones.
class UserDataConditional : public GenericConditionalBase {
public:
    DESCRIBE(UserDataConditional, base(GenericConditionalBase))

protected:
    void CollectData() const override;
    mutable std::shared_ptr<const UserData> userData;
};

class UserCurrencyDataConditional : public GenericConditionalBase {
public:
    DESCRIBE(UserCurrencyDataConditional, base(GenericConditionalBase))

protected:
    void CollectData() const override;
    mutable std::shared_ptr<const UserCurrencyData> userCurrencyData;
};

// ---- Progress ----

class PlayerLevelConditional final : public UserDataConditional {
public:
    int Level = 0;  // the lowest level that passes
    DESCRIBE(PlayerLevelConditional, base(UserDataConditional), fields(Level))

protected:
    bool InternalCheckCondition() const override;
};

class BattleCompleteConditional final : public UserDataConditional {
public:
    int Node = 0;  // a battle of the story
    BattleTier Tier = BattleTier::Normal;
    DESCRIBE(BattleCompleteConditional, base(UserDataConditional), fields(Node, Tier))

protected:
    bool InternalCheckCondition() const override;
};

class FeatureUnlockedConditional final : public GenericConditionalBase {
public:
    game::Feature Feature = game::Feature::None;
    DESCRIBE(FeatureUnlockedConditional, base(GenericConditionalBase), fields(Feature))

protected:
    bool InternalCheckCondition() const override { return FeatureController::IsFeatureUnlocked(Feature); }
};

class ActiveBattleTierConditional final : public UserDataConditional {
public:
    BattleTier Tier = BattleTier::Normal;
    DESCRIBE(ActiveBattleTierConditional, base(UserDataConditional), fields(Tier))

protected:
    bool InternalCheckCondition() const override;
};

class HasSeasonalEventConditional final : public UserDataConditional {  // the player takes part in one that is running
public:
    DESCRIBE(HasSeasonalEventConditional, base(UserDataConditional))

protected:
    bool InternalCheckCondition() const override;
};

// Passes while the guest of an event is here, which may also be after the event: the guest waits for the player.
class HasGuestConditional final : public UserDataConditional {
public:
    Feature Event = Feature::SeasonalEvents;  // or ChallengeEvents
    DESCRIBE(HasGuestConditional, base(UserDataConditional), fields(Event))

protected:
    bool InternalCheckCondition() const override;
};

class HasHadCalendarConditional final : public UserDataConditional {  // the player has completed or started it
public:
    int CalendarID = -1;
    DESCRIBE(HasHadCalendarConditional, base(UserDataConditional), fields(CalendarID))

protected:
    bool InternalCheckCondition() const override;
};

// ---- Creatures ----

class StarterMonsterConditional final : public UserDataConditional {
public:
    int starter = -1;  // -1: the player hasn't chosen one yet
    DESCRIBE(StarterMonsterConditional, base(UserDataConditional), fields(starter))

protected:
    bool InternalCheckCondition() const override;
};

class HasMonsterConditional final : public UserDataConditional {
public:
    int monster = -1;  // the PID of its species
    DESCRIBE(HasMonsterConditional, base(UserDataConditional), fields(monster))

protected:
    bool InternalCheckCondition() const override;
};

class HasElementConditional final : public GenericConditionalBase {
public:
    game::ElementType ElementType = game::ElementType::All;
    int Count = 1;  // the player needs at least this many creatures of the element
    DESCRIBE(HasElementConditional, base(GenericConditionalBase), fields(ElementType, Count))

protected:
    bool InternalCheckCondition() const override;
};

// ---- Kinds of players ----

class IsPAUConditional final : public UserDataConditional {
public:
    bool Is_PAU = true;  // whether the player has ever paid for something
    DESCRIBE(IsPAUConditional, base(UserDataConditional), fields(Is_PAU))

protected:
    bool InternalCheckCondition() const override;
};

class CohortConditional final : public UserDataConditional {
public:
    std::string Cohort, Group;
    DESCRIBE(CohortConditional, base(UserDataConditional), fields(Cohort, Group))

protected:
    bool InternalCheckCondition() const override;
};

// Checks a value that a WriteGenericUserDataValue has stored.
class CompareGenericUserDataValueConditional final : public UserDataConditional {
public:
    std::string Key, Value;
    DESCRIBE(CompareGenericUserDataValueConditional, base(UserDataConditional), fields(Key, Value))

protected:
    bool InternalCheckCondition() const override;
};

}  // namespace game
