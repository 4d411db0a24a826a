/*
 * Wraps the calls of the username service in coroutines. Each method builds its request and awaits
 * the reply; a failed call surfaces as an exception from the `co_await`. Apart from the searches,
 * the methods drop the reply, so returning normally is the only sign of success. The parameters
 * are taken by value because a coroutine may still need them after the caller's arguments are
 * gone.
 */
#include "pursuits/username/UsernameManager.h"

#include "platform/core/Root.h"
#include "player/services/username/game/v1/username.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace pursuits {

using namespace player::services::username::game::v1;

namespace {

// The service uses one request type for the name and for the image, so four methods share this.
SetRequest RequestFor(std::string value) {
    SetRequest request;
    request.set_value(std::move(value));
    return request;
}

}  // namespace

UsernameManager::UsernameManager(platform::Root& root)
    : Manager(root, "username"), _client{root.CallInvoker()} {
    // Lets callers catch a rejected name by type: the server's error detail becomes a
    // `UsernameException` with the reason and the status message.
    root.RegisterException<SetUsernameError>([](const auto& status, const auto& details) {
        return UsernameException(details.error(), status.message());
    });
}

base::Task<> UsernameManager::ValidateUsername(std::string username) {
    co_await _client.ValidateUsername(RequestFor(std::move(username)));
}

base::Task<> UsernameManager::SetUsername(std::string username) {
    co_await _client.SetUsername(RequestFor(std::move(username)));
}

base::Task<> UsernameManager::SetUsernameWithItem(std::string username) {
    co_await _client.SetWithItem(RequestFor(std::move(username)));
}

base::Task<> UsernameManager::SetProfileImage(std::string img) {
    co_await _client.SetImage(RequestFor(std::move(img)));
}

base::Task<> UsernameManager::SetDecorations(Decorations decorations) {
    SetDecorationsRequest request;
    // A reference into the request, so the loop fills the request itself. `mutable_data` also sets
    // the field if there are no decorations, so an empty map is sent as an empty struct and not as
    // missing data.
    auto& fields = *request.mutable_data()->mutable_fields();
    for (const auto& [key, decoration] : decorations) {
        google::protobuf::Value& value = fields[key];
        if (const auto* const text = std::get_if<std::string>(&decoration)) {
            value.set_string_value(*text);
        } else if (const auto* const number = std::get_if<double>(&decoration)) {
            value.set_number_value(*number);
        } else {
            // With text and number ruled out, the variant holds a flag, so `std::get` doesn't
            // throw. A new alternative in `Decorations` would need its own branch before this one.
            value.set_bool_value(std::get<bool>(decoration));
        }
    }
    co_await _client.SetDecorations(std::move(request));
}

base::Task<> UsernameManager::ReportUsername(std::string playerId, std::string reason) {
    ReportUsernameRequest request;
    request.set_entity_id(std::move(playerId));
    request.set_reason(std::move(reason));
    co_await _client.ReportUsername(std::move(request));
}

base::Task<SearchResponse> UsernameManager::Search(std::string name, int32_t page) {
    SearchRequest request;
    request.set_query(std::move(name));
    request.set_page(page);
    co_return co_await _client.Search(std::move(request));
}

base::Task<UsernameManager::Profiles> UsernameManager::SearchWithProfiles(std::string name,
                                                                          int32_t page) {
    // Kept until the end, as the manager is used again after the first `co_await`.
    const auto hold = Hold();
    const SearchResponse found = co_await Search(std::move(name), page);
    std::vector<std::string> ids;
    for (const UsernameResult& result : found.results()) ids.push_back(result.entity_i_d());
    auto& players = Root().MustGetManagerOfType<platform::PlayerProfileManager>();
    // The flag has profiles requested again even if they are cached, so that a changed name shows
    // up.
    co_await players.LookupPlayers(ids, true);
    Profiles profiles;
    // Goes through the ids rather than the cache to keep the server's order. If the server finds
    // a, b and c, and b has no profile, the result is a, c.
    for (const std::string& id : ids) {
        if (auto profile = players.GetPlayer(id)) profiles.push_back(std::move(profile));
    }
    co_return profiles;
}

}  // namespace pursuits
