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

/// The nine parts of the screen in which lines of text can stand. Their elements have these names.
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

/// Lies over the game with panels for developers, which can be dragged and switched off one by one.
/// It has a panel of the toolkit to itself, since it changes with every frame. What is shown is the
/// same after a restart.
class DebugLayer final : public engine::SceneBehaviourWithSubscriptions {
public:
    /// Null where there is none.
    static DebugLayer* Instance();
    /// Makes one that outlives all scenes.
    static DebugLayer& Create();

    bool IsVisible() const { return _isShown; }
    void SetShow(bool show);
    void ToggleDebugLayer() { SetShow(!_isShown); }
    /// Whether the panel of that name can be seen.
    bool IsShowing(const std::string& panelName) const;

    /// In the place of an earlier one of that name. Where it stands at first is given as a share of
    /// the screen's width and height.
    void AddPanel(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place) {
        Host(std::move(panel), place, false);
    }
    /// One that is only there while a fight goes on.
    void AddFightPanel(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place) {
        Host(std::move(panel), place, true);
    }
    /// Null where there is none.
    DebugLayerPanel* GetPanelIfExist(const std::string& name) const;
    bool RemovePanel(const std::string& name);

    /// Adds a line that follows the text.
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
