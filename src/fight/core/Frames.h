#pragma once

#include "engine/math/Math.h"
#include "simulation/core/Frame.h"

namespace simulation {
class Session;
}

/// Gives the visual layer access to the running simulation. Both use the same unit of length.
namespace fight {

using simulation::EntityRef;

/// The two simulation frames between which the displayed image is interpolated. They are valid only
/// during the call that passes them: don't keep pointers to them or into them.
struct Frames {
    const simulation::Frame* Prev = nullptr;  ///< null before the second tick
    const simulation::Frame* Curr = nullptr;
    float T = 1;  ///< interpolation factor: 0 shows `Prev`, 1 shows `Curr`

    /// Returns the frame from which to read values that can't be interpolated, such as states and
    /// events.
    const simulation::Frame& Shown() const { return Prev && T < 1 ? *Prev : *Curr; }

    /// `Curr` is null before the session has started.
    static Frames Of(const simulation::Session& session);
};

/// Implemented by the component that displays an entity of the simulation. It belongs to the root
/// node of the entity's view.
class IShowsEntity {
public:
    virtual ~IShowsEntity() = default;
    virtual EntityRef ShownEntity() const = 0;
};

inline engine::Vector3 ToEngine(const simulation::FPVector3& v) {
    return {v.X.ToFloat(), v.Y.ToFloat(), v.Z.ToFloat()};
}
inline engine::Quaternion ToEngine(const simulation::FPQuaternion& q) {
    return {q.X.ToFloat(), q.Y.ToFloat(), q.Z.ToFloat(), q.W.ToFloat()};
}

/// Casts away `const`, because many functions of the fight's rules take a mutable frame. Pass the
/// result only to queries of numbers, flags and states, which never write to the frame.
inline simulation::Frame& ForQuery(const simulation::Frame& f) {
    return const_cast<simulation::Frame&>(f);
}

namespace LattixUtils {
/// Returns the fight's session, or null outside of fights.
simulation::Session* GetLattixGame();
/// These return null outside of fights and before the session's first frame.
const simulation::Frame* GetVerifiedFrame();
const simulation::Frame* GetInterpolatedPredictedFrame();
}  // namespace LattixUtils

}  // namespace fight
