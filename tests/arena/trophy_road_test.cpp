// The trophy road of the arena: its gifts can be claimed once, and it leads to each league.

#include "arena/arena_game_test.h"
#include "arena/arena_panel.h"
#include "arena/trophy_road_view.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "data/rules/arena_rules.h"
#include "engine/anim/animator.h"
#include "engine/platform/http.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

namespace game {

// Plays through the arena's trophy road in the whole game. The tests enter the arena with a chosen
// number of trophies, mostly open the road from there, and then act on its gifts, cards and league
// panels as a player would. A helper searches the live objects for a gift that can be claimed, so
// each call sees what the last claim has changed. The claim tests then check that game and server
// still agree, while the others look at what is drawn: amounts, signs, bars and rectangles that
// must not overlap.
class TrophyRoadTest : public ArenaGameTest {
protected:
    // The search doesn't stop at the first match, so of several claimable gifts it returns the
    // last one found.
    static MilestoneReward* NextGift() {  // null if none can be claimed
        MilestoneReward* next = nullptr;
        for (MilestoneReward* reward : engine::Object::FindAll<MilestoneReward>())
            if (reward->CanBeTaken()) next = reward;
        return next;
    }
};

TEST_F(TrophyRoadTest, GiftsCanBeClaimedOnlyOnce) {
    EnterArena(620);
    Press("ToRoad");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TrophyRoad>() && IsFree(); }));
    RunUntilCalm();
    const engine::Object* own = engine::Object::Find("Own");
    ASSERT_TRUE(own && own->Get<engine::Animator>());
    // The first tap must collapse the panel and the second expand it again, so it is open when the
    // gifts are claimed.
    for (const char* state : {"milestone_panel_collapse", "milestone_panel_expand"}) {
        Press("OwnFace");
        RunUntilCalm();
        EXPECT_TRUE(own->Get<engine::Animator>()->IsIn(state)) << state;
    }
    // Kept from before the claims, because the checks below look at the gain and not at the
    // totals.
    const int gems = Purse().HardCurrency, coins = Purse().SoftCurrency;
    // Each round needs another claimable gift, so the test fails here if 620 trophies unlock fewer
    // than seven.
    for (int gifts = 0; gifts < 7; ++gifts) {
        MilestoneReward* gift = NextGift();
        ASSERT_TRUE(gift);
        gift->OnClickClaimButton();
        gift->OnClickClaimButton();  // a second tap must not claim the gift again
        ASSERT_TRUE(RunUntil(&IsFree));
    }
    RunUntilCalm();
    // Sums over all seven gifts. A gift paid out twice would push one of them above its value.
    EXPECT_EQ(Purse().HardCurrency - gems, 15);
    EXPECT_EQ(Purse().SoftCurrency - coins, 600);
    ExpectServerInSync("on the road");
    EXPECT_EQ(std::ranges::count(*Profile().RewardStatus, std::string("Complete"), &TrophyRoadRewardStatus::Status), 7);
    Press("Back");
    ASSERT_TRUE(RunUntil(&IsInArena));
    // With the gifts taken, nothing is left on the road that the badge could point to.
    EXPECT_FALSE(engine::Object::Find("ToRoad")->Child("Badge")->ActiveSelf());
}

