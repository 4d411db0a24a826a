#pragma once

#include <map>
#include <memory>

#include "base/DisposableCollection.h"
#include "engine/Application.h"
#include "toolkit/core/PanelStack.h"

namespace toolkit {

/// Shows panels on an application's screen, on top of what its cameras render. Passes the player's
/// input to the panels and runs the two halves of their frames in the application's frame loop:
/// input and due items after the events, the rest at "Interface". The application's renderer draws
/// the panels last. Only the changed parts of a panel's picture are sent to the graphics device.
class PanelScreen {
public:
    /// `shader` must be shaders/Interface.
    PanelScreen(engine::Application& application, engine::Shader& shader);
    ~PanelScreen();

    /// Doesn't take ownership of the panel.
    void Add(Panel& panel);
    void Remove(Panel& panel);
    const PanelStack& Panels() const { return _stack; }

private:
    struct Shown {
        std::unique_ptr<engine::Texture> Texture;
        std::unique_ptr<engine::Material> Material;
        std::vector<bool> Filled;  // the picture's tiles that aren't fully transparent
        engine::Mesh Tiles;
    };

    void Hear(const engine::Input::Event& event);
    void Resize();
    void Upload(Panel& panel);
    static void Cover(Shown& shown, const Picture& picture, const std::vector<Rect>& changed);
    void Draw(engine::CommandList& commands);

    engine::Application& _application;
    engine::Shader& _shader;
    PanelStack _stack;
    std::map<Panel*, Shown> _shown;
    base::DisposableCollection _subs;
};

}  // namespace toolkit
