/*
 * Joins the toolkit to the engine's assets and screen. Layouts, style sheets, images and the UI
 * shader come from the asset catalog through loads that block. The constructor loads the shader,
 * registers elements and sets two global hooks, which create layout instances and load images by
 * key. `PanelOf` then creates panels by name on demand and puts them on the screen. The destructor
 * disables the documents, removes the panels, disposes the caches and clears the hooks, in that
 * order.
 */
#include "ui/foundation/UserInterface.h"

#include "base/Exception.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "engine/graphics/Shader.h"
#include "toolkit/look/Image.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncCaches.h"

namespace ui {

namespace {

// Set as the constructor's last step and cleared as the destructor's last, so `Current` still
// works while documents are being disabled, but throws while elements are being registered.
UserInterface* current = nullptr;

/// The style sheets that apply to every document. All of them use the variables of "tokens".
constexpr const char* HouseSheets[] = {
    "base",         "icons",     "buttons", "inputs",   "items", "gears", "heroes",
    "specialmoves", "inventory", "stats",   "progress", "menus", "texts", "modals",
    "drawers",      "toasts",    "banners", "hud",      "fte",   "states"};

/// Loads an asset that was shipped with the program, and blocks until it is there.
template <class T>
engine::DisposableOperationHandleWrapper<T> Load(const std::string& key) {
    auto loaded = engine::AddressableManager::Instance().LoadManagedAssetAsync<T>(key);
    loaded.Handle().Wait();
    return loaded;
}

toolkit::ImagePtr LoadImage(const std::string& key) {
    const auto loaded = Load<engine::ImageAsset>(key);
    const engine::ImageAsset* image = loaded.Handle().Result();
    return image ? PictureOf(*image) : nullptr;
}

engine::DisposableOperationHandleWrapper<engine::Shader> LoadShader(
    engine::Application& application) {
    auto& assets = engine::AddressableManager::Instance();
    // Frames run until the catalog is ready. The loop also ends when the task is done without
    // success, since it would otherwise go on forever.
    const base::Task<> started = assets.EnsureInitializationStarted();
    while (!assets.Initialized() && !started.IsDone()) application.Run(1);
    return Load<engine::Shader>("shaders/Interface");
}

// Throws within the constructor's initializer list, before a hook or `current` has been set, so a
// failure leaves no global state to undo.
engine::Shader& MustHave(engine::Shader* shader) {
    return shader ? *shader : throw base::IoError("The UI shader can't be loaded");
}

}  // namespace

toolkit::Documents::Reader DocumentsOfCatalog() {
    return [](const std::string& file) -> std::optional<std::string> {
        // Layouts have catalog keys without the extension: "menus/Shop.xml" is loaded as
        // "menus/Shop". Other files are loaded as bytes under their full name.
        if (file.ends_with(".xml")) {
            const auto loaded = Load<engine::LayoutDocument>(file.substr(0, file.size() - 4));
            const auto* document = loaded.Handle().Result();
            return document ? std::optional(document->Text) : std::nullopt;
        }
        const auto loaded = Load<engine::BytesAsset>(file);
        const auto* sheet = loaded.Handle().Result();
        return sheet ? std::optional(sheet->Bytes) : std::nullopt;
    };
}

toolkit::ImagePtr PictureOf(const engine::ImageAsset& asset) {
    // The first call moves the asset over to a bitmap and drops its pixels to save memory. Code
    // that needs the size afterwards must ask the bitmap, not `Pixels`.
    if (!asset.Picture) {
        asset.Picture = std::make_shared<toolkit::Bitmap>(asset.Pixels);
        asset.Pixels = {};
    }
    return asset.Picture;
}

UserInterface::UserInterface(engine::Application& application,
                             const std::vector<Elements>& elements,
                             toolkit::Documents::Reader documents)
    : _documents(std::move(documents)),
      _shader(LoadShader(application)),
      _screen(application, MustHave(_shader.Handle().Result())) {
    for (const Elements& add : elements) {
        if (add) add(_documents.Registry());
    }
    // The hook captures `this`, so the destructor has to clear it.
    engine::LayoutDocument::Make = [this](const engine::LayoutDocument& document) {
        return _documents.Instantiate(document.Name());
    };
    toolkit::SetImageLoader(LoadImage);
    current = this;
}

UserInterface::~UserInterface() {
    // Disable the documents first, so that components release what they hold while the panels still
    // exist.
    for (UIDocument* document : engine::World::Current().FindAll<UIDocument>()) {
        document->SceneNode().SetActive(false);
    }
    // The screen was given references to the panels, so they must leave it before `clear` destroys
    // them.
    for (const auto& [name, panel] : _panels) _screen.Remove(*panel);
    _panels.clear();
    // Without this check, `Instance` could be asked for a manager that nobody has used.
    if (AsyncImageCacheManager::IsInitialized()) AsyncImageCacheManager::Instance().Dispose();
    if (AsyncVisualTreeAssetCacheManager::IsInitialized()) {
        AsyncVisualTreeAssetCacheManager::Instance().Dispose();
    }
    toolkit::SetImageLoader({});
    engine::LayoutDocument::Make = {};
    current = nullptr;
}

UserInterface& UserInterface::Current() {
    return current ? *current
                   : throw base::InvalidOperationError("The user interface doesn't exist");
}

toolkit::Panel& UserInterface::PanelOf(const toolkit::PanelSettings& settings) {
    // Panels are found by name alone. If two documents use the same name with different settings,
    // those of the first call apply.
    std::unique_ptr<toolkit::Panel>& panel = _panels[settings.Name];
    if (!panel) {
        panel = std::make_unique<toolkit::Panel>(toolkit::Vector2(1, 1), settings);
        panel->Root().AddClass("game");
        for (const char* sheet : HouseSheets) {
            if (const auto rules = _documents.Sheet(sheet)) panel->Root().AddStyleSheet(rules);
        }
        _screen.Add(*panel);
    }
    return *panel;
}

}  // namespace ui
