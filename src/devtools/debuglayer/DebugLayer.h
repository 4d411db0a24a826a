#pragma once

#include <map>
#include <memory>
#include <string>

#include "devtools/debuglayer/DebugLayerPanel.h"
#include "devtools/panels/FightShield.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"

namespace devtools {

class DraggablePanel;
class FilterPanel;

/// The nine areas of the screen that can show lines of text. The elements have the same names.
enum class DebugLayerSections {
    TLeft,
    TCenter,
    TRight,
    MLeft,
    MCenter,
    MRight,
    BLeft,
    BCenter,
    BRight
};
ENUM_NAMES(DebugLayerSections, TLeft, TCenter, TRight, MLeft, MCenter, MRight, BLeft, BCenter,
           BRight)

/// An overlay with panels for developers, which can be dragged and toggled individually. It has a
/// toolkit panel of its own, because it changes in every frame. The preferences save what is
/// visible.
class DebugLayer final : public engine::SceneBehaviourWithSubscriptions {
public:
    /// Null if there is none.
    static DebugLayer* Instance();
    /// Creates a layer that persists across scene changes.
    static DebugLayer& Create();

    bool IsVisible() const { return _isShown; }
    void SetShow(bool show);
    void ToggleDebugLayer() { SetShow(!_isShown); }
    /// True if the panel with this name is visible.
    bool IsShowing(const std::string& panelName) const;

    /// Replaces an existing panel with the same name. `place` is the initial position, as a
    /// fraction of the screen's size.
    void AddPanel(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place) {
        Host(std::move(panel), place, false);
    }
    /// Adds a panel that is visible only during fights.
    void AddFightPanel(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place) {
        Host(std::move(panel), place, true);
    }
    /// Null if there is none.
    DebugLayerPanel* GetPanelIfExist(const std::string& name) const;
    bool RemovePanel(const std::string& name);

    /// Adds a line that always shows the latest text. `hasGround` gives it a background.
    void AddToSection(const base::Observable<std::string>& text, DebugLayerSections section,
                      bool hasGround = false);

    void OnCreate() override;
    void Update() override;

private:
    friend class FilterPanel;

    struct Hosted {
        std::shared_ptr<DebugLayerPanel> Panel;
        std::shared_ptr<DraggablePanel> Frame;
        bool IsForFights = false;
    };

    void Host(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place, bool isForFights);

    toolkit::Element* _content = nullptr;
    std::map<std::string, Hosted> _panels;
    std::shared_ptr<FilterPanel> _filter;
    bool _isShown = false;
    FightShield _shield;
};

}  // namespace devtools
