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

/// The server has refused a name.
class UsernameException : public platform::CustomException {
public:
    using Base = CustomException;
    using UsernameError = player::services::username::game::v1::UsernameError;

    UsernameException(UsernameError error, const std::string& message)
        : CustomException(message), Error(error) {}

    const UsernameError Error;
};

/// Changes what the player shows of himself, and finds others. The server decides on names; where
/// it refuses one there is a `UsernameException`. What has changed comes with the profile, from the
/// `PlayerProfileManager`. Main thread.
class UsernameManager : public platform::Manager {
public:
    using SearchResponse = player::services::username::game::v1::SearchResponse;
    using Profiles = std::vector<platform::PlayerProfileManager::ProfilePtr>;

    explicit UsernameManager(platform::Root& root);

    /// Whether the name could be had: fails if not.
    base::Task<> ValidateUsername(std::string username);
    base::Task<> SetUsername(std::string username);
    /// Pays with an item, which the server chooses.
    base::Task<> SetUsernameWithItem(std::string username);
    base::Task<> SetProfileImage(std::string img);
    /// In place of all that the player has.
    base::Task<> SetDecorations(Decorations decorations);
    /// Tells the server of an improper name.
    base::Task<> ReportUsername(std::string playerId, std::string reason);

    base::Task<SearchResponse> Search(std::string name, int32_t page = 0);
    /// As they are now, in the server's order. Players without a profile are left out.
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
