#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "trov/assets/fighting/common/panels/panels.fwd.h"

namespace modes {

enum class InterludeType { Start, Encounter, End };

struct InterludeQuery {
    std::string MissionID;
    InterludeType Type = InterludeType::Start;
};

struct InterludeResult {
    bool ShouldStart = false;
    std::string InterludeMissionID;
    std::string MissionID;  ///< the mission that the interlude belongs to
};

/// A story that is told before or after a mission. It is a mission of its own, whose map contains
/// only comic strips.
struct MissionInterludeData {
    using Panel = trov::assets::fighting::common::panels::ComicStripPanel;
    std::vector<std::shared_ptr<const Panel>> Panels;
};

class MissionInterludeManager : public platform::Manager {
public:
    explicit MissionInterludeManager(platform::Root& root) : Manager(root, "mission_interlude") {}

    /// Starts the mission's interlude on the server if it is due. Each interlude is only shown
    /// once.
    base::Task<InterludeResult> CheckInterludeForMission(InterludeQuery query);
    /// Fails if the mission doesn't exist.
    base::Observable<MissionInterludeData> GetMissionInterludeData(
        const std::string& interludeMissionID) const;
};

}  // namespace modes
