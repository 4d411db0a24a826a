/*
 * Checks the friends screen, its chats and related screens against a simulated Discord network.
 * The fixtures log people in, make one person's root the current one and open a screen; the tests
 * then act as the other people and wait with `RunUntil` until the interface shows the result.
 * `FriendsScreenTest` uses two players and a clock under its control, `PeopleTest` a prepared set
 * of acquaintances, and `FriendsWithoutDiscord` no client at all. Screens are closed before the
 * network they use is destroyed.
 */
#include "screens/social/FriendsScreen.h"

#include "base/LocalTime.h"
#include "base/ScopeGuard.h"
#include "base/TestFolder.h"
#include "engine/device/Device.h"
#include "engine/graphics/PictureTesting.h"
#include "localserver/PackConfig.h"
#include "platform/core/ClockManager.h"
#include "screens/ScreensTesting.h"
#include "screens/pvp/PvPGameModeSubScreenDuels.h"
#include "screens/pvp/PvPHubScreen.h"
#include "screens/social/ChatFormatting.h"
#include "screens/social/ChatThread.h"
#include "screens/social/NewConversationModal.h"
#include "screens/social/SocialPlayerElement.h"
#include "screens/social/UserObservers.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordTesting.h"
#include "social/discord/MemberActions.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/TrovTextField.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {
namespace {

using Network = localserver::DiscordNetwork;
using localserver::discord::Request;
using namespace std::chrono_literals;

/// The friends screen of a player whose friend Bob is controlled by the test.
class FriendsScreenTest : public ScreenTest {
protected:
    FriendsScreenTest() {
        // The interface finds its managers through the current root, so this decides that the
        // screens belong to "me" and not to Bob.
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(Me.Root));
        const uint64_t me = Me.Discord.LocalUserDiscordId();
        const uint64_t bob = Bob.Discord.LocalUserDiscordId();
        // A friendship needs both steps: Bob asks, then "me" accepts. The wait below ends when the
        // client of "me" knows about it, so that tests don't start with an empty list.
        Discord.Users.Befriend(bob, Network::RequestInGame, me);
        Discord.Users.Befriend(me, Network::AcceptInGame, bob);
        RunUntil([&] { return Me.Discord.GetActions("bob").CanRemoveFriend; });
    }
    // The members of this class, including `Discord`, are destroyed before the base class, so open
    // screens are closed here while their client still exists.
    ~FriendsScreenTest() override { Screens->ClearToRoot(); }

    // Runs a frame before each check, since the interface needs frames to react to what the
    // network delivers.
    void RunUntil(const std::function<bool()>& condition) {
        Discord.RunUntil([&] {
            Test.Application.Run(1);
            return condition();
        });
    }
    // `chat` is the Discord id of a friend as text, whose chat opens with the screen. If it is
    // empty, no chat is requested.
    FriendsScreen& Open(FriendsScreenState state = FriendsScreenState::OnlineFriendsTab,
                        const std::string& chat = "") {
        const auto data = std::make_shared<FriendsScreenData>(state);
        data->PendingChatMemberId = chat;
        return Show<FriendsScreen>(data);
    }

    // The fixed zone is two hours ahead of UTC, so that expected times don't depend on the device:
    // 20:00 UTC reads as 10:00 PM.
    base::TestZone Zone{2h};
    social::TestDiscord Discord;
    // These refer to people owned by `Discord`, which therefore has to be declared first.
    social::TestDiscord::Person& Me = Discord.LogIn("me");
    social::TestDiscord::Person& Bob = Discord.LogIn("bob");
};

/// Returns the visible text of a chat, one line per message.
std::string ThreadOf(FriendsScreen& screen) {
    // The day and the sender are added just for rows that have them. A row with all parts reads
    // "[TODAY] bob 1:00 AM: Hi", while one with nothing but content reads "Hi".
    std::string all;
    for (const auto* const row : screen.All<MessageRow>()) {
        const MessageRowData& data = row->Data;
        if (!data.DayDividerText.empty()) all += "[" + data.DayDividerText + "] ";
        if (!data.SenderName.empty()) all += data.SenderName + " " + data.TimeText + ": ";
        all += data.Content + data.MediaText + (data.IsEdited ? " (edited)\n" : "\n");
    }
    return all;
}

