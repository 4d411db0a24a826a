/*
 * Turns what a player does about another player into messages for the interface's manager. Most
 * commands pass through `Execute`, which attaches the callback and returns the task of the
 * message. Removing, blocking and reporting first go through `Confirm`, so their message is sent
 * only after consent. `Telling` wraps a callback to show a notice of success, and `Reported` reads
 * the list of reported players that `Report` extends and `IsPlayerReported` searches.
 */
#include "ui/modals/FriendActionCommands.h"

#include <algorithm>

#include "base/Json.h"
#include "engine/device/Preferences.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SocialHelpers.h"

namespace ui::FriendActionCommands {

using namespace FriendsStrings;

namespace {

constexpr const char *ReportedUsersKey = "REPORTED_USERS", *ReportedPlayers = "ReportedPlayers";

/// `who` is a player id or a member.
template <class T>
base::Task<> Execute(FriendsListOp op, const T& who, Done done = {}) {
    TrovFriendsListMessage message(op, who);
    // The callback has to be set before the message is moved away below.
    message.Callback = std::move(done);
    return GameUIManager::Ask(std::move(message));
}

// The same name is formatted into the title and the description. `act` returns nothing, so the
// task of a command started in it is dropped, and `done` is how the caller learns of the result.
void Confirm(const Text& title, const Text& description, const std::string& name,
             std::function<void()> act) {
    ModalUtils::Confirm(StringUtils::Format(title, name), StringUtils::Format(description, name),
                        std::move(act));
}

/// Returns a callback that informs the player of a success and then calls `done`.
Done Telling(const Text& title, const Text& description, const std::string& playerId, Done done) {
    // Captures copies, because the answer arrives after the references passed in may have ended.
    return [=](bool succeeded) {
        if (succeeded) {
            ModalUtils::Inform(title,
                               StringUtils::Format(description, SocialHelpers::NameOf(playerId)));
        }
        if (done) done(succeeded);
    };
}

/// Returns the reported players stored on this device. A damaged entry counts as empty.
base::Json Reported() {
    try {
        const base::Json saved =
            base::ParseJson(engine::Preferences::GetString(ReportedUsersKey, "{}"));
        // A missing or wrongly typed entry falls through to the empty list, as does text that
        // can't be parsed. The result therefore always has an array under this key, and callers
        // index it without a check.
        if (saved.value(ReportedPlayers, base::Json()).is_array()) return saved;
    } catch (const std::exception&) {
    }
    return {{ReportedPlayers, base::Json::array()}};
}

}  // namespace

base::Task<> ShowProfile(const std::string& playerId, Done done) {
    // Without an id there is nothing to ask for: the player sees a notice, `done` gets false and
    // the returned task has nothing to wait for.
    if (!playerId.empty()) return Execute(FriendsListOp::ShowProfile, playerId, std::move(done));
    ModalUtils::Inform(ProfileUnavailableTitle, ProfileUnavailableDescription);
    if (done) done(false);
    return {};
}

base::Task<> Invite(const std::string& playerId, Done done) {
    return Execute(FriendsListOp::Invite, playerId, [=](bool succeeded) {
        if (succeeded) {
            const std::string name = TrovUtils::Highlight(SocialHelpers::NameOf(playerId));
            // Only a success shows a toast; a failure is reported through `done` alone.
            GameUIManager::SendUIMessage(TrovToastMessage(
                {.Title = "", .Description = StringUtils::Format(RequestSentMessage, name)}));
        }
        if (done) done(succeeded);
    });
}

base::Task<> RespondToFriendRequest(const social::MemberPtr& member, const std::string& playerId,
                                    bool accept) {
    const auto actions = SocialHelpers::GetActions(member, playerId);
    std::vector<base::AnyTask> answers;
    // If no actions are known, the request is taken to be one made in the game, for which the
    // player id suffices.
    if (!actions || actions->CanAcceptGameRequest) {
        answers.push_back(
            Execute(accept ? FriendsListOp::Accept : FriendsListOp::Reject, playerId));
    }
    // The outside request is addressed by the member, so it needs one. If both kinds are open, two
    // messages are sent and the returned task waits for both.
    if (actions && member && actions->CanAcceptExternalRequest) {
        answers.push_back(Execute(
            accept ? FriendsListOp::AcceptExternal : FriendsListOp::RejectExternal, member));
    }
    return base::WhenAll(answers);
}

base::Task<> RespondToAll(bool accept, Done done) {
    // The operation concerns all requests, so the id is left empty.
    return Execute(accept ? FriendsListOp::AcceptAll : FriendsListOp::RejectAll, std::string(),
                   std::move(done));
}

base::Task<> InviteExternal(const social::MemberPtr& member, Done done) {
    return Execute(FriendsListOp::InviteExternal, member, std::move(done));
}

void Remove(const std::string& playerId, Done done) {
    Confirm(UnfriendConfirmTitle, UnfriendConfirmDescription, SocialHelpers::NameOf(playerId),
            [=] { return Execute(FriendsListOp::Remove, playerId, done); });
}

// The name comes from the caller, as this overload has no player id by which to look it up.
void Remove(const social::MemberPtr& member, const std::string& name, Done done) {
    Confirm(UnfriendConfirmTitle, UnfriendConfirmDescription, name,
            [=] { return Execute(FriendsListOp::Remove, member, done); });
}

void Block(const std::string& playerId, Done done) {
    Confirm(BlockConfirmTitle, BlockConfirmDescription, SocialHelpers::NameOf(playerId), [=] {
        // On success the player sees the notice first, and then `done` is called.
        return Execute(FriendsListOp::Block, playerId,
                       Telling(BlockConfirmTitle, BlockCompletedDescription, playerId, done));
    });
}

base::Task<> Unblock(const std::string& playerId, Done done) {
    return Execute(FriendsListOp::Unblock, playerId, std::move(done));
}

void Report(const std::string& playerId, Done done) {
    Confirm(ReportTitle, ReportDescriptionFormat, SocialHelpers::NameOf(playerId), [=] {
        // Built before the message is sent, but called only at the end of the answer, after the
        // list is stored. `IsPlayerReported` is thus already true for this player when `done`
        // learns of a success.
        const Done tell = Telling(ReportTitle, ReportCompleteFormat, playerId, done);
        return Execute(FriendsListOp::ReportUsername, playerId, [=](bool succeeded) {
            // A second report of the same player is still sent, but adds no second entry to the
            // list.
            if (succeeded && !IsPlayerReported(playerId)) {
                base::Json reported = Reported();
                reported[ReportedPlayers].push_back(playerId);
                engine::Preferences::SetString(ReportedUsersKey, base::WriteJson(reported));
                // Written out at once, so that the entry doesn't depend on a later save.
                engine::Preferences::Save();
            }
            tell(succeeded);
        });
    });
}

bool IsPlayerReported(const std::string& playerId) {
    const base::Json reported = Reported();
    // The id is wrapped as JSON because the list holds JSON values; an entry that isn't a string
    // simply never matches.
    return std::ranges::find(reported[ReportedPlayers], base::Json(playerId)) !=
           reported[ReportedPlayers].end();
}

// Takes no callback, so the returned task is what a caller can wait for.
base::Task<> SendDuelInvite(const std::string& playerId) {
    return GameUIManager::Ask(TrovSendDuelInvite(playerId, DuelInviteMessageText));
}

base::Task<> ResponseToInvite(const modes::InvitePtr& invite, bool accept) {
    return GameUIManager::Ask(TrovRespondToInvite(invite, accept));
}

}  // namespace ui::FriendActionCommands
