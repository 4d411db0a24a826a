#pragma once

#include <string>

#include "base/DisposableCollection.h"
#include "modes/lobbies/IDuoLobby.h"

namespace toolkit {
class Label;
}

namespace ui::PvPRegionDisplay {

/// Shows in which region of the relay the player would play best, as soon as that was measured, and
/// has it measured.
void BindMeasuredBestRegion(toolkit::Label& label, base::DisposableCollection& subs);
/// Shows the region that the server has chosen for the lobby, once it has.
void BindServerChosenRegion(toolkit::Label& label, const modes::DuoLobbyPtr& lobby,
                            base::DisposableCollection& subs);
/// Hides the label for an empty one.
void SetAssignedRegion(toolkit::Label& label, const std::string& region);

}  // namespace ui::PvPRegionDisplay