TEST_F(FriendsScreenTest, AChatShowsEditedAndDeletedMessages) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    // This is 10 PM on March 7 in the test's zone. Three hours later it is 1 AM on March 8, so the
    // two messages fall on different days there, and the first is already from yesterday.
    Discord.Clock.SetNow(base::UtcTime::FromDate(2026, 3, 7, 20));
    const auto first = Discord.Users.Send(bob, me, "Are you there?").messages(0);
    Discord.Clock.Advance(3h);
    const auto second = Discord.Users.Send(bob, me, "Sleep well!").messages(0);
    // Synchronize the clock again: earlier replies contain the time before the jump.
    const auto synced = Me.Root->MustGetManagerOfType<platform::ClockManager>().Sync();
    RunUntil([&] { return synced.IsDone(); });
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    const auto reads = [&](const std::string& thread) {
        RunUntil([&] { return ThreadOf(screen) == thread; });
    };
    const std::string yesterday = "[YESTERDAY] bob 10:00 PM: ", today = "[TODAY] bob 1:00 AM: ";
    reads(yesterday + "Are you there?\n" + today + "Sleep well!\n");

    Discord.Users.EditMessage(bob, me, second.id(), "Good night!");
    reads(yesterday + "Are you there?\n" + today + "Good night! (edited)\n");
    // An empty text deletes the message. Its divider "[YESTERDAY]" has to disappear with it, as no
    // other message of that day is left.
    Discord.Users.EditMessage(bob, me, first.id(), "");
    reads(today + "Good night! (edited)\n");

    const auto write = [&](const char* text) {
        auto& chat = *MustQ<ChatThread>(screen).DataSourceOfType();
        chat.Composer->SetText(text);
        Press("chat-thread__send");
    };
    // Gives the next message a later time than Bob's last one. The wait for `LastMessageAt` below
    // needs this to tell them apart.
    Discord.Clock.Advance(1s);
    // The spaces around the text are expected to be gone from the message.
    write(" You too ");
    reads(today + "Good night! (edited)\nYou 1:00 AM: You too\n");
    // Wait until the server has this message. Otherwise it would refuse this one instead of the
    // next.
    const auto chat = MustQ<ChatThread>(screen).DataSourceOfType()->Chat();
    RunUntil([&] { return chat->LastMessageAt() == base::Clock::Now(); });
    localserver::DiscordNetwork::Answer refusal;
    refusal.set_error_type(2);
    refusal.set_error_code(500);
    // The next request to send gets this answer in place of the server's own.
    Discord.Users.RefuseNext(Request::kSendMessage, refusal);
    write("Once more");
    reads(today + "Good night! (edited)\nYou 1:00 AM: You too\nFailed to send\n");
    // The text that couldn't be sent stays in the composer, so the player can try again without
    // typing it anew.
    EXPECT_EQ(MustQ<ChatThread>(screen).DataSourceOfType()->Composer->Text(), "Once more");

    // The chat closes when the friendship ends, and isn't listed again.
    EXPECT_NE(screen.Q<FriendChatButton>(), nullptr);
    Discord.Users.Befriend(bob, Network::Remove, me);
    RunUntil([&] { return !screen.Q<ChatThread>(); });
    Screens->ClearToRoot();
    FriendsScreen& again = Open();
    // While the chats are loading there is no button anyway, so the check below means something
    // only after this wait.
    RunUntil([&] { return !again.Data()->Tabs->ChatTabsLoading(); });
    EXPECT_EQ(again.Q<FriendChatButton>(), nullptr);
}

TEST_F(FriendsScreenTest, TodaysMessagesBecomeYesterdaysAtMidnight) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    Discord.Users.Send(bob, me, "Sleep well!");
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    RunUntil([&] { return ThreadOf(screen).starts_with("[TODAY]"); });
    // A whole day moves the message to the previous day at whatever time the test runs. The screen
    // stays open and no message arrives, so the divider has to change because of the clock alone.
    Discord.Clock.Advance(24h);
    RunUntil([&] { return ThreadOf(screen).starts_with("[YESTERDAY]"); });
}

