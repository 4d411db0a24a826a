#pragma once

#include "ui/foundation/screens/ScreenData.h"

namespace ui {

enum class ScreenStates { Idle, TransitionIn, TransitionOut, ShowingScreen };
ENUM_NAMES(ScreenStates, Idle, TransitionIn, TransitionOut, ShowingScreen)
enum class ScreenEventType { None, Screen, Overlay };
ENUM_NAMES(ScreenEventType, None, Screen, Overlay)
/// Something that the screen manager did.
struct ScreenStateInfo {
    ScreenEventType EventType = ScreenEventType::None;
    ScreenStates ScreenState = ScreenStates::Idle;  ///< afterwards
    std::string ScreenId;                           ///< empty where no screen is concerned
    std::string NextScreenId;  ///< where the transition leads, if that is known
    std::optional<ScreenDirection> TransitionDirection;
    base::Ticks ScreenShowDuration{0};

    bool operator==(const ScreenStateInfo&) const = default;
};

}  // namespace ui
