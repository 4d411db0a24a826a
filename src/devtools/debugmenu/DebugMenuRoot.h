#pragma once

#include "base/DisposableCollection.h"
#include "devtools/panels/FightShield.h"
#include "devtools/panels/IDebugMenuPanel.h"
#include "engine/core/Component.h"

namespace devtools {

/// The developers' menu over the running game. The `UIDocument` of its node contains the root
/// element "container" and, in it, the scroll view "panels-with-scroll".
class DebugMenuRoot final : public engine::Component, public IDebugMenuPanel {
public:
    /// Null if there is none.
    static DebugMenuRoot* Instance();
    /// Creates a menu that persists across scene changes.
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