TEST_F(FriendsScreenTest, AChatShowsMessagesThatArriveWhileItLoads) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    const auto first = Discord.Users.Send(bob, me, "One").messages(0);
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    const auto count = [&] { return screen.All<MessageRow>().size(); };
    RunUntil([&] { return count() == 1; });

    // The reply with the history was created before the new messages.
    Network::Answer old;
    *old.add_messages() = first;
    // The next reading of the history gets the prepared reply, which knows just "One", and
    // `HoldNext` delays it until `answer` is called.
    Discord.Users.RefuseNext(Request::kReadMessages, old);
    const auto answer = Discord.Users.HoldNext(Request::kReadMessages);
    Discord.Users.Send(bob, me, "Two");
    const uint64_t last = Discord.Users.Send(bob, me, "Three").messages(0).id();
    const auto chat = MustQ<ChatThread>(screen).DataSourceOfType()->Chat();
    // The time is part of a message id. Once the chat reports the time of "Three", the client has
    // received both new messages while the reply is still held.
    RunUntil([&] { return chat->LastMessageAt() == social::DiscordUtils::SnowflakeTime(last); });
    answer();
    // The late reply must be merged with what has arrived since. If it replaced the messages,
    // "Two" and "Three" would be lost and the count would stay at 1.
    RunUntil([&] { return count() == 3; });
}

TEST_F(FriendsScreenTest, AChatShowsMessagesMissedWhileTheConnectionWasLost) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    Discord.Users.Send(bob, me, "One");
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    RunUntil([&] { return screen.All<MessageRow>().size() == 1; });
    Discord.Users.Cut(me);
    // Repeats a request until one fails, which shows that the client has noticed the cut. The loop
    // needs no body, since `Wait` keeps the network running.
    while (Discord.Wait(Me.Discord.Session()->Client->UpdateRichPresence({})).IsSuccessful()) {
    }
    Discord.Clock.Advance(100ms);  // the time between both messages
    // Sent while the connection is down, so the client has to catch up on this message once it is
    // connected again.
    Discord.Users.Send(bob, me, "Two");
    Discord.Clock.Advance(1s);
    RunUntil([&] { return screen.All<MessageRow>().size() == 2; });
}

TEST_F(FriendsScreenTest, ChatsCanBeReadAfterOneOfThePlayersLinksAnAccount) {
    Discord.Users.Send(Bob.Discord.LocalUserDiscordId(), Me.Discord.LocalUserDiscordId(), "One");
    // "me" links first and Bob second, so both the reader's and the sender's change of account are
    // covered with the same message.
    for (auto* const player : {&Me, &Bob}) {
        FriendsScreen& screen = Open();
        RunUntil([&] { return screen.Q<FriendChatButton>(); });
        Discord.Wait(player->Discord.LinkAccount());
        // Linking can change a player's Discord id, so Bob's id is read anew in each pass. The
        // chat is opened after the client of "me" has settled and maps "bob" to the current id.
        RunUntil([&] {
            return player->Discord.LocalAccountLinked() && Me.Discord.IsIdle() &&
                   Me.Discord.Players().DiscordIdByPlayerId("bob") ==
                       Bob.Discord.LocalUserDiscordId() &&
                   screen.Q<FriendChatButton>();
        });
        Tap(MustQ<FriendChatButton>(screen));
        RunUntil([&] { return screen.All<MessageRow>().size() == 1; });
        // The next pass opens a new screen instead of continuing with the chat of this one.
        Screens->ClearToRoot();
    }
}

TEST_F(FriendsScreenTest, RowsFollowPlayersWhoLinkAnAccount) {
    UserObserversManager observers;
    pursuits::TrovPlayerProfile bob;
    // The profile has nothing but the player id, so the observer has to find the social member by
    // it.
    bob.PlayerID = "bob";
    const PlayerRow row = observers.Observe(bob);
    ASSERT_TRUE(row->SocialListMember);
    Discord.Wait(Bob.Discord.LinkAccount());
    // The ids may already agree before the account is linked, so the wait also asks for
    // `LocalAccountLinked`. The row itself is never replaced: it has to follow the change.
    RunUntil([&] {
        return Bob.Discord.LocalAccountLinked() &&
               row->SocialListMember->ExternalAccount()->Id == Bob.Discord.LocalUserDiscordId();
    });
}

