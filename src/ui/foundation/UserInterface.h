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

/// Returns a reader that takes layout documents and style sheets from the asset catalog.
toolkit::Documents::Reader DocumentsOfCatalog();

/// Converts an image asset to an image that elements can show. All callers share it.
toolkit::ImagePtr PictureOf(const engine::ImageAsset& asset);

/// The whole user interface: the layout documents and the panels on the screen. There is one
/// instance at a time, which `main` or a test creates after the asset system. The constructor runs
/// frames until the device's asset catalog has loaded. Main thread.
class UserInterface {
public:
    using Elements = std::function<void(toolkit::ElementRegistry&)>;

    /// Each function in `elements` registers the elements of one module, for use in layout
    /// documents.
    UserInterface(engine::Application& application, const std::vector<Elements>& elements,
                  toolkit::Documents::Reader documents = DocumentsOfCatalog());
    ~UserInterface();
    UserInterface(const UserInterface&) = delete;

    static UserInterface& Current();

    toolkit::Documents& Documents() { return _documents; }

    /// Returns the panel with the name in `settings`, and creates it at the first call. All callers
    /// share it.
    toolkit::Panel& PanelOf(const toolkit::PanelSettings& settings);

    /// The assets that `Utils` has loaded and keeps in memory, by key.
    std::map<std::string, engine::DisposableOperationHandleWrapper<engine::Object>> KeptAssets;

private:
    toolkit::Documents _documents;
    engine::DisposableOperationHandleWrapper<engine::Shader> _shader;
    toolkit::PanelScreen _screen;
    std::map<std::string, std::unique_ptr<toolkit::Panel>> _panels;
};

}  // namespace ui
