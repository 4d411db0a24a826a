/*
 * Asks the interlude manager whether a story is due, or starts an interlude mission on request,
 * and then opens the story screen, whose data carries the step to follow.
 */
#include "game/handlers/Interludes.h"

#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "screens/missions/select/MissionInterludeScreen.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

static void Show(const std::string& interludeMissionId, std::function<void()> next) {
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->ShowScreen<ui::MissionInterludeScreen>(
            std::make_shared<ui::MissionInterludeScreenData>(interludeMissionId, std::move(next)));
    }
}

base::Task<> TellInterlude(modes::InterludeQuery query, std::function<void()> next) {
    modes::InterludeResult due;
    try {
        due = co_await ManagerOf<modes::MissionInterludeManager>().CheckInterludeForMission(
            std::move(query));
    } catch (...) {
        // A failed query must not hold up the player: the error ends here, and `due` keeps its
        // initial value for the check below.
        engine::Log::Exception(std::current_exception(), "Showing the story of a mission");
    }
    if (due.ShouldStart) co_return Show(due.InterludeMissionID, std::move(next));
    if (next) next();
}

base::Task<> TellStory(std::string interludeMissionId) {
    auto& missions = ManagerOf<missions::MissionManager>();
    // A mission that has already been started goes straight to the screen, which is what makes
    // repeats possible.
    if (!missions.GetMission(interludeMissionId)->IsStarted()) {
        co_await missions.StartMission(interludeMissionId);
    }
    Show(interludeMissionId, {});
}

}  // namespace game
