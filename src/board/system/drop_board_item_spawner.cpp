/*
 * Chooses the types of the new blocks for one column, takes unused blocks from the board and hands
 * them to the caller's callback. Initialise() loads the column's fixed spawns and draws the
 * weights, and Spawn() waits until that is done. The spawn turn, which is the refill counter of
 * DropCollectionSystem, then decides: a turn with a fixed list gets exactly that list, while other
 * turns roll on the weighted table. Before a roll, two hooks switch entries on or off by the
 * board's limits and scale their weights by the current modifiers.
 */
#include "board/system/drop_board_item_spawner.h"

#include "board/core/drop_game_board.h"
#include "board/drop_collection_spawn_table.h"
#include "board/match/changing_blocks.h"
#include "board/system/drop_collection_system.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/util/extension_methods.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/scene/reference.h"

namespace game {

namespace {

// An ID that names no block type becomes Inactive, which the callers take to mean "no block".
BlockType TypeOf(const RollTableObjectBase& entry) {
    return engine::ParseEnum(entry.ObjectID, BlockType::Inactive);
}

int SpawnTurn() {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    return system ? system->CurrentSpawnIndex : 0;
}

// The list must not be empty, so callers check that first. The entry is removed, so repeated calls
// on one list don't return the same entry twice.
BlockType TakeAny(std::vector<BlockType>& types) {
    const auto taken = types.begin() + engine::RandomInt(0, int(types.size()));
    const BlockType type = *taken;
    types.erase(taken);
    return type;
}

// The leader is the first member with monster data, not necessarily the first slot. With the
// members -1, 12 and 7, the empty slot is skipped and 12 decides, if it has data.
ElementType LeaderElement() {
    const auto user = UtilityMethods::User();
    const UserTeamData* team = user ? user->UserTeamData.GetCurrentTeamData() : nullptr;
    if (!team) return ElementType::None;
    for (const int member : team->Members)
        if (const auto monster = member < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(member))
            return monster->Element;
    return ElementType::None;
}

// Resolves the types Leader, WeakerLeader and StrongerLeader, which depend on the leader's element.
BlockType Resolve(BlockType type) {
    switch (type) {
        case BlockType::Leader:
            return UtilityMethods::GetBlockTypeFromElement(LeaderElement());
        case BlockType::WeakerLeader:
            return UtilityMethods::GetBlockTypeFromElement(ExtensionMethods::GetWeakerElement(LeaderElement()));
        case BlockType::StrongerLeader:
            return UtilityMethods::GetBlockTypeFromElement(ExtensionMethods::GetStrongerElement(LeaderElement()));
        default:
            return type;
    }
}

}  // namespace

// ---- Set-up ----

void DropBoardItemSpawner::Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) {
    ICollectableSpawner::Initialise(Config, SpawnTableOverride);
    HealthBlockSpawnTurn = Global::CConfig->HealingSpawnDelay;
    if (const DropCollectionSystem* system = DropCollectionSystem::TypedInstance())
        GameBoardReference = system->GameBoardInstance;
    if (const auto* config = dynamic_cast<const DropCollectionConfigTableEntry*>(Config)) {
        // InitialiseSpawnWeights() reads DropConfig, so this has to be set before the call below.
        DropConfig = config;
        ObstacleSpawnTurn = config->ObstacleSpawnDelay;
        InitSpawnTable(SpawnTableOverride.empty() ? config->SpawnTable : SpawnTableOverride);
        InitialiseSpawnWeights();
    }
    // Spawn() waits for this flag, so it is set last. It is also set if the configuration is of
    // another type; then there are no fixed spawns and the weights of the table stay as they are.
    IsInitialised = true;
}

// Keeps only what the table says about this column, by turn. A row for turn 3 that names only
// column 2 is therefore stored by the spawner of column 2 and ignored by the others. If the table
// isn't found, nothing is stored and blocks are rolled.
void DropBoardItemSpawner::InitSpawnTable(const std::string& tableName) {
    const auto* table = DropCollectionSpawnTable::Instance()->GetTable(tableName);
    if (!table) return;
    for (const auto& [pid, row] : table->Data) {
        if (const auto* types = row->SpawnValues.Find(ColumnIndex)) SpawnTypeTable[row->Turn] = *types;
        if (const int* weight = row->SpawnWeights.Find(ColumnIndex)) SpawnWeightTable[row->Turn] = *weight;
    }
}

