// The screens after a battle, with the content that ships. With PICTURES=/tmp, saves series of pictures of them.

#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

#include "battle/battle_challenge.h"
#include "battle/results/battle_runner.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/fill_bar.h"
#include "battle/results/post_battle_screen.h"
#include "battle/results/victory_medal.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "content/types/object_type.h"
#include "data/messages/battles.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_key_data.h"
#include "engine/anim/animated.h"
#include "engine/audio/audio.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "game_test.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/chests/chests.h"
#include "shop/ads.h"
#include "ui/zx_audio_manager.h"

namespace game {
namespace {

// Plays battles to their end and checks what the screens show and what the player owns afterwards.
// The usual path is StartGame, EnterBattle, Win, and then a wait until PostBattleScreen is
// Finished, before its cards are read. A test that wants a certain answer from the server hands it
// to ReplyWith before it calls Win. Others call KnockOut on the player's own team or give up, and
// the tests at the end drive FillBar and BattleSystem directly, without entering a battle.
class ResultsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        // Tests rely on these two numbers: a victory must lift the player to level 5, while a
        // refused one must leave level 4 and 170 points untouched.
        player.user->lvl = 4;
        player.user->xp = 170;
        player.AddMonster(2, 6);
        player.AddMonster(9, 4);
        // The ids 0, 1 and 2 fill the team's places in this order. The victory test looks up the
        // same ids for First, Second and Third.
        player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    }

    // Plays for some seconds, and saves a picture every `apart` seconds. Does nothing unless PICTURES is set.
    static void Film(const char* name, float seconds, float apart = 0.25f) {
        if (!std::getenv("PICTURES")) return;
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        // Converts seconds to frames: 0.25 gives 15, so a film of 6 seconds runs 360 frames and
        // saves 24 pictures, numbered 000 to 023. `apart` must be at least a sixtieth of a second,
        // because a step of 0 would divide by zero below.
        const int step = int(apart * 60);
        for (int i = 0; i < int(seconds * 60); ++i) {
            engine::Loop::Step(1.0 / 60);
            if (i % step) continue;
            char file[60];
            std::snprintf(file, sizeof file, "%s_%03d", name, i / step);
            TakePicture(file);
        }
    }

    static TagTeamCombatSystem& Fight() { return *TagTeamCombatSystem::TypedInstance(); }
    static UserData& User() { return *DataLayer::Instance()->UserGameData; }

    // Takes the health away without any attack, then has the flow check whether the team has lost.
    // It works for either side, so tests use it for victories and defeats alike.
    static void KnockOut(TagTeam& team) {
        for (const auto& combatant : team.Combatants) combatant->SetCurrentHealth(0);
        Fight().TypedCombatFlow->ForceTeamLossCheck(&team);
    }

    // The condition has a side effect: until the screen's root is active, it knocks the opponents
    // out again on every frame whose number is divisible by 30. Thus the victory doesn't hang on a
    // single knock-out at the right moment. ASSERT_TRUE needs a function that returns void, so Win
    // can't hand a result to its caller.
    static void Win() {
        ASSERT_TRUE(RunUntil([] {
            const auto* screen = engine::Object::FindFirst<PostBattleScreen>();
            if (screen && screen->Root && screen->Root->ActiveSelf()) return true;
            if (engine::Clock::Frame() % 30 == 0) KnockOut(*Fight().OpponentTeam);
            return false;
        }));
    }
};