TEST_F(FriendsScreenTest, AMessageDeletedWhileTheChatLoadsDoesNotReturn) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    const auto first = Discord.Users.Send(bob, me, "One").messages(0);
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    const auto count = [&] { return screen.All<MessageRow>().size(); };
    RunUntil([&] { return count() == 1; });

    // The reply with the history was created before the message was deleted.
    const auto answer = Discord.Users.HoldNext(Request::kReadMessages);
    const auto second = Discord.Users.Send(bob, me, "Two").messages(0);
    // The prepared reply still contains the first message, with the newest one at the front.
    Network::Answer old;
    *old.add_messages() = second;
    *old.add_messages() = first;
    Discord.Users.RefuseNext(Request::kReadMessages, old);
    const auto chat = MustQ<ChatThread>(screen).DataSourceOfType()->Chat();
    const base::UtcTime sentAt = social::DiscordUtils::SnowflakeTime(second.id());
    // The client has to know about "Two" before "One" is deleted, so that the deletion falls into
    // the time when the history is being read.
    RunUntil([&] { return chat->LastMessageAt() == sentAt; });
    Discord.Users.EditMessage(bob, me, first.id(), "");
    // "One" is gone and "Two" isn't shown yet, because the history is still held back.
    RunUntil([&] { return count() == 0; });
    answer();
    RunUntil([&] { return ThreadOf(screen).ends_with(": Two\n"); });
    // Waiting for the end of the thread doesn't rule out an earlier row. The count shows that the
    // old reply didn't bring "One" back.
    EXPECT_EQ(count(), 1u);
}

TEST_F(FriendsScreenTest, OlderMessagesStayInPlaceWhenTheChatChangesTwiceInAFrame) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    for (int i = 0; i < 14; ++i) Discord.Users.Send(bob, me, "Hello!");
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    RunUntil([&] { return screen.All<MessageRow>().size() == 14; });
    auto& view = MustQ<toolkit::ScrollView>(screen, "chat-thread__messages");
    view.SetScrollOffset({0, 20});
    // The reference is used again after rows were inserted, so the test also relies on the element
    // being kept and not created anew.
    const MessageRow& row = *screen.All<MessageRow>()[5];
    // The position as the player sees it. If a row at 200 is scrolled by 20, it appears at 180;
    // after 50 units of new rows above it, it lies at 250 and the offset has to become 70.
    const auto place = [&] { return row.Layout().y - view.ScrollOffset().y; };
    const float before = place();

    auto& chat = *MustQ<ChatThread>(screen).DataSourceOfType();
    // Both changes happen before the next frame, so no layout runs between them. The second pass
    // starts from the messages that already include "earlier" and puts "first" in front of it.
    for (const char* const id : {"earlier", "first"}) {
        MessageRows rows = chat.Messages();
        rows.insert(rows.begin(), {.MessageId = id, .Content = "Hello?"});
        chat.SetMessages(rows);
    }
    Test.Application.Run(1);
    EXPECT_FLOAT_EQ(place(), before);
}

TEST_F(FriendsScreenTest, ALongChatAddsOlderMessagesWhileThePlayerScrollsUp) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    Discord.Users.Send(bob, me, "Hello!");
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    const auto count = [&] { return screen.All<MessageRow>().size(); };
    RunUntil([&] { return count() == 1; });
    MessageRows rows;
    for (int i = 0; i < 300; ++i) {
        rows.push_back({.MessageId = std::to_string(i), .Content = "Hello!"});
    }
    // Replaces the single message with 300 at once, without involving the network.
    MustQ<ChatThread>(screen).DataSourceOfType()->SetMessages(rows);
    // Each pass runs a frame and scrolls to the top, which has to bring more rows. With at most
    // 100 new ones, the count can go from 1 to 101, 201 and then 300, so at least three passes are
    // needed. The assertion for growth also ends the loop if nothing more is added.
    for (size_t before = 1; before < rows.size(); before = count()) {
        Test.Application.Run(1);
        MustQ<toolkit::ScrollView>(screen, "chat-thread__messages").SetScrollOffset({});
        ASSERT_GT(count(), before);
        EXPECT_LE(count(), before + 100) << "creating many rows at once would take too long";
    }
}

