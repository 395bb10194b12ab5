/*
 * Plays whole battles on an invented player, with a referee object that answers the battle's
 * messages where a server otherwise would. LoadContent has to finish first, because the
 * constructor reads the tables while it fills the global records and starts the referee's Play.
 * From then on, each Advance looks at the battle between two frames. Message handlers or Advance
 * itself set the referee's outcome, and that ends the caller's loop. End takes everything apart.
 * Records, loaders and combat systems are shared singletons, so two battles at a time would write
 * over each other.
 */
#include "devtools/standalone_battle.h"

#include "arena/pvp_team_combat_system.h"
#include "arena/pvp_teams.h"
#include "battle/battle_loader.h"
#include "battle/pvp_battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/drop_collection_spawn_table.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/player_effects_data_table.h"
#include "content/tables/player_levels_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/messages/player.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "devtools/arena_opponent.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "loot/loot_tables.h"
#include "loot/rollable_managers.h"
#include "server/cloud/rivals.h"
#include "tutorial/dialogue/dialogue_data_table.h"

namespace game {

namespace {

template <class Team>
void AddTeam(engine::Object* system, const char* name, CombatOrientation side) {
    engine::Object::Create(name, system)->Add<Team>()->Orientation = side;
}

// Both teams become children of the object that holds the combat system, the player's on the left
// and the enemy's on the right.
template <class System, class Ours, class Theirs>
void MakeFight(engine::Scene& scene) {
    engine::Object* system = engine::Object::Create("Combat", scene);
    system->Add<System>();
    AddTeam<Ours>(system, "PlayerTeam", CombatOrientation::Left);
    AddTeam<Theirs>(system, "EnemyTeam", CombatOrientation::Right);
}

// No scene file fills the references between these components, so they are connected by hand. The
// board takes two roles: it is the system's collector as well as its game board.
void MakeBoard(engine::Scene& scene) {
    engine::Object* object = engine::Object::Create("Board", scene);
    auto* system = object->Add<DropCollectionSystem>();
    auto* board = object->Add<DropGameBoard>();
    system->InputController = object->Add<DropController>();
    system->Collector = board;
    system->GameBoardInstance = board;
    system->DangerZone = object->Add<DropDangerZoneCollector>();
    system->OpponentCollector = object->Add<DropOpponentCollector>();
    board->BlockBucket = engine::Object::Create("Bucket", object)->Add<DropBlockBucket>();
}

// LoadContent registers this as a source of scenes for Look::Bare. Names must match exactly; for
// any other name it returns false and leaves the scene untouched.
bool BuildScene(std::string_view name, engine::Scene& scene) {
    if (name == "CombatTagTeam")
        MakeFight<TagTeamCombatSystem, PlayerTagTeam, AITagTeam>(scene);
    else if (name == "CombatPvPTeam")
        MakeFight<PvPTeamCombatSystem, PlayerPvPTeam, AIPvPTeam>(scene);
    else if (name == "CollectionMonsterDrop")
        MakeBoard(scene);
    else
        return false;
    return true;
}

// Creates a player who owns only these creatures, and has come far enough for everything that a battle can have.
void MakePlayer(const std::vector<StandaloneBattle::Monster>& monsters, bool has_leader) {
    // Replaces the player that the data layer held before. Both records are created first, since
    // everything below writes into them.
    DataLayer& records = *DataLayer::Instance();
    records.UserGameData = std::make_shared<UserData>();
    records.UserCurrencyData = std::make_shared<UserCurrencyData>();
    DataLayer::UserDataInitialised = true;
    UserData& user = *records.UserGameData;
    user.lvl = FeatureController::ExtremeModeUnlockLevel;
    // Battles 0 to 79 count as won with gold on the normal tier; this loop sets nothing for the
    // other tiers.
    for (int battle = 0; battle < 80; ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    records.PlayerMonsters.Clear();
    std::vector<int> members;
    for (const StandaloneBattle::Monster& wanted : monsters) {
        const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(wanted.species);
        const bool has_grade = wanted.grade != MonsterGrade::Unset;
        auto stored = std::make_shared<MonsterInitData>();
        // The ID is the creature's index: the first gets 0, the next 1. So no ID collides with -1,
        // which marks an empty place in a team.
        stored->mid = int(members.size());
        stored->tid = wanted.species;
        stored->lvl = wanted.level;
        // An unset grade is looked up from the species' rarity and the wanted level, which is why
        // the content and the upgrade table must be loaded by now.
        stored->grd =
            int(has_grade ? wanted.grade
                          : MonsterUpgradeDataTable::Instance()->GetGradeForRarityLevel(species->Rarity, wanted.level));
        stored->BoostAttack = stored->BoostHealth = stored->BoostAbility = wanted.boost;
        stored->rune_1 = wanted.runes[0];
        stored->rune_2 = wanted.runes[1];
        stored->rune_3 = wanted.runes[2];
        members.push_back(stored->mid);
        const auto monster = MonsterFactory::Instance()->GenerateMonsterData(stored);
        // The effect is removed from each creature, not just from the first, so it doesn't matter
        // which of them leads.
        if (!has_leader) monster->AbilityCombatEffect = EffectType::Invalid;
        records.PlayerMonsters.Add(stored->mid, monster);
    }
    records.PvPData = std::make_shared<UserPvPData>();
    // The length must be a multiple of kTeamSize, or the loop below would step past the end. With
    // teams of 3 and four creatures, the list becomes 0, 1, 2, 3 and five times -1, which gives
    // the teams {0, 1, 2}, {3, -1, -1} and {-1, -1, -1}. Creatures beyond the ninth are dropped.
    members.resize(3 * kTeamSize, -1);
    auto& arena_teams = records.PvPData->PvPTeamData.Teams;
    arena_teams.clear();
    for (auto first = members.begin(); first != members.end(); first += kTeamSize)
        arena_teams.push_back({std::vector<int>(first, first + kTeamSize)});
    // The story team is the first arena team: the same list, cut to its first kTeamSize places.
    members.resize(kTeamSize);
    user.UserTeamData.Teams = {{members}};
}

// Puts the player into the opponent's league, with as many trophies.
void EnterArena(int rival) {
    // MakePlayer must have run, as it creates this profile. The trophies are set before the
    // league, which is looked up from them.
    UserPvPData& profile = *DataLayer::Instance()->PvPData;
    profile.Trophies = cloud::RivalTrophies(rival);
    profile.CurrentLeaugePID = UtilityMethods::GetLeagueAt(profile.Trophies)->PID;
    MeetRival(rival, profile.RoundsInFight());
}

}  // namespace

engine::Routine StandaloneBattle::LoadContent(Look look) {
    // The source has to be in place before a battle asks for its scenes, so that they are built in
    // code.
    if (look == Look::Bare) engine::Scene::AddSource(BuildScene);
    co_await DataLoader::Instance()->Initialise();
    co_await Global::Instance()->LoadCConfig();
    co_await Global::Instance()->LoadGConfig();
    if (look == Look::Full) {
        // Names in the content are taken from these texts.
        co_await LocalisationManager::Instance()->LoadLocalisationData();
        for (const char* pictures : {"monster_thumbnails_atlas", "common_currency_atlas"})
            co_await SpriteAtlasLateBinder::Instance()->ForceLoadAtlasAsync(pictures);
    }
    co_await ContentLayer::Instance()->LoadContentData();
    // These loads aren't awaited, so they go on side by side while the routine continues. The
    // condition at the end holds it back until the flags named there are set.
    CombatModifiersDataTable::Instance()->LoadTableAsync();
    CombatEffectsDataTable::Instance()->Initialise();
    PlayerEffectsDataTable::Instance()->Initialise();
    ChaptersDataTable::Instance()->LoadTableAsync();
    SubchaptersDataTable::Instance()->LoadTableAsync();
    NodesDataTable::Instance()->LoadTableAsync();
    PlayerLevelsDataTable::Instance()->LoadTableAsync();
    DropCollectionConfigDataTable::Instance()->LoadTableAsync();
    DropCollectionSpawnTable::Instance()->LoadTableAsync();
    CollectionRollTables::Instance()->LoadTableAsync();
    BattleRewardsRollableManager::Instance()->InitAsync();
    DialogueDataTable::Instance()->Initialised = true;  // without dialogues, so no battle waits for a conversation
    co_await MonsterUpgradeDataTable::Instance()->LoadData();
    // Awaited, because the loop below needs the list of groups.
    co_await BattlesDataTable::Instance()->InitAsync();
    // With every group loaded, the constructor can look up a battle of any chapter by its ID.
    for (const auto& [name, group] : BattlesDataTable::Instance()->Groups)
        co_await BattlesDataTable::Instance()->LoadGroupAdditive(name);
    co_await engine::Until([] {
        return CombatEffectsDataTable::Instance()->IsLoaded && PlayerEffectsDataTable::Instance()->IsLoaded &&
               SubchaptersDataTable::Instance()->IsLoaded && NodesDataTable::Instance()->IsLoaded &&
               PlayerLevelsDataTable::Instance()->IsLoaded && DropCollectionConfigDataTable::Instance()->IsLoaded &&
               CollectionRollTables::Instance()->IsLoaded && BattleRewardsRollableManager::Instance()->IsInitialised;
    });
}

// Takes the place of the server, and of the screens around the battle.
class StandaloneBattle::Referee final
    : public ListenerHandlerComponent<
          IMessageHandler<MBattleRewardSeed, MsgSender::Client>, IMessageHandler<MBattleResult, MsgSender::Client>,
          IMessageHandler<MBattleDefeat, MsgSender::Client>, IMessageHandler<MPvPBattleResult, MsgSender::Client>,
          IMessageHandler<MEncyclopediaUpdate, MsgSender::Client>> {
public:
    // None while the battle runs. The handlers below set it, and so does Advance when the defeat
    // screen appears.
    Outcome outcome = Outcome::None;
    // is_watching keeps Advance from subscribing to the battle's events more than once.
    bool is_watching = false, is_left = false;
    int turns = 0;
    void CountTurn(CollectionSystemBase*, const CollectionEventArgs&) { ++turns; }

    // The state's data must be loaded before the loader is told that the state was entered. The
    // second state is the one the player seems to come from: the arena or the map.
    engine::Routine Play(bool is_arena) {
        if (is_arena) {
            co_await PvPBattleLoader::Instance()->LoadStateData();
            PvPBattleLoader::Instance()->OnEnterState(State::BattlePvP(), State::PvPArena());
        } else {
            co_await BattleLoader::Instance()->LoadStateData();
            BattleLoader::Instance()->OnEnterState(State::Battle(), State::Map());
        }
    }

    // The answer leaves one frame after the request, not from within the call. The seed is the
    // same for every battle, so whatever is drawn from it repeats from run to run.
    engine::Routine Handle(MBattleRewardSeed::CMsg) override {
        co_await engine::NextFrame();
        Dispatcher::Send(MBattleRewardSeed::SMsg{.RandomSeed = 7});
    }
    // The outcome is set before the answer goes out, so Advance can return false while the battle
    // still waits for this message. A caller who wants to see IsLeft become true has to go on
    // stepping frames.
    engine::Routine Handle(MBattleResult::CMsg) override {
        outcome = Outcome::Won;
        co_await engine::NextFrame();
        Dispatcher::Send(MBattleResult::SMsg());  // without any rewards
    }
    engine::Routine Handle(MBattleDefeat::CMsg) override {
        outcome = Outcome::Lost;
        co_return;
    }
    engine::Routine Handle(MEncyclopediaUpdate::CMsg) override { co_return; }
    // The arena reports victory and defeat with the same message, so the winner is read from its
    // content.
    engine::Routine Handle(MPvPBattleResult::CMsg result) override {
        outcome = result.BattleResult.IsPlayerWon() ? Outcome::Won : Outcome::Lost;
        co_return;
    }
};

// A rival of 0 or more makes it an arena battle; the setting's pid, tier and helper then have no
// effect. The order matters: EnterArena needs the records from MakePlayer, and Play needs a battle
// that is already chosen.
StandaloneBattle::StandaloneBattle(const Setting& setting)
    : plays_itself_(setting.plays_itself), is_arena_(setting.rival >= 0) {
    MakePlayer(setting.monsters, setting.has_leader);
    if (is_arena_) EnterArena(setting.rival);
    std::optional<FriendlingOptionData> helper;
    // The helper gets the level of the first creature, so a setting with a helper needs at least
    // one creature.
    if (setting.helper) helper = {.PID = *setting.helper, .Level = setting.monsters[0].level};
    if (!is_arena_)
        BattleLoader::Instance()->SetBattleParameters(setting.tier, SubchaptersDataTable::GetSubSectionPID(setting.pid),
                                                      BattlesDataTable::Instance()->GetEntry(setting.pid), helper, 1,
                                                      false);
    // The referee exists before the battle starts to load, so that it can answer the first
    // messages.
    referee_ = engine::Object::Create("Referee", *engine::Scene::Boot())->Add<Referee>();
    referee_->Start(referee_->Play(is_arena_));
}

StandaloneBattle::~StandaloneBattle() {
    // End destroys the referee. If a caller has already run it, there is nothing left to do here.
    if (!referee_) return;
    // BattleLoader runs the routine, because the referee, which ran Play, is destroyed in its
    // first step.
    const engine::TaskHandle ending = BattleLoader::Instance()->Start(End());
    engine::Loop::RunUntil([&] { return !ending; });
    engine::Loop::Step();
}

// Result, Turns, IsLeft and Advance all read the referee, so call none of them once this has
// begun.
engine::Routine StandaloneBattle::End() {
    referee_->GetObject()->Destroy();
    // Either system may be absent, also when a battle ends before its scenes have loaded. The one
    // that exists must leave its state before its data is unloaded.
    if (TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance())
        battle->OnExitState(State::Battle(), State::Map());
    if (PvPTeamCombatSystem* battle = PvPTeamCombatSystem::TypedInstance())
        battle->OnExitState(State::BattlePvP(), State::Map());
    // The mode and the time scale below are global and outlast the battle, so both are put back
    // for whatever comes next.
    Global::BattleMode = BattleModeType::Regular;
    if (is_arena_)
        co_await PvPBattleLoader::Instance()->UnloadStateData();
    else
        co_await BattleLoader::Instance()->UnloadStateData();
    engine::Clock::SetScale(1);
}

bool StandaloneBattle::Advance() {
    if (Result() != Outcome::None) return false;
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const bool has_begun = is_arena_ ? PvPBattleLoader::Instance()->IsPostBattleInitialized
                                     : BattleLoader::Instance()->IsPostBattleInitialized;
    // The scenes load over several frames. Until board and loader are ready, there is nothing to
    // watch, but the battle counts as running.
    if (!board || !has_begun) return true;
    // The board doesn't exist yet in the constructor, so the events are connected here, once.
    // Connecting them again each frame would count every move several times.
    if (!referee_->is_watching) {
        referee_->is_watching = true;
        board->PlayerCollectionCompleteEvent.Add(referee_.Get(), &Referee::CountTurn);
        CombatSystemBase::Instance()->BattleResultShown.Add(referee_.Get(), [this] { referee_->is_left = true; });
    }
    if (!plays_itself_) return true;
    // It's a toggle: without the check, auto play would go off again in every second frame.
    if (!board->AutoPlay) board->ToggleAutoPlay();
    // The defeat screen asks whether the player wants to continue. Auto play can't answer, so the battle is lost.
    const DefeatScreen* defeat = CombatSystemBase::Instance()->DefeatScreenComponent;
    if (defeat && defeat->GetObject()->ActiveInHierarchy()) referee_->outcome = Outcome::Lost;
    return Result() == Outcome::None;
}

// A story battle that stops early may send no message. It counts as lost if its flow is over while
// rounds remain: with three rounds, index 1 means lost, but index 3 leaves the result to the
// messages. An outcome that the referee has recorded takes precedence.
StandaloneBattle::Outcome StandaloneBattle::Result() const {
    const auto* battle = TagTeamCombatSystem::TypedInstance();
    const bool has_given_up = battle && battle->TypedCombatFlow && battle->TypedCombatFlow->IsOver &&
                              battle->CurrentRoundIndex < int(battle->BattleData->Rounds.size());
    return referee_->outcome == Outcome::None && has_given_up ? Outcome::Lost : referee_->outcome;
}

bool StandaloneBattle::IsLeft() const {
    return referee_->is_left;
}

int StandaloneBattle::Turns() const {
    return referee_->turns;
}

}  // namespace game
