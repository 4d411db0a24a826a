#pragma once

#include <map>
#include <memory>
#include <string>

#include "toolkit/core/Panel.h"
#include "toolkit/look/Documents.h"
#include "toolkit/screen/PanelScreen.h"

namespace ui {

/// The interface as a whole: its layout documents and its panels on the screen. There is one at a
/// time, made by `main` or by a test after the application. Main thread.
class UserInterface {
public:
    /// `documents` gives the text of layout documents and style sheets.
    UserInterface(engine::Application& application, engine::Shader& shader,
                  toolkit::Documents::Reader documents);
    ~UserInterface();
    UserInterface(const UserInterface&) = delete;

    static UserInterface& Current();

    toolkit::Documents& Documents() { return _documents; }

    /// The panel of those settings, by their name. All who ask for it share it.
    toolkit::Panel& PanelOf(const toolkit::PanelSettings& settings);

private:
    toolkit::Documents _documents;
    toolkit::PanelScreen _screen;
    std::map<std::string, std::unique_ptr<toolkit::Panel>> _panels;
};

}  // namespace ui