TEST_F(ResultsTest, VictoryGivesExperienceAndChestsAndLeadsToTheMap) {
    StartGame();
    // Coins and keys are noted before the battle is entered, so that the checks at the end cover
    // the entry as well as the rewards: one key fewer, and more coins.
    const int coins = DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::SoftCurrency, 0);
    const int keys = DataLayer::Instance()->UserKeyData->keys;
    EnterBattle();
    // The battle's id and rewards are copied while the fight is on, because they are compared only
    // after the game has gone back to the map.
    const int battle = Fight().BattleData->PID;
    const std::vector<RewardData> promised = Fight().CommonRewards;
    const auto no_defeat = BattleChallengeBase::Make({.challenge_type = "NoKO"});
    // Starts as complete on purpose. Otherwise the check after Win would pass even if nobody had
    // looked at the fallen creature.
    no_defeat->IsComplete = true;
    // The list takes a plain pointer, so `no_defeat` remains the owner and has to outlive the
    // fight's use of it. The assignment also replaces all challenges that the battle had.
    Fight().CombatChallenges = {no_defeat.get()};
    Fight().PlayerTeam->Combatants.back()->SetCurrentHealth(0);
    Win();
    EXPECT_FALSE(no_defeat->IsComplete) << "a defeated creature must also count if no attack has defeated it";
    const engine::Object* team = engine::Object::FindFirst<PostBattleScreen>()->Root->Child("Won/Team");
    for (const auto& [place, id] : {std::pair("First", 0), {"Second", 1}, {"Third", 2}})
        EXPECT_EQ(team->Child(place)->Part<engine::Text>("Level").Content(),
                  "Level " + std::to_string(MonsterCollection::Instance()->GetMonsterData(id)->Level));
    Film("won", 6);
    const PostBattleScreen& screen = *engine::Object::FindFirst<PostBattleScreen>();
    // The medals are counted only once the screen has finished, and the count must be exactly 2.
    ASSERT_TRUE(RunUntil([&] { return screen.Finished; }));
    EXPECT_EQ(std::ranges::count(engine::Object::FindAll<VictoryMedal>(), true, &VictoryMedal::IsComplete), 2)
        << "a defeated creature must cost a medal";
    Press("Onwards");
    // Two rounds of cards follow each other, first for the new level and then for the battle. Each
    // has to be opened and skipped before the game moves on to the map.
    Press("OpenChestButton");
    Film("level_cards", 7);
    Press("SkipChestButton");
    Press("OpenChestButton");
    Film("battle_cards", 9);
    Press("SkipChestButton");
    // Waits until the change of state is over too, so that the checks below see a settled game.
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));

    EXPECT_EQ(User().lvl, 5);
    EXPECT_TRUE(User().GetBattleProgressBit(battle, BattleTier::Normal, true));
    EXPECT_GT(DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::SoftCurrency, 0), coins);
    EXPECT_EQ(DataLayer::Instance()->UserKeyData->keys, keys - 1);
    EXPECT_FALSE(ChestSystem::Instance()->ChestsRef());
    EXPECT_FALSE(promised.empty());
}

TEST_F(ResultsTest, AdDoublesTheRewardsOnTheCards) {
    StartGame();
    // The ad has to be ready before the battle, or the screen might have none to offer and the
    // press on "Film" would find no button.
    ASSERT_TRUE(RunUntil([] { return Ads::Instance()->IsReady(AdPlacementID::BattleRewards); }));
    EnterBattle(false);
    Win();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<PostBattleScreen>()->Finished; }));
    PostBattleScreen& screen = *engine::Object::FindFirst<PostBattleScreen>();
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const auto held = [&](const RewardData& reward) { return purse.GetCurrency(reward.RewardType, reward.ObjectId); };
    // Balances are read after the victory but before the film, so whatever was credited by then
    // doesn't count towards the increase that is checked below.
    std::map<unsigned, int> before;
    for (const auto& [pid, stone] : ContentLayer::GetTableContents<ContentManaStoneData>())
        before[pid] = purse.GetCurrency(ZXObjectType::ManaStone, pid);
    Film("film_before", 1);
    Press("Film");
    Film("film", 10, 0.5f);
    // AdRewards is read only after the answer to the ad has come back.
    ASSERT_TRUE(RunUntil([&] { return screen.AdsMessageReturned; }));
    Film("film_after", 3);
    ASSERT_FALSE(screen.AdRewards.empty());
    // At least, not exactly: if the list held 2 and 3 of the same stone, the balance would rise by
    // 5, which is more than either entry.
    for (const RewardData& reward : screen.AdRewards)
        if (reward.RewardType == ZXObjectType::ManaStone)
            EXPECT_GE(held(reward), before[reward.ObjectId] + reward.Quantity);
    ASSERT_FALSE(screen.ManaStoneRewardCards.empty());
    // The card's Reward keeps the quantity from before the ad and only the text shows the double.
    // A card with a Quantity of 4 must say 8.
    for (const auto& card : screen.ManaStoneRewardCards)
        EXPECT_EQ(card->Desc->Content(), engine::ToText(2 * card->Reward.Quantity)) << "the ad has doubled each kind";
    // A card may have no AdCard at all, so both a missing and a hidden one pass.
    for (const auto& card : screen.CommonRewardCards) EXPECT_FALSE(card->AdCard && card->AdCard->ActiveSelf());
    EXPECT_FALSE(engine::Object::Find("Film")) << "only one ad is offered";
    Press("Onwards");
}

