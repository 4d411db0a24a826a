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

/// `Callback` receives whether it succeeded.
struct TrovFriendsListMessage : IUIMessage {
    explicit TrovFriendsListMessage(FriendsListOp op, std::string otherPlayerId = {})
        : Op(op), OtherPlayerId(std::move(otherPlayerId)) {}
    TrovFriendsListMessage(FriendsListOp op, social::MemberPtr otherMember)
        : Op(op),
          OtherPlayerId(otherMember ? otherMember->PlayerId() : ""),
          OtherMember(std::move(otherMember)) {}
    FriendsListOp Op;
    std::string OtherPlayerId;
    /// Required only for the external operations.
    social::MemberPtr OtherMember;
    std::function<void(bool)> Callback;
};

/// Searches for players by name.
struct TrovFriendsListSearch : IUIMessage {
    using Found = std::function<void(const std::vector<pursuits::TrovPlayerProfile>&)>;

    TrovFriendsListSearch(std::string query, Found callback)
        : Query(std::move(query)), Callback(std::move(callback)) {}
    std::string Query;
    Found Callback;
};

enum class DiscordAccountLinkOp : int32_t { Link, Unlink };

/// `Callback` receives whether it succeeded.
struct TrovDiscordAccountLinkMessage : IUIMessage {
    explicit TrovDiscordAccountLinkMessage(DiscordAccountLinkOp op) : Op(op) {}
    DiscordAccountLinkOp Op;
    std::function<void(bool)> Callback;
};

/// Changes the player's name, which costs an item. If `Validate` is true, only checks whether the
/// player could have that name.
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
    /// Receives an unspecified error if the failure isn't caused by the name.
    std::function<void(UsernameError)> OnFailed;
    bool Validate;
};

/// Sets the player's avatar and frame, by their keys.
struct TrovAvatarMessage : IUIMessage {
    TrovAvatarMessage(std::string avatarId, std::string frameId,
                      std::function<void()> onComplete = {})
        : AvatarID(std::move(avatarId)),
          FrameID(std::move(frameId)),
          OnComplete(std::move(onComplete)) {}
    std::string AvatarID;
    std::string FrameID;
    std::function<void()> OnComplete;  ///< called once both are saved
};

/// Sets the achievements that the player's profile shows.
struct TrovAchievementMessage : IUIMessage {
    std::vector<std::string> PinnedAchievements;
};

/// Sets the activity that friends see.
struct TrovSetPresenceMessage : IUIMessage {
    explicit TrovSetPresenceMessage(std::string details) : Details(std::move(details)) {}
    std::string Details;
};

}  // namespace ui
