#pragma once

#include <string>

#include "base/Subscription.h"

namespace engine {
class WebRequest;
}

namespace game {

/// Debug tool that redirects content requests to missing files, to test how the game handles the
/// errors. Does nothing until one of the flags is set. Main thread only.
class DownloadRequestRedirect {
public:
    bool ForceNotFoundBundles = false;
    /// Affects the files of the catalog, that is, all files that aren't bundles.
    bool ForceNotFoundCatalog = false;
    /// Only files whose name contains this text are affected. Case is ignored; an empty text
    /// matches all files.
    std::string FileNameFilter;

    void Install();
    void Uninstall() { _hook.End(); }

    /// Returns the URL of a file that doesn't exist.
    static std::string ForceNotFound(std::string url);

private:
    void OnWebRequest(engine::WebRequest& request) const;

    base::Subscription _hook;
};

}  // namespace game
