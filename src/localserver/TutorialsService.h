#pragma once

#include <functional>
#include <memory>
#include <string>

#include "pursuits/assets/tutorials/client/tutorials.fwd.h"
#include "pursuits/services/tutorials/common/v1/tutorials.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class Server;

/// Manages the players' tutorials. A tutorial has at most one run at a time. After a failure, it
/// continues at the beginning of the stage. Every change is pushed.
class TutorialsService {
public:
    explicit TutorialsService(Server& server);

private:
    using Tutorial = pursuits::assets::tutorials::client::Tutorial;
    using Progress = pursuits::services::tutorials::common::v1::TutorialProgress;

    void HandleDebug();

    /// Returns null if there is no such variant.
    std::shared_ptr<const Tutorial> Find(const std::string& tutorialID,
                                         const std::string& variant) const;
    /// Returns the current run, or null.
    static Progress* RunOf(Player& player, const std::string& tutorialID);
    /// Starts a new run, which replaces the current one.
    Progress& Begin(Player& player, const std::string& tutorialID, const std::string& variant);
    /// Moves the run to this step or, if it doesn't exist, to the next one or the end of the
    /// tutorial. Returns the new state of the run.
    Progress MoveTo(Player& player, Progress& run, uint32_t stageIdx, uint32_t stepIdx);
    void Reset(Player& player, const std::string& tutorialID);

    Server& _server;
    AssetsService& _assets;
};

}  // namespace localserver
