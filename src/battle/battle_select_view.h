#pragma once
// The choice of a battle: who waits there, with which team, for what. It lies over the map, at the place that was chosen.

#include <optional>

#include "combat/team/friendling_option_data.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/state/state_handlers.h"
#include "data/messages/battles.h"
#include "data/vocabulary.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

struct BattleTableEntry;

class BattleSelectView final
    : public ListenerHandlerSingleton<BattleSelectView, IMessageHandler<MBattleEnter, MsgSender::Server>,
                                      IStateHandler<State::BattleSelect>> {
public:
    // ---- What is about to be fought ----
    std::shared_ptr<BattleTableEntry> PendingBattle;
    BattleTier PendingDifficulty = BattleTier::Normal;
    int PendingSubchapter = 0;
    int TotalDisplayedBattleRating = 0;
    std::optional<game::FriendlingOptionData> FriendlingOptionData;

    // Where the choice opens after a lost battle; -1: where the player is.
    int NodeRedirectPID = -1;
    BattleTier NodeRedirectDifficulty = BattleTier::Normal;

    void TryEnterBattle() { CheckKeysBeforeBattleEnter(); }
    void CheckKeysBeforeBattleEnter();
    void ConfirmBattleEnter();

    // A battle without a choice, with the first team that is complete; -1: the next one of the story.
    static bool CanQuickBattle();
    void QuickBattleSelect(int battlePIDOverride);

    engine::Routine Handle(MBattleEnter::SMsg reply) override;
    void OnEnterState(State::BattleSelect, State::Type previousState) override;

    DESCRIBE(BattleSelectView)
};

// What the player sees of it.
class BattleSelectContent final : public engine::Component {
public:
    void OnEnable() override { Refresh(); }
    void Refresh();
    void Fight();
    void Back();
    void ChooseTeam();

    DESCRIBE(BattleSelectContent, base(Component), fields(Name, Round, KeyNote, Enemies, Team, Stars),
             method(Fight, Back, ChooseTeam))

private:
    static void Fill(const std::vector<engine::Ref<engine::Image>>& places, const std::vector<engine::Sprite>& faces);

    engine::Ref<engine::Text> Name, Round, KeyNote;
    std::vector<engine::Ref<engine::Image>> Enemies, Team, Stars;
};

}  // namespace game
