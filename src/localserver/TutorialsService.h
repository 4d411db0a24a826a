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

/// The players' tutorials, each with at most one run at a time. One that is failed goes on at the
/// beginning of its stage. Each change is pushed.
class TutorialsService {
public:
    explicit TutorialsService(Server& server);

private:
    using Tutorial = pursuits::assets::tutorials::client::Tutorial;
    using Progress = pursuits::services::tutorials::common::v1::TutorialProgress;

    void HandleDebug();

    /// Null if there is no such variant.
    std::shared_ptr<const Tutorial> Find(const std::string& tutorialID,
                                         const std::string& variant) const;
    /// The present run; null for none.
    static Progress* RunOf(Player& player, const std::string& tutorialID);
    /// Begins a run in the place of the present one.
    Progress& Begin(Player& player, const std::string& tutorialID, const std::string& variant);
    /// Puts it at a step, at the next one that there is, or at its end, and returns how it is then.
    Progress MoveTo(Player& player, Progress& run, uint32_t stageIdx, uint32_t stepIdx);
    void Reset(Player& player, const std::string& tutorialID);

    Server& _server;
    AssetsService& _assets;
};

}  // namespace localserver
