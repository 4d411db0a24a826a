#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/core/Panel.h"
#include "toolkit/screen/PanelScreen.h"

namespace engine {
class ImageAsset;
class Shader;
}  // namespace engine

namespace ui {

/// The texts of layout documents and style sheets out of the asset catalog.
toolkit::Documents::Reader DocumentsOfCatalog();

/// The asset as elements show it. All who ask share it.
toolkit::ImagePtr PictureOf(const engine::ImageAsset& asset);

/// The interface as a whole: its layout documents and its panels on the screen. There is one at a
/// time, made by `main` or by a test after the asset system; it runs frames until the device's
/// catalog is loaded. Main thread.
class UserInterface {
public:
    using Elements = std::function<void(toolkit::ElementRegistry&)>;

    /// `elements` add what layout documents may name, room by room.
    UserInterface(engine::Application& application, const std::vector<Elements>& elements,
                  toolkit::Documents::Reader documents = DocumentsOfCatalog());
    ~UserInterface();
    UserInterface(const UserInterface&) = delete;

    static UserInterface& Current();

    toolkit::Documents& Documents() { return _documents; }

    /// The panel of those settings, by their name. All who ask for it share it.
    toolkit::Panel& PanelOf(const toolkit::PanelSettings& settings);

    /// What `Utils` has loaded, by key.
    std::map<std::string, engine::DisposableOperationHandleWrapper<engine::Object>> KeptAssets;

private:
    toolkit::Documents _documents;
    engine::DisposableOperationHandleWrapper<engine::Shader> _shader;
    toolkit::PanelScreen _screen;
    std::map<std::string, std::unique_ptr<toolkit::Panel>> _panels;
};

}  // namespace ui
