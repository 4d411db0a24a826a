#pragma once

#include "base/Fields.h"
#include "engine/device/PrefStoreValue.h"

/// Preferences for the debug overlays of training fights. All overlays but the joints are on by
/// default.
namespace devtools {

namespace FrameDataDebugSettings {
extern const engine::BoolPref FrameMeter, CharacterTint, Panel, Hitboxes;
bool AnyEnabled();
}  // namespace FrameDataDebugSettings

namespace InputDebugSettings {
extern const engine::BoolPref TouchMarkers, Regions;
}  // namespace InputDebugSettings

/// Which joints to draw. `DrawNotSelected` draws those of both fighters in the default style,
/// `DrawOnSelected` those of the left fighter in the style for selected ones, and `DrawAlways`
/// both.
enum class DrawMethod { DrawNever, DrawNotSelected, DrawOnSelected, DrawAlways };
ENUM_NAMES(DrawMethod, DrawNever, DrawNotSelected, DrawOnSelected, DrawAlways)
enum class DrawStyle { Lines, Sphere, Pyramid, Maya, Axis };
ENUM_NAMES(DrawStyle, Lines, Sphere, Pyramid, Maya, Axis)

/// Each holds the name of an enum value.
namespace JointsGizmoSettings {
extern const engine::StringPref Method, DefaultStyle, SelectedStyle;
}  // namespace JointsGizmoSettings

}  // namespace devtools