TEST_F(TrophyRoadTest, AGiftIsClaimedOnceDespiteInterruptions) {
    EnterArena(620);
    const auto enter = [] {
        Open<State::TrophyRoad>();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TrophyRoad>() && IsFree(); }));
        RunUntilCalm();
    };
    enter();
    // With 0 the network is gone before another frame has run after the tap, while 1 and 3 let the
    // claim get some way first.
    for (const int moment : {0, 1, 3}) {  // frames until the connection breaks
        ASSERT_TRUE(NextGift());
        NextGift()->OnClickClaimButton();
        engine::Loop::RunFrames(moment);
        engine::SetNetworkReachable(false);
        // The game stays offline for a while, so the claim has to survive a lasting break and not
        // just a short flicker.
        engine::Loop::RunFrames(100);
        engine::SetNetworkReachable(true);
        ASSERT_TRUE(RunUntil(&IsFree)) << moment;
        ExpectServerInSync("a gift, cut off after " + std::to_string(moment));
    }
    // Both loops together claim six gifts, which suffices because seven are available with 620
    // trophies.
    for (const int moment : {0, 1, 3}) {  // frames until the game reloads
        ASSERT_TRUE(NextGift());
        NextGift()->OnClickClaimButton();
        engine::Loop::RunFrames(moment);
        Reload();
        RunUntilCalm();
        ASSERT_TRUE(RunUntil(&IsFree));
        ExpectServerInSync("a gift, ended after " + std::to_string(moment));
        // The reload has left the road, and the next round needs its gifts.
        enter();
    }
}

TEST_F(TrophyRoadTest, TheCardOfAGiftShowsTheAmountAndACoinForTokens) {
    EnterArena(620);
    Open<State::TrophyRoad>();
    TrophyRewardCard* card = engine::Object::FindFirst<TrophyRewardCard>();
    ASSERT_TRUE(card);
    // Any monster will do, so the first key of the table is taken.
    const unsigned monster = ContentLayer::GetTableContents<ContentMonsterData>().begin()->first;
    // Fills the card, taps it and tells whether the card has taken over the type. The same card is
    // reused for each call.
    const auto shows = [&](int type, unsigned pid, int quantity) {
        card->PopulateRewardCard({.RewardType = type, .Quantity = quantity, .ObjectId = pid});
        card->OnClick();
        return card->RewardType == type;
    };
    // The results are ignored, since the loop only shows that the card copes with each number and
    // with an object ID of 0.
    for (int type = 0; type <= ZXObjectType::NewGachaTicket; ++type) shows(type, 0, 3);  // some of these don't exist
    const auto* coin = card->GetObject()->Child("Coin");
    EXPECT_TRUE(shows(ZXObjectType::MonsterToken, monster, 12));
    EXPECT_TRUE(coin->ActiveSelf());
    EXPECT_EQ(card->GetObject()->Part<engine::Text>("Amount").Content(), "12");
    EXPECT_TRUE(shows(ZXObjectType::HardCurrency, 0, 12000));
    // The card showed tokens just before, so this also checks that reusing it hides the coin
    // again.
    EXPECT_FALSE(coin->ActiveSelf());
    EXPECT_EQ(card->GetObject()->Part<engine::Text>("Amount").Content(), "12,000");
}