TEST_F(FriendsScreenTest, OlderMessagesStayInPlaceWhenADeletedOneBringsTheNextOnes) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    Discord.Users.Send(bob, me, "Hello!");
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    RunUntil([&] { return screen.All<MessageRow>().size() == 1; });
    auto& chat = *MustQ<ChatThread>(screen).DataSourceOfType();
    MessageRows rows;
    for (int i = 0; i < 300; ++i) {
        rows.push_back({.MessageId = std::to_string(i), .Content = "Hello!"});
    }
    chat.SetMessages(rows);
    Test.Application.Run(1);
    auto& view = MustQ<toolkit::ScrollView>(screen, "chat-thread__messages");
    // Slightly more than the height of the viewport away from the top, so that removing one row
    // above brings the view close enough to the top for older rows to be added.
    view.SetScrollOffset({0, view.Viewport().Layout().height + 2});
    const auto shown = screen.All<MessageRow>();
    // A row from the middle lies below both the deleted row and the older ones that are added, so
    // each of these changes would move it if the offset weren't adjusted.
    const MessageRow& row = *shown[shown.size() / 2];
    const auto place = [&] { return row.Layout().y - view.ScrollOffset().y; };
    const float before = place();
    // The rows shown are the last ones of the list, and this removes the second of them. If 100
    // are shown, they are 200 to 299, and the index is 300 - 100 + 1 = 201.
    rows.erase(rows.end() - static_cast<int>(shown.size()) + 1);
    chat.SetMessages(rows);
    Test.Application.Run(2);
    // Without additional rows the test would check just the deletion, so it makes sure that older
    // ones were added.
    EXPECT_GT(screen.All<MessageRow>().size(), shown.size());
    EXPECT_FLOAT_EQ(place(), before);
}

TEST_F(FriendsScreenTest, MergesInGameAndDiscordFriendRequests) {
    const uint64_t me = Me.Discord.LocalUserDiscordId();
    const uint64_t carl = Discord.LogIn("carl").Discord.LocalUserDiscordId();
    // Carl asks both in the game and on Discord, which puts him into the list of requests twice.
    for (const auto change : {Network::RequestInGame, Network::Request}) {
        Discord.Users.Befriend(carl, change, me);
    }
    const auto requests =
        Me.Discord.GetList(social::assets::lists::common::LIST_TYPE_UNIFIED_FRIENDS_INVITES);
    // With just one of the two requests, the screen would show a single row even without merging,
    // so both have to arrive first.
    RunUntil([&] { return requests->Members().size() == 2; });
    FriendsScreen& screen = Open(FriendsScreenState::FriendsRequestsTab);
    EXPECT_EQ(MustQ<ItemListView>(screen).ItemCount(), 1);
}

TEST(ChatFormatting, FormatsTheLastMessagesDateInThePlayersTimeZone) {
    const base::TestZone zone(2h);
    base::TestClock clock;
    // This is 3 AM on March 8 in the player's zone. Two hours earlier is 1 AM on the same day
    // there, though in UTC it is already March 7. Four hours earlier is 11 PM on March 7, and 28
    // hours earlier is 11 PM on March 6.
    const base::UtcTime now = base::UtcTime::FromDate(2026, 3, 8, 1);
    clock.SetNow(now);
    const std::pair<base::Ticks, const char*> cases[] = {
        {2h, "1:00 AM"}, {4h, "Yesterday"}, {28h, "Mar 6"}};
    for (const auto& [ago, text] : cases) {
        EXPECT_EQ(ChatFormatting::ConversationTimestamp(now - ago), text);
    }
}

TEST_F(FriendsScreenTest, NamesMonthsInTheGamesLanguageOnAnyDevice) {
    // The language comes from the configuration of the game, so the name of the month must not
    // depend on the settings of the device.
    Me.Root->Config().Language = "es-ES";
    EXPECT_EQ(ChatFormatting::DayDivider(base::UtcTime::FromDate(2026, 3, 7, 12)), "MARZO 7");
}

