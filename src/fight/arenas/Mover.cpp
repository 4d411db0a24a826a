/*
 * Computes a node's position, rotation and scale afresh from the clock and its starting place, so
 * errors don't add up. Start has to come first, because it sets the periods that Update divides
 * by.
 */
#include "fight/arenas/Mover.h"

#include <cmath>

#include "engine/core/Node.h"
#include "engine/core/World.h"

namespace fight {

void Mover::Start(const base::Json& moves) {
    _at = SceneNode().LocalPosition();
    _phase = moves.value("phase", _at.x * 0.37f + _at.z * 0.11f);
    const auto pair = [&](const char* name) {
        // No movement; the period of 1 avoids a division by 0.
        if (!moves.contains(name)) return Vector2{0, 1};
        return Vector2{moves[name].at(0).get<float>(), moves[name].at(1).get<float>()};
    };
    _swing = pair("swing");
    _bob = pair("bob");
    _blink = pair("blink");
    _spin = moves.value("spin", 0.f);
    if (moves.contains("drift")) _drift = ReadVector(moves["drift"]);
    Update();
}

void Mover::Update() {
    const float time = engine::Time().time;
    const auto wave = [&](Vector2 way) {
        return way.x * std::sin((time / way.y + _phase) * 6.2831853f);
    };
    Vector3 at = _at + Vector3{0, wave(_bob), 0};
    // Wraps x into the range, also for negative speeds. From −10 to 10 at speed 1, a node that
    // began at 8 is at −7 after 5 seconds.
    if (const float width = _drift.z - _drift.y; width > 0) {
        const float gone = at.x - _drift.y + _drift.x * time;
        at.x = _drift.y + gone - width * std::floor(gone / width);
    }
    SceneNode().SetLocalPosition(at);
    SceneNode().SetLocalRotation(engine::Quaternion::Euler(0, 0, wave(_swing) + _spin * time));
    if (_blink.x > 0) {
        const bool isOn = std::fmod(time, _blink.x + _blink.y) < _blink.x;
        SceneNode().SetLocalScale(isOn ? Vector3::One : Vector3{});
    }
}

}  // namespace fight
