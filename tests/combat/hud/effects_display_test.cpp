// Flying numbers, particles, large effects and banners in a fight.

#include "combat/effects/sparring.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "combat/hud/item_activation_fx.h"
#include "combat/hud/particle_attractor.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/view/renderer.h"
#include "game_test.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;
using engine::Particles;
using Type = FlyingNumberType;

// Plays the short-lived effects of a fight on a bare canvas with a backdrop, without a battle
// behind them. The tests start an effect directly, let frames run, and check when it is visible,
// what it says and when it frees its place. Much of this depends on time, so SetUp turns off the
// hurrying of animations after the game has started. `numbers` has a fixed set of places, and the
// tests follow by index which place a number takes.
class EffectsDisplayTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);  // animations take their normal time
        canvas = Object::Create("Battle");
        canvas->Add<engine::Canvas>()->SetSortingOrder(500);
        engine::Copy(engine::Template::Load("start/lake"), canvas);
        effects = engine::Copy(engine::Template::Load("battle/effects"), canvas);
        numbers = engine::Copy(engine::Template::Load("battle/flying_numbers"), canvas)->Get<FlyingNumbers>();
        Loop::RunFrames(3);
    }
    // `line` is the name of the text inside the number, which depends on its type: "Number" for
    // basic hits, "Amount" for critical ones, "Word" for blocked ones.
    std::string Shown(int index, const char* line = "Number") const {
        return numbers->Numbers[size_t(index)]->GetObject()->Part<engine::Text>(line).Content();
    }
    int InUse() const {
        return int(std::ranges::count_if(numbers->Numbers, [](const auto& number) { return number->InUse; }));
    }

    Object *canvas = nullptr, *effects = nullptr;
    FlyingNumbers* numbers = nullptr;
};

TEST_F(EffectsDisplayTest, BlowsOfOneAttackAddUpToOneNumber) {
    // With true, a blow joins the number that is already flying: 10 + 12 + 9 = 31 in place 0. With
    // false, it starts a new one, so the 5 below goes to place 1.
    for (const int damage : {10, 12, 9}) numbers->PlayFlyingNumber(Type::Basic, damage, true);
    EXPECT_EQ(Shown(0), "31");
    EXPECT_EQ(InUse(), 1);
    numbers->PlayFlyingNumber(Type::Basic, 5, false);
    EXPECT_EQ(Shown(1), "5");

    // These two blows share place 2, and the single 20 takes place 3. That is why the next numbers
    // are looked up at 4 and 5.
    for (const int damage : {50, 70}) numbers->PlayFlyingNumber(Type::Critical, damage, true);
    EXPECT_EQ(Shown(2, "Amount"), "120");
    numbers->PlayFlyingNumber(Type::Critical, 20, false);
    EXPECT_EQ(numbers->CritStat, 2);  // the number of the second critical hit flies another way

    numbers->PlayFlyingNumber(Type::ElementalWeak, 7);
    EXPECT_EQ(Shown(4), "7\n<size=52%>not much</size>");
    numbers->PlayFlyingNumber(Type::Blocked, 3);
    EXPECT_EQ(Shown(5, "Word"), "Blocked");
    // Places 0 to 5 are taken now, so this number is dropped and pushes out none of the others.
    numbers->PlayFlyingNumber(Type::Miss, 0);  // no number is free
    EXPECT_EQ(InUse(), 6);
    Loop::RunFrames(6);
    TakePicture("flying_numbers");

    EXPECT_TRUE(RunUntil([&] { return InUse() == 0; }));
    // The sum starts again once the old number is gone: place 0 shows 4, not 31 + 4. The next blow
    // joins it, and 4 + 1500 is written with a separator.
    numbers->PlayFlyingNumber(Type::Basic, 4, true);
    EXPECT_EQ(Shown(0), "4");
    numbers->PlayFlyingNumber(Type::Basic, 1500, true);
    EXPECT_EQ(Shown(0), "1,504");
}

