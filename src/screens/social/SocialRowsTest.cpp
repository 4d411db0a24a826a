/*
 * Checks how a row of a player list turns a player's profile, presence and relations into visible
 * buttons, a status text and a tag, and how it reacts to touch. Each test fills a
 * SocialPlayerListItemData, binds it to a SocialPlayerListItem on screen and runs the application,
 * so that the element has taken over the values before the test reads them. What the buttons send
 * is caught through GameUIManager, which outlives a single test unless the fixture destroys it.
 */
#include "base/Clock.h"
#include "base/Text.h"
#include "modes/invites/InvitesManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/testing/TestClient.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "screens/ScreensTesting.h"
#include "screens/social/SocialPlayerElement.h"
#include "screens/social/SocialPlayerListItem.h"
#include "social/assets/presence/common/presence.pb.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/WidgetTesting.h"

namespace ui {
namespace {

using social::assets::presence::common::PlayerPresence;
using namespace std::chrono_literals;
using namespace social::assets::presence::common;

class SocialRows : public WidgetTest {
protected:
    ~SocialRows() override { GameUIManager::Destroy(); }

    // Climbs up to the root, because a part keeps its own display value when one of its parents is
    // hidden. One hidden ancestor is enough for false.
    static bool IsShown(const toolkit::Element& part) {
        return part.ResolvedStyle().Display == toolkit::Display::Flex &&
               (!part.Parent() || IsShown(*part.Parent()));
    }
    /// Returns the names of the visible buttons in the row, from left to right.
    static std::string ButtonsOf(SocialPlayerListItem& item) {
        // Takes each visible part whose name begins with the prefix, so
        // "friend-item__pending-button" gives "pending-button". The meter stays out of the result
        // because it carries its "friend-item__" string as a class and not as a name. The result
        // is empty if nothing matches.
        std::vector<std::string> buttons;
        const std::string prefix = "friend-item__";
        for (const auto* const part : item.All()) {
            if (part->Name().starts_with(prefix) && IsShown(*part)) {
                buttons.push_back(part->Name().substr(prefix.size()));
            }
        }
        return base::Join(buttons, " ");
    }
};

PlayerPresence At(OnlineStatus status, bool inThisGame) {
    PlayerPresence presence;
    presence.set_status(status);
    presence.set_in_this_game(inThisGame);
    return presence;
}

// Each case pairs relations and presence with the buttons and the status they must lead to. A
// friend can be invited to a duel while present in this game, but not when offline. A stranger's
// status is the level from the profile, here 7, whatever the presence says. In the last case the
// block outweighs the waiting friend request, so the unblock button replaces the two answer
// buttons.
TEST_F(SocialRows, OfferTheAvailableActions) {
    const PlayerPresence here = At(ONLINE_STATUS_IDLE, true),
                         gone = At(ONLINE_STATUS_OFFLINE, true);
    const PlayerPresence elsewhere = At(ONLINE_STATUS_DND, false);
    PlayerPresence simulated = here;
    // The rich presence wins over the online status: this player is still idle, but the label must
    // read "In menus" instead of "Idle".
    simulated.mutable_rich_presence()->set_status("ID_PRESENCE_HOME");
    struct {
        PlayerRelations Relations;
        PlayerPresence Presence;
        const char *Buttons, *Status;
    } const cases[] = {
        {{.IsFriend = true}, here, "send-duel-invite", "Idle"},
        {{.IsFriend = true}, simulated, "send-duel-invite", "In menus"},
        {{.IsFriend = true}, gone, "", "Offline"},
        {{.IsExternalFriend = true}, elsewhere, "", "Do Not Disturb"},
        {{}, here, "user-details-button send-request-button", "LVL 7"},
        {{.HasLocalUserSentFriendRequest = true},
         gone,
         "user-details-button pending-button",
         "LVL 7"},
        {{.HasSentFriendRequestToLocalUser = true},
         gone,
         "user-details-button friend-request-reject friend-request-accept",
         "LVL 7"},
        {{.IsBlocked = true, .HasSentFriendRequestToLocalUser = true},
         gone,
         "user-details-button unblock-button",
         "LVL 7"},
    };
    auto& item = Show<SocialPlayerListItem>();
    for (const auto& wanted : cases) {
        // Each case has a new row, so no property carries over, but all share one element. A
        // button or class left from the previous case would therefore make the next one fail.
        const auto row = std::make_shared<SocialPlayerListItemData>();
        row->PopulateFrom(
            pursuits::TrovPlayerProfile{{.PlayerID = "maya", .Name = "Maya", .Tag = "#2210"}, 7});
        row->PopulateFrom(wanted.Presence);
        row->SetRelations(wanted.Relations);
        item.SetDataSource(row);
        Test.Application.Run(3);
        EXPECT_EQ(ButtonsOf(item), wanted.Buttons);
        EXPECT_EQ(row->UserStatusLabel(), wanted.Status) << wanted.Buttons;
        // Friends of either kind show the status indicator and no tag; for anyone else it is the
        // other way round.
        const bool isKnown = wanted.Relations.IsFriend || wanted.Relations.IsExternalFriend;
        EXPECT_EQ(IsShown(*item.Q<StatusIndicator>()), isKnown) << wanted.Buttons;
        const auto& tag = *item.Q<toolkit::Label>({}, "social-player__tag");
        EXPECT_EQ(IsShown(tag) ? tag.Text() : "", isKnown ? "" : "#2210") << wanted.Buttons;
        const bool isGrey = item.Q<SocialPlayerElement>()->HasClass("status--offline");
        // Being offline turns only friends grey. The strangers in the table who are offline must
        // keep their normal look.
        EXPECT_EQ(isGrey, isKnown && wanted.Presence.status() == ONLINE_STATUS_OFFLINE);
    }
}

TEST_F(SocialRows, OnlyATapBesideTheButtonsOpensTheMenu) {
    std::string asked;
    // The IDs are appended, so a tap that sent the message twice would give "mayamaya" and fail.
    const auto listening = GameUIManager::OnUIMessage<TrovFriendsListMessage>().Subscribe(
        [&](const TrovFriendsListMessage& message) { asked += message.OtherPlayerId; });
    int menus = 0;
    const auto row = std::make_shared<SocialPlayerListItemData>();
    // Without any relations the row offers to send a friend request, which is the button tapped
    // below.
    row->PopulateFrom(pursuits::TrovPlayerProfile{{.PlayerID = "maya", .Name = "Maya"}, 7});
    auto& item = Show<SocialPlayerListItem>();
    const auto opening = item.On<PlayerMenuEvent>([&](auto&) { ++menus; });
    item.SetDataSource(row);
    Test.Application.Run(3);

    Tap(MustQ(item, "friend-item__send-request-button"));
    EXPECT_EQ(asked, "maya");
    EXPECT_EQ(menus, 0);

    using enum toolkit::PointerInput::Kind;
    const toolkit::Vector2 at = item.WorldBound().Position() + toolkit::Vector2{60, 20};
    // A press that moves by 200 before the release must not count as a tap. The same press without
    // the move then has to open the menu exactly once.
    Pointer(Down, at);
    Pointer(Move, at + toolkit::Vector2{0, 200});  // drags the list
    Pointer(Up, at + toolkit::Vector2{0, 200});
    EXPECT_EQ(menus, 0);
    Pointer(Down, at);
    Pointer(Up, at);
    EXPECT_EQ(menus, 1);

    // The element changes from a player to a heading, so the buttons of the player must disappear.
    item.SetDataSource(SocialPlayerListItemData::Heading("ONLINE"));
    Test.Application.Run(3);
    EXPECT_EQ(ButtonsOf(item), "");
}

TEST_F(SocialRows, AChallengeShowsItsRemainingTime) {
    platform::TestClient client{{platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<platform::PlayerProfileManager>}};
    auto& item = Show<SocialPlayerListItem>();
    const auto row = std::make_shared<SocialPlayerListItemData>();
    row->PopulateFrom(At(ONLINE_STATUS_ONLINE, true));
    row->SetRelations({.IsFriend = true});
    item.SetDataSource(row);
    Test.Application.Run(3);
    EXPECT_FALSE(IsShown(*item.Q({}, "friend-item__meter")));

    const base::UtcTime now = base::Clock::Now();
    // The invite is valid for 20 minutes, of which 10 have passed, so the meter must be filled to
    // 10 / 20 = 0.5. The tolerance of 0.1 below equals two minutes.
    const modes::Invite::Details invite{
        .From = "maya", .CreatedAt = now - 10min, .ExpiresAt = now + 10min};
    // The row is already bound, so the element has to pick up the new relations without another
    // SetDataSource.
    row->SetRelations({.IsFriend = true,
                       .IncomingDuelInvite = std::make_shared<modes::Invite>(
                           client.Get<platform::PlayerProfileManager>(), invite)});
    Test.Application.Run(30);
    // While an invite waits for an answer, the two answer buttons take the place of the button
    // that sends one.
    EXPECT_EQ(ButtonsOf(item), "duel-reject-button duel-accept-button");
    const toolkit::Element& meter = *item.Q({}, "friend-item__meter");
    EXPECT_TRUE(IsShown(meter));
    EXPECT_NEAR(meter.Children()[0]->Layout().width / meter.Layout().width, 0.5f, 0.1f);
}

TEST_F(SocialRows, ARequestCanBeAnsweredOnlyOnce) {
    std::vector<UICommand> answers;
    const auto listening = GameUIManager::OnUIMessage().Subscribe(
        [&](const UICommand& command) { answers.push_back(command); });
    const auto row = std::make_shared<SocialPlayerListItemData>();
    row->PopulateFrom(pursuits::TrovPlayerProfile{{.PlayerID = "maya", .Name = "Maya"}, 7});
    row->SetRelations({.HasSentFriendRequestToLocalUser = true});
    auto& item = Show<SocialPlayerListItem>();
    item.SetDataSource(row);
    Test.Application.Run(3);
    const auto answer = [&](const char* button) { Tap(MustQ(item, button)); };
    answer("friend-item__friend-request-accept");
    answer("friend-item__friend-request-reject");
    // The second tap must send nothing while the first answer is pending. The assertion ends the
    // test here otherwise, since the next line needs the first element.
    ASSERT_EQ(answers.size(), 1u);
    // Reports the answer as failed, which has to make the buttons work again: the next tap brings
    // the total to 2.
    answers[0].OnError(*answers[0].Message, std::make_exception_ptr(base::Exception("no")));
    answer("friend-item__friend-request-reject");
    EXPECT_EQ(answers.size(), 2u);
}

}  // namespace
}  // namespace ui
