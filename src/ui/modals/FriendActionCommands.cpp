#include "ui/modals/FriendActionCommands.h"

#include <algorithm>

#include "base/Json.h"
#include "engine/device/Preferences.h"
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

void Execute(FriendsListOp op, const std::string& playerId, Done done) {
    TrovFriendsListMessage message(op, playerId);
    message.Callback = std::move(done);
    GameUIManager::SendUIMessage(std::move(message));
}

void Confirm(const Text& title, const Text& description, const std::string& playerId,
             std::function<void()> act) {
    const std::string name = SocialHelpers::NameOf(playerId);
    ModalUtils::Confirm(StringUtils::Format(title, name), StringUtils::Format(description, name),
                        std::move(act));
}

/// Tells the player of the success.
Done Telling(const Text& title, const Text& description, const std::string& playerId, Done done) {
    return [=](bool succeeded) {
        if (succeeded) {
            ModalUtils::Inform(title,
                               StringUtils::Format(description, SocialHelpers::NameOf(playerId)));
        }
        if (done) done(succeeded);
    };
}

/// A damaged memory counts as empty.
base::Json Reported() {
    try {
        const base::Json saved =
            base::ParseJson(engine::Preferences::GetString(ReportedUsersKey, "{}"));
        if (saved.value(ReportedPlayers, base::Json()).is_array()) return saved;
    } catch (const std::exception&) {
    }
    return {{ReportedPlayers, base::Json::array()}};
}

}  // namespace

void Invite(const std::string& playerId, Done done) {
    Execute(FriendsListOp::Invite, playerId, [=](bool succeeded) {
        if (succeeded) {
            const std::string name = TrovUtils::Highlight(SocialHelpers::NameOf(playerId));
            GameUIManager::SendUIMessage(TrovToastMessage(
                {.Title = "", .Description = StringUtils::Format(RequestSentMessage, name)}));
        }
        if (done) done(succeeded);
    });
}

void Remove(const std::string& playerId, Done done) {
    Confirm(UnfriendConfirmTitle, UnfriendConfirmDescription, playerId,
            [=] { Execute(FriendsListOp::Remove, playerId, done); });
}

void Block(const std::string& playerId, Done done) {
    Confirm(BlockConfirmTitle, BlockConfirmDescription, playerId, [=] {
        Execute(FriendsListOp::Block, playerId,
                Telling(BlockConfirmTitle, BlockCompletedDescription, playerId, done));
    });
}

void Unblock(const std::string& playerId, Done done) {
    Execute(FriendsListOp::Unblock, playerId, std::move(done));
}

void Report(const std::string& playerId, Done done) {
    Confirm(ReportTitle, ReportDescriptionFormat, playerId, [=] {
        const Done tell = Telling(ReportTitle, ReportCompleteFormat, playerId, done);
        Execute(FriendsListOp::ReportUsername, playerId, [=](bool succeeded) {
            if (succeeded && !IsPlayerReported(playerId)) {
                base::Json reported = Reported();
                reported[ReportedPlayers].push_back(playerId);
                engine::Preferences::SetString(ReportedUsersKey, base::WriteJson(reported));
                engine::Preferences::Save();
            }
            tell(succeeded);
        });
    });
}

bool IsPlayerReported(const std::string& playerId) {
    const base::Json reported = Reported();
    return std::ranges::find(reported[ReportedPlayers], base::Json(playerId)) !=
           reported[ReportedPlayers].end();
}

}  // namespace ui::FriendActionCommands
