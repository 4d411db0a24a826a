#pragma once

#include "engine/core/Component.h"
#include "fight/arenas/Mason.h"

namespace fight {

/// Moves its node for ever, as an arena's text says: "swing" [degrees, seconds] like a lantern,
/// "bob" [metres, seconds] like a boat, "spin" degrees a second like a wheel, "drift" [metres a
/// second, from x, to x] like a cloud, "blink" [seconds on, seconds off] like a sign.
class Mover final : public engine::Component {
public:
    void Start(const base::Json& moves);
    void Update() override;

private:
    Vector3 _at;
    Vector2 _swing, _bob, _blink;
    Vector3 _drift;
    float _spin = 0, _phase = 0;
};

}  // namespace fight
