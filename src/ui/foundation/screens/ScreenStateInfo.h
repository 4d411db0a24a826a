#pragma once

#include "ui/foundation/screens/ScreenData.h"

namespace ui {

enum class ScreenStates { Idle, TransitionIn, TransitionOut, ShowingScreen };
ENUM_NAMES(ScreenStates, Idle, TransitionIn, TransitionOut, ShowingScreen)
enum class ScreenEventType { None, Screen, Overlay };
ENUM_NAMES(ScreenEventType, None, Screen, Overlay)
/// A state change of the screen manager.
struct ScreenStateInfo {
    ScreenEventType EventType = ScreenEventType::None;
    ScreenStates ScreenState = ScreenStates::Idle;  ///< the new state
    std::string ScreenId;                           ///< empty if no screen is involved
    std::string NextScreenId;                       ///< the target of the transition, if known
    std::optional<ScreenDirection> TransitionDirection;
    base::Ticks ScreenShowDuration{0};

    bool operator==(const ScreenStateInfo&) const = default;
};

}  // namespace ui
