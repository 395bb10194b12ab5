#pragma once
// The battle selection. It opens at the map node that the player taps, and shows the battles of the chapter page by
// page. The player fights or raids the visible one. A quick battle starts without this screen:
//
//   BattleSelectView::Instance()->QuickBattleSelect(-1);
//
// The pages are in battle_select_content_scroller.h, the content of each page is in battle_select_content.h.

#include <optional>

#include "battle/select/key_purchaser.h"
#include "combat/team/friendling_option_data.h"
#include "content/types/states.h"
#include "content/types/vocabulary.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/battles.h"
#include "data/messages/cheats.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "navigation/state_handlers.h"

namespace game {

class BattleSelectContent;
class BattleSelectContentScroller;
class SafeZoneRectScaler;
class UserData;
struct BattleTableEntry;
struct NodeDataTableEntry;

class BattleSelectView final
    : public ListenerHandlerSingleton<BattleSelectView, IMessageHandler<MBattleEnter, MsgSender::Server>,
                                      IMessageHandler<MCheatSkipBattle, MsgSender::Server>,
                                      IMessageHandler<MBattleRaid, MsgSender::Server>,
                                      IStateHandler<State::BattleSelect>, IStateDataHandler<State::BattleSelect>>,
      public KeyPurchaser {
public:
    BattleSelectView() : KeyPurchaser(static_cast<engine::Component&>(*this)) {}

    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;
    engine::Ref<BattleSelectContentScroller> ContentScroller;  // null while the screen isn't loaded

    // ---- The selected battle ----
    std::shared_ptr<BattleTableEntry> PendingBattle;
    BattleTier PendingDifficulty = BattleTier::Normal;
    int PendingSubchapter = 0;
    int TotalDisplayedBattleRating = 0;
    std::optional<game::FriendlingOptionData> FriendlingOptionData;
    // The friendlings that are offered at each map node, by its PID. They stay the same until a battle of the story
    // begins.
    struct Company {
        std::vector<game::FriendlingOptionData> Offers;
        std::optional<unsigned> Chosen{};  // a PID; without one, the first offer is selected
    };
    engine::OrderedMap<int, Company> CompanyAt;
    void SetCurrentContentPanel(const BattleSelectContent& panel);  // selects the battle on that page

    // An easier battle to which the player was sent after a defeat; -1: none. Nothing reads these two.
    int NodeRedirectPID = -1;
    BattleTier NodeRedirectDifficulty = BattleTier::Normal;

    // ---- Into the battle ----
    void TryEnterBattle() { CheckKeysBeforeBattleEnter(); }
    // Starts the battle. A player without a team, or without a key for the first victory's chest, is told so instead.
    void CheckKeysBeforeBattleEnter();
    void ConfirmBattleEnter();
    static bool OpensChest(const BattleTableEntry& battle, BattleTier tier);  // with the player's present keys

    static bool CanQuickBattle();  // false until the tables and the data of the map are loaded
    static int NextBattlePID();    // at the selected difficulty; the last battle if all are won
    // Starts a battle without this screen, with a complete team if the player has one. -1: the next battle. If the
    // player must clear an obstacle before this battle, takes them there instead.
    void QuickBattleSelect(int battlePIDOverride);

    // ---- Raids: rewards without a battle ----
    void Raid();
    engine::Event<> RaidCompleteEvent;  // the player has claimed the rewards

    // ---- Keys ----
    void ShowKeyOrBattlePurchasePrompt();
    void ShowKeyPurchasePrompt();
    void BattleWithoutKeys();
    bool PendingBattleEnterAfterKeysPurchase = false;

    engine::Routine ScrollToNodeExternal(int nodePID);  // scrolls the map behind the screen
    void CheatSkip() {}

    engine::Routine Handle(MBattleEnter::SMsg reply) override;
    engine::Routine Handle(MCheatSkipBattle::SMsg reply) override;
    engine::Routine Handle(MBattleRaid::SMsg reply) override;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::BattleSelect, State::Type previousState) override;
    void OnExitState(State::BattleSelect, State::Type nextState) override;

    DESCRIBE(BattleSelectView, base(engine::Component), optional(SafeZoneScaler))

private:
    void OnKeysBought() override;
    bool HasKeyNow() const override;
    static const NodeDataTableEntry* FindNode(const UserData& user);
    engine::Routine LoadQuickBattle(int chapter, int battlePIDOverride);

    engine::TaskHandle loads_;  // LoadQuickBattle, while it runs
};

}  // namespace game
