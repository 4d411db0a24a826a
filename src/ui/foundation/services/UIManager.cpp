/*
 * Tracks which registered elements the pointer is over, and can also test a given screen position
 * against them. The handlers stored in `_blockers` keep `_activePointerElements` up to date for
 * IsPointerOverUI, while IsOverUI picks in the panels instead. Both containers hold plain
 * pointers, so an element must be unregistered before it is destroyed.
 */
#include "ui/foundation/services/UIManager.h"

#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "toolkit/core/Panel.h"

namespace ui {

namespace {
UIManager* instance = nullptr;
}

UIManager* UIManager::Instance() { return instance; }

void UIManager::OnCreate() { instance = this; }

void UIManager::OnDestroy() {
    _blockers.clear();
    _activePointerElements.clear();
    // A newer instance may have taken over already and must stay.
    if (instance == this) instance = nullptr;
}

void UIManager::RegisterInputBlocker(toolkit::Element& element) {
    // Events aimed at other elements, such as children, are ignored. Registering an element again
    // replaces its subscriptions.
    _blockers[&element] = {element.On<toolkit::PointerEnterEvent>([this, &element](auto& event) {
                               if (event.Target() == &element)
                                   _activePointerElements.insert(&element);
                           }),
                           element.On<toolkit::PointerLeaveEvent>([this, &element](auto& event) {
                               if (event.Target() == &element)
                                   _activePointerElements.erase(&element);
                           })};
}

void UIManager::UnregisterInputBlocker(toolkit::Element& element) {
    _blockers.erase(&element);
    // No leave event will be handled any more, so the element would otherwise count as hovered
    // forever.
    _activePointerElements.erase(&element);
}

bool UIManager::IsOverUI(engine::Vector2 position) const {
    const float height = static_cast<float>(engine::Device::Current().ScreenHeight);
    return std::any_of(_blockers.begin(), _blockers.end(), [&](const auto& blocker) {
        toolkit::Panel* const panel = blocker.first->GetPanel();
        // Flips y: at a height of 1080, 100 becomes 980. The hit may be a descendant, hence
        // Contains.
        const auto* const hit =
            panel ? panel->Pick(panel->ScreenToPanel({position.x, height - position.y})) : nullptr;
        return hit && blocker.first->Contains(*hit);
    });
}

std::string UIManager::GetIconStyle(const std::string& iconKey) const {
    for (const EntityIcon& icon : IconMap) {
        if (icon.IconKey == iconKey) return icon.IconStyle;
    }
    // The style for keys that aren't in the map.
    return "button-icon-sword";
}

void UIManager::InitSelectedTile() {
    if (!SelectedTileInWorld) return;
    engine::Node& tile = engine::Instantiate(SelectedTileInWorld->Tree());
    engine::Node* parent = SceneNode().Parent();
    if (!parent || !parent->Parent()) {
        return engine::Log::Error("Could not parent selectedTile in world!");
    }
    tile.SetParent(parent->Parent());
}

}  // namespace ui
