#pragma once

#include <string>

#include "base/DisposableCollection.h"
#include "modes/lobbies/IDuoLobby.h"

namespace toolkit {
class Label;
}

namespace ui::PvPRegionDisplay {

/// Shows the relay region with the lowest ping, and requests a measurement if there is none yet.
void BindMeasuredBestRegion(toolkit::Label& label, base::DisposableCollection& subs);
/// Shows the region that the server has assigned to the lobby. Hidden until then.
void BindServerChosenRegion(toolkit::Label& label, const modes::DuoLobbyPtr& lobby,
                            base::DisposableCollection& subs);
/// Hides the label if `region` is empty.
void SetAssignedRegion(toolkit::Label& label, const std::string& region);

}  // namespace ui::PvPRegionDisplay