/// The friends screen with the people whom every new player knows.
class PeopleTest : public ScreenTest {
protected:
    explicit PeopleTest(Outputs output = Outputs::None) : ScreenTest({}, output) {
        // Texts are looked up in English, and a text without a translation is shown as its key.
        // The expected names and labels below depend on this.
        LocalizedLabel::SetGetLocalizedTextForKey([](const std::string& id, const auto& show) {
            const std::string text = EnglishText(id);
            show(text.empty() ? id : text);
        });
        const base::TestFolder folder;
        localserver::PackConfig("content", folder.Path());
        // The people come from the packed configuration, so it is loaded before "me" logs in as a
        // new player.
        Discord.Assets.Load(folder.Path() / "server/config");
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(Discord.LogIn("me").Root));
        Screen = &Show<FriendsScreen>();
    }
    ~PeopleTest() override {
        Screens->ClearToRoot();
        // The function is shared by all labels, so it is reset here and doesn't affect the tests
        // that follow.
        LocalizedLabel::SetGetLocalizedTextForKey({});
    }

    void RunUntil(const std::function<bool()>& condition) {
        Discord.RunUntil([&] {
            Test.Application.Run(1);
            return condition();
        });
    }
    /// Returns the rows of the visible list.
    PlayerRows Rows() {
        const auto* const list = Screen->Q<ItemListView>();
        PlayerRows rows;
        // If no list is visible, the loop doesn't run and the result is empty.
        for (int i = 0; list && i < list->ItemCount(); ++i) {
            rows.push_back(std::dynamic_pointer_cast<SocialPlayerListItemData>(list->ItemAt(i)));
        }
        return rows;
    }
    std::string Names() {
        std::string names;
        // A heading contributes its text and a player their name, each followed by a space. Two
        // players, a heading and a third player give "Maya Otis ONLINE - ELSEWHERE Priya ".
        for (const PlayerRow& row : Rows()) names += row->HeaderText() + row->Name() + " ";
        return names;
    }
    /// Returns the labels of the menu that opens when the row is tapped, on a device with a notch
    /// on the right and a home indicator.
    std::string MenuOf(const PlayerRow& row) {
        engine::Device& device = engine::Device::Current();
        // The device is shared, so its safe area is copied into the guard and restored on return,
        // also after a failed check.
        const base::ScopeGuard reset([&device, area = device.SafeArea] { device.SafeArea = area; });
        const auto width = static_cast<float>(device.ScreenWidth);
        const auto height = static_cast<float>(device.ScreenHeight);
        // The vertical position counts from the bottom: the lowest tenth and the rightmost tenth
        // of the screen are kept free. That is why the right and bottom edges of the menu are
        // expected at 0.9 of the room.
        device.SafeArea = {0, 0.1f * height, 0.9f * width, 0.9f * height};
        // The point lies far to the lower right, so the menu has to be moved back until it touches
        // both edges of the safe area.
        Screen->Send(PlayerMenuEvent(row, {5000, 5000}));
        Test.Application.Run(3);
        auto& menu = MustQ(*Screen, "context-menu");
        const toolkit::Rect room = Screen->WorldBound(), bound = menu.WorldBound();
        EXPECT_FLOAT_EQ(bound.Right(), 0.9f * room.Right());
        EXPECT_FLOAT_EQ(bound.Bottom(), 0.9f * room.Bottom());
        std::string labels;
        for (auto* const button : menu.All<StandardButton>()) {
            labels += button->GetOrCreateData()->LabelText() + ", ";
        }
        // Releasing the pointer outside the menu closes it, so that the next row starts without an
        // open one.
        MustQ(*Screen, "context-scrim").Send(toolkit::PointerUpEvent());
        return labels;
    }

    social::TestDiscord Discord;
    FriendsScreen* Screen = nullptr;
};

TEST_F(PeopleTest, EachTabListsItsPlayersWithTheirActions) {
    using enum FriendsScreenState;
    // The menus follow from the state of the player: a friend who is online elsewhere or offline
    // can get a message but no duel, and a blocked player can be unblocked. The labels are in the
    // order of the buttons, each followed by a comma and a space.
    struct {
        FriendsScreenState State;
        const char* Names;
        std::vector<const char*> Menus;  // one per player; headings have none
    } const cases[] = {
        {OnlineFriendsTab,
         "Maya Otis ONLINE - ELSEWHERE Priya ",
         {"Details, Duel, Send Message, Unfriend, Block, ",
          "Details, Duel, Send Message, Unfriend, Block, ",
          "Details, Send Message, Unfriend, Block, "}},
        {OfflineFriendsTab, "Lennart ", {"Details, Send Message, Unfriend, Block, "}},
        {FriendsRequestsTab, "Sunny ", {"Details, Block, Report, "}},
        {BlockedPlayersTab, "Kofi ", {"Details, Unblock, Report, "}},
        {RecentPlayersTab, "", {}},
    };
    for (const auto& wanted : cases) {
        Screen->Data()->SelectTab(wanted.State);
        // A tab fills after it is selected, so the menus are opened once the expected names are
        // there.
        RunUntil([&] { return Names() == wanted.Names; });
        std::vector<std::string> menus;
        for (const PlayerRow& row : Rows()) {
            if (!row->IsDivider()) menus.push_back(MenuOf(row));
        }
        // The texts are converted to strings, because comparing the pointers would compare
        // addresses.
        EXPECT_EQ(menus, std::vector<std::string>(wanted.Menus.begin(), wanted.Menus.end()));
    }
}

