#pragma once

#include "base/Json.h"
#include "engine/math/Math.h"

/// Reads values from the JSON descriptions of figures and arenas.
namespace fight {

engine::Vector3 ReadVector(const base::Json& json);
/// Reads a color of the form "#RRGGBB".
engine::Color ReadColor(const base::Json& json);

}  // namespace fight
