#pragma once

#include <optional>
#include <string>

#include "base/Observable.h"

namespace ui {

/// Emits the title that the game gives to a tile with the dynamic key `key`. If it is empty, the
/// tile keeps its own title; if it is unset, the tile is hidden.
///
/// "resume_mission" and "resume_rift" show the title of the mission or rift that the player is in.
/// "no_active_mission" and "no_active_rift" show the tile while there is none.
base::Observable<std::optional<std::string>> GetDynamicPanelTitleAsObservable(
    const std::string& key);

}  // namespace ui