TEST_F(PeopleTest, FollowsTheOnlineStatusOfFriends) {
    const auto isThere = [&](const char* names) { RunUntil([&] { return Names() == names; }); };
    isThere("Maya Otis ONLINE - ELSEWHERE Priya ");
    const uint64_t otis = 812345678901248002;
    // With this status Otis leaves the online tab, and with the one set below he returns to his
    // place in the sorted list. The screen isn't opened again, so the rows have to follow the
    // changes by themselves.
    Discord.Users.Edit(otis, [](auto& account) { account.mutable_user()->set_status(1); });
    isThere("Maya ONLINE - ELSEWHERE Priya ");
    Discord.Users.Edit(otis, [](auto& account) { account.mutable_user()->set_status(0); });
    isThere("Maya Otis ONLINE - ELSEWHERE Priya ");
}

TEST_F(PeopleTest, FriendsCanBeChallengedWhileOnline) {
    auto& hub = Show<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    const char* const play = "pvp-hub-screen__play-button";
    const auto canPlay = [&] {
        return MustQFromInstance<StandardButton>(hub, play).GetOrCreateData()->IsEnabled();
    };
    RunUntil([&] { return hub.Q<PvPGameModeSubScreenDuels>(); });
    auto& friends = MustQ<ItemListView>(MustQ<PvPGameModeSubScreenDuels>(hub));
    RunUntil([&] { return friends.ItemCount() == 2; });
    // Nobody is selected yet, so there is no one to challenge.
    EXPECT_FALSE(canPlay());
    friends.SetSelection(1);
    ASSERT_TRUE(canPlay());

    std::vector<UICommand> invites;
    // Records the invitations without answering them, so the test decides when one fails. The
    // subscription has to live until the end of the presses below.
    const auto sending = GameUIManager::OnUIMessage().Subscribe([&](const UICommand& command) {
        if (dynamic_cast<const TrovSendDuelInvite*>(command.Message.get())) {
            invites.push_back(command);
        }
    });
    // The second press must not send another invitation: the button is hidden after the first one,
    // while the answer is pending.
    for (int tap = 0; tap < 2; ++tap) Press(play);
    ASSERT_EQ(invites.size(), 1u);
    EXPECT_EQ(static_cast<const TrovSendDuelInvite&>(*invites[0].Message).ToPlayerID, "otis");
    EXPECT_TRUE(hub.Q(play)->HasClass("hidden"));
    // After the failure the button returns, so the player can try again.
    invites[0].OnError(*invites[0].Message, std::make_exception_ptr(base::Exception("no")));
    EXPECT_FALSE(hub.Q(play)->HasClass("hidden"));

    // The selected friend goes offline. The row disappears, and the selection with it, so the
    // button can't be used for a player who is no longer listed.
    Discord.Users.Edit(812345678901248002, [](auto& otis) { otis.mutable_user()->set_status(1); });
    RunUntil([&] { return !canPlay(); });
    EXPECT_EQ(friends.ItemCount(), 1);
}

TEST_F(PeopleTest, ANewConversationExcludesFriendsWithAChat) {
    std::string chosen;
    const auto data = std::make_shared<NewConversationModalData>();
    // Chats are identified by the Discord id and not by the player id. Of the four friends Maya,
    // Otis, Priya and Lennart, three remain.
    data->ExcludeMemberKeys = {"812345678901248002"};  // Otis
    data->OnFriendChosen = [&](const social::MemberPtr& member) { chosen = member->PlayerId(); };
    auto& modal = ShowOverlay<NewConversationModal>(data);
    auto& list = MustQ<ItemListView>(modal);
    ASSERT_EQ(list.ItemCount(), 3);
    list.SetSelection(1);
    EXPECT_EQ(chosen, "lennart");
    // Choosing a friend also closes the modal, without a further tap.
    RunUntil([&] { return Screens->OverlayScreens().empty(); });
}