// Draws the weights for this battle: up to four random elements get one of the `weights` each, healing blocks have a
// weight of their own, and all other blocks get RemainingBlockWeight.
void DropBoardItemSpawner::InitialiseSpawnWeights() {
    if (!DefaultSpawnTable) return;
    const auto entries = DefaultSpawnTable->GetLootObjectsByType<RollTableObjectBase>(true);
    std::vector<BlockType> elements;
    for (const auto& entry : entries)
        if (UtilityMethods::IsElementalBlockType(TypeOf(*entry))) elements.push_back(TypeOf(*entry));
    // This is only logged: healing and the remaining blocks still get their weights below.
    if (elements.empty())
        engine::LogError("The spawn table " + DefaultSpawnTable->TableID + " has no elemental blocks");

    // The order matters if there are fewer than four elements. With two, one gets the primary and
    // the other the secondary weight, and the last two weights go unused.
    const int weights[] = {DropConfig->PrimaryBlockWeight, DropConfig->SecondaryBlockWeight,
                           DropConfig->SecondaryBlockWeight, DropConfig->TertiaryBlockWeight};
    engine::OrderedMap<BlockType, int> chosen;
    for (const int weight : weights)
        if (!elements.empty()) chosen.TryAdd(TakeAny(elements), weight);
    chosen.TryAdd(BlockType::Healing, DropConfig->HealingSpawnWeight);
    for (const auto& entry : entries) {
        const int* weight = chosen.Find(TypeOf(*entry));
        entry->StartingDropWeight = float(weight ? *weight : DropConfig->RemainingBlockWeight);
        // DropBlocksPreRoll() multiplies DropWeight in place, while StartingDropWeight keeps the
        // value drawn for the battle.
        entry->DropWeight = entry->StartingDropWeight;
    }
}

// A weight fixed for this turn and column takes precedence over SpawnWeight, which Spawn() sets
// back to its initial value.
int DropBoardItemSpawner::GetCurrentSpawnWeight() const {
    const int* fixed = SpawnWeightTable.Find(SpawnTurn());
    return fixed ? *fixed : SpawnWeight;
}

// ---- Blocks ----

engine::Routine DropBoardItemSpawner::Spawn(SpawnCallback callback) {
    ObstaclesPendingSpawn = 0;
    co_await engine::Until([this] { return IsInitialised; });
    // Both flags depend on the turn and are read by DropBlockPreRoll(), so they must be up to date
    // before the first roll.
    UpdateHealthSpawning();
    UpdateObstacleSpawning();
    SpawnWeight = InitialSpawnWeight;
    // TryFixedSpawn() has already called the callback, so nothing may be rolled or reported after
    // it.
    if (TryFixedSpawn(callback)) co_return;

    // Roll all types before placing the first block, because new blocks would change the limits for the next roll.
    std::vector<BlockType> types;
    for (int i = 0; i < TableRollsPerSpawn && DefaultSpawnTable; ++i) {
        const BlockType type = RollType();
        if (type == BlockType::Inactive) continue;
        types.push_back(type);
        // Noted right after the roll, so that the next roll in this same loop already leaves out a
        // unique type.
        if (!engine::Contains(TypesSpawnedThisRound, type)) TypesSpawnedThisRound.push_back(type);
        if (UtilityMethods::IsObstacleBlockType(type)) ++ObstaclesPendingSpawn;
    }
    std::vector<engine::Object*> blocks;
    for (const BlockType type : types)
        if (engine::Object* block = RequestFreeBlock(SpawnTransform, type)) blocks.push_back(block);
    // Called even if the list is empty, for example because the board had no unused block.
    if (callback) callback(blocks);
}

// Required types come first and skip the table, so neither the weights nor the limits in
// DropBlockPreRoll() apply to them.
BlockType DropBoardItemSpawner::RollType() {
    if (!RequiredSpawnTypes.empty()) return TakeAny(RequiredSpawnTypes);
    DefaultSpawnTable->RegisterObjectPreRoll<RollTableObjectBase>(
        this, [this](RollTableObjectBase& entry) { DropBlockPreRoll(entry); });
    DefaultSpawnTable->PreRollEvent.Add(this, &DropBoardItemSpawner::DropBlocksPreRoll);
    const auto rolled = DefaultSpawnTable->RollOnce();
    DefaultSpawnTable->ResetObjects();  // RollOnce() skips this if nothing can be rolled
    const BlockType type = rolled ? TypeOf(*rolled) : BlockType::Inactive;
    if (type != BlockType::Inactive) return type;

    // Nothing could be rolled, or the entry isn't a block. Take any element that falls onto this board.
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    // Here all elements are equally likely, whatever their weights. The list is a copy, so taking
    // from it changes nothing elsewhere.
    std::vector<BlockType> elements = system ? system->GetActiveElements() : std::vector<BlockType>();
    return elements.empty() ? BlockType::Inactive : TakeAny(elements);
}

// Returns null without a board, a parent or an unused block. The type is not set here, so the
// caller has to do it.
DropBlock* DropBoardItemSpawner::PlaceBlock(engine::Object* parent) {
    DropBlock* block = GameBoardReference && parent ? GameBoardReference->RequestInactiveBlock() : nullptr;
    if (!block) return nullptr;
    block->GetObject()->SetParent(parent, engine::Keep::Local);
    block->GetObject()->SetLocalPosition({});
    return block;
}

