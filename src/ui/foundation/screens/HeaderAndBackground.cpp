/*
 * Records the header's data when its state changes; data with the same state is dropped, even if
 * its title differs.
 */
#include "ui/foundation/screens/HeaderAndBackground.h"

#include "engine/device/Log.h"

namespace ui {

void Header::SetState(const HeaderDataPtr& data) {
    engine::Log::Information("SetState(" + data->State + ")");
    if (data->State == _curState) return;
    _curState = data->State;
    _curHeaderData = data;
}

}  // namespace ui
