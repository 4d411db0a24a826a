/*
 * Answers the requests by which players change their name, picture and decorations, find each
 * other and report names. The constructor registers the handlers. Their changes to a profile go
 * through ProfileService, and they refuse invalid input with an exception before the profile is
 * written. Check and Search go through the profiles one by one, so both take longer the more
 * players there are.
 */
#include "localserver/UsernameService.h"

#include <algorithm>
#include <cctype>

#include "base/Text.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "localserver/profiles.pb.h"
#include "player/services/username/game/v1/username.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace player::services::username::game::v1;

namespace {

// Search reports this size and also skips and stops by it, so that pages neither overlap nor leave
// gaps.
constexpr int pageSize = 20;

// A missing key gives an empty text, and so does a value of another type.
std::string TextOf(const ProfileService::PlayerProfile& profile, const std::string& key) {
    const auto& details = profile.details().fields();
    const auto found = details.find(key);
    return found == details.end() ? "" : found->second.string_value();
}

// The sign is tested first because isalnum is undefined for negative values, which the bytes of
// non-ASCII characters are where char is signed.
bool IsAllowed(char c) { return c >= 0 && std::isalnum(c); }

/// Checks the key of a picture or frame. Other players' games load it, so it mustn't be a web
/// address or of any length.
void CheckAssetKey(const std::string& key) {
    constexpr size_t longest = 100;
    const auto isAllowed = [](char c) { return IsAllowed(c) || c == '_' || c == '-' || c == '/'; };
    if (key.size() > longest || !std::ranges::all_of(key, isAllowed)) {
        throw BadRequest("this isn't the key of an asset");
    }
}

void CheckDecorations(const google::protobuf::Struct& decorations) {
    constexpr size_t most = 20;
    if (decorations.fields().size() > most) throw BadRequest("there are too many decorations");
    // Names and texts of decorations both follow the rules for asset keys; lists, nested structs
    // and nulls are refused. This bounds what a player can store here.
    for (const auto& [kind, value] : decorations.fields()) {
        CheckAssetKey(kind);
        if (value.has_string_value()) {
            CheckAssetKey(value.string_value());
        } else if (!value.has_number_value() && !value.has_bool_value()) {
            throw BadRequest("a decoration is a text, a number or a flag");
        }
    }
}

Error Refusal(UsernameError reason) {
    SetUsernameError details;
    details.set_error(reason);
    return Error(grpc::INVALID_ARGUMENT, UsernameError_Name(reason)).With(details);
}

}  // namespace

UsernameService::UsernameService(Server& server)
    : _assets(server.Get<AssetsService>()), _profiles(server.Get<ProfileService>()) {
    const auto answer = [](const std::string& value) {
        SetResponse reply;
        reply.set_value(value);
        return reply;
    };
    // Reserves nothing, so SetUsername runs the same check again: another player may have taken
    // the name in between.
    server.Handle(UsernameServiceMethods::ValidateUsername,
                  [this, answer](const SetRequest& request, Player& player) {
                      Check(player, request.value());
                      return answer(request.value());
                  });
    const auto rename = [this, answer](const SetRequest& request, Player& player) {
        Check(player, request.value());
        _profiles.Set(player, "name", request.value());
        return answer(request.value());
    };
    server.Handle(UsernameServiceMethods::SetUsername, rename);
    server.Handle(UsernameServiceMethods::SetWithItem,
                  [rename, &brokerage = server.Get<BrokerageService>()](const SetRequest& request,
                                                                        Player& player) {
                      // The item is taken before the name is checked. This relies on an exception
                      // from Check undoing the whole exchange, as MustBe in XP.h does too.
                      BrokerageService::Entries costs;
                      auto& token = *costs.add_entries();
                      token.set_type("itm");
                      token.set_i_d("general/namechange/base");
                      token.set_quantity("1");
                      brokerage.Take(player, costs);
                      return rename(request, player);
                  });
    server.Handle(UsernameServiceMethods::SetImage,
                  [this, answer](const SetRequest& request, Player& player) {
                      CheckAssetKey(request.value());
                      _profiles.Set(player, "image", request.value());
                      return answer(request.value());
                  });
    server.Handle(UsernameServiceMethods::SetDecorations,
                  [this](const SetDecorationsRequest& request, Player& player) {
                      CheckDecorations(request.data());
                      ProfileService::Value decorations;
                      *decorations.mutable_struct_value() = request.data();
                      _profiles.Set(player, "decorations", std::move(decorations));
                      return SetResponse();
                  });
    server.Handle(
        UsernameServiceMethods::Search,
        [this](const SearchRequest& request, Player& player) { return Search(player, request); });
    server.Handle(UsernameServiceMethods::ReportUsername,
                  [this](const ReportUsernameRequest& request, Player& player) {
                      if (!_profiles.Find(request.entity_id()))
                          throw BadRequest("there is no such player");
                      auto& reports = *player.State<SavedReports>().mutable_reasons();
                      // Kept with the reporting player and keyed by the reported one, so a second
                      // report on the same player replaces the first reason.
                      reports[request.entity_id()] = request.reason();
                      return ReportUsernameResponse();
                  });
}