TEST_F(EffectsDisplayTest, BigHitStaysOneNumberUntilItsLastBlow) {
    // In the last pair, the attack begins as a critical hit and goes on as a big one. It must
    // still remain a single number.
    for (const auto& [first, next] :
         {std::pair(Type::BigHit, Type::BigHit), {Type::Blocked, Type::Blocked}, {Type::Critical, Type::BigHit}}) {
        SCOPED_TRACE(engine::EnumName(first));
        const char* line = first == Type::BigHit ? "Number" : "Amount";
        numbers->PlayFlyingNumber(first, 500, true);
        for (int blow = 0; blow < 2; ++blow) {
            Loop::RunFrames(17);  // so the three blows take longer than those of any creature
            numbers->PlayFlyingNumber(next, 500, true);
        }
        EXPECT_EQ(InUse(), 1);
        // 500 + 2 * 500. Only the start is compared, because a number can carry words after its
        // amount, as ElementalWeak does.
        EXPECT_TRUE(Shown(0, line).starts_with("1,500")) << Shown(0, line);
        Loop::RunFrames(9);
        EXPECT_EQ(InUse(), 1) << "the number stays long enough to be read";
        // The places must be free again before the next pair, which also looks at place 0.
        EXPECT_TRUE(RunUntil([&] { return InUse() == 0; }));
    }
}

TEST_F(EffectsDisplayTest, ParticlesDeliverARewardInShares) {
    auto* source = Object::Create("Coins", canvas);
    auto* coins = source->Add<Particles>();
    auto* attractor = source->Add<RewardDrawerParticleLerpAttractor>();
    attractor->Destination = Object::Create("Purse", canvas);
    attractor->Destination->SetLocalPosition({0, 400});
    attractor->KillParticlesOnArrival = true;
    attractor->DistanceThresholdForArrival = 60;
    attractor->MaxSpeed = 9000;
    attractor->SpeedMultiplierCurve = engine::Curve::Constant(1);
    // A long life without spread, so that the particles end by arriving and not by age.
    coins->life = 30;
    coins->life_spread = 0;
    coins->drag = 6;

    std::vector<int> shares;
    int flights = 0;
    // Notes the shares in the order of arrival. `args` has a deduced type, which is why the call
    // needs the word template.
    attractor->ParticleAtDestinationEvent.Add(attractor, [&](auto*, const auto& args) {
        shares.push_back(
            args.template GetTypedParticleData<RewardDrawerParticleLerpAttractor::RewardParticleData>()->ParticleValue);
    });
    attractor->AllParticlesAtDestinationEvent.Add(attractor, [&](auto*, const auto&) { ++flights; });
    // The shares are set before the particles start, and the burst has as many particles as there
    // are shares. Otherwise, the flight would deliver too few or wait for ones that never come.
    const auto fly = [&](int particles, float total) {
        shares.clear();
        attractor->InitialiseRewardAmounts(particles, total);
        coins->burst = particles;
        attractor->Activate(nullptr);
        coins->Play();
        EXPECT_TRUE(RunUntil([&] { return !attractor->Active; }));
        return shares;
    };
    // The fraction is dropped, and the last particle brings what is left over: 23 / 5 is 4, and 4
    // + 3 = 7. With fewer coins than particles, the first ones bring 0 and the last one brings
    // both.
    EXPECT_EQ(fly(5, 23.9f), (std::vector{4, 4, 4, 4, 7}));
    EXPECT_EQ(fly(3, 2), (std::vector{0, 0, 2}));
    // The second event comes once per flight, not once per particle.
    EXPECT_EQ(flights, 2);

    // If animations are skipped, the whole reward arrives at once.
    engine::Animated::SetHurry(engine::Animated::Hurry::Everything);
    EXPECT_EQ(fly(5, 23), (std::vector{23}));
    EXPECT_EQ(flights, 3);
}

