/*
 * Changes the runes and the lock of creatures and notes which species have been seen. The handlers
 * change the loaded records directly, but what a rune costs or gives back goes through
 * DevServerRewards::ApplyRewards. KeepRunes is for creatures that leave: it only checks the price
 * and builds the list, and its caller has to apply it.
 */
#include "server/monsters/dev_server_monsters.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/stats.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerMonsters)

// The old rune in this slot is given back for a price, or is lost.
Reply<MEquipRune> DevServerMonsters::Serve(MEquipRune::CMsg request, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const auto monster = Find(*monsters, request.MonsterID);
    // An unknown creature and an unknown species both give null here, so one test covers both, and
    // `monster` isn't null after it.
    const auto* kind = monster ? ContentLayer::GetDataObject<ContentMonsterData>(*monster->tid) : nullptr;
    if (!kind) throw Refusal(ErrorType::RunesBadMonster);
    // A creature has only three fields for runes, whatever its rarity allows. A limit of 5 still
    // gives the slots 0 to 2, a limit of 2 gives 0 and 1.
    const int slots = std::min(3, MonsterUpgradeDataTable::Instance()->GetMaxTotalRunesForRarity(kind->Rarity));
    if (request.RuneIndex < 0 || request.RuneIndex >= slots) throw Refusal(ErrorType::RunesInvalidSlot);

    const auto purse = co_await player.LoadData<UserCurrencyData>();
    MEquipRune::SMsg reply{.EquippedRune = request.DesiredRune};
    // A positive quantity gives something to the player, a negative one takes it.
    const auto add = [&reply](int type, unsigned pid, int quantity) {
        reply.Results.push_back({.RewardType = type,
                                 .Quantity = quantity,
                                 .ObjectId = pid,
                                 .TrackingSource = RewardSourceType::MonsterEquip});
    };
    constexpr int kRune = ZXObjectType::Rune;
    const ContentRuneData* old = monster->Runes()[size_t(request.RuneIndex)];
    // An empty slot needs neither branch. A rune that is kept costs its removal price and returns
    // as +1; one that is lost must be the one that the request names.
    if (old && request.KeepRune) {
        if (!purse->HasSufficientCurrency(old->_RemovalCostType, old->RemovalCostValue, 0))
            throw Refusal(ErrorType::RunesInsufficientCurrency);
        add(old->_RemovalCostType, 0, -old->RemovalCostValue);
        add(kRune, old->PID, 1);
    } else if (old && old->PID != request.BrokenRune) {
        throw Refusal(ErrorType::RunesInvalidSlot);  // the player was shown another rune there
    }
    // A desired rune of 0 just empties the slot. The purse doesn't contain the old rune yet, so
    // that one can't serve as the new rune.
    if (request.DesiredRune != 0) {
        if (!purse->HasSufficientCurrency(kRune, 1, request.DesiredRune))
            throw Refusal(ErrorType::RunesInsufficientCurrency);
        add(kRune, request.DesiredRune, -1);
        player.AfterPush([user = player.UserID(), rune = request.DesiredRune] {
            Stats::LogStat(user, StatType::EquipRune, 1, {Stats::PID(rune)});
        });
    }
    // Selects the field by index, so the order must match that of Runes(). The rune is set before
    // the creature is written as JSON below, so that the reply shows it.
    Property<unsigned>* const places[] = {&monster->rune_1, &monster->rune_2, &monster->rune_3};
    *places[request.RuneIndex] = request.DesiredRune;
    reply.Results = co_await DevServerRewards::ApplyRewards(player, std::move(reply.Results));
    reply.NewInitData = engine::ToJson(*monster);
    co_return reply;
}

std::vector<RewardData> DevServerMonsters::KeepRunes(const UtilityMethods::WornRunes& worn,
                                                     const UserCurrencyData& purse, RewardSourceType source) {
    // Without runes there is no price, so the purse isn't checked.
    if (worn.runes.empty()) return {};
    if (!purse.HasSufficientCurrency(worn.costType, worn.cost, 0)) throw Refusal(ErrorType::DonateInsufficientCurrency);
    // One price for all the runes comes first, then one entry for each rune, even if two have the
    // same PID.
    std::vector<RewardData> results{{.RewardType = worn.costType, .Quantity = -worn.cost, .TrackingSource = source}};
    for (const ContentRuneData* rune : worn.runes)
        results.push_back(
            {.RewardType = ZXObjectType::Rune, .Quantity = 1, .ObjectId = rune->PID, .TrackingSource = source});
    return results;
}

Reply<MLockMonster> DevServerMonsters::Serve(MLockMonster::CMsg request, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    // Sets the requested state instead of switching it, so a repeated request changes nothing. An
    // unknown id is ignored.
    if (const auto monster = Find(*monsters, request.MonsterID)) monster->IsLocked = request.LockedState;
}

Reply<MEncyclopediaUpdate> DevServerMonsters::Serve(MEncyclopediaUpdate::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    // The PID is used as the position of a bit, so negative ones are skipped. Species already
    // marked are left alone.
    for (const int pid : request.MonsterPIDs)
        if (pid >= 0 && !user->encyclopediaSeen->GetBit(pid)) user->SetMonsterSeen(pid);
}

}  // namespace game
