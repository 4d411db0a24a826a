#pragma once

#include "fight/timelines/TimelineClip.h"

namespace fight {

/// A kind of clip.
struct TimelineClipKind {
    std::string_view Name;
    float UsualLength;  ///< seconds
    std::unique_ptr<TimelineClip> (*Make)();
};

/// Null for an unknown name.
const TimelineClipKind* FindClipKind(std::string_view name);

}  // namespace fight
