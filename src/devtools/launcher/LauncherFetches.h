#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"
#include "devtools/launcher/LauncherPicks.h"

/// Fetches the options that the launcher offers. `FetchNamespaces` and `FetchSnapshots` open
/// connections of their own, since nobody is logged in yet, and never fail. For languages, use
/// `platform::Localization::TryGetLanguages`. Main thread.
namespace devtools::LauncherFetches {

struct NamespaceOffer {
    /// Not set if the server answers with something other than a list. The launcher then keeps the
    /// namespaces it has.
    std::optional<std::vector<std::string>> Names;
    /// The error message to show to the developer, who can try again; empty on success.
    std::string Error;
};

/// Returns the namespaces with "default" first. The other namespace that was picked last comes
/// second, and again at its regular position. Unless `showAll` is set, leaves out test namespaces
/// and those that haven't changed for a week.
base::Task<NamespaceOffer> FetchNamespaces(platform::Discovery::Server server, bool showAll);

/// Returns "None", followed by the snapshots sorted by title. Returns only "None" if the request
/// fails.
base::Task<std::vector<SnapshotOption>> FetchSnapshots(std::string url, std::string nameSpace,
                                                       std::string languageCode);

/// Emits home and the arenas of the logged-in player, sorted by name. Completes at once, without a
/// value, if nobody is logged in.
base::Observable<std::vector<SceneInfo>> Scenes();

}  // namespace devtools::LauncherFetches
