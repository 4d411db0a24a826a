/*
 * Runs the manager in a test client whose server answers SendInvite and whose pushes are written
 * as protobuf text. Pushes are handled with a delay, so the tests call Settle before they check
 * the list. They cover invites that are already over, pushes that come before the reply to
 * SendInvite, and a logout while a reply is outstanding.
 */
#include "modes/invites/InvitesManager.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/services/invites/game/v1/invites.methods.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"

namespace modes {
namespace {

using namespace multiplayer::services::invites::game::v1;
using platform::CreateManager;
using platform::Parse;

using Push = multiplayer::services::invites::game::v1::Invite;

class InvitesManagerTest : public testing::Test {
protected:
    InvitesManagerTest() {
        client.Server.Handle(InvitesServiceMethods::SendInvite,
                             [](const auto&, localserver::Call&) {
                                 return Parse<SendInviteResponse>(
                                     "result: SEND_INVITE_RESULT_SUCCESS invite_i_d: 'mine'");
                             });
        // Needed for both directions: OnNew turns down invites of another version, and SendInvite
        // throws if the version is empty.
        client.Get<FerroxManager>().SetAppVersion("1");
        client.Get<platform::NotificationsManager>().OnLogin().Get();
        invites.OnLogin().Get();
    }

    void Tell(const std::string& push) { client.Pushes.Push(Parse<Push>(push)); }
    /// Waits until all earlier pushes have been handled.
    void Settle() {
        // Pushes are handled in order, so once this marker is at the end of the list, those before
        // it have been applied. Its version must match, or it would never be listed.
        Tell("invite_i_d: 'last' details {from_entity_i_d: 'him' app_version: '1'}");
        base::MainThread::PumpUntil([this] { return Seen().ends_with("last "); });
        // Takes the marker out again, so that it doesn't appear in the tests' expectations and its
        // ID can be used again.
        Tell("invite_i_d: 'last' state: STATE_CANCELED");
        base::MainThread::PumpUntil([this] { return !Seen().ends_with("last "); });
    }
    // Lists the IDs in the order of arrival, each followed by a space: "a c " for two invites, and
    // an empty string for none.
    std::string Seen() const {
        std::string ids;
        for (const auto& invite : base::FirstAsync(invites.InvitesAsObservable()).Get()) {
            ids += invite->ID() + " ";
        }
        return ids;
    }

    platform::TestClient client{{CreateManager<platform::NotificationsManager>,
                                 CreateManager<platform::PlayerProfileManager>,
                                 CreateManager<FerroxManager>, CreateManager<InvitesManager>}};
    // Refers to a manager that `client` owns, so it has to be declared after it.
    InvitesManager& invites = client.Get<InvitesManager>();
};

TEST_F(InvitesManagerTest, IgnoresInvitesThatHaveEnded) {
    const std::string details = " details {from_entity_i_d: 'you' app_version: '1'}";
    Tell("invite_i_d: 'a' state: STATE_CANCELED" + details);
    Tell("invite_i_d: 'b' state: STATE_RESPONDED response: RESPONSE_DECLINED" + details);
    Tell("invite_i_d: 'c' state: STATE_PENDING" + details);
    // Still pending, but an unknown invite can't be listed without its details.
    Tell("invite_i_d: 'd' state: STATE_PENDING");
    Settle();
    EXPECT_EQ(Seen(), "c ");
    invites.Debug_ReceiveInvite();
    // The debug invite joins `c`. Neither names a recipient, so both count as received by the
    // local player.
    EXPECT_EQ(base::FirstAsync(invites.ReceivedInvitesAsObservable()).Get().size(), 2u);
}

TEST_F(InvitesManagerTest, ListsASentInviteOnceEvenIfPushesPrecedeTheReply) {
    const std::string push =
        "invite_i_d: 'mine' details {from_entity_i_d: 'me' to_entity_i_d: 'you' app_version: '1'} ";
    // In the first round, the queued push finds the invite that the reply has added and doesn't
    // add another. In the second, a queued answer follows and removes it again, but the object
    // that SendInvite returned still shows the answer.
    for (const bool isAnswered : {false, true}) {
        const auto release = client.Server.HoldNext(InvitesServiceMethods::SendInvite);
        const auto sent = invites.SendInvite("you", "");
        Tell(push + "state: STATE_PENDING");
        if (isAnswered) Tell(push + "state: STATE_RESPONDED response: RESPONSE_ACCEPTED");
        release();
        EXPECT_EQ(sent.Get()->To(), "you");
        Settle();
        EXPECT_EQ(Seen(), isAnswered ? "" : "mine ");
        EXPECT_EQ(sent.Get()->State(), isAnswered ? InviteState::Accepted : InviteState::Pending);
        // Empties the list for the next round, which uses the same ID.
        Tell("invite_i_d: 'mine' state: STATE_CANCELED");
        Settle();
    }
}

TEST_F(InvitesManagerTest, ALogoutDropsInvitesAndLateReplies) {
    invites.Debug_ReceiveInvite();
    const auto release = client.Server.HoldNext(InvitesServiceMethods::SendInvite);
    const auto late = invites.SendInvite("you", "");
    invites.OnLogout().Get();
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(base::FirstAsync(invites.InviteEventAsObservable()).Get(), nullptr);
    release();
    // The reply reports success, but it comes after the logout and isn't applied, so SendInvite
    // has no invite to return.
    EXPECT_THROW(late.Get(), InviteException);
    EXPECT_EQ(Seen(), "");
}

}  // namespace
}  // namespace modes
