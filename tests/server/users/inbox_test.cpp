// Tests of the inbox, and of messages and gifts for all players.
#include "content/localisation/localisation_manager.h"
#include "data/messages/player.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/user_message.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/server_test.h"
#include "server/users/broadcasts.h"

namespace game {

class InboxTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        // The times and durations of the broadcasts and gifts below are chosen around this moment.
        TimerManager::InternalManager::Instance()->CurrentTime = 200'000;
    }
    // Returns the ids of the messages, with a "!" after each one that was read.
    std::string Inbox() {
        std::string ids;
        const auto inbox = engine::FromJson<SerialisableDataList<UserMessage>>(Ask<MUserMessages>({}).Data);
        for (const auto& message : inbox->DataList) ids += *message->ID + (message->Read ? "! " : " ");
        return ids;
    }
    // Writes straight into the stored records, as if the message had arrived earlier, so no
    // request is involved.
    void Deliver(const std::string& id, int time, bool read = false) {
        UserMessage message;
        message.ID = id;
        message.TimeStamp = time;
        message.Read = read;
        Store("user_messages", id, message.ToDBDictionary());
    }
    static engine::Json Broadcast(const std::string& id, double time) {
        DevUserMessageData message;
        message.ID = id;
        message.TimeStamp = time;
        // Valid for one day: a message from 110'000 ends at 196'400 and is over at the fixture's
        // time, while one from 190'000 lasts until 276'400.
        message.ValidDuration = 86400;
        message.Subject[Language::English] = "News";
        return message.ToDBDictionary();
    }
    static engine::Json Gift(const std::string& id, const std::string& reward) {
        DevPendingRewardsData gift;
        gift.PID = id;
        gift.TimeStamp = 190'000;
        gift.ValidDuration = 86400;
        gift.RewardString = reward;
        return gift.ToDBDictionary();
    }
};

TEST_F(InboxTest, ReadMessagesAreDeletedFirstWhenThereAreMoreThanFifteen) {
    for (int i = 10; i < 26; ++i) Deliver(std::to_string(i), i);
    Deliver("30", 30, true);
    Deliver("31", 31, true);
    // There are 16 unread and 2 read messages, 3 more than the inbox keeps. Both read ones go
    // first, although they are the newest, and then the oldest unread one, 10.
    EXPECT_EQ(Inbox(), "11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 ");
    EXPECT_EQ(Stored("user_messages").size(), 15u);

    // An id that is repeated or unknown must not disturb the others in the same request.
    Tell<MReadMessage>({.MessageIDs = {"12", "12", "99"}});
    Tell<MDeleteMessage>({.MessageIDs = {"11", "13", "14", "15", "16", "17", "18", "19", "20", "21", "22", "99"}});
    EXPECT_EQ(Inbox(), "12! 23 24 25 ");
}

TEST_F(InboxTest, AMessageToAllReachesOnlyOlderAccountsAndOnlyOnce) {
    const auto put = [](const std::string& id, double time) {
        Wait(Records().Set("dev_messages/global/" + id, Broadcast(id, time)));
    };
    put("before he came", 100'000);
    put("too old", 110'000);
    put("new", 190'000);
    // Listening starts before the request, because broadcasts can also arrive as updates of their
    // own.
    auto& news = Listen<MDevUserMessageUpdate>();
    const auto reply = Ask<MDevUserMessages>({.AccountCreationTime = 105'000});
    const auto sent = engine::FromJson<SerialisableDataList<DevUserMessageData>>(reply.Data);
    ASSERT_EQ(sent->DataList.size(), 1u);
    EXPECT_EQ(sent->DataList[0]->ID, "new");

    // Updates that come along with the reply may only be about the new message. They are then
    // cleared, so the next wait can only end with the message that is stored after it.
    engine::Loop::RunFrames(3);
    for (const auto& message : news.Messages) EXPECT_EQ(message.Data->ID, "new");
    news.Messages.clear();
    // This one is stored after the request was answered, so it must reach the player without being
    // asked for.
    put("just now", 200'000);
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return !news.Messages.empty(); }));
    EXPECT_EQ(news.Messages[0].Data->ID, "just now");
    DevServerDevMessages::Cleanup();

    for (int time = 0; time < 2; ++time) {
        // The first round delivers the message and deletes it. The second must deliver nothing, so
        // the server has to remember the message even after it has left the inbox.
        Ask<MDevUserMessageWrite>({.MessagesToWrite = sent->DataList});
        EXPECT_EQ(Inbox(), time == 0 ? "new " : "");
        Tell<MDeleteMessage>({.MessageIDs = {"new"}});
    }
}

TEST_F(InboxTest, AGiftToAllIsStashedOnlyOnce) {
    // The middle part has an amount of 0 and isn't stashed. It doesn't use up a number either, so
    // the two others become feast_1 and feast_2.
    Wait(Records().Set("dev_pending_rewards/global/feast", Gift("feast", "SoftCurrency,5|Key,0|HardCurrency,2")));
    const auto reply = Ask<MDevPendingRewards>({});
    const auto gifts = engine::FromJson<SerialisableDataList<DevPendingRewardsData>>(reply.Data);
    ASSERT_EQ(gifts->DataList.size(), 1u);
    // Writing the gift twice must leave two rewards in the stash and its id only once in the
    // player's record.
    for (int time = 0; time < 2; ++time) Ask<MDevPendingRewardsWrite>({.RewardsToWrite = gifts->DataList});
    const engine::Json stash = Stored("user_pending_rewards");
    ASSERT_EQ(stash.size(), 2u);
    EXPECT_TRUE(stash.contains("feast_1") && stash.contains("feast_2"));
    EXPECT_EQ(Stored("user_data")["_claimedDevPendingRewards"].dump(), R"(["feast"])");
}

}  // namespace game
