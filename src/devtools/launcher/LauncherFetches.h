#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"
#include "devtools/launcher/LauncherPicks.h"

/// What the launcher has to offer. The first two ask the server on connections of their own, since
/// nobody is logged in yet, and never fail. For languages there is
/// `platform::Localization::TryGetLanguages`. Main thread.
namespace devtools::LauncherFetches {

struct NamespaceOffer {
    /// None where the server answers, but not with a list: what was offered before stays.
    std::optional<std::vector<std::string>> Names;
    /// What the developer should read of it, and try again; empty when all is well.
    std::string Error;
};

/// "default" comes first and the other one that was picked last comes second, as well as in its
/// place. Without `showAll`, those of tests and those that nobody has changed for a week are left
/// out.
base::Task<NamespaceOffer> FetchNamespaces(platform::Discovery::Server server, bool showAll);

/// After "None", in the order of their titles. Where the server doesn't tell, "None" alone.
base::Task<std::vector<SnapshotOption>> FetchSnapshots(std::string url, std::string nameSpace,
                                                       std::string languageCode);

/// Home and the arenas, in the order of their names, for the player who is logged in. Empty, it
/// ends at once, while nobody is.
base::Observable<std::vector<SceneInfo>> Scenes();

}  // namespace devtools::LauncherFetches