TEST_F(EffectsDisplayTest, EffectsLoadOnceAndHideWhenTheyEnd) {
    auto& system = *CombatVisualFXSystem::Instance();
    constexpr auto left = CombatOrientation::Left;
    for (int i = 0; i < 2; ++i) system.LoadBattleEffectAsyncFireAndForget("fx_item_shield", left);
    system.LoadBattleEffectAsyncFireAndForget("fx_nobody_made", left);
    // The effect requested twice may take only one entry, and the one that doesn't exist must
    // leave none.
    ASSERT_TRUE(RunUntil([&] { return system.LoadedEffects.Size() == 1 && system.LoadedEffects["fx_item_shield"]; }));
    const engine::Ref<Object> effect = system.LoadedEffects["fx_item_shield"];
    EXPECT_FALSE(effect->ActiveSelf());

    Object* side = Object::Create("Side", canvas);
    system.PlayBattleEffect("fx_item_shield", "start", left, side, {}, 2, true, false, true);
    EXPECT_EQ(effect->Parent(), side);
    EXPECT_TRUE(effect->Get<engine::Skeleton>()->Mirrored());
    Loop::RunFrames(12);
    TakePicture("effect_shield");
    EXPECT_TRUE(RunUntil([&] { return !effect->ActiveSelf(); }));

    // If an effect is played again before it has ended, the end of the first call mustn't hide it.
    system.PlayBattleEffect("fx_item_shield", "start", left, side, {}, 2, true, false, true);
    Loop::RunFrames(10);
    system.PlayBattleEffect("fx_item_shield", "loop", left, side, {}, 2, true, true, false);
    // Long enough for the first call to reach its end while the loop is playing.
    Loop::RunFrames(120);
    EXPECT_TRUE(effect->ActiveSelf());

    system.ShowBlackBars(ElementType::Fire, "A FIRM OPINION");
    Loop::RunFrames(30);
    TakePicture("special_bars");
    system.HideBlackBars();
    // This hides the whole object and later shows it again, because its loop is still running.
    // ShowEffect below only turns off the picture.
    system.SetEffectVisibility(false);
    EXPECT_FALSE(effect->ActiveSelf());
    system.SetEffectVisibility(true);
    EXPECT_TRUE(effect->ActiveSelf());

    // The picture of an effect can be either kind of component, so the second is tried if the
    // first isn't there.
    const engine::Component* picture = effect->GetInChildren<engine::Renderer>(true);
    if (!picture) picture = effect->GetInChildren<engine::Graphic>(true);
    system.ShowEffect("fx_item_shield", false, left);
    EXPECT_TRUE(effect->ActiveSelf() && !picture->Enabled()) << "the effect continues while it is invisible";
    system.ShowEffect("fx_item_shield", true, left);
    EXPECT_TRUE(picture->Enabled());

    // An effect that has ended before a special, or during it, mustn't come back after it.
    system.PlayBattleEffect("fx_item_shield", "start", left, side, {}, 2, true, false, true);
    // Unlike the loop above, this effect plays once. Its end falls before or within the hidden
    // time, so making effects visible again must leave it hidden.
    Loop::RunFrames(5);
    system.SetEffectVisibility(false);
    Loop::RunFrames(5);
    system.SetEffectVisibility(true);
    EXPECT_FALSE(effect->ActiveSelf());

    auto& banner = effects->Part<ItemActivationFX>("ItemBanner");
    banner.StartItemFX("A cup of tea", "The fox feels better", 1);
    // The flag must be down as soon as the banner starts, or code that waits for it would go on at
    // once.
    EXPECT_FALSE(banner.AnimWaitFinished);
    Loop::RunFrames(9);
    TakePicture("item_banner");
    EXPECT_TRUE(RunUntil([&] { return banner.AnimWaitFinished; }));

    auto& praise = effects->Part<FlyingTexts>("Praise");
    praise.PlayFlyingText(praise.GetObject()->Position(), 4);
    Loop::RunFrames(44);
    TakePicture("praise");
}
