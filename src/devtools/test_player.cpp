#include "devtools/test_player.h"

#include <nlohmann/json.hpp>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/tables/player_levels_data_table.h"
#include "data/layer/data_layer.h"
#include "data/records/player_generator_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/player_levels.h"
#include "data/rules/reward_strings.h"
#include "data/storage/data_saver.h"
#include "data/storage/remote_data_saver.h"
#include "data/upgrade/save_upgrade_controller.h"
#include "devtools/arena_opponent.h"
#include "devtools/straight_to_battle.h"
#include "engine/base/date.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "navigation/state_manager.h"
#include "server/cloud/new_player_record.h"
#include "server/core/dev_server.h"
#include "server/users/dev_server_users.h"
#include "start/fablecrest_orvane_accounts.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "start/loading_screen.h"

using engine::Until;

namespace game {
namespace {

constexpr int kTutorials = 256;  // more than the game has
constexpr int kFirstSheet = 1;   // ID of the first calendar in calendars.json
constexpr int kBattles = 80;     // battles of the story that are won; one of them opens the last feature

// Gives the player three of each consumable, mana stone, rune, egg and ticket, and a creature of each species.
void GiveEverything(UserCurrencyData& purse, RecordList<MonsterInitData>& monsters) {
    const auto give = [&]<class T>(std::type_identity<T>) {
        for (const auto& item : ContentLayer::GetTable<T>()->GetBaseDataList()) AddCount(purse.SubData, item->PID, 3);
    };
    give(std::type_identity<ContentConsumableData>());
    give(std::type_identity<ContentManaStoneData>());
    give(std::type_identity<ContentRuneData>());
    give(std::type_identity<ContentSubCurrencyData>());
    for (const auto& species : ContentLayer::GetTable<ContentMonsterData>()->GetBaseDataList()) {
        const int number = int(monsters.size());
        const auto monster = UtilityMethods::GenerateMonsterInitialistionData(species->PID, 1 + number % 10, 0, false);
        monster->mid = number;
        monsters.push_back(monster);
    }
}

// Returns whether a screen is open. A state without a screen doesn't count: the game soon changes to another one.
bool IsOnScreen() {
    return !StateManager::IsChangingState() && StateManager::Instance()->HasScreen(StateManager::CurrentState());
}

template <class T>
void Put(engine::Json& cloud, const T& record) {
    cloud[RemoteDataSaver::PathOf<T>()] = engine::Json::parse(engine::ToJson(record));
}

// Stores an arena profile, with teams of the creatures on the highest levels.
void PutKeeper(engine::Json& cloud, int trophies, const RecordList<MonsterInitData>& monsters) {
    RecordList<MonsterInitData> best = monsters;
    std::ranges::stable_sort(best, std::greater(), [](const auto& monster) { return *monster->lvl; });
    std::string teams;
    for (size_t i = 0; i < std::min<size_t>(3 * kTeamSize, best.size()); ++i)
        teams += (i == 0 ? "" : i % kTeamSize == 0 ? "|" : ",") + std::to_string(*best[i]->mid);
    UserPvPData keeper;
    keeper.Name = "Marigold";
    keeper.Region = "Flower";
    keeper.Trophies = trophies;
    keeper.Teams = teams;
    Put(cloud, keeper);
}

// Takes the request to sign in before the server does, and first stores the made-up records: the server then finds a
// player who has been here before.
class Past final : public ListenerHandlerComponent<IMessageHandler<MUserLogin, MsgSender::Client>> {
public:
    std::shared_ptr<UserData> user;
    std::shared_ptr<UserCurrencyData> purse;
    RecordList<MonsterInitData> monsters;
    bool has_everything = false;
    int trophies = 0;

private:
    engine::Routine Handle(MUserLogin::CMsg request) override {
        if (has_everything) {
            co_await Until([] {
                return ContentLayer::Instance()->IsInitialised && MonsterUpgradeDataTable::Instance()->IsLoaded &&
                       PlayerLevelsDataTable::Instance()->IsLoaded;
            });
            user->rxp = int(UtilityMethods::GetPlayerXPLevelsForXPAddition(user->lvl, 0, 0).front());
            GiveEverything(*purse, monsters);
        }
        if (user->save == 0) user->save = SaveUpgradeController::ServerSaveVersion();
        UserKeyData keys;
        keys.keys = keys.keyLimit;
        user->monster_count = int(monsters.size());
        for (const auto& monster : monsters) user->SetMonsterOwned(int(monster->tid), monster->IsShiny);
        engine::Json cloud = engine::Json::object();
        Put(cloud, *user);
        Put(cloud, *purse);
        Put(cloud, keys);
        if (has_everything && trophies > 0) PutKeeper(cloud, trophies, monsters);
        cloud[RemoteDataSaver::PathOf<PlayerGeneratorData>()] = NewPlayerRecord("PlayerGeneratorData");
        for (const auto& monster : monsters)
            cloud[RemoteDataSaver::PathOf<MonsterInitData>() + monster->DBKey()] = monster->ToDBDictionary();
        co_await DataSaver::WriteChangesToSave(std::move(cloud));

        IMessageHandler<MUserLogin, MsgSender::Client>::Register(DevServerUsers::Instance());
        Dispatcher::Send(std::move(request));
    }
};

}  // namespace

TestPlayer::TestPlayer() {
    user->lvl = 1;
    user->gender = Gender::Female;
    user->starter_pid = 0;
    // As if the player had begun today.
    user->SaveCreationTime = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() * 1000;
    for (int tutorial = 0; tutorial < kTutorials; ++tutorial) user->SetTutorialComplete(tutorial);
    // With a completed calendar, the next one gives no reward until tomorrow, so it doesn't open by itself.
    user->CalendarData->CompletedCalendars = {kFirstSheet};
}

TestPlayer TestPlayer::Experienced() {
    TestPlayer player;
    player.has_everything_ = true;
    player.user->lvl = FeatureController::ExtremeModeUnlockLevel;
    player.user->SaveCreationTime = 1.7e12;
    player.user->faction = ContentFactionData::FactionBPID;
    player.user->ccb = kBattles;
    player.user->CurrentChapterIndex = 6;
    player.user->CurrentSubchapterIndex = 12;
    for (int battle = 0; battle < kBattles; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality(1 + battle % 3));
    player.purse->SoftCurrency = 123'456;
    player.purse->HardCurrency = 789;
    player.purse->FactionToken = 1'500;
    return player;
}

MonsterInitData& TestPlayer::AddMonster(unsigned species, int level, MonsterGrade grade) {
    auto monster = std::make_shared<MonsterInitData>();
    monster->mid = int(monsters.size());
    monster->tid = species;
    monster->lvl = level;
    monster->grd = int(grade);
    monsters.push_back(monster);
    return *monster;
}

engine::Async<bool> TestPlayer::StartGame(State::Type screen) const {
    const TestPlayer player = *this;  // a copy: the caller's object may be destroyed before the end
    engine::Preferences::SetInt("TermsAccepted", 1);
    // Marks the news of this version as read.
    engine::Preferences::SetText("PreviousLoadedVersion", engine::Device().app_version);
    if (!Kernel::Boot()) co_return false;
    // Wait until the server answers. The player hasn't signed in yet.
    co_await Until([] { return !DevServer::IsNull() && DevServer::Instance()->Initialised; });
    // The prompt appears because no player has signed in on this device.
    FablecrestOrvaneAccounts::TypedInstance()->HideStartupPrompt();
    player.MakeUpPast();
    co_await Until([] { return GameBaseLoader::Instance()->Loaded && !engine::Object::FindFirst<LoadingScreen>(); });
    co_await Until(IsOnScreen);
    if (screen == State::Battle()) co_await ChooseBattle();
    if (screen == State::BattlePvP()) player.ChooseRival();
    if (screen) StateManager::ChangeState(screen);
    co_await Until([] { return !StateManager::IsChangingState(); });
    co_return true;
}

// Chooses an opponent with about as many trophies as the player has.
void TestPlayer::ChooseRival() const {
    UserPvPData& profile = *DataLayer::Instance()->PvPData;
    profile.Trophies = trophies;
    if (const ContentLeagueData* league = UtilityMethods::GetLeagueAt(trophies)) profile.CurrentLeaugePID = league->PID;
    FillArenaTeams();
    MeetRival(trophies / 25, profile.RoundsInFight());
    StateManager::Instance()->TransitionType = ScreenTransitionType::Arena;
}

void TestPlayer::MakeUpPast() const {
    auto* records = engine::Object::Create("TestPlayer")->Add<Past>();
    records->user = user;
    records->purse = purse;
    records->monsters = monsters;
    records->has_everything = has_everything_;
    records->trophies = trophies;
}

}  // namespace game