// If the player skips the ad, the cards mustn't look as if a reward had been lost.
TEST_F(ResultsTest, SkippedAdMarksNoRewardAsMissed) {
    StartGame();
    EnterBattle(false);
    Win();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<PostBattleScreen>()->Finished; }));
    PostBattleScreen& screen = *engine::Object::FindFirst<PostBattleScreen>();
    // Reports the skipped ad straight to the screen. No ad is played, so this test needn't wait
    // until one is ready.
    screen.OnAdFinished(AdFinishedResult::Skipped, "");
    RunUntilCalm();  // until the cards have changed
    Film("left_film", 2);
    ASSERT_FALSE(screen.ManaStoneRewardCards.empty());
    for (const auto& card : screen.ManaStoneRewardCards)
        EXPECT_FALSE(card->GetObject()->Part<engine::Image>("Before/Missed").GetObject()->ActiveSelf());
    Press("Onwards");
}

TEST_F(ResultsTest, TokenCardDisappearsIfTheAdBringsNone) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return Ads::Instance()->IsReady(AdPlacementID::BattleRewards); }));
    EnterBattle(false);
    // The ids are taken from the content tables, so that the cards stand for a stone and a species
    // that exist.
    const unsigned stone = ContentLayer::GetTableContents<ContentManaStoneData>().begin()->first;
    const unsigned species = ContentLayer::GetTableContents<ContentMonsterData>().begin()->first;
    MBattleResult::SMsg reply;
    // The flag says that the ad may still bring a token, while the reply below lists the token
    // with a quantity of 0. Together they must give a card that shows "?" instead of a number.
    reply.Success = reply.CanGetMonsterTokenFromAd = true;
    reply.CommonBattleRewards = {{.RewardType = ZXObjectType::ManaStone, .Quantity = 4, .ObjectId = stone},
                                 {.RewardType = ZXObjectType::MonsterToken, .Quantity = 0, .ObjectId = species}};
    ReplyWith(reply);
    // This reply succeeds but names no rewards, so the "?" is settled as no token.
    MBattleRewardAd::SMsg film;
    film.Success = true;
    ReplyWith(film);
    Win();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<PostBattleScreen>()->Finished; }));
    const PostBattleScreen& screen = *engine::Object::FindFirst<PostBattleScreen>();
    Film("perhaps", 2);
    ASSERT_TRUE(screen.MonsterTokenRewardCard);
    EXPECT_EQ(screen.MonsterTokenRewardCard->Desc->Content(), "?");
    Press("Film");
    ASSERT_TRUE(RunUntil([&] { return screen.AdsMessageReturned; }));
    Film("no_token", 2);
    // The card may go some time after the answer has arrived, hence another wait instead of a
    // plain check.
    EXPECT_TRUE(RunUntil([&] { return !screen.MonsterTokenRewardCard->GetObject()->ActiveSelf(); }));
}

// The client rolls the rewards as well, but the server decides.
TEST_F(ResultsTest, CardsShowWhatTheServerGrants) {
    StartGame();
    EnterBattle(false);
    MBattleResult::SMsg reply;
    reply.Success = true;
    for (const auto& [pid, stone] : ContentLayer::GetTableContents<ContentManaStoneData>())
        reply.CommonBattleRewards.push_back({.RewardType = ZXObjectType::ManaStone, .Quantity = 9, .ObjectId = pid});
    // Counted before the duplicate is added, so this is the number of different stones and
    // therefore of the cards expected.
    const size_t kinds = reply.CommonBattleRewards.size();
    RewardData& first = reply.CommonBattleRewards.front();
    // The first stone is split into 4 here and 5 in an extra entry. Merged, they make 9 like all
    // the others, so one loop can check every card. Unmerged, there would be one card too many.
    first.Quantity = 4;
    // The new entry is built from `first` before the list grows. Don't use `first` after this
    // line, since growing may move the elements and leave the reference dangling.
    reply.CommonBattleRewards.push_back({.RewardType = first.RewardType, .Quantity = 5, .ObjectId = first.ObjectId});
    ReplyWith(reply);
    Win();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<PostBattleScreen>()->Finished; }));
    Film("many_cards", 2);
    const auto& cards = engine::Object::FindFirst<PostBattleScreen>()->CommonRewardCards;
    ASSERT_EQ(cards.size(), kinds) << "rewards of the same kind must share a card";
    for (const auto& card : cards) {
        EXPECT_EQ(card->Reward.Quantity, 9);
        // Waits for the full scale, because a card with the right numbers is no use if it stays
        // shrunk.
        EXPECT_TRUE(RunUntil([&] { return card->GetObject()->LocalScale().x == 1; }));
    }
}

