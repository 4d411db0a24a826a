/*
 * Turns the state of the current mission or rift into titles for home tiles. The keys for "none
 * active" reuse the same title streams, inverted.
 */
#include "screens/home/DynamicPanels.h"

#include "base/Operators.h"
#include "missions/state/MissionWithState.h"
#include "screens/fightsetup/MissionStartHelper.h"

namespace ui {
namespace {

using Title = std::optional<std::string>;

base::Observable<Title> MissionTitle() {
    return MissionStartHelper::GetCurrentActiveMissionObservable().Select(
        [](const MissionInCampaign& mission) {
            // A mission without details gives an unset title, which hides the tile.
            return mission.Details ? Title(mission.Details->Title()) : Title();
        });
}

base::Observable<Title> RiftTitle() {
    // Repeated emissions of the same rift are dropped, so its asset isn't subscribed to anew.
    // SelectSwitch leaves the previous rift's asset when another rift becomes active.
    return MissionStartHelper::GetCurrentActiveRiftObservable().DistinctUntilChanged().SelectSwitch(
        [](const missions::MissionPtr& rift) {
            if (!rift) return base::Constant(Title());
            return rift->AssetObservable().Select(
                [rift](const auto&) { return Title(rift->Title()); });
        });
}

// Swaps presence and absence: a title "Siege" becomes unset and hides the tile, while an unset one
// becomes "" and shows the tile with its own title.
base::Observable<Title> Unless(const base::Observable<Title>& other) {
    return other.Select([](const Title& title) { return title ? Title() : Title(""); });
}

}  // namespace

base::Observable<Title> GetDynamicPanelTitleAsObservable(const std::string& key) {
    if (key == "resume_mission") return MissionTitle();
    if (key == "no_active_mission") return Unless(MissionTitle());
    if (key == "resume_rift") return RiftTitle();
    if (key == "no_active_rift") return Unless(RiftTitle());
    // An unknown key leaves the tile visible and unchanged.
    return base::Constant(Title(""));
}

}  // namespace ui
