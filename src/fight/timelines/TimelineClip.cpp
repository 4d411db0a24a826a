/*
 * Finds and makes clips by name from a table that `SetKinds` has to provide first, and tells how
 * much of a clip has passed and whether its condition lets it play. Before that call the table is
 * empty and each lookup returns null.
 */
#include "fight/timelines/TimelineClip.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "fight/core/Frames.h"
#include "simulation/variables/DataFlow.h"

namespace fight {
namespace {

// Only a view, so the array given to `SetKinds` must outlive its use here.
std::span<const TimelineClipKind> kinds;

}  // namespace

void TimelineClip::SetKinds(std::span<const TimelineClipKind> all) { kinds = all; }

const TimelineClipKind* TimelineClip::FindKind(std::string_view name) {
    const auto kind = std::ranges::find(kinds, name, &TimelineClipKind::Name);
    return kind == kinds.end() ? nullptr : &*kind;
}

std::unique_ptr<TimelineClip> TimelineClip::Make(std::string_view className) {
    const TimelineClipKind* const kind = FindKind(className);
    return kind ? kind->Make() : nullptr;
}

float TimelineClip::Share() const { return _length > 0 ? engine::Clamp01(_time / _length) : 0; }

bool TimelineClip::MeetsCondition() {
    if (Condition.empty()) return true;
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    const auto* const entity =
        Run().Character ? Run().Character->GetComponent<IShowsEntity>() : nullptr;
    // Without a frame or an entity there is no value to check, and the clip plays.
    if (!f || !entity) return true;
    const simulation::AssetRef<simulation::DataFlow> flow{
        simulation::AssetGuid::FromPath(Condition)};
    if (!f->FindAsset(flow)) {
        engine::Log::Warning("A timeline uses the data flow " + Condition +
                             ", which doesn't exist");
        // Later calls then return at the first check, so the warning isn't repeated in each of
        // them.
        Condition.clear();
        return true;
    }
    return simulation::DataFlow::GetValue(*f, entity->ShownEntity(), flow) != simulation::FP(0);
}

}  // namespace fight
