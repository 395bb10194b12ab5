#pragma once
// The smithy: three runes of one kind and strength become one that is stronger.
//
// What tutorials lead to, by name: "Craft" is the large button, "Rune1" to "Rune5" are the strengths.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/monsters.h"
#include "data/monsters/nests_and_runes.h"
#include "navigation/state_handlers.h"

namespace game {

class CraftingContent;

class CraftingSystem final
    : public ListenerHandlerSingleton<CraftingSystem, IMessageHandler<MCraftRune, MsgSender::Server>,
                                      IStateHandler<State::Crafting>, IStateDataHandler<State::Crafting>> {
public:
    static constexpr int MinCraftCost = UtilityMethods::kRunesForOneBetter;

    engine::Ref<CraftingContent> ContentComponent;  // while the screen is loaded
    RuneType CurrentType;                           // RuneElementSpawn at first
    ContentRarity CurrentRarity;                    // that of the rune to be made; Invalid: none is chosen
    bool IsSuggestion = false;                      // nobody has tapped that one yet
    int CurrentDesiredCount = 1;

    CraftingSystem();
    void SetState(RuneType type);
    void SetRarity(ContentRarity rarity);
    unsigned GetSourcePID() const;  // of the runes that go into it; 0 for none
    unsigned GetDesiredPID() const;

    // ---- What there is to make ----
    bool HasEnoughRuneToCraft() const;
    int CraftRuneAvailabilityCount(RuneType runeType) const;  // strengths of which there are enough for a better one
    RuneType GetRuneType(ContentRarity rarity) const;         // the first with enough of it; Invalid: none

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
