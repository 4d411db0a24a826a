#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "base/TestFolder.h"
#include "engine/Application.h"
#include "engine/assets/AssetSystem.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/screens/ScreenAssetLoader.h"

namespace ui {

class ScreenManager;

/// The interface without a display, for tests. It has the program's content, or `content` instead
/// of it, and the layout documents and style sheets that the test adds in `documents`, by file name
/// ("ShopScreen.xml"). A screen's document is found by the screen's id. Each frame takes 1/60 s.
class TestInterface {
public:
    using Outputs = engine::ApplicationSettings::Outputs;
    /// Registers the elements of the game's screens. Null in test programs that don't link them.
    static inline void (*Screens)(toolkit::ElementRegistry&) = nullptr;

    explicit TestInterface(std::map<std::string, std::string> documents = {},
                           Outputs output = Outputs::None,
                           const std::optional<engine::AssetSettings>& content = {},
                           engine::Vector2 pixels = {1280, 720});
    ~TestInterface();

    /// Adds a `ScreenManager` with the game's layers and no screens.
    ScreenManager& AddScreens();
    /// Lets time pass. It stops while layouts are being loaded, so that lists show their items
    /// after the same number of frames on a busy machine.
    void RunSeconds(float seconds);
    void RunUntil(const std::function<bool()>& condition);
    /// Runs frames until all images in the element have loaded.
    void LoadPictures(toolkit::Element& element);

    /// Sends one pointer event of a finger and runs a frame.
    void Touch(toolkit::Panel& panel, toolkit::PointerInput::Kind what, toolkit::Vector2 at,
               int finger = 1);
    /// Taps the center of the element.
    void Tap(const toolkit::Element& element);

    base::TestFolder Cache;
    engine::Application Application;
    engine::AssetSystem Assets;
    /// The number of layout documents that screens have loaded and not released.
    int LayoutsInUse = 0;
    UserInterface Interface;
};

}  // namespace ui
