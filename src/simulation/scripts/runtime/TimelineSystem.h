#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ScriptComponents.h"

namespace simulation {

struct TimelineOptions {
    FP Duration = -1;  // in seconds; if negative, until it is stopped
    bool IgnoreTimeModifier = false;
    ActiveTimelineRemoveAction RemoveAction{};
    bool ManualUpdateMode = false;  // the caller sets the time
};

/// Plays timelines, which are named sequences of effects, camera movements and sounds in the
/// presentation. A one-shot timeline only raises an event. Any other timeline is an entity, which
/// is destroyed when the timeline is over, or when its source or target no longer exists.
class TimelineSystem : public FilterSystem<ActiveTimelineComponent> {
public:
    using Name = AssetRef<SimString>;

    void Update(Frame& f, EntityRef entity, ActiveTimelineComponent& timeline) override;

    /// Without a position, the timeline plays at the target.
    static void PlayTimelineOneShot(Frame& f, EntityRef source, EntityRef target, Name name,
                                    std::optional<FPVector2> position, FP startTime,
                                    bool ignoreTimeModifier = false, bool localOnly = false);

    /// Returns null if the source or the target doesn't exist.
    static EntityRef PlayTimeline(Frame& f, EntityRef source, EntityRef target, Name name,
                                  const TimelineOptions& options = {});
    /// Returns the timeline that is already playing, or starts it.
    static EntityRef PlayTimelineIfStopped(Frame& f, EntityRef source, EntityRef target, Name name,
                                           const TimelineOptions& options = {});

    static EntityRef FindTimelineEntity(const Frame& f, EntityRef source, EntityRef target,
                                        Name name);
    /// Finds the timeline of that name on the target, from any source.
    static EntityRef FindTimelineEntity(const Frame& f, EntityRef target, Name name);
    static bool IsPlaying(const Frame& f, EntityRef target, Name name) {
        return static_cast<bool>(FindTimelineEntity(f, target, name));
    }

    static void StopTimeline(Frame& f, EntityRef timeline) { f.Destroy(timeline); }
    /// Returns false if the timeline isn't playing.
    static bool StopTimeline(Frame& f, EntityRef target, Name name);
    static void StopAllTimelines(Frame& f);
};

/// The timelines that code plays. Each constant refers to the asset of the same name.
namespace TimelineEventConstants {
using Ref = AssetRef<SimString>;
constexpr Ref Named(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/TimelineEvents/", name));
}
inline constexpr Ref on_alive = Named("on_alive");
inline constexpr Ref on_block = Named("on_block");
inline constexpr Ref on_impact = Named("on_impact");
inline constexpr Ref on_start = Named("on_start");
inline constexpr Ref pre_tag_out_vfx = Named("pre_tag_out_vfx");
inline constexpr Ref vfx_ambient = Named("vfx_ambient");
inline constexpr Ref vfx_clash = Named("vfx_clash");
inline constexpr Ref vfx_passive = Named("vfx_passive");
inline constexpr Ref VFX_TagIn_Failed = Named("VFX_TagIn_Failed");
}  // namespace TimelineEventConstants

}  // namespace simulation
