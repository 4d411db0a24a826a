#pragma once

#include <string>

#include "base/Subscription.h"

namespace engine {
class WebRequest;
}

namespace game {

/// For developers: makes the content server miss files, to see how the game takes it. Does nothing
/// unless it is told to. Main thread.
class DownloadRequestRedirect {
public:
    bool ForceNotFoundBundles = false;
    /// The catalog's files: all others.
    bool ForceNotFoundCatalog = false;
    /// A part of the files' names, in capitals or not; empty for all files.
    std::string FileNameFilter;

    void Install();
    void Uninstall() { _hook.End(); }

    /// The address of a file that isn't there.
    static std::string ForceNotFound(std::string url);

private:
    void OnWebRequest(engine::WebRequest& request) const;

    base::Subscription _hook;
};

}  // namespace game
