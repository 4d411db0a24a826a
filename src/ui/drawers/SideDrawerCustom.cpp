/*
 * Empties the drawer and appends the renderers' elements in list order, catching exceptions inside
 * the loop so that later parts still appear.
 */
#include "ui/drawers/SideDrawerCustom.h"

#include "engine/device/Log.h"

namespace ui {

void SideDrawerCustom::OnInit() {
    ScreenWithSideDrawer::OnInit();
    ClearDrawerContent();
    for (const auto& renderer : Data()->ComponentRenderers) {
        try {
            AddToScrollView(renderer->Render());
        } catch (...) {
            engine::Log::Exception(std::current_exception(), "Creating a section of a drawer");
        }
    }
}

}  // namespace ui