// Assumes a window that is 720 pixels high. The longest names are German.
TEST_F(ResultsTest, SixCardsAreReadableAndNoWiderThanThePanelAbove) {
    // exchange sets German and returns the former language, which is put back right after
    // StartGame. Keep the two close together, so that a failure further down can't leave German
    // behind for other tests.
    const std::string language = std::exchange(engine::Device().language, "German");
    StartGame();
    engine::Device().language = language;
    EnterBattle(false);
    MBattleResult::SMsg reply;
    reply.Success = true;
    for (const auto& [pid, stone] : ContentLayer::GetTableContents<ContentManaStoneData>())
        if (reply.CommonBattleRewards.size() < 6)
            reply.CommonBattleRewards.push_back(
                {.RewardType = ZXObjectType::ManaStone, .Quantity = 9, .ObjectId = pid});
    ReplyWith(reply);
    Win();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<PostBattleScreen>()->Finished; }));
    Film("six_cards", 2);
    const PostBattleScreen& screen = *engine::Object::FindFirst<PostBattleScreen>();
    ASSERT_EQ(screen.CommonRewardCards.size(), 6u);
    // Turns font sizes into pixels of the window. At a scale of 1 the factor is 720 / 1920 =
    // 0.375, so a size of 30 gives 11.25 pixels and passes, while 29 gives 10.875 and fails.
    const float pixels = screen.GetObject()->Child("Root/Won/Rewards")->LocalScale().x * 720 / 1920;
    for (const auto& card : screen.CommonRewardCards)
        for (const auto& words : {card->Name, card->Desc})
            EXPECT_GE(words->Layout().Style().size * pixels, 11) << words->Content();

    // Returns the left and right edge of an object in screen coordinates. The cards and the panel
    // have different parents, so their local positions can't be compared directly.
    const auto ends = [](const engine::Object* object) {
        const auto* rect = engine::RectTransform::Of(object);
        return std::pair(rect->ScreenPoint({rect->Area().x, 0}).x, rect->ScreenPoint({rect->Area().Right(), 0}).x);
    };
    const auto [left, right] = ends(screen.GetObject()->Child("Root/Won/Keeper"));
    // Only the outer cards are compared, the first with the left edge and the last with the right
    // one. This relies on the cards being listed from left to right.
    EXPECT_GE(ends(screen.CommonRewardCards.front()->GetObject()).first, left);
    EXPECT_LE(ends(screen.CommonRewardCards.back()->GetObject()).second, right);
    // A set keeps equal heights once, so a size of 1 means that all six feet are equally high.
    std::set<float> heights;
    for (const auto& card : screen.CommonRewardCards)
        heights.insert(engine::RectTransform::Of(card->Foot.Get())->Size().y);
    EXPECT_EQ(heights.size(), 1u) << "names of one line and of two need the same room";
}

TEST_F(ResultsTest, ChallengeRewardIsShownEvenWithoutAKey) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return !BattlesDataTable::Instance()->Entries.Empty(); }));
    // The challenge is made by hand and tied to the first battle of the table. It has to be
    // generated before EnterBattle, like the table has to be filled before begin() is read.
    ChallengeTableEntry& task = ChallengesDataTable::Instance()->Add(7777);
    task.BattlePID = BattlesDataTable::Instance()->Entries.begin()->second->PID;
    task.challenge_type = "NoKO";
    task.prefix_id = "LOC_CHALLENGE_NOKO";
    // Written as type and quantity: this text must end up as a card for HardCurrency with a
    // Quantity of 3.
    task.Rewards = "HardCurrency,3";
    BattleChallenges::Instance()->GenerateBattleChallenge(task);
    EnterBattle(false);
    Win();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<PostBattleScreen>()->Finished; }));
    Film("gift", 2);
    const auto& cards = engine::Object::FindFirst<PostBattleScreen>()->CommonRewardCards;
    const auto gift = std::ranges::find(cards, int(ZXObjectType::HardCurrency),
                                        [](const auto& card) { return card->Reward.RewardType; });
    // Stops the test here if there is no such card, since the lines below dereference the
    // iterator.
    ASSERT_NE(gift, cards.end());
    EXPECT_EQ((*gift)->Reward.Quantity, 3);
    // Unlike ActiveSelf, this also fails if a parent of the card is hidden.
    EXPECT_TRUE((*gift)->GetObject()->ActiveInHierarchy());
    EXPECT_TRUE(RunUntil([&] { return (*gift)->GetObject()->LocalScale().x == 1; }));
}

