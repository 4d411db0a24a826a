#pragma once

#include "engine/math/Math.h"
#include "simulation/core/Frame.h"

namespace simulation {
class Session;
}

/// How the view reads the running simulation. One unit of it is one unit of the scene.
namespace fight {

using simulation::EntityRef;

/// The two frames between which the picture lies. Nobody keeps them, or anything in them, beyond
/// the call that brings them.
struct Frames {
    const simulation::Frame* Prev = nullptr;  ///< null before the second tick
    const simulation::Frame* Curr = nullptr;
    float T = 1;  ///< how far the picture is on the way to `Curr`

    /// The one that shows what has no middle, such as states and events.
    const simulation::Frame& Shown() const { return Prev && T < 1 ? *Prev : *Curr; }

    /// `Curr` is null before the session has started.
    static Frames Of(const simulation::Session& session);
};

/// Whatever shows an entity of the simulation. It stands on the root of the entity's view.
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

/// The fight's rules read through frames that they could write to. Ask them for numbers, flags and
/// states only: with these they never do.
inline simulation::Frame& ForQuery(const simulation::Frame& f) {
    return const_cast<simulation::Frame&>(f);
}

namespace LattixUtils {
/// The fight's session, null outside of fights.
simulation::Session* GetLattixGame();
/// These are null when there is no fight or it has no frames yet.
const simulation::Frame* GetVerifiedFrame();
const simulation::Frame* GetInterpolatedPredictedFrame();
}  // namespace LattixUtils

}  // namespace fight
