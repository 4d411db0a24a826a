/*
 * Keeps a document's root element at the screen position of a node in the world, while store
 * subscriptions determine its visibility, tint and text. OnEnable finds the root and subscribes,
 * LateUpdate moves the root, and OnDisable undoes the setup. A null `_root` means that there is
 * nothing to move.
 */
#include "screens/hud/EntityInWorld.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/tween/InWorld.h"

namespace ui {

void EntityInWorld::OnEnable() {
    const auto* const document = SceneNode().GetComponent<UIDocument>();
    _root = document ? document->Root() : nullptr;
    if (!_root) return engine::Log::Error("Root container not found on EntityInWorld!");
    _root->InlineStyle().SetInset({});  // as large as its content
    AbsoluteAt(*_root);
    const auto& store = GameUIManager::Instance().Store;
    // Both flags use one handler that reads the current state, since visibility depends on the two
    // together: with visibility false and debug view true, the element is shown and tinted.
    const auto show = [this] {
        const auto& state = GameUIManager::Instance().Store.State();
        SetVisible(_root.get(), state->InWorldUIVisibility || state->InWorldDebugView);
        _root->EnableClass("entity-inworld--debug", state->InWorldDebugView);
    };
    Subs.Add(store.Select(RootSelectors::SelectInWorldUIVisiblity).Subscribe(show));
    Subs.Add(store.Select(RootSelectors::SelectInWorldDebugView).Subscribe(show));
    if (auto* const label = _root->Q<toolkit::Label>("entity-inworld-label")) {
        Subs.Add(store.Select(RootSelectors::SelectInWorldTestText)
                     .Subscribe([label](const std::string& text) { label->SetText(text); }));
    }
}

void EntityInWorld::LateUpdate() {
    if (!_root) return;
    const engine::Node& anchor = UIHeadAnchor ? *UIHeadAnchor : SceneNode();
    InWorld::MoveAndScaleToWorldPosition(*_root, anchor.Position(), InWorld::UIPixelsToWorldSize,
                                         true);
}

void EntityInWorld::OnDisable() {
    // The callbacks hold `this` and a raw label pointer, so they have to end before the root is
    // released.
    ClearSubscriptions();
    _root = nullptr;
}

}  // namespace ui
