#pragma once

#include <map>
#include <set>

#include "base/Observable.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"

namespace toolkit {
class Element;
}

namespace ui {

/// The style class of an entity's icon.
struct EntityIcon {
    std::string IconKey, IconStyle;
    FIELDS(EntityIcon, IconKey, IconStyle)
};

/// Knows during a fight whether the pointer is over an element that blocks touches from reaching
/// the fighters.
class UIManager final : public engine::Component {
public:
    /// The instance created last, or null if there is no fight.
    static UIManager* Instance();

    std::vector<EntityIcon> IconMap;
    engine::Ref<engine::NodeAsset> SelectedTileInWorld;
    OBJECT_FIELDS(UIManager, Component, IconMap, SelectedTileInWorld)

    void RegisterInputBlocker(toolkit::Element& element);
    void UnregisterInputBlocker(toolkit::Element& element);
    bool IsPointerOverUI() const { return !_activePointerElements.empty(); }
    /// Returns whether a finger at `position` is over such an element. In screen pixels, with y
    /// pointing up.
    bool IsOverUI(engine::Vector2 position) const;

    std::string GetIconStyle(const std::string& iconKey) const;
    void OnCommandMenuVisibility(bool visible) { _commandMenuVisible.OnNext(visible); }
    base::Observable<bool> CommandMenuVisible() const { return _commandMenuVisible; }
    void InitSelectedTile();

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::set<const toolkit::Element*> _activePointerElements;
    std::map<const toolkit::Element*, std::pair<base::Subscription, base::Subscription>> _blockers;
    base::BehaviorSubject<bool> _commandMenuVisible{false};
};

}  // namespace ui
