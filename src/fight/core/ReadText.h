#pragma once

#include "base/Json.h"
#include "engine/math/Math.h"

/// Values in the texts that figures and arenas are made of.
namespace fight {

engine::Vector3 ReadVector(const base::Json& json);
/// "#RRGGBB".
engine::Color ReadColor(const base::Json& json);

}  // namespace fight