TEST_F(ResultsTest, RefusedVictoryShowsAndGivesNoRewards) {
    StartGame();
    EnterBattle();
    // A reply in which nothing is filled in, not even Success, stands for the refusal.
    ReplyWith(MBattleResult::SMsg{});
    Win();
    Film("refused", 3);
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("Refused") != nullptr; }));
    EXPECT_FALSE(engine::Object::Find("Won"));
    Press("Onwards");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    // These are the values from SetUp, so neither a level nor a single point may have been added.
    EXPECT_EQ(User().lvl, 4);
    EXPECT_EQ(User().xp, 170);
}

TEST_F(ResultsTest, DefeatedPlayerCanReviveOrLeave) {
    // The sounds must be loaded first, because the checks below ask how long each piece of music
    // still has to play.
    ASSERT_TRUE(engine::LoadSounds(engine::Package()));
    const auto plays = [](SoundEvent ev) { return ZXAudioManager::GetRemainingDuration(ev) > 0; };
    StartGame();
    const int gems = DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::HardCurrency, 0);
    EnterBattle();
    KnockOut(*Fight().PlayerTeam);
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("Defeat") != nullptr; }));
    Film("lost", 4);
    // The price is read from the button, so the balance at the end is compared with what the
    // player was told and not with a fixed number.
    const int price = std::stoi(Fight().DefeatScreenComponent->ReviveAmount->Content());  // the price on the button
    // Moves the audio on by 10 seconds, so that MusDefeat has had time to end.
    engine::Audio::Advance(10);
    EXPECT_TRUE(plays(SoundEvent::MusDefeatPost) && !plays(SoundEvent::MusDefeat)) << "only the quiet music may play";
    Press("Revive");
    ASSERT_TRUE(RunUntil([] { return !engine::Object::Find("Defeat"); }));
    // The change of music may take a while, so this waits for the quiet piece to stop before it
    // checks that the battle's music is back.
    EXPECT_TRUE(RunUntil([&] { return !plays(SoundEvent::MusDefeatPost); }));
    EXPECT_TRUE(plays(SoundEvent::MusBattle101));
    EXPECT_EQ(Fight().RevivesUsed, 1);
    EXPECT_FALSE(Fight().PlayerTeam->CurrentCombatant->IsKnockedOut());
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::HardCurrency, 0), gems - price);

    // Lets the revival settle before the team is knocked out a second time. This time the player
    // leaves, and the level must stay as it was.
    RunUntilCalm();
    KnockOut(*Fight().PlayerTeam);
    Press("Leave");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(User().lvl, 4);
}

// Checks the screen after a defeat, and the one for giving up.
TEST_F(ResultsTest, NoTokensAreShownAsLostIfThePlayerHasWonThemAll) {
    StartGame();
    // Enters a battle and leaves it running, so the caller has to get out before the next call.
    // Both screens must agree on whether tokens are at stake. The check for empty cards matters
    // because any_of is false for an empty list, which would look like "no tokens".
    const auto shows_tokens = [] {
        EnterBattle();
        const auto is_token = [](const auto& card) { return card->Reward.RewardType == ZXObjectType::MonsterToken; };
        const bool after_defeat = std::ranges::any_of(Fight().DefeatScreenComponent->Cards, is_token);
        EXPECT_EQ(std::ranges::any_of(Fight().SurrenderScreenComponent->Cards, is_token), after_defeat);
        EXPECT_FALSE(Fight().DefeatScreenComponent->Cards.empty());
        return after_defeat;
    };
    EXPECT_TRUE(shows_tokens());
    const int battle = Fight().BattleData->PID;
    Fight().TryEndBattle();
    Press("GiveUpNow");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    // Credits this battle with 1000 tokens, meant to be more than it can give, so that the second
    // visit has none left to lose.
    User().MonsterTokensProgression->AddMonsterToken({.BattleId = battle, .Quantity = 1000});
    EXPECT_FALSE(shows_tokens());
}

