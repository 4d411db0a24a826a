#pragma once

#include "engine/device/PrefStoreValue.h"

/// What developers see over a training fight. All of it is on at first.
namespace devtools {

namespace FrameDataDebugSettings {
extern const engine::BoolPref FrameMeter, CharacterTint, Panel, Hitboxes;
bool AnyEnabled();
}  // namespace FrameDataDebugSettings

namespace InputDebugSettings {
extern const engine::BoolPref TouchMarkers, Regions;
}  // namespace InputDebugSettings

}  // namespace devtools
