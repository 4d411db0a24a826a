#pragma once

#include "base/DisposableCollection.h"
#include "devtools/panels/FightShield.h"
#include "devtools/panels/IDebugMenuPanel.h"
#include "engine/core/Component.h"

namespace devtools {

/// The developers' menu over the running game. It lies in the `UIDocument` of its node, whose
/// element "container" is all of it, with the scroll view "panels-with-scroll".
class DebugMenuRoot final : public engine::Component, public IDebugMenuPanel {
public:
    /// Null where there is none.
    static DebugMenuRoot* Instance();
    /// Makes one that outlives all scenes.
    static DebugMenuRoot& Create();

    bool Show() const { return _isShown; }
    void SetShow(bool show);
    void ToggleDebugMenu() { SetShow(!_isShown); }

    void OnEnable() override;
    void Update() override { _shield.Hold(*_rootContainer); }

protected:
    toolkit::Element& Container() override;

private:
    toolkit::Element* _rootContainer = nullptr;
    toolkit::Element* _panelsContainer = nullptr;
    bool _isShown = false;
    FightShield _shield;
};

/// Toggles the menu when a fourth finger touches the screen.
class DebugMenuActivator final : public engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    base::DisposableCollection _subscriptions;
};

}  // namespace devtools
