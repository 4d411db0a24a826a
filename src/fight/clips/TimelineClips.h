#pragma once

#include "fight/timelines/TimelineClip.h"

namespace fight {

/// Returns all kinds of clips that timelines can contain.
std::span<const TimelineClipKind> TimelineClipKinds();

}  // namespace fight
