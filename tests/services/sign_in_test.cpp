/*
 * Follows a player from a guest token or a provider's credential to a user id, and checks that the
 * same account leads to the same user again. Each app name has its own signed-in user, but the
 * accounts are shared, so two apps can hold different users or the same one. Other tests replace
 * the device's clock and compare the time that the game is told. Their steps build on each other,
 * because the time depends on what the clock has shown before.
 */
#include "services/sign_in.h"

#include "engine/base/date.h"
#include "services/identity_provider.h"
#include "services/injected_fault.h"
#include "services/local/tree.h"
#include "services/services_test.h"

namespace services {
namespace {

const Credential kMira = {.provider = kGoogle, .account = "1001", .name = "Mira", .email = "mira@example.com"};

using SignInTest = ServicesTest;

TEST_F(SignInTest, AGuestIsTheSameUserAfterARestartAndAfterSigningInAgain) {
    SignIn& sign_in = SignIn::Of();
    EXPECT_FALSE(sign_in.CurrentUser());
    int changes = 0;
    // The guard is declared after the counter that the handler changes, so it is destroyed first.
    const engine::SubscriptionOwner guard;
    sign_in.changed.Add(&guard, [&] { ++changes; });
    const std::string id = SignInAsGuest("DEV_1").id;
    EXPECT_EQ(changes, 1);

    data_.Open();
    ASSERT_TRUE(sign_in.CurrentUser());
    EXPECT_EQ(sign_in.CurrentUser()->id, id);

    Wait(sign_in.SignOut());
    EXPECT_FALSE(sign_in.CurrentUser());
    // Signing in and signing out count once each. The restart in between has restored the user
    // without a further change.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(SignInAsGuest("DEV_1").id, id);
    EXPECT_NE(SignInAsGuest("DEV_2").id, id);
    EXPECT_NE(Failure(sign_in.WithToken("made up")), "");
    // A user id is no secret, so it must not be accepted in place of a token.
    EXPECT_NE(Failure(sign_in.WithToken(id)), "");
}

TEST_F(SignInTest, ADamagedAccountIsAFailureAndNotANewUser) {
    // This guest belongs to another app and stays signed in there, so that linking can be tried
    // below while the account of guest 1 is damaged.
    SignInAsGuest("2", "other");
    const std::string place = "accounts/users/" + SignInAsGuest("1").id;
    const Json account = *tree::Get(place);
    // The account becomes a text, then an object with nothing but a name, then null.
    for (const Json& damaged : {Json("x"), Json({{"name", "Mira"}}), Json()}) {
        tree::Set(place, damaged);
        // If a new user were created here, the player would silently lose all progress.
        EXPECT_NE(Failure(Functions::Of("").Call("requestGuestToken", {{"in", "1"}})), "") << damaged;
        // The answer is a general failure and not CredentialInUse, because the owner of the
        // credential can't be read.
        EXPECT_EQ(Wait(SignIn::Of("other").Link({.provider = kBackend, .account = "1"})), LinkProblem::Failure);
    }
    tree::Set(place, account);
    // The repaired account still has its old id, so none of the failed calls has put a new user in
    // its place.
    EXPECT_TRUE(place.ends_with(SignInAsGuest("1").id));
}

TEST_F(SignInTest, LinkingKeepsTheUserAndReturnsTheReasonOfAFailure) {
    SignIn& sign_in = SignIn::Of();
    EXPECT_EQ(Wait(sign_in.Link(kMira)), LinkProblem::Failure) << "nobody is signed in";

    const std::string id = SignInAsGuest("1").id;
    EXPECT_EQ(Wait(sign_in.Link(kMira)), LinkProblem::None);
    const User user = *sign_in.CurrentUser();
    EXPECT_EQ(user.id, id);
    // The guest's own sign-in counts as the first provider, and the linked one is added after it.
    ASSERT_EQ(user.providers.size(), 2u);
    EXPECT_EQ(user.providers[0].provider, kBackend);
    EXPECT_EQ(user.providers[1].name, "Mira");

    SignInAsGuest("2");
    EXPECT_EQ(Wait(sign_in.Link(kMira)), LinkProblem::CredentialInUse);
    // The Apple account itself is new, but its email differs from the one in kMira only by a
    // capital letter, and case doesn't count.
    EXPECT_EQ(Wait(sign_in.Link({.provider = kApple, .account = "5", .email = "Mira@example.com"})),
              LinkProblem::EmailInUse);
    {
        const InjectedFault trouble(sign_in, {.player_cancels = true});
        EXPECT_EQ(Wait(sign_in.Link({.provider = kApple, .account = "6"})), LinkProblem::Cancelled);
    }
    // None of the three failed attempts has left a trace: the second guest still has only the
    // provider of a guest.
    EXPECT_EQ(sign_in.CurrentUser()->providers.size(), 1u);
    // Linking refuses a credential that is in use, but signing in with it switches to the user who
    // owns it.
    EXPECT_EQ(Wait(sign_in.WithCredential(kMira)).id, id) << "this credential belongs to the first guest";
}

TEST_F(SignInTest, ASecondAppCanUseAnotherAccountAtTheSameTime) {
    const std::string mira = Wait(SignIn::Of().WithCredential(kMira)).id;
    const std::string guest = SignInAsGuest("1").id;
    // The id is the same as in the first app, because accounts don't belong to an app. The guest
    // in the first app is not disturbed.
    EXPECT_EQ(Wait(SignIn::Of("second").WithCredential(kMira)).id, mira);
    EXPECT_EQ(SignIn::Of().CurrentUser()->id, guest);

    // This is how the game switches to the account of the second app.
    const Json token = Wait(Functions::Of("second").Call("requestCurrentUserToken", {}));
    // The token was requested while the second app still had its user. It stays valid after that
    // user has signed out.
    Wait(SignIn::Of("second").SignOut());
    EXPECT_EQ(Wait(SignIn::Of().WithToken(token)).id, mira);
}

TEST_F(SignInTest, AProviderIdentifiesThePlayer) {
    SignIn& sign_in = SignIn::Of();
    IdentityProvider& game_service = IdentityProvider::Of(kGameService);
    // A player without an account is a normal answer here and gives nullopt. Signing in through
    // the same provider is a failure, because it can't go on without an account.
    EXPECT_EQ(Wait(game_service.Authenticate()), std::nullopt) << "by default the player has no account there";
    EXPECT_FALSE(game_service.IsAuthenticated());
    EXPECT_NE(Failure(sign_in.WithProvider(kGameService)), "");

    backend::SetProviderAccount(kApple, Credential{.provider = kApple, .account = "5", .name = "Jon"});
    EXPECT_EQ(Wait(sign_in.WithProvider(kApple)).name, "Jon");
    SignInAsGuest("1");
    EXPECT_EQ(Wait(sign_in.LinkProvider(kApple)), LinkProblem::CredentialInUse);
    {
        // The fault is in the provider and not in SignIn, so this checks that a cancelled dialog
        // is passed on as Cancelled and not as a general failure.
        const InjectedFault trouble(IdentityProvider::Of(kApple), {.player_cancels = true});
        EXPECT_EQ(Wait(sign_in.LinkProvider(kApple)), LinkProblem::Cancelled);
    }
    backend::SetProviderAccount(kApple, std::nullopt);
    EXPECT_EQ(Wait(sign_in.LinkProvider(kApple)), LinkProblem::Failure);
}

class DeviceClockTest : public SignInTest {
protected:
    void SetUp() override {
        SignInTest::SetUp();
        // The clock must be replaced before Told() is called, since all later results are counted
        // from that first answer.
        engine::SetDeviceClock([this] {
            return engine::DateTime::From(2026, 5, 6) + engine::TimeSpan::FromSeconds(double(device_hours_) * 3600);
        });
        start_ = Told();
    }
    void TearDown() override {
        // The clock's function refers to this fixture, so it must be removed before the fixture is
        // destroyed.
        engine::SetDeviceClock({});
        SignInTest::TearDown();
    }
    // Moves the device's clock by so many hours. Returns the game's hours since the start.
    int64_t After(int64_t hours) {
        device_hours_ += hours;
        return Told() - start_;
    }
    // Like After(), but the game is running during these hours.
    int64_t Running(int64_t hours) {
        // A running game knows how many hours have passed since it was last told the time. It
        // sends the result as the least time that it will accept, in milliseconds.
        const int64_t least = Told() + hours;
        device_hours_ += hours;
        return Told({{"least", least * kHour}}) - start_;
    }
    static constexpr int64_t kDay = 24, kMonth = 30 * kDay;

private:
    static int64_t Told(const Json& arguments = {}) {
        // The answer is in milliseconds and is cut down to whole hours.
        return Wait(Functions::Of().Call("requestTime", arguments)).get<int64_t>() / kHour;
    }
    static constexpr int64_t kHour = 3'600'000;
    int64_t device_hours_ = 0, start_ = 0;
};

TEST_F(DeviceClockTest, TheTimeNeverGoesBackAndNeverStandsStillForLong) {
    EXPECT_EQ(After(10), 10);
    EXPECT_EQ(After(-5), 10) << "another system on this machine is five hours behind";
    EXPECT_EQ(After(2), 12) << "the time continues although the device is behind";
    EXPECT_EQ(After(-2), 12);
    EXPECT_EQ(After(2), 12) << "these hours of the device have already counted";
    EXPECT_EQ(After(3), 12);

    // The device's clock is back at the latest time that it has shown. The game's time is still ahead, and continues.
    EXPECT_EQ(After(1), 13);
    // The device is at hour 12 and the game at 14, so the game stays two hours ahead and doesn't
    // wait.
    EXPECT_EQ(After(1), 14);
    EXPECT_EQ(After(-2), 14);
    // The device went from 12 to 10 and now shows 11, which it has shown before. The hour counts
    // nevertheless.
    EXPECT_EQ(After(1), 15) << "the game's time doesn't wait for the device";

    // The device shows next year for a moment.
    EXPECT_EQ(After(8999), 9010);
    // The device had reached hour 11 + 8999 = 9010, which the game took over because it was later
    // than its own 15. Now the device is back at 10, and the game keeps 9010.
    EXPECT_EQ(After(-9000), 9010);
    EXPECT_EQ(After(7), 9017);
    EXPECT_EQ(After(7), 9024);
    // The device shows 24 + 8990 = 9014, which is still behind the game's 9024, so the jump adds
    // nothing.
    EXPECT_EQ(After(8990), 9024) << "now it really is next year";
}

TEST_F(DeviceClockTest, CorrectingTheClockCostsThePlayerNoDayAndGivesOneAtMost) {
    // Each morning the clock is a month behind, because its battery is empty. After an hour, the network corrects it.
    int64_t hours = 0;
    // On the first morning the device goes from 0 to -720, then to -719 and to 24. The game is
    // told 0, 1 and 24, so the hour before the correction is not added to the day.
    for (int morning = 0; morning < 10; ++morning, hours += kDay) {
        EXPECT_EQ(After(-kMonth), hours);
        EXPECT_EQ(After(1), hours + 1);
        EXPECT_EQ(After(kMonth - 1 + kDay), hours + kDay);
    }
    // This time the corrected clock is two hours behind the latest time that it has shown, because another system on
    // the device was ahead.
    EXPECT_EQ(After(-kMonth), hours);
    // The device ends at hour 238 and the game was at 240. Only the upper limit of 264 is checked,
    // since a gain of up to a day is accepted.
    EXPECT_LE(After(kMonth - 2), hours + kDay);
}

TEST_F(DeviceClockTest, TheTimeGoesOnWhileTheGameIsRunning) {
    // On a machine without a battery, the clock starts at the same time every evening.
    EXPECT_EQ(After(-kMonth), 0);
    // The device is still far behind, at hour -717, but the least time sent by the game makes the
    // answer 3.
    EXPECT_EQ(Running(3), 3);
    EXPECT_EQ(After(-3), 3);
    EXPECT_EQ(Running(2), 5) << "the device has shown these hours before";
    // The device arrives at hour -718 + 742 = 24, ahead of the game's 5, so its time is taken
    // over.
    EXPECT_EQ(After(kMonth + kDay - 2), kDay);

    // The game's time is ahead of the device, and the game stays open for more than a day.
    EXPECT_EQ(After(10 * kDay), 11 * kDay);
    // The device falls back to day 2 while the game stays at day 11. Three days of running then
    // bring the game to day 14, although the device only reaches day 5.
    EXPECT_EQ(After(-9 * kDay), 11 * kDay);
    EXPECT_EQ(Running(3 * kDay), 14 * kDay);
    EXPECT_EQ(After(2), 14 * kDay + 2);
}

TEST_F(SignInTest, FunctionsKnowTheUserWhoCallsThem) {
    // This object is fetched before anyone has signed in. Later calls through it still carry the
    // new user, so the caller is determined at each call.
    Functions& functions = Functions::Of();
    // The function returns the caller that the backend names, so the test sees who was identified
    // and not what the arguments claim.
    backend::Serve("whoAmI", [](std::string caller, Json) { return engine::CompletedAsync(Json(caller)); });
    EXPECT_EQ(Failure(functions.Call("whoAmI", {})), "whoAmI needs a user who is signed in");
    // The time is available without a user. The limit also shows that the unit is milliseconds,
    // because seconds would be a thousand times smaller.
    EXPECT_GT(Wait(functions.Call("requestTime", {})).get<int64_t>(), 1'700'000'000'000);

    const std::string id = SignInAsGuest("1").id;
    // An argument uid is accepted if it matches the signed-in user. Any other value is refused
    // before the function can act on it.
    EXPECT_EQ(Wait(functions.Call("whoAmI", {{"uid", id}})), id);
    EXPECT_EQ(Failure(functions.Call("whoAmI", {{"uid", "another"}})), "whoAmI was called in the name of another user");
    EXPECT_TRUE(Wait(functions.Call("getRegion", {{"uid", id}, {"env", "DEV"}})).is_string());
    EXPECT_EQ(Failure(functions.Call("whoAreYou", {})), "There is no function whoAreYou");
}

}  // namespace
}  // namespace services
