#pragma once
// The choice of a battle, which opens over the map at the place that the player taps: he looks at the battles of the
// chapter page by page, and fights or raids the one that he sees. Without the screen, a quick battle begins at once:
//
//   BattleSelectView::Instance()->QuickBattleSelect(-1);
//
// The pages are in battle_select_content_scroller.h, what stands on each in battle_select_content.h.

#include <optional>

#include "battle/select/key_purchaser.h"
#include "combat/team/friendling_option_data.h"
#include "content/types/states.h"
#include "content/types/vocabulary.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/battles.h"
#include "data/messages/cheats.h"
#include "data/records/set_data.h"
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
    engine::Ref<BattleSelectContentScroller> ContentScroller;  // while it is loaded

    // ---- What is about to be fought ----
    std::shared_ptr<BattleTableEntry> PendingBattle;
    BattleTier PendingDifficulty = BattleTier::Normal;
    int PendingSubchapter = 0;
    int TotalDisplayedBattleRating = 0;
    std::optional<game::FriendlingOptionData> FriendlingOptionData;
    // Who offers to help at each place, by its PID. They wait there until the next battle begins.
    struct Company {
        std::vector<game::FriendlingOptionData> Offers;
        std::optional<unsigned> Chosen{};  // at first nobody is: the first one helps
    };
    engine::OrderedMap<int, Company> CompanyAt;
    void SetCurrentContentPanel(const BattleSelectContent& panel);  // what that one shows

    // Where a lost battle sends the player back; -1: nowhere.
    int NodeRedirectPID = -1;
    BattleTier NodeRedirectDifficulty = BattleTier::Normal;
    int AnotherTeamAt = -1;  // the place whose page opens with the team that suits

    // ---- Into the battle ----
    void TryEnterBattle() { CheckKeysBeforeBattleEnter(); }
    void CheckKeysBeforeBattleEnter();  // asks first, when a chest would be missed
    void ConfirmBattleEnter();
    static bool OpensChest(const BattleTableEntry& battle, BattleTier tier);  // with what he has now

    // A battle without a choice, with the first team that is complete; -1: the next one of the road that is chosen.
    static bool CanQuickBattle();
    static int NextBattlePID();
    void QuickBattleSelect(int battlePIDOverride);

    // ---- The rewards without the battle ----
    void Raid();
    void RaidAgain(int times);          // one after the other, added to what the first one has brought
    engine::Event<> RaidCompleteEvent;  // the player has taken what it gave

    // ---- Keys ----
    void ShowKeyOrBattlePurchasePrompt();
    void ShowKeyPurchasePrompt();
    void BattleWithoutKeys();
    bool PendingBattleEnterAfterKeysPurchase = false;

    engine::Routine ScrollToNodeExternal(int nodePID);  // the map goes there, behind the screen
    void CheatSkip() {}                                 // nothing is skipped here

    engine::Routine Handle(MBattleEnter::SMsg reply) override;
    engine::Routine Handle(MCheatSkipBattle::SMsg reply) override;
    engine::Routine Handle(MBattleRaid::SMsg reply) override;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::BattleSelect, State::Type previousState) override;
    void OnExitState(State::BattleSelect, State::Type nextState) override;

    DESCRIBE(BattleSelectView, base(engine::Component), fields(SafeZoneScaler))

private:
    void SendRaid();
    void OnKeysBought() override;
    bool HasKeyNow() const override;
    static const NodeDataTableEntry* FindNode(const UserData& user);
    engine::Routine LoadQuickBattle(int chapter, int battlePIDOverride);

    int raids_left_ = 0;              // still to be sent, of those that come together
    bool is_raiding_again_ = false;   // their rewards are added to those that are shown already
    std::vector<SetData> level_ups_;  // shown after the last one
    engine::TaskHandle loads_;        // the battles of a chapter, for a quick one
};

}  // namespace game
