/*
 * Looks up the interlude that belongs to a mission, starts it as a mission of its own, and gathers
 * the comic panels to show for it. The check goes from the queried mission's asset to an interlude
 * ID and then to the refreshed state of that interlude. The panels are a separate step: they are
 * read from the attachments of the interlude's map.
 */
#include "modes/fighting/MissionInterludeManager.h"

#include "base/Exception.h"
#include "base/Operators.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/MissionFightElements.h"
#include "platform/core/Root.h"

namespace modes {

using missions::MissionManager;
using missions::MissionPtr;

namespace {

// An empty ID means that there is nothing to show. Encounter queries get one for any mission.
std::string InterludeOf(const missions::MissionWithState& mission, InterludeType type) {
    switch (type) {
        case InterludeType::Start:
            return mission.InterludeStartMissionID();
        case InterludeType::End:
            return mission.InterludeEndMissionID();
        case InterludeType::Encounter:
            break;
    }
    return "";
}

}  // namespace

base::Task<InterludeResult> MissionInterludeManager::CheckInterludeForMission(
    InterludeQuery query) {
    const auto hold = Hold();
    if (query.MissionID.empty()) co_return InterludeResult();
    auto& missions = Root().MustGetManagerOfType<MissionManager>();
    const MissionPtr mission = missions.GetMission(query.MissionID);
    if (!mission->Asset()) {
        co_await base::FirstAsync(mission->AssetObservable(), Root().Closing());
    }
    const std::string interludeID = InterludeOf(*mission, query.Type);
    if (interludeID.empty()) co_return InterludeResult();

    // The decision rests on the refreshed state. An interlude that was started or completed before
    // gives the default result, with ShouldStart false.
    const MissionPtr interlude = co_await missions.RefreshMission(interludeID);
    if (interlude->IsStarted() || interlude->IsComplete()) co_return InterludeResult();
    co_await missions.StartMission(interludeID);
    co_return InterludeResult{true, interludeID, std::move(query.MissionID)};
}

base::Observable<MissionInterludeData> MissionInterludeManager::GetMissionInterludeData(
    const std::string& interludeMissionID) const {
    const MissionPtr mission =
        Root().MustGetManagerOfType<MissionManager>().GetMission(interludeMissionID);
    // One asset value is enough to find the map, but each attachment list that the map emits
    // afterwards gives a new set of panels.
    return mission->AssetObservable()
        .First()
        .SelectMany([mission, interludeMissionID](const missions::MissionAssetPtr& asset) {
            // Throws in any case, so the code after each check can rely on it.
            const auto fail = [&](const char* reason) {
                throw base::NotFoundError("Mission " + interludeMissionID + reason);
            };
            if (!asset) fail(" has no asset");
            if (!asset->has_mission_map()) fail(" has no map");
            return mission->Map()->AttachmentsAsObservable();
        })
        .Select([](const missions::MapWithState::AttachmentList& attachments) {
            MissionInterludeData data;
            for (const auto& attachment : attachments) {
                const auto* const strip =
                    dynamic_cast<const ComicStripAttachment*>(attachment.get());
                // Other kinds of attachments are skipped. The panels keep the order of their
                // strips.
                if (!strip) continue;
                auto panels = strip->Panels();
                std::ranges::move(panels, std::back_inserter(data.Panels));
            }
            return data;
        });
}

}  // namespace modes