TEST_F(ResultsTest, GivingUpLeadsToTheMap) {
    StartGame();
    EnterBattle();
    // Asks twice: "Stay" must close the question and leave the battle in a state in which it can
    // be asked again, and only "GiveUpNow" ends it.
    Fight().TryEndBattle();
    Film("give_up", 1.5f);
    Press("Stay");
    EXPECT_FALSE(engine::Object::Find("Surrender"));
    Fight().TryEndBattle();
    Press("GiveUpNow");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
}

// ---- Bars ----

TEST_F(ResultsTest, FillBarCountsHowOftenItIsFilled) {
    auto* bar = engine::Object::Create("Bar")->Add<FillBar>();
    // 250 points fill two levels of 100 and half of the third, which makes 2.5 fills. The divider
    // is the sum of all three levels, 300.
    bar->Initialise(0, {100, 100, 100}, 250);
    bar->SetMaxFillTime(2);
    EXPECT_FLOAT_EQ(bar->FullFillCount, 2.5f);
    EXPECT_FLOAT_EQ(bar->FullFillValueDivider, 300);
    EXPECT_FLOAT_EQ(bar->FullFillTime, 2);
    // Starting at 40, the 60 points are 0.6 of the first level and end exactly on its edge. The
    // second level must add nothing to the count.
    bar->Initialise(40, {100, 120}, 60);  // exactly to the next level
    bar->SetMaxFillTime(2);
    EXPECT_FLOAT_EQ(bar->FullFillCount, 0.6f);
}

TEST_F(ResultsTest, FillBarStopsAtTheProgressInTheReachedLevel) {
    engine::Object* object = engine::Object::Create("Bar");
    auto* bar = object->Add<FillBar>();
    bar->FillBarImage = object->Add<engine::Image>();
    const auto fill = [&] { return bar->FillBarImage->FillAmount(); };
    // 350 points use up the levels of 100 and 200 and leave 50 in the third, so the bar must stop
    // at 50 / 400 = 0.125.
    bar->Initialise(0, {100, 200, 400}, 350);
    bar->SetMaxFillTime(1);
    bar->SetFillFromTimeline(1);
    EXPECT_NEAR(fill(), 50 / 400.0f, 0.001f);
    bar->StartAddValue();  // without a timeline, the bar must stop at the same place
    // 600 frames are 10 seconds at 60 frames a second, ample for a fill time of 1. A bar that ran
    // past its goal would show it by then.
    engine::Loop::RunFrames(600);
    EXPECT_NEAR(fill(), 50 / 400.0f, 0.001f);

    // 2 + 8 reaches the only level's 10 exactly. With no further level to go on to, the bar must
    // stay full and not start again from 0.
    bar->Initialise(2, {10}, 8);  // a quest has only one level
    bar->SetMaxFillTime(1);
    bar->SetFillFromTimeline(1);
    EXPECT_FLOAT_EQ(fill(), 1);
}

// ---- Battles as a queue of steps ----

TEST_F(ResultsTest, BattleSystemRunsItsStepsOneAfterTheOther) {
    BattleSystem& battle = *BattleSystem::Instance();
    std::string told;
    // Keeps the first step open until the test completes it, which makes it visible whether the
    // second one waits.
    const engine::Completion<void> blow;
    battle.ScheduledTasks.emplace_back([&] {
        told += "a blow, ";
        return blow.Get();
    });
    battle.Flow = std::make_shared<BattleFlow>();
    battle.Flow->TeamRoot = std::make_shared<BattleTeam>();
    // Flow and its team are looked up when the step runs, not when it is queued. "nobody" in the
    // text would mean that the team wasn't there or had another type.
    battle.ScheduledTasks.emplace_back([&] {
        told += battle.TypedFlow()->TypedTeam() ? "a fall" : "nobody";
        return battle.TypedFlow()->AsyncRunFlow();
    });
    // Initialise runs the first step at once, up to the point where it waits for `blow`. The text
    // must therefore hold the blow but not the fall.
    const engine::Async<void> fight = battle.Initialise(nullptr, {});
    EXPECT_EQ(told, "a blow, ");
    blow.Complete();
    // The steps refer to local variables of this test, so they have to be done before it returns.
    EXPECT_TRUE(RunUntil([&] { return fight.IsDone(); }));
    EXPECT_EQ(told, "a blow, a fall");
}

}  // namespace
}  // namespace game
