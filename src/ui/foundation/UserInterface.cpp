#include "ui/foundation/UserInterface.h"

#include "base/Exception.h"
#include "ui/Elements.h"

namespace ui {

namespace {
UserInterface* current = nullptr;
}

UserInterface::UserInterface(engine::Application& application, engine::Shader& shader,
                             toolkit::Documents::Reader documents)
    : _documents(std::move(documents)), _screen(application, shader) {
    RegisterElements(_documents.Registry());
    current = this;
}

UserInterface::~UserInterface() {
    for (const auto& [name, panel] : _panels) _screen.Remove(*panel);
    _panels.clear();
    current = nullptr;
}

UserInterface& UserInterface::Current() {
    return current ? *current : throw base::InvalidOperationError("There is no user interface");
}

toolkit::Panel& UserInterface::PanelOf(const toolkit::PanelSettings& settings) {
    std::unique_ptr<toolkit::Panel>& panel = _panels[settings.Name];
    if (!panel) {
        panel = std::make_unique<toolkit::Panel>(toolkit::Vector2(1, 1), settings);
        _screen.Add(*panel);
    }
    return *panel;
}

}  // namespace ui
