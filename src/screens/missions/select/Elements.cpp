#include "screens/missions/select/Elements.h"

#include "screens/missions/select/MissionInterludeScreen.h"
#include "screens/missions/select/NISInterlude.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterMissionSelectElements(toolkit::ElementRegistry& registry) {
    registry.Add<MissionInterludeScreen, NISInterlude>();
}

}  // namespace ui
