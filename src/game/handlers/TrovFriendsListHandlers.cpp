/*
 * Carries out the UI's messages about friends, player search and presence with the managers of the
 * client's root. A friends list message is mapped to one task according to its operation. Once a
 * removal or a block has succeeded, that player's invites are declined in the background. The
 * handlers keep the root's shared pointer in their frames, because they use references to its
 * managers across suspensions.
 */
#include "base/Operators.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "modes/invites/IInvite.h"
#include "platform/core/Root.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/username/UsernameManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using social::ISocialListsManager;
using ui::FriendsListOp;
using ui::TrovFriendsListMessage;

/// Answers all current friend requests one after the other. Requests that arrive in the meantime
/// aren't included.
base::Task<> AnswerAll(std::shared_ptr<platform::Root> root,
                       base::Task<> (ISocialListsManager::*answer)(std::string)) {
    // `root` is held by value, so the manager behind this reference stays available until the last
    // answer. `answer` points to either `Accept` or `Reject`.
    auto& lists = root->MustGetManagerOfType<ISocialListsManager>();
    const auto invites = lists.GetList(social::assets::lists::common::LIST_TYPE_INVITES);
    // Answering a request may change the list, so the ids are copied before the first one. With
    // requests from A, B and C, an error at B leaves A answered and C untouched, because the
    // exception ends the loop.
    std::vector<std::string> ids;
    for (const auto& member : invites->Members()) ids.push_back(member->PlayerId());
    for (const std::string& id : ids) co_await (lists.*answer)(id);
}

base::Task<> ShowProfile(std::shared_ptr<platform::Root> root, std::string playerId) {
    const auto profile =
        co_await root->MustGetManagerOfType<platform::PlayerProfileManager>().GetPlayerAsync(
            playerId);
    const auto data = std::make_shared<ui::PlayerProfileData>(playerId);
    // Without a profile the title falls back to the general word for a player, and the screen
    // still opens.
    data->HeaderTitle =
        ui::StringUtils::Format(ui::PlayerProfileStrings::UsersProfile,
                                profile ? pursuits::TrovPlayerProfile::Map(*profile).DisplayName
                                        : std::string(ui::CommonStrings::Player));
    data->IgnoreDuplicates = false;  // the screen may be opened from another profile
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->ShowScreen("PlayerProfile", data);
    }
}

// Not a coroutine itself, it only picks the task to return. `OnFriendsList` keeps the root and the
// message in its frame until that task has ended, so passing them by reference is enough.
base::Task<> Start(const std::shared_ptr<platform::Root>& root,
                   const TrovFriendsListMessage& message) {
    auto& lists = root->MustGetManagerOfType<ISocialListsManager>();
    const std::string& id = message.OtherPlayerId;
    switch (message.Op) {
        case FriendsListOp::Invite:
            return lists.Invite(id);
        case FriendsListOp::Accept:
            return lists.Accept(id);
        case FriendsListOp::AcceptAll:
            return AnswerAll(root, &ISocialListsManager::Accept);
        case FriendsListOp::Reject:
            return lists.Reject(id);
        case FriendsListOp::RejectAll:
            return AnswerAll(root, &ISocialListsManager::Reject);
        case FriendsListOp::Block:
            return lists.Block(id);
        case FriendsListOp::Unblock:
            return lists.Unblock(id);
        case FriendsListOp::Remove:
            // Prefers the member object if the message has one, and otherwise falls back to the
            // id.
            return message.OtherMember ? lists.Remove(message.OtherMember) : lists.Remove(id);
        case FriendsListOp::ReportUsername:
            return root->MustGetManagerOfType<pursuits::UsernameManager>().ReportUsername(id, "");
        case FriendsListOp::ShowProfile:
            return ShowProfile(root, id);
        case FriendsListOp::InviteExternal:
            // The external operations identify the player by the member object and ignore the id,
            // so the sender has to fill in `OtherMember` for them.
            return lists.InviteExternal(message.OtherMember);
        case FriendsListOp::AcceptExternal:
            return lists.AcceptExternal(message.OtherMember);
        case FriendsListOp::RejectExternal:
            return lists.RejectExternal(message.OtherMember);
        case FriendsListOp::None:
            break;
    }
    // Reached with `None`. The returned task has already ended without an error, so the message
    // counts as completed.
    engine::Log::Error("Unknown friend list op: None");
    return base::Task<>::FromResult();
}

/// Declines the player's invites to duels. Without this, a player who is no longer a friend would
/// wait in the lobby for an answer.
base::Task<> DeclineInvites(std::shared_ptr<platform::Root> root, std::string playerId) {
    // Runs on after the handler that started it has returned, which is why the root and the id are
    // passed by value.
    auto& invites = root->MustGetManagerOfType<modes::IInvitesManager>();
    // Takes the invites as they are at this moment. One that arrives during the loop isn't
    // declined.
    const modes::Invites received =
        co_await base::FirstAsync(invites.ReceivedInvitesAsObservable());
    for (const modes::InvitePtr& invite : received) {
        if (invite->From() == playerId) co_await invites.RejectInvite(invite);
    }
}

base::Task<> OnFriendsList(TrovFriendsListMessage message) {
    const auto root = ZEK::Instance().Root();
    co_await Start(root, message);
    // Reached only if the operation succeeded, because a failed one throws above. Nobody waits for
    // the invites to be declined, so a slow or failed rejection doesn't change the result of the
    // message.
    if (message.Op == FriendsListOp::Remove || message.Op == FriendsListOp::Block) {
        base::FireAndForget(DeclineInvites(root, message.OtherPlayerId));
    }
}

base::Task<> OnSearch(ui::TrovFriendsListSearch message) {
    const auto root = ZEK::Instance().Root();
    const auto found = co_await root->MustGetManagerOfType<pursuits::UsernameManager>()
                           .SearchWithTypedProfiles<pursuits::TrovPlayerProfile>(message.Query);
    // The callback is optional and runs only after a successful search. An error leaves through
    // the task instead.
    if (message.Callback) message.Callback(found);
}

base::Task<> OnSetPresence(ui::TrovSetPresenceMessage message) {
    const auto root = ZEK::Instance().Root();
    auto& presence = root->MustGetManagerOfType<social::IPresenceManager>();
    social::assets::presence::common::RichPresence shown;
    shown.set_status(message.Details);
    // Has to come before `UpdatePresence`, so that the update already finds the new status.
    presence.SetRichPresence(shown);
    engine::Log::Information("Setting presense " + message.Details);
    co_await presence.UpdatePresence();
}

}  // namespace

void TrovFriendsListHandlers(Operator& registry) {
    registry.On<TrovFriendsListMessage>(
        OnFriendsList, {.OnComplete = TellCallback(true), .OnError = TellCallback(false)});
    // Other handlers send this message while they are still running, and the one for duel invites
    // even awaits its processing. In the queue it could end up waiting for the very handler that
    // waits for it.
    registry.On<ui::TrovSetPresenceMessage>(OnSetPresence, {.BesideQueue = true});
    registry.On<ui::TrovFriendsListSearch>(OnSearch);
}

}  // namespace game
