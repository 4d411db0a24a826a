/*
 * Tests conversations with whole clients that talk to a local server and a simulated Discord
 * network. Ann uses a client, while Bob mostly acts directly on the network, so his messages reach
 * Ann's client as events while frames run. The tests therefore wait for a visible effect before
 * they check anything. A restart is simulated by a second client that takes over the keychain of
 * the first, and races are provoked by holding back a chosen request and releasing it after a
 * competing event.
 */
#include "social/discord/DiscordChat.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/Operators.h"
#include "engine/device/Device.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordExceptions.h"
#include "social/discord/DiscordTesting.h"
#include "social/services/discord/game/v1/discord.methods.h"

namespace social {
namespace {

using namespace std::chrono_literals;
using localserver::discord::Request;
using Network = localserver::DiscordNetwork;

/// Ann and Bob are friends. Bob acts directly through Discord, without a client.
struct Friends : TestDiscord {
    // The members below are initialized before this body runs, so Ann is logged in and both ids
    // are known. Waiting until her client is idle lets the tests start from a settled state.
    Friends() {
        Users.Befriend(AnnsId, Network::RequestInGame, BobsId);
        Users.Befriend(BobsId, Network::AcceptInGame, AnnsId);
        RunUntil([&] { return !FriendsOf(Ann).empty() && Ann.Discord.IsIdle(); });
    }

    static MemberList FriendsOf(const Person& person) {
        return person.Discord.GetList(assets::lists::common::LIST_TYPE_FRIENDS)->Members();
    }
    DiscordChatPtr Open(Person& person) {
        // A client that has just logged in may not have its friends yet, and front() needs at
        // least one. In these tests Bob is the sole friend.
        RunUntil([&] { return !FriendsOf(person).empty(); });
        return Wait(person.Discord.Chats().GetChat(FriendsOf(person).front()));
    }
    void Say(const DiscordChatPtr& chat, const std::string& text, bool isNotice = false) {
        const auto answer = Users.Send(BobsId, AnnsId, text, isNotice);
        const uint64_t id = answer.messages(0).id();
        // The chat updates its last message and its unread count in the same step, so the caller
        // can check the count as soon as this returns.
        RunUntil([&] { return chat->LastMessage() && chat->LastMessage()->MessageId == id; });
    }

