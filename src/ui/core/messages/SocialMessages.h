#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "pursuits/username/UsernameManager.h"
#include "social/lists/ISocialServerList.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

enum class FriendsListOp : int32_t {
    None,
    Invite,
    Accept,
    AcceptAll,
    Reject,
    RejectAll,
    Block,
    Unblock,
    Remove,
    ReportUsername,
    ShowProfile,
    InviteExternal,
    AcceptExternal,
    RejectExternal
};

/// `Callback` hears whether it has been done.
struct TrovFriendsListMessage : IUIMessage {
    explicit TrovFriendsListMessage(FriendsListOp op, std::string otherPlayerId = {})
        : Op(op), OtherPlayerId(std::move(otherPlayerId)) {}
    TrovFriendsListMessage(FriendsListOp op, social::MemberPtr otherMember)
        : Op(op),
          OtherPlayerId(otherMember ? otherMember->PlayerId() : ""),
          OtherMember(std::move(otherMember)) {}
    FriendsListOp Op;
    std::string OtherPlayerId;
    /// Only the external operations need it.
    social::MemberPtr OtherMember;
    std::function<void(bool)> Callback;
};

/// Looks for players by their names.
struct TrovFriendsListSearch : IUIMessage {
    using Found = std::function<void(const std::vector<pursuits::TrovPlayerProfile>&)>;

    TrovFriendsListSearch(std::string query, Found callback)
        : Query(std::move(query)), Callback(std::move(callback)) {}
    std::string Query;
    Found Callback;
};

enum class DiscordAccountLinkOp : int32_t { Link, Unlink };

/// `Callback` hears whether it has been done.
struct TrovDiscordAccountLinkMessage : IUIMessage {
    explicit TrovDiscordAccountLinkMessage(DiscordAccountLinkOp op) : Op(op) {}
    DiscordAccountLinkOp Op;
    std::function<void(bool)> Callback;
};

/// Changes the player's name, which costs an item, or only asks whether he could have it.
struct SetUsernameMessage : IUIMessage {
    using UsernameError = pursuits::UsernameException::UsernameError;

    SetUsernameMessage(std::string username, std::function<void()> onSuccess,
                       std::function<void(UsernameError)> onFailed, bool validate = false)
        : Username(std::move(username)),
          OnSuccess(std::move(onSuccess)),
          OnFailed(std::move(onFailed)),
          Validate(validate) {}
    std::string Username;
    std::function<void()> OnSuccess;
    std::function<void(UsernameError)> OnFailed;  ///< unspecified where it isn't for the name
    bool Validate;
};

/// The picture and the frame that others are to see, by their keys.
struct TrovAvatarMessage : IUIMessage {
    TrovAvatarMessage(std::string avatarId, std::string frameId,
                      std::function<void()> onComplete = {})
        : AvatarID(std::move(avatarId)),
          FrameID(std::move(frameId)),
          OnComplete(std::move(onComplete)) {}
    std::string AvatarID;
    std::string FrameID;
    std::function<void()> OnComplete;  ///< once both are saved
};

/// The achievements to be seen with.
struct TrovAchievementMessage : IUIMessage {
    std::vector<std::string> PinnedAchievements;
};

/// What friends read of the player.
struct TrovSetPresenceMessage : IUIMessage {
    explicit TrovSetPresenceMessage(std::string details) : Details(std::move(details)) {}
    std::string Details;
};

}  // namespace ui
