#pragma once

#include "base/Fields.h"
#include "engine/device/PrefStoreValue.h"

/// What developers see over a training fight. At first that is all but the joints.
namespace devtools {

namespace FrameDataDebugSettings {
extern const engine::BoolPref FrameMeter, CharacterTint, Panel, Hitboxes;
bool AnyEnabled();
}  // namespace FrameDataDebugSettings

namespace InputDebugSettings {
extern const engine::BoolPref TouchMarkers, Regions;
}  // namespace InputDebugSettings

/// What joints are drawn: those of both fighters, those of the selected one, whom the developer
/// plays, in a look of their own, or first the ones and then the others.
enum class DrawMethod { DrawNever, DrawNotSelected, DrawOnSelected, DrawAlways };
ENUM_NAMES(DrawMethod, DrawNever, DrawNotSelected, DrawOnSelected, DrawAlways)
enum class DrawStyle { Lines, Sphere, Pyramid, Maya, Axis };
ENUM_NAMES(DrawStyle, Lines, Sphere, Pyramid, Maya, Axis)

/// By the names of those values.
namespace JointsGizmoSettings {
extern const engine::StringPref Method, DefaultStyle, SelectedStyle;
}  // namespace JointsGizmoSettings

}  // namespace devtools