    // The order of declaration matters: AnnsId asks Ann's client, which must be logged in by then.
    Person& Ann = LogIn("ann");
    const uint64_t AnnsId = Ann.Discord.LocalUserDiscordId();
    // Looks up the account in Bob's name on the server, so Bob needs no client of his own.
    const uint64_t BobsId = Server.Players.Run(
        "bob", [&](localserver::Player& player) { return Service.AccountOf(player); });
};

// The count is a BehaviorSubject, which emits its current value on subscription. The task is
// therefore done at once and Get() needs no frames.
int Unread(const DiscordChatPtr& chat) { return base::FirstAsync(chat->UnreadCount()).Get(); }

/// Each case is a sequence of events and the number of unread messages after each event. The last
/// number must stay the same after a restart. The events are:
/// - m, o: Bob or Ann writes a message.
/// - n: A notice from Discord arrives.
/// - r: Ann reads everything.
/// - s, l: Ann opens or leaves the chat screen.
/// - h, p: Ann fetches the history, or a page with one message.
TEST(DiscordChat, CountsUnreadMessages) {
    // In "nmnm", the first notice finds nothing unread and just moves the read mark. The message
    // makes the count 1, the second notice leaves it there, and the last message makes it 2. In
    // "mmmp", the page holds one unread message, but there may be more before it, so the count
    // stays 3. In "mnhr", the history contains a message and a notice, of which only the message
    // counts.
    const std::pair<const char*, const char*> cases[] = {
        {"mmrm", "1201"}, {"mmom", "1201"},   {"smmlm", "00001"}, {"nmnm", "0112"},
        {"mmmp", "1233"}, {"mrmmh", "10122"}, {"mnhr", "1110"},   {"nohm", "0001"},
    };
    for (const auto& [events, counts] : cases) {
        SCOPED_TRACE(events);
        Friends test;
        const auto chat = test.Open(test.Ann);
        std::string seen;
        for (const char* event = events; *event; ++event) {
            // A message counts as read if it was sent at or before the time of the read mark.
            // Messages with the same time couldn't be told apart.
            test.Clock.Advance(1s);
            if (*event == 'm') test.Say(chat, "Hi");
            if (*event == 'n') test.Say(chat, "Others can read this", true);
            if (*event == 'o') test.Wait(chat->Send("Hello"));
            if (*event == 'r') test.Wait(chat->ReadAll());
            if (*event == 's') chat->SetOnChatScreen(true);
            if (*event == 'l') chat->SetOnChatScreen(false);
            if (*event == 'h') test.Wait(chat->GetHistory(15));
            if (*event == 'p') test.Wait(chat->GetHistory(1));
            // One digit for each event, so a case must stay below ten unread messages.
            seen += std::to_string(Unread(chat));
        }
        EXPECT_EQ(seen, counts);

        test.LogOut(test.Ann);
        auto& restarted = test.Add("ann");
        // The new client needs the old keychain before it logs in, because the read mark is kept
        // there.
        restarted.Root->Config().Keychain = test.Ann.Root->Config().Keychain;
        test.LogIn(restarted);
        const auto again = test.Open(restarted);
        // Fetching everything recounts the unread messages from the stored mark. A summary alone
        // would yield no more than 1.
        test.Wait(again->GetHistory(0));
        EXPECT_EQ(std::to_string(Unread(again)), seen.substr(seen.size() - 1));
    }
}

TEST(DiscordChat, StoresTheLastReadMessageForEachPlayer) {
    // In the second round the keychain also holds a mark under a key without a player's id. That
    // mark applies to Eve too, so her message counts as read. In the first round Ann's mark must
    // not affect Eve, who has one unread message.
    for (const bool hadOneForAll : {false, true}) {
        Friends test;
        const auto keychain = test.Ann.Root->Config().Keychain;
        auto& eve = test.LogIn("eve");
        const uint64_t evesId = eve.Discord.LocalUserDiscordId();
        test.Users.Befriend(evesId, Network::RequestInGame, test.BobsId);
        test.Users.Befriend(test.BobsId, Network::AcceptInGame, evesId);
        // Eve leaves before Bob writes, so her client can't take in the message as it arrives.
        test.LogOut(eve);
        test.Users.Send(test.BobsId, evesId, "Hi Eve");
        // Ann's mark must be later than Eve's message. Otherwise that message would be unread in
        // both rounds and the test would prove nothing.
        test.Clock.Advance(1s);

        const auto chat = test.Open(test.Ann);
        test.Say(chat, "Hi Ann");
        test.Wait(chat->ReadAll());
        if (hadOneForAll) {
            const std::string old = "chat:lastread:" + std::to_string(test.BobsId);
            const auto mark =
                test.Wait(keychain->Read(old + ":ann", platform::KeychainScope::Device));
            // Copies Ann's mark to the key without a player's id.
            test.Wait(keychain->Write(old, mark.value(), platform::KeychainScope::Device));
        }
        test.LogOut(test.Ann);

        auto& next = test.Add("eve");
        next.Root->Config().Keychain = keychain;
        test.LogIn(next);
        const auto evesChat = test.Open(next);
        test.Wait(evesChat->GetHistory(0));
        EXPECT_EQ(Unread(evesChat), hadOneForAll ? 0 : 1);
    }
}

TEST(DiscordChat, PublishesSentEditedAndDeletedMessages) {
    Friends test;
    const auto chat = test.Open(test.Ann);
    std::vector<std::string> heard;
    base::DisposableCollection subs;
    subs.Add(chat->MessagesObservable().Subscribe([&](const ChatMessagePtr& message) {
        heard.push_back(message->From->PlayerId() + ": " + message->Content);
    }));
    subs.Add(
        test.Ann.Discord.Chats().MessageChanges().Subscribe([&](const ChatMessageChange& change) {
            heard.push_back(
                change.Member->PlayerId() +
                (change.Kind == ChatMessageChangeKind::Updated ? " updated " : " deleted ") +
                change.MessageId);
        }));
    EXPECT_TRUE(test.Wait(chat->GetHistory(0)).empty());
    const auto sent = test.Wait(chat->Send("What a jerk"));
    // Hear the message before editing it, so that the order of the three reports is fixed.
    test.RunUntil([&] { return heard.size() == 1; });
    test.Users.EditMessage(test.AnnsId, test.BobsId, sent->MessageId, "Well done");
    // The network treats an edit that leaves no text as a deletion. Both changes name Bob,
    // although Ann wrote the message, because a change carries the other participant.
    test.Users.EditMessage(test.AnnsId, test.BobsId, sent->MessageId, "");
    test.RunUntil([&] { return heard.size() == 3; });
    EXPECT_EQ(heard, (std::vector<std::string>{"ann: What a ****", "bob updated " + sent->ID(),
                                               "bob deleted " + sent->ID()}));

    test.Users.Befriend(test.BobsId, Network::Block, test.AnnsId);
    EXPECT_THROW(test.Wait(chat->Send("Still there?")), DiscordCannotMessageUserException);
}

TEST(DiscordChat, SendsMessagesInTheOrderInWhichTheyWereWritten) {
    Friends test;
    const auto chat = test.Open(test.Ann);
    // The hold catches the next call, so it must be set before the first message is sent. If
    // messages weren't sent one after the other, the second would overtake the first here and get
    // the lower id.
    const auto release =
        test.Server.HoldNext(social::services::discord::game::v1::DiscordServiceMethods::Chat);
    // Gives the messages time to arrive.
    const auto pass = [&] {
        for (int i = 0; i < 5; ++i) test.Wait(test.Ann.Discord.Chats().GetChats());
    };
    const auto first = chat->Send("Ready?");
    pass();
    const auto second = chat->Send("Go!");
    pass();
    release();
    EXPECT_LT(test.Wait(first)->MessageId, test.Wait(second)->MessageId);
}

TEST(DiscordChat, FollowsAFriendToANewDiscordAccount) {
    Friends test;
    auto& bob = test.Add("bob");
    test.LogIn(bob);
    const auto chat = test.Open(test.Ann);
    test.Say(chat, "Wait a moment");
    test.Wait(chat->ReadAll());
    const uint64_t before = chat->DiscordId();
    // Linking gives Bob another Discord id. Ann's chat must take it over while remaining the same
    // object, so that whoever holds the chat can go on using it.
    test.Wait(bob.Discord.LinkAccount());
    test.RunUntil([&] { return chat->DiscordId() != before; });
    EXPECT_EQ(chat->Member()->PlayerId(), "bob");
    EXPECT_EQ(test.Open(test.Ann), chat);
    // Passes if the message can be sent to the new id, as Wait() would rethrow a failure.
    test.Wait(chat->Send("Back again?"));
}

TEST(DiscordChat, KeepsItsMessagesWhenThePlayerLinksAnAccount) {
    Friends test;
    const auto chat = test.Open(test.Ann);
    test.Say(chat, "Hi");
    test.Wait(chat->Send("Hello"));
    test.Wait(test.Ann.Discord.LinkAccount());
    test.RunUntil([&] { return test.Ann.Discord.LocalAccountLinked(); });
    const auto chats = test.Wait(test.Ann.Discord.Chats().GetChats());
    // An assertion that stops the test, because front() below needs an element.
    ASSERT_EQ(chats.size(), 1);
    std::string seen;
    for (const auto& message : test.Wait(chats.front()->GetHistory(0))) {
        seen += (message->FromSelf ? "Ann: " : "Bob: ") + message->Content + " ";
    }
    // The history starts with the newest message, so Ann's answer comes before Bob's greeting. Her
    // answer also marks his message as read.
    EXPECT_EQ(seen, "Ann: Hello Bob: Hi ");
    EXPECT_EQ(Unread(chats.front()), 0);
}

TEST(DiscordChat, TellsDiscordWhetherTheChatIsVisible) {
    Friends test;
    // The focus belongs to the current device rather than to this fixture, so it has to be true
    // again when the test ends.
    auto& focus = engine::Device::Current().HasFocus;
    const auto isSeen = [&](bool seen) {
        test.RunUntil([&] { return test.Users.SeesChat(test.AnnsId) == seen; });
    };
    test.Ann.Discord.Chats().SetOnChatScreen(true);
    isSeen(true);
    focus.SetValue(false);
    isSeen(false);
    focus.SetValue(true);
    isSeen(true);
    test.LogOut(test.Ann);
    test.LogIn(test.Ann);
    // SetOnChatScreen() isn't called again after the second login, so the setting has to survive
    // the logout.
    isSeen(true);
}

/// Another player logs in while a call of the previous player is being held back.
TEST(DiscordChat, ALogoutDropsPendingCalls) {
    using Release = std::function<void()>;
    const auto discord = [](Network::Operation operation) {
        return [operation](Friends& test) -> Release { return test.Users.HoldNext(operation); };
    };
    // Each case has a name, a function that sets up the hold and returns its release, and a
    // function that begins the call. "filter" and "send" stop the same Send() at two stages: at
    // the server's Chat method and at the request to Discord.
    const std::tuple<const char*, std::function<Release(Friends&)>,
                     std::function<base::AnyTask(DiscordChats&, DiscordChat&)>>
        cases[] = {
            {"filter",
             [](Friends& test) -> Release {
                 return test.Server.HoldNext(
                     social::services::discord::game::v1::DiscordServiceMethods::Chat);
             },
             [](auto&, auto& chat) { return chat.Send("Mine"); }},
            {"send", discord(Request::kSendMessage),
             [](auto&, auto& chat) { return chat.Send("Mine"); }},
            {"history", discord(Request::kReadMessages),
             [](auto&, auto& chat) { return chat.GetHistory(0); }},
            {"summaries", discord(Request::kReadSummaries),
             [](auto& chats, auto&) { return chats.GetChats(); }},
        };
    for (const auto& [name, hold, begin] : cases) {
        SCOPED_TRACE(name);
        Friends test;
        const auto chat = test.Open(test.Ann);
        test.Say(chat, "For Ann alone");
        const auto release = hold(test);
        const auto call = begin(test.Ann.Discord.Chats(), *chat);
        // A few updates let the call get as far as the hold before Ann logs out.
        for (int i = 0; i < 3; ++i) test.Ann.Root->Update();
        test.LogOut(test.Ann);

        test.Ann.PlayAs("eve");
        test.LogIn(test.Ann);
        // Released only now, so the late reply meets a client that already belongs to Eve.
        release();
        // Wait for the end without taking the result, since the dropped call may also end with an
        // exception.
        test.RunUntil([&] { return call.IsDone(); });
        EXPECT_TRUE(test.Wait(test.Ann.Discord.Chats().GetChats()).empty());
        // The old chat object keeps what it knew, even though another player is logged in.
        EXPECT_EQ(chat->LastMessage()->Content, "For Ann alone");
        const uint64_t evesId = test.Ann.Discord.LocalUserDiscordId();
        EXPECT_NE(evesId, test.AnnsId);
        // Ask the network itself, to be sure that Ann's message wasn't sent in Eve's name. This
        // means something only if both ids differ, hence the check before it.
        EXPECT_EQ(test.Users.Get(evesId).conversations_size(), 0);
    }
}

TEST(DiscordChat, FictionalUsersAnswerWithoutKeepingMessages) {
    TestDiscord test;
    constexpr uint64_t mayasId = 7;
    Network::Account maya;
    maya.mutable_user()->set_id(mayasId);
    // New players have Maya as a friend from the start, so Ann can write to her without a request.
    maya.mutable_of_new_players()->set_discord_type(Network::Friend);
    maya.add_past()->set_text("Hi");
    for (const char* const answer : {"Yes", "No"}) maya.add_answers(answer);
    test.Assets.Put("server-discord", std::to_string(mayasId), maya);

    const uint64_t annsId = test.LogIn("ann").Discord.LocalUserDiscordId();
    for (int i = 0; i < 2; ++i) test.Users.Send(annsId, mayasId, "Really?");
    const auto chat = test.Users.Get(annsId).conversations().at(mayasId);
    std::string said;
    for (const auto& message : chat.messages()) said += message.text() + " ";
    // The conversation opens with Maya's past message, and each question is followed by one
    // answer. The second of the listed answers comes first.
    EXPECT_EQ(said, "Hi Really? No Really? Yes ");
    // Ann's account holds the whole conversation. Maya's side has an entry for Ann, but it stays
    // empty.
    EXPECT_EQ(test.Users.Get(mayasId).conversations().at(annsId).messages_size(), 0);
}

// An account that can't grow any more would make the player's chats useless.
TEST(DiscordChat, AFullAccountLosesTheStartOfItsLongestConversation) {
    TestDiscord test;
    const uint64_t ann = test.Users.Add("ann"), bob = test.Users.Add("bob");
    test.Users.Befriend(ann, Network::Request, bob);
    test.Users.Befriend(bob, Network::Accept, ann);
    test.Users.Edit(ann, [](Network::Account& account) {
        // Together 600 messages of 4000 characters, or 2.4 million. Bob's message then makes the
        // network shorten the longer conversation from 400 to 200 messages, while the other keeps
        // its 200.
        for (const auto& [friendId, messages] : {std::pair(1, 200), {2, 400}}) {
            auto& conversation = (*account.mutable_conversations())[friendId];
            for (int i = 0; i < messages; ++i) {
                conversation.add_messages()->set_text(std::string(4000, 'x'));
            }
        }
    });
    test.Users.Send(bob, ann, "Hi");
    const auto account = test.Users.Get(ann);
    const auto left = [&](uint64_t id) { return account.conversations().at(id).messages_size(); };
    EXPECT_EQ(std::tuple(left(1), left(2), left(bob)), std::tuple(200, 200, 1));
}

TEST(DiscordChat, HasNoChatsIfThePlayerLogsOutWhileDiscordConnects) {
    // Each round delays the logout by one more job on the main thread, so that it falls between
    // different steps of the work that follows the connection.
    for (int jobs = 0; jobs < 6; ++jobs) {  // queued between both events
        SCOPED_TRACE(jobs);
        Friends test;
        const auto session = test.Ann.Discord.Session();
        // Puts the session back into the state before it is connected, with a new task to wait
        // for, so that GetChats() has to wait.
        session->IsReady = false;
        session->Ready = {};
        const auto chats = test.Ann.Discord.Chats().GetChats();
        // Set the flag first, because completing the task may resume the waiting code, which could
        // look at the flag.
        session->IsReady = true;
        session->Ready.SetResult();
        base::Task<> logout;
        std::function<void()> leave = [&, left = jobs]() mutable {
            if (left-- > 0) {
                // The posted job refers to leave, which is local to this round. The wait below
                // doesn't end before the logout has begun, so no job outlives it.
                base::MainThread::Post([&] { leave(); });
            } else {
                logout = test.Ann.Discord.OnLogout();
            }
        };
        leave();
        test.RunUntil([&] { return logout && chats.IsDone(); });
        EXPECT_TRUE(chats.Get().empty());
    }
}

}  // namespace
}  // namespace social
