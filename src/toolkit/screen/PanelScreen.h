#pragma once

#include <map>
#include <memory>

#include "base/DisposableCollection.h"
#include "engine/Application.h"
#include "toolkit/core/PanelStack.h"

namespace toolkit {

/// Shows panels on the screen of an application, over what its cameras see. It hands them the
/// player's input, and runs the two halves of their frames in its frame loop: input and due items
/// after the events, the rest at "Interface"; the application's renderer draws them last. Only what
/// changed in a panel's picture goes to the graphics device.
class PanelScreen {
public:
    /// `shader` is shaders/Interface.
    PanelScreen(engine::Application& application, engine::Shader& shader);
    ~PanelScreen();

    /// The panels belong to others.
    void Add(Panel& panel);
    void Remove(Panel& panel);
    const PanelStack& Panels() const { return _stack; }

private:
    struct Shown {
        std::unique_ptr<engine::Texture> Texture;
        std::unique_ptr<engine::Material> Material;
        std::vector<bool> Filled;  // the picture's tiles in which anything is to be seen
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