class PeoplePictures : public PeopleTest {
protected:
    // Pictures need a rendered screen, while the other tests run without output.
    PeoplePictures() : PeopleTest(Outputs::Offscreen) {}

    testing::AssertionResult Looks(const std::string& name) {
        // Draws one more frame, so that the picture contains the latest changes.
        TestScreens::Run(1);
        return engine::LooksLike(Test.Application.ReadScreen(),
                                 "screens/social/testing/" + name + ".png");
    }

    base::TestZone Zone{2h};
};

TEST_F(PeoplePictures, FriendsAndAChat) {
    // Three friends who are online and one heading make four rows.
    RunUntil([&] { return Rows().size() == 4; });
    EXPECT_TRUE(Looks("Friends"));
    Tap(MustQ<FriendChatButton>(*Screen));
    // The chat opens before its messages are loaded, so the picture waits for the first text.
    RunUntil([&] { return !ThreadOf(*Screen).empty(); });
    EXPECT_TRUE(Looks("Chat"));
}

// No root is dispatched here, so these tests cover the paths without a client.
class FriendsWithoutDiscord : public ScreenTest {};

TEST_F(FriendsWithoutDiscord, TabsLoadWithoutWaitingForDiscord) {
    auto& screen = Show<FriendsScreen>();
    EXPECT_FALSE(screen.Data()->Tabs->ShowChats());
    using enum FriendsScreenState;
    for (const auto state : {OnlineFriendsTab, OfflineFriendsTab, FriendsRequestsTab,
                             AddFriendScreen, RecentPlayersTab, BlockedPlayersTab}) {
        // Each tab has to reach `Empty` within a few frames. The friends tabs begin with `Waiting`
        // and leave it because they handle the missing lists like empty ones.
        screen.Data()->SelectTab(state);
        Test.Application.Run(3);
        EXPECT_EQ(MustQ<FetchedContent>(screen).State(), ContentState::Empty);
    }
}

TEST_F(FriendsWithoutDiscord, AFailedSearchCanBeRepeated) {
    int searches = 0;
    const base::Subscription failing =
        GameUIManager::OnUIMessage().Subscribe([&](const UICommand& command) {
            // Other messages pass through here too; they are neither counted nor answered.
            if (!std::dynamic_pointer_cast<const TrovFriendsListSearch>(command.Message)) return;
            ++searches;
            // The error is reported while the message is still being sent, so a search can fail
            // before its task has been returned to the content.
            command.OnError(*command.Message, std::make_exception_ptr(base::Exception("no")));
        });
    auto& screen = Show<FriendsScreen>(
        std::make_shared<FriendsScreenData>(FriendsScreenState::AddFriendScreen));
    MustQ<TrovTextField>(screen).DataSourceOfType()->SetText("Ingrid");
    Press("action-button");
    Test.Application.Run(3);
    EXPECT_EQ(MustQ<FetchedContent>(screen).State(), ContentState::Failed);
    // Repeats the search with the same query, without typing it again. The handler fails it once
    // more, which gives the second count.
    Press("try-again");
    EXPECT_EQ(searches, 2);
}

TEST_F(FriendsWithoutDiscord, TheSearchKeepsItsTextWhileAnotherScreenIsOpen) {
    auto& screen = Show<FriendsScreen>(
        std::make_shared<FriendsScreenData>(FriendsScreenState::AddFriendScreen));
    // Nobody answers this search, so it is still pending when the other screen opens. The text has
    // to come from the stored query and not from a result.
    MustQ<TrovTextField>(screen).DataSourceOfType()->SetText("Ingrid");
    Press("action-button");
    Show<PvPHubScreen>();
    Screens->GoBack();
    Test.Application.Run(60);
    // The field is looked up again on the current screen, since the earlier one may have been
    // replaced on return.
    EXPECT_EQ(MustQ<toolkit::TextField>(*Screens->CurrentScreen()).Text(), "Ingrid");
}

}  // namespace
}  // namespace ui
