#pragma once

#include <optional>
#include <string>

#include "base/Observable.h"

namespace ui {

/// What the game changes of a tile in a place with that key: the title, where it isn't empty. While
/// there is none the tile isn't there.
///
/// "resume_mission" and "resume_rift" name what the player is in; "no_active_mission" and
/// "no_active_rift" are there as long as he isn't.
base::Observable<std::optional<std::string>> GetDynamicPanelTitleAsObservable(
    const std::string& key);

}  // namespace ui