// The first broken rule decides which error the client gets. The pass over all profiles comes
// last, so only names that meet the other rules cause it.
void UsernameService::Check(Player& player, const std::string& name) {
    const size_t length = base::CountCharacters(name);
    if (length < 3) throw Refusal(USERNAME_ERROR_TOO_SHORT);
    if (length > 15) throw Refusal(USERNAME_ERROR_TOO_LONG);
    if (!std::ranges::all_of(name, IsAllowed)) throw Refusal(USERNAME_ERROR_INVALID_CHARS);
    const std::string lower = base::ToLower(name);
    for (const auto& [id, rules] : _assets.All<NameRules>()) {
        for (const std::string& word : rules->restricted_words()) {
            // Finds the word anywhere in the name. Only the name was lowercased, so the config
            // data must hold the words in lowercase; an empty word would refuse every name.
            if (lower.find(word) != lower.npos) throw Refusal(USERNAME_ERROR_FILTERED);
        }
    }
    // This comparison is exact, while the one below ignores case and skips the player's own id. So
    // "Anna" can become "ANNA", but nobody else can become "anna".
    if (TextOf(_profiles.Of(player), "name") == name) throw Refusal(USERNAME_ERROR_NOT_CHANGED);
    for (const std::string& id : _profiles.Ids()) {
        if (id != player.Id() &&
            base::ToLower(TextOf(_profiles.Of(*_profiles.Find(id)), "name")) == lower) {
            throw Refusal(USERNAME_ERROR_EXHAUSTED);
        }
    }
}

SearchResponse UsernameService::Search(const Player& player, const SearchRequest& request) {
    SearchResponse response;
    response.set_page_size(pageSize);
    const std::string query = base::ToLower(request.query());
    // Pages count from 0, so page 2 skips 40 matches. Widening before the multiplication keeps a
    // high page number from overflowing an int.
    int64_t skipped = int64_t{request.page()} * pageSize;
    for (const std::string& id : _profiles.Ids()) {
        const auto profile = _profiles.Of(*_profiles.Find(id));
        // Players without a Discord account can't be befriended: they are too young, or have
        // deleted their account.
        if (id == player.Id() || TextOf(profile, "discord_id").empty()) continue;
        const std::string username = TextOf(profile, "name") + TextOf(profile, "tag");
        const bool isMeant =
            !query.empty() && base::ToLower(username).find(query) != std::string::npos;
        // The order matters: only matches may count down the number to skip.
        if (!isMeant || skipped-- > 0) continue;
        auto& result = *response.add_results();
        result.set_entity_i_d(id);
        result.set_username(username);
        if (response.results_size() == pageSize) break;
    }
    return response;
}

}  // namespace localserver
