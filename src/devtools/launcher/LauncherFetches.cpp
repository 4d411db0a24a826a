/*
 * Asks a server for its namespaces and account snapshots, and turns the arenas of the logged-in
 * player into scene choices. The two requests hand back their errors as values: `FetchNamespaces`
 * passes them to `Refusal`, which picks the message to show and decides whether the launcher's
 * current list survives, while `FetchSnapshots` logs them and offers only its first entry.
 * `Scenes` sends no request of its own but maps the list that the client's manager publishes, so
 * it has something to emit only after a login.
 */
#include "devtools/launcher/LauncherFetches.h"

#include <algorithm>
#include <regex>

#include "base/Clock.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "engine/core/GameServices.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/core/Errors.h"
#include "platform/services/AccountSnapshots.h"
#include "ui/core/strings/SortByText.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.pb.h"

namespace devtools::LauncherFetches {
namespace {

using platform::Discovery::NamespaceList;
using platform::Discovery::Server;

constexpr size_t MaxLockoutMessageLength = 230;
constexpr base::Ticks InactiveNamespaceAge = std::chrono::hours(7 * 24);
constexpr int ErrorLineLength = 60;

// Searches anywhere in the message. An empty pattern matches everything, so an entry without one
// is decided by its code alone. A malformed pattern makes the std::regex constructor throw; it is
// logged and counts as no match.
bool Mentions(const std::string& message, const std::string& pattern) {
    try {
        return pattern.empty() || std::regex_search(message, std::regex(pattern));
    } catch (const std::regex_error& error) {
        engine::Log::Error("Not a regular expression: " + pattern + " - " + error.what());
        return false;
    }
}

/// True if the server is unavailable, including the errors that it defines as such.
bool IsUnavailable(const platform::RpcException* rpc, const std::string& message,
                   const Server& server) {
    // An error that isn't an RPC exception counts as UNKNOWN, so an entry of the server with that
    // code can match it, too.
    const int code = rpc ? rpc->Code() : grpc::StatusCode::UNKNOWN;
    return code == grpc::StatusCode::UNAVAILABLE ||
           std::ranges::any_of(server.Unavailables, [&](const auto& unavailable) {
               return unavailable.Code == code && Mentions(message, unavailable.Regex);
           });
}

NamespaceOffer Refusal(const NamespaceList& answer, const Server& server) {
    if (!answer.Error) {
        return {.Error = std::string(base::CutUtf8(answer.Message, MaxLockoutMessageLength))};
    }
    try {
        std::rethrow_exception(answer.Error);
    } catch (const std::exception& error) {
        const auto* const rpc = dynamic_cast<const platform::RpcException*>(&error);
        if (IsUnavailable(rpc, error.what(), server)) {
            const std::string text = "Unable to connect to server. \"" + server.Name + "\"";
            engine::Log::Error("FetchNamespaces Error: " + text + " - " + error.what());
            // This list is set but empty and so replaces the launcher's namespaces, unlike the
            // other refusals, which leave `Names` unset.
            return {.Names = std::vector<std::string>(), .Error = text};
        }
        return {.Error = rpc ? platform::ErrorFormatting::ConvertRpcExceptionToError(
                                   server.Name, *rpc, ErrorLineLength)
                             : std::string(base::CutUtf8(error.what(), MaxLockoutMessageLength))};
    }
}

}  // namespace

base::Task<NamespaceOffer> FetchNamespaces(Server server, bool showAll) {
    const std::string access = engine::ServiceLocator::Provider()->GetConfig().ZEK.Signature;
    std::optional<base::UtcTime> since;
    if (!showAll) since = base::Clock::Now() - InactiveNamespaceAge;
    NamespaceList answer = co_await platform::Discovery::GetNamespaces(server.Url, access, since);
    if (answer.Error || !answer.Message.empty()) co_return Refusal(answer, server);

    auto& names = answer.Names;
    if (!showAll) {
        std::erase_if(names, [](const std::string& name) { return name.starts_with("tests:"); });
    }
    // Stable, so the other names keep the order in which they arrived.
    std::ranges::stable_partition(names, [](const std::string& name) { return name == "default"; });
    const std::string last = engine::Preferences::GetString("last_non_default_namespace");
    const auto found = std::ranges::find(names, last);
    // With "b" as the last pick, "default a b" becomes "default b a b", while "default b a" stays
    // as it is. A pick that the list lacks inserts nothing. `last` is a copy, so the insertion
    // can't invalidate it.
    if (found != names.end() && found != names.begin() + 1) names.insert(names.begin() + 1, last);
    co_return {.Names = std::move(names)};
}

base::Task<std::vector<SnapshotOption>> FetchSnapshots(std::string url, std::string nameSpace,
                                                       std::string languageCode) {
    std::vector<SnapshotOption> options = {SnapshotOption::None()};
    if (url.empty() || nameSpace.empty()) co_return options;
    auto [snapshots, error] =
        co_await platform::AccountSnapshots::GetSnapshots(url, nameSpace, languageCode);
    if (error) {
        engine::Log::Error("FetchSnapshots: no account snapshots for namespace \"" + nameSpace +
                           "\" - " + base::MessageOf(error));
        co_return options;
    }
    // The second sort decides the order. This one only matters for equal titles, which stay sorted
    // by ID as long as `SortByText` is stable.
    ui::SortByText(snapshots, [](const auto& snapshot) { return snapshot.i_d(); });
    ui::SortByText(snapshots, [](const auto& snapshot) { return snapshot.title(); });
    for (const auto& snapshot : snapshots) {
        const std::string& id = snapshot.i_d();
        options.push_back({id, snapshot.title().empty() ? id : snapshot.title() + " (" + id + ")"});
    }
    co_return options;
}

base::Observable<std::vector<SceneInfo>> Scenes() {
    using platform::EnvironmentsManager;
    const auto* const arenas = game::FindManager<EnvironmentsManager>();
    if (!arenas) return {};
    return arenas->EnvironmentsAsObservable().Select(
        [](const EnvironmentsManager::EnvironmentList& environments) {
            // Each new list of arenas is mapped from scratch, home included, so a subscriber can
            // replace its choices as a whole.
            std::vector<SceneInfo> scenes = {SceneInfo::Home()};
            for (const auto& arena : environments) {
                scenes.push_back(
                    SceneInfo::NewArenaSceneInfo(arena->Asset->solo_scene(), arena->ID()));
            }
            ui::SortByText(scenes, [](const SceneInfo& scene) { return scene.SceneName; });
            return scenes;
        });
}

}  // namespace devtools::LauncherFetches
