/*
 * Defines the stored preferences that switch and style the debug overlays, each with its key and
 * its default.
 */
#include "devtools/framedata/FrameDataSettings.h"

namespace devtools {

namespace FrameDataDebugSettings {
const engine::BoolPref FrameMeter("FrameData_FrameMeter", true);
const engine::BoolPref CharacterTint("FrameData_CharacterTint", true);
const engine::BoolPref Panel("FrameData_Panel", true);
const engine::BoolPref Hitboxes("FrameData_Hitboxes", true);

// The tracker skips its measurements while this is false, so an overlay that needs them has to be
// counted here.
bool AnyEnabled() { return FrameMeter || CharacterTint || Panel || Hitboxes; }
}  // namespace FrameDataDebugSettings

namespace InputDebugSettings {
const engine::BoolPref TouchMarkers("InputDebug_TouchMarkers", true);
const engine::BoolPref Regions("InputDebug_Regions", true);
}  // namespace InputDebugSettings

namespace JointsGizmoSettings {
// These texts must match enumerator names exactly, or `Chosen` falls back to the value 0.
const engine::StringPref Method("JointsGizmo_DrawMethod", "DrawNever");
const engine::StringPref DefaultStyle("JointsGizmo_DrawStyleDefault", "Lines");
const engine::StringPref SelectedStyle("JointsGizmo_DrawStyleSelected", "Maya");
}  // namespace JointsGizmoSettings

}  // namespace devtools
