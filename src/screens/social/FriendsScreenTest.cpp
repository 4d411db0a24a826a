#include "screens/social/FriendsScreen.h"

#include "base/LocalTime.h"
#include "screens/ScreensTesting.h"
#include "screens/social/ChatThread.h"
#include "social/discord/DiscordTesting.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {
namespace {

using Network = localserver::DiscordNetwork;
using localserver::discord::Request;
using namespace std::chrono_literals;

/// A player at the friends screen, with Bob, who does as the test says.
class FriendsScreenTest : public ScreenTest {
protected:
    FriendsScreenTest() {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(Me.Root));
        const uint64_t me = Me.Discord.LocalUserDiscordId();
        const uint64_t bob = Bob.Discord.LocalUserDiscordId();
        Discord.Users.Befriend(bob, Network::RequestInGame, me);
        Discord.Users.Befriend(me, Network::AcceptInGame, bob);
        RunUntil([&] { return Me.Discord.GetActions("bob").CanRemoveFriend; });
    }
    ~FriendsScreenTest() override { Screens->ClearToRoot(); }

    void RunUntil(const std::function<bool()>& condition) {
        Discord.RunUntil([&] {
            Test.Application.Run(1);
            return condition();
        });
    }
    FriendsScreen& Open(FriendsScreenState state = FriendsScreenState::OnlineFriendsTab,
                        const std::string& chat = "") {
        const auto data = std::make_shared<FriendsScreenData>(state);
        data->PendingChatMemberId = chat;
        return Show<FriendsScreen>(data);
    }

    base::TestZone Zone{2h};
    social::TestDiscord Discord;
    social::TestDiscord::Person& Me = Discord.LogIn("me");
    social::TestDiscord::Person& Bob = Discord.LogIn("bob");
};

/// What can be read of a conversation, a line for each message.
std::string ThreadOf(FriendsScreen& screen) {
    std::string all;
    for (const auto* const row : screen.All<MessageRow>()) {
        const MessageRowData& data = row->Data;
        if (!data.DayDividerText.empty()) all += "[" + data.DayDividerText + "] ";
        if (!data.SenderName.empty()) all += data.SenderName + " " + data.TimeText + ": ";
        all += data.Content + data.MediaText + (data.IsEdited ? " (edited)\n" : "\n");
    }
    return all;
}

TEST_F(FriendsScreenTest, AChatShowsWhatBecomesOfItsMessages) {
    const uint64_t me = Me.Discord.LocalUserDiscordId(), bob = Bob.Discord.LocalUserDiscordId();
    Discord.Clock.SetNow(base::UtcTime::FromDate(2026, 3, 7, 20));
    const auto first = Discord.Users.Send(bob, me, "Are you there?").messages(0);
    Discord.Clock.Advance(3h);
    const auto second = Discord.Users.Send(bob, me, "Sleep well!").messages(0);
    FriendsScreen& screen = Open(FriendsScreenState::OnlineFriendsTab, std::to_string(bob));
    const auto reads = [&](const std::string& thread) {
        RunUntil([&] { return ThreadOf(screen) == thread; });
    };
    const std::string yesterday = "[YESTERDAY] bob 10:00 PM: ", today = "[TODAY] bob 1:00 AM: ";
    reads(yesterday + "Are you there?\n" + today + "Sleep well!\n");

    Discord.Users.EditMessage(bob, me, second.id(), "Good night!");
    reads(yesterday + "Are you there?\n" + today + "Good night! (edited)\n");
    Discord.Users.EditMessage(bob, me, first.id(), "");
    reads(today + "Good night! (edited)\n");

    const auto write = [&](const char* text) {
        auto& chat = *MustQ<ChatThread>(screen).DataSourceOfType();
        chat.Composer->SetText(text);
        Press("chat-thread__send");
    };
    write(" You too ");
    reads(today + "Good night! (edited)\nYou 1:00 AM: You too\n");
    localserver::DiscordNetwork::Answer refusal;
    refusal.set_error_type(2);
    refusal.set_error_code(500);
    Discord.Users.RefuseNext(Request::kSendMessage, refusal);
    write("Once more");
    reads(today + "Good night! (edited)\nYou 1:00 AM: You too\nFailed to send\n");
    EXPECT_EQ(MustQ<ChatThread>(screen).DataSourceOfType()->Composer->Text(), "Once more");

    // It closes with the friendship.
    Discord.Users.Befriend(bob, Network::Remove, me);
    RunUntil([&] { return !screen.Q<ChatThread>(); });
}

}  // namespace
}  // namespace ui
