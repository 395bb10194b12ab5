#pragma once
// The smithy, where three runes of one kind and strength become one that is stronger.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/monsters.h"
#include "data/monsters/incubators_and_runes.h"
#include "navigation/state_handlers.h"

namespace game {

class CraftingContent;

class CraftingSystem final
    : public ListenerHandlerSingleton<CraftingSystem, IMessageHandler<MCraftRune, MsgSender::Server>,
                                      IStateHandler<State::Crafting>, IStateDataHandler<State::Crafting>> {
public:
    static constexpr int MinCraftCost = UtilityMethods::kRunesForOneBetter;

    engine::Ref<CraftingContent> ContentComponent;  // null while the screen isn't loaded
    RuneType CurrentType;                           // the open tab
    ContentRarity CurrentRarity;                    // strength of the rune to craft; Invalid: none is selected
    bool IsSuggestion = false;                      // CurrentRarity was selected for the player, not by them
    int CurrentDesiredCount = 1;

    CraftingSystem();
    void SetState(RuneType type);
    void SetRarity(ContentRarity rarity);
    unsigned GetSourcePID() const;  // of the runes that are used up; 0 if none is selected
    unsigned GetDesiredPID() const;

    // ---- What can be crafted ----
    bool HasEnoughRuneToCraft() const;
    int CraftRuneAvailabilityCount(RuneType runeType) const;  // how many strengths have enough runes for a stronger one
    RuneType GetRuneType(ContentRarity rarity) const;         // the first kind with enough runes; Invalid: none

    // ---- The screen ----
    void ShowCraftingUI();
    void UpdateRunes();
    void UpdateCrafting();
    void UpdateCost();
    void IncrementDesiredAmount();
    void DecrementDesiredAmount();
    void Craft();
    void CraftQuery() { Craft(); }
    void CraftUnavailable();

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    int StateListenerPriority(State::Crafting) const override { return 1; }
    void OnEnterState(State::Crafting, State::Type previousState) override;
    void OnExitState(State::Crafting, State::Type nextState) override;

    DESCRIBE(CraftingSystem, base(engine::Component))

private:
    engine::Routine Handle(MCraftRune::SMsg reply) override;
};

}  // namespace game