TEST_F(TrophyRoadTest, ATapOnALeagueScrollsThereAndThePlayersSignCoversNothing) {
    EnterArena(620);
    Press("ToRoad");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TrophyRoad>() && IsFree(); }));
    TrophyRoadView& road = *TrophyRoadSystem::Instance()->TrophyRoadView;
    const auto panels = engine::Object::FindAll<TrophyRoadPanel>();
    ASSERT_EQ(panels.size(), 11u);
    // Equal rows collapse into one entry, so two leagues with the same sign would make the set
    // smaller than the number of panels.
    std::set<std::vector<uint32_t>> signs;
    for (const LeagueBracketPanel* league : engine::Object::FindAll<LeagueBracketPanel>()) {
        const engine::Bitmap& sign = league->GetObject()->Part<engine::Image>("Body/Sign").Sprite().Content()->Pixels();
        const uint32_t* middle = sign.Row(sign.height / 2);  // above the gems, whose number differs, too
        signs.emplace(middle, middle + sign.width);
    }
    EXPECT_EQ(signs.size(), panels.size()) << "each league must have its own object on its sign";
    int half_done = 0;
    for (const TrophyRoadPanel* panel : panels) {
        const float way = panel->GetObject()->Part<engine::Slider>("Plate/Way/Bar").Value();
        // Adds 1 for a bar that is partly filled, such as 0.4. Bars at exactly 0 or 1 belong to
        // leagues not yet reached or already completed.
        half_done += way > 0 && way < 1;
    }
    EXPECT_EQ(half_done, 1) << "only the player's own league";
    for (TrophyRoadPanel* panel : panels) {
        panel->OnClickLeagueIcon();
        RunUntilCalm();
        // After each tap only the plate of the tapped league may be open, so the one before must
        // have closed.
        for (const TrophyRoadPanel* other : panels)
            EXPECT_EQ(other->GetObject()->Child("Plate")->ActiveSelf(), other == panel) << panel->Name();
    }
    const engine::Object* way = engine::Object::Find("Way");
    ASSERT_TRUE(way && way->Get<engine::ScrollView>());
    way->Get<engine::ScrollView>()->SetNormalizedPosition({0, 1});  // above the last league there is only the sky
    engine::Loop::RunFrames(5);
    EXPECT_TRUE(panels.front()->GetObject()->Child("Plate")->ActiveSelf());
    TakePicture("top_of_road");

    const auto overlap = [](const engine::Object* first, const engine::Object* second) {
        // Corner 0 has the smaller x and y, corner 2 the larger ones.
        const auto a = first->Get<engine::RectTransform>()->WorldCorners(),
                   b = second->Get<engine::RectTransform>()->WorldCorners();
        // Rectangles that merely touch don't overlap: with x from 0 to 10 and from 10 to 20, the
        // test 10 < 10 is false.
        return a[0].x < b[2].x && b[0].x < a[2].x && a[0].y < b[2].y && b[0].y < a[2].y;
    };
    // Moves the player's sign through 60 positions, from 0 to 4130 trophies.
    for (int trophies = 0; trophies < 4200; trophies += 70) {
        Profile().Trophies = trophies;
        // The profile is changed directly, so the league has to be set along with the trophies.
        Profile().CurrentLeaugePID = UtilityMethods::GetLeagueAt(trophies)->PID;
        road.Initialize();
        engine::Loop::RunFrames(3);
        const engine::Object* own = engine::Object::Find("Own");
        for (const char* part : {"Body/OwnFace", "Body/Plate", "Body/Count"}) {
            for (const auto* gift : engine::Object::FindAll<MilestoneReward>())
                EXPECT_FALSE(overlap(own->Child(part), gift->GetObject())) << trophies << part;
            for (const auto* league : engine::Object::FindAll<LeagueBracketPanel>())
                EXPECT_FALSE(overlap(own->Child(part), league->GetObject()->Child("Body/Plate"))) << trophies << part;
        }
    }
}

TEST_F(TrophyRoadTest, TheBarOfTheTopLeagueHasAMarkForEachGiftSideBySide) {
    // The road isn't opened here, so the marks counted below are those on the arena's own screen.
    EnterArena(3050);
    int gifts = 0, marks = 0;
    for (const auto& [pid, gift] : ContentLayer::GetTableContents<ContentTrophyRoadData>())
        gifts += UtilityMethods::GetLeagueAt(gift->TrophiesRequired) == UtilityMethods::GetLeagueAt(3050);
    float end = 0;
    for (const auto* mark : engine::Object::FindAll<LeagueProgressPip>()) {
        // Hidden marks are skipped, as they are neither seen nor part of the count.
        if (!mark->GetObject()->ActiveInHierarchy()) continue;
        const auto corners = mark->Get<engine::RectTransform>()->WorldCorners();
        // The first mark has no neighbour to its left. If it ends at 40, the second must begin at
        // 40 or further right, which relies on the marks being found from left to right.
        if (++marks > 1) EXPECT_GE(corners[0].x, end) << marks;
        end = corners[2].x;
    }
    EXPECT_EQ(marks, gifts);
}

}  // namespace game