engine::Object* DropBoardItemSpawner::RequestFreeBlock(engine::Object* spawnTransform, BlockType blockType) {
    DropBlock* block = PlaceBlock(spawnTransform);
    if (!block) return nullptr;
    if (blockType == BlockType::Ice) {
        const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
        std::vector<BlockType> elements = system ? system->GetActiveElements() : std::vector<BlockType>();
        if (elements.empty()) return nullptr;
        // Ice goes onto a block that already has an element, so a random one is set first and the
        // ice second.
        block->SetBlockType(TakeAny(elements));
    }
    block->SetBlockType(blockType);
    return block->GetObject();
}

// Returns false only if the turn has no list, and then Spawn() rolls. A list that yields no blocks
// still counts as handled, so the column gets none. Example: Leader, Ice, Healing gives two
// blocks, one of the leader's element with ice on it and one for healing.
bool DropBoardItemSpawner::TryFixedSpawn(const SpawnCallback& callback) {
    const std::vector<BlockType>* types = SpawnTypeTable.Find(SpawnTurn());
    if (!types) return false;
    std::vector<engine::Object*> blocks;
    DropBlock* latest = nullptr;
    for (size_t i = 0; i < types->size(); ++i) {
        const BlockType type = Resolve((*types)[i]);
        if (type == BlockType::Inactive) continue;
        // A colour changer at the start of the list is a block of its own, but later in the list
        // it changes the block before it. Ice never gets its own block, so at the start it is
        // skipped.
        const bool changes_latest = type == BlockType::Ice || (type == BlockType::ColourChanger && i > 0);
        if (!changes_latest) {
            DropBlock* block = PlaceBlock(SpawnTransform);
            if (!block) continue;
            latest = block;
            blocks.push_back(block->GetObject());
        }
        if (!latest) continue;
        if (changes_latest && type == BlockType::ColourChanger) {
            const auto* data = latest->FindData(type);
            // The orb takes over the block's colour, which must be read before SetBlockType()
            // below changes the type.
            if (auto* orb = data ? dynamic_cast<ColourChangingOrb*>(data->CollectableBehaviour.Get()) : nullptr)
                orb->BlockType = latest->GetColour();
        }
        latest->SetBlockType(type);
    }
    if (callback) callback(blocks);
    return true;
}

// ---- Chances ----

void DropBoardItemSpawner::UpdateHealthSpawning() {
    // The turn itself is included: with a delay of 2, turns 0 and 1 have no healing blocks and
    // turn 2 is the first that may. Fixed spawns ignore this flag.
    AllowHealthSpawning = SpawnTurn() >= HealthBlockSpawnTurn;
}

void DropBoardItemSpawner::UpdateObstacleSpawning() {
    AllowObstacleSpawning = SpawnTurn() >= ObstacleSpawnTurn;
}

// Overwrites DropEnabled for the types that have a limit and leaves other types as the table has
// them.
void DropBoardItemSpawner::DropBlockPreRoll(RollTableObjectBase& sender) {
    const BlockType type = TypeOf(sender);
    switch (type) {
        case BlockType::Rock:
            sender.DropEnabled = AllowObstacleSpawning && GameBoardReference->CanColumnSpawnRock(ColumnIndex);
            break;
        case BlockType::Ice:
            sender.DropEnabled = GameBoardReference->CanSpawnIce();
            break;
        case BlockType::Healing:
            sender.DropEnabled = AllowHealthSpawning;
            break;
        case BlockType::SoftCurrency:
        case BlockType::HardCurrency:
            sender.DropEnabled = GameBoardReference->CanColumnSpawnCurrency(ColumnIndex, type);
            break;
        case BlockType::ColourChanger:
            sender.DropEnabled = GameBoardReference->CanSpawnColourChanger();
            break;
        default:
            break;
    }
    // This comes last and only switches off. Before the switch, its result could be overwritten by
    // one of the limits above.
    if (sender.IsUnique && engine::Contains(TypesSpawnedThisRound, type)) sender.DropEnabled = false;
}

// The modifiers are additions to a factor of 1: a weight of 20 with a modifier of 0.5 becomes 30,
// and 0 changes nothing. The result stays in the entry, so the weight has to be reset before the
// next roll, or 30 would grow to 45.
void DropBoardItemSpawner::DropBlocksPreRoll(RollTableBase&, RollTableBase::RollTableEventArgs& e) {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (!system) return;
    for (const auto& entry : e.TableObjects)
        entry->DropWeight *= 1 + system->BlockChanceModifiers[size_t(TypeOf(*entry))];
}

}  // namespace game
