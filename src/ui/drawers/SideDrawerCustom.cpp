#include "ui/drawers/SideDrawerCustom.h"

#include "engine/device/Log.h"
#include "toolkit/look/Documents.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

toolkit::ElementPtr detail::InstantiateDocument(const std::string& document) {
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(document);
    return layout ? layout->Instantiate() : nullptr;
}

void SideDrawerCustom::OnInit() {
    ScreenWithSideDrawer::OnInit();
    ClearDrawerContent();
    for (const auto& renderer : Data()->ComponentRenderers) {
        try {
            AddToScrollView(renderer->Render());
        } catch (...) {
            engine::Log::Exception(std::current_exception(), "A part of a drawer");
        }
    }
}

}  // namespace ui
