#pragma once

#include "fight/timelines/TimelineClip.h"

namespace fight {

/// All that clips can be.
std::span<const TimelineClipKind> TimelineClipKinds();

}  // namespace fight
