#pragma once

#include <concepts>
#include <string>
#include <vector>

#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "player/services/username/game/v1/username.client.h"
#include "pursuits/username/TrovPlayerProfile.h"

namespace pursuits {

/// Thrown if the server rejects a name.
class UsernameException : public platform::CustomException {
public:
    using Base = CustomException;
    using UsernameError = player::services::username::game::v1::UsernameError;

    UsernameException(UsernameError error, const std::string& message)
        : CustomException(message), Error(error) {}

    const UsernameError Error;
};

/// Changes the player's public profile and finds other players. If the server rejects a name, a
/// `UsernameException` is thrown. The changes arrive with the profile, in the
/// `PlayerProfileManager`. Main thread.
class UsernameManager : public platform::Manager {
public:
    using SearchResponse = player::services::username::game::v1::SearchResponse;
    using Profiles = std::vector<platform::PlayerProfileManager::ProfilePtr>;

    explicit UsernameManager(platform::Root& root);

    /// Fails if the name isn't available.
    base::Task<> ValidateUsername(std::string username);
    base::Task<> SetUsername(std::string username);
    /// Pays for the change with an item that the server selects.
    base::Task<> SetUsernameWithItem(std::string username);
    base::Task<> SetProfileImage(std::string img);
    /// Replaces all decorations of the player.
    base::Task<> SetDecorations(Decorations decorations);
    /// Reports an inappropriate name to the server.
    base::Task<> ReportUsername(std::string playerId, std::string reason);

    base::Task<SearchResponse> Search(std::string name, int32_t page = 0);
    /// Returns the current profiles in the server's order. Players without a profile are left out.
    base::Task<Profiles> SearchWithProfiles(std::string name, int32_t page = 0);
    template <platform::ITypedPlayerProfile T>
    base::Task<std::vector<T>> SearchWithTypedProfiles(std::string name, int32_t page = 0) {
        const Profiles profiles = co_await SearchWithProfiles(std::move(name), page);
        std::vector<T> typed(profiles.size());
        for (size_t i = 0; i < typed.size(); ++i) typed[i].FromPlayerProfile(*profiles[i]);
        co_return typed;
    }

private:
    const player::services::username::game::v1::UsernameServiceClient _client;
};

}  // namespace pursuits
