#pragma once
// Conditions of content records that look at the player.

#include <string>

#include "content/catalogue/generic_conditional.h"
#include "content/types/vocabulary.h"
#include "data/rules/feature_controller.h"

namespace game {

class UserCurrencyData;
class UserData;

// These two find the player's records. Before there are any, a new player's.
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
    int Level = 0;  // at least
    DESCRIBE(PlayerLevelConditional, base(UserDataConditional), fields(Level))

protected:
    bool InternalCheckCondition() const override;
};

class BattleCompleteConditional final : public UserDataConditional {
public:
    int Node = 0;  // of the story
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

class HasSeasonalEventConditional final : public UserDataConditional {  // takes part in one that still runs
public:
    DESCRIBE(HasSeasonalEventConditional, base(UserDataConditional))

protected:
    bool InternalCheckCondition() const override;
};

class HasHadCalendarConditional final : public UserDataConditional {  // or has it now
public:
    int CalendarID = -1;
    DESCRIBE(HasHadCalendarConditional, base(UserDataConditional), fields(CalendarID))

protected:
    bool InternalCheckCondition() const override;
};

// ---- Creatures ----

class StarterMonsterConditional final : public UserDataConditional {
public:
    int starter = -1;  // has not chosen yet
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
    int Count = 1;  // so many of that element, or more
    DESCRIBE(HasElementConditional, base(GenericConditionalBase), fields(ElementType, Count))

protected:
    bool InternalCheckCondition() const override;
};

// ---- Kinds of players ----

class IsPAUConditional final : public UserDataConditional {
public:
    bool Is_PAU = true;  // has paid for something, ever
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

// What a WriteGenericUserDataValue has noted before.
class CompareGenericUserDataValueConditional final : public UserDataConditional {
public:
    std::string Key, Value;
    DESCRIBE(CompareGenericUserDataValueConditional, base(UserDataConditional), fields(Key, Value))

protected:
    bool InternalCheckCondition() const override;
};

}  // namespace game
