/*
 * Connects the store to the HUD's sections. OnStart claims the single instance, collects the
 * sections of the documents below the node and subscribes to visibility and match state, which are
 * then forwarded to each section. Dispose undoes this, but only the Hud that holds the instance
 * resets the global state. TrovHudSection works on a finer level: it shows and hides single
 * elements by the names that the store lists.
 */
#include "screens/hud/Hud.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {
namespace {

Hud* instance = nullptr;

bool IsAmong(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

Hud* Hud::Instance() { return instance; }

void Hud::SetVisibility(bool visible) {
    GameUIManager::Instance().Store.Dispatch(SetHudVisibility(visible));
}

void Hud::OnStart() {
    // A surplus Hud leaves before it has changed anything. The check in Dispose then keeps it from
    // clearing the first one's instance and tween setting.
    if (instance) return engine::Destroy(*this);
    instance = this;
    engine::World::Current().Tweens.IgnoreTimeScale = true;
    for (const UIDocument* document : SceneNode().GetComponentsInChildren<UIDocument>()) {
        if (!document->Root()) continue;
        if (!_root) _root = document->Root();
        for (HudSection* section : document->Root()->All<HudSection>()) {
            // Shared ownership keeps the sections alive until Dispose, even if their documents
            // drop them earlier.
            _sections.push_back(std::static_pointer_cast<HudSection>(section->shared_from_this()));
        }
    }
    const auto& store = GameUIManager::Instance().Store;
    Subs.Add(store.Select(RootSelectors::SelectHudVisiblity).Subscribe([this](bool visible) {
        for (const auto& section : _sections) {
            visible ? section->Show(false) : section->Hide(true);
        }
    }));
    Subs.Add(
        store.Select(RootSelectors::SelectGameState).Subscribe([this](const std::string& state) {
            if (!state.empty()) UpdateState(state);
        }));
}

void Hud::UpdateState(const std::string& state) {
    if (_pendingTransitions > 0) {
        for (const auto& section : _sections) section->StopTransition();
    }
    // Set before the loop because a section may call back from within GoToState. With 3 sections
    // the callbacks count down to 2, 1 and 0; a fourth would reach -1 and be logged.
    _pendingTransitions = static_cast<int>(_sections.size());
    for (const auto& section : _sections) {
        section->GoToState(state, [this](toolkit::Element&) {
            if (--_pendingTransitions >= 0) return;
            engine::Log::Error(
                "Warning: more Hud transitions have ended than were previously started. Something "
                "is wrong.");
        });
    }
}

std::vector<toolkit::Element*> Hud::GetElementsByNameWithAncestry(const std::string& names) const {
    return _root ? GetElementsByName(*_root, names) : std::vector<toolkit::Element*>();
}

void Hud::Dispose() {
    // Goes first because the subscriptions' callbacks use the sections that are cleared next.
    SceneBehaviourWithSubscriptions::Dispose();
    _sections.clear();
    _root = nullptr;
    if (instance != this) return;
    instance = nullptr;
    engine::World::Current().Tweens.IgnoreTimeScale = false;
}

void TrovHudSection::SubscribeToHudVisibility() {
    const auto& store = GameUIManager::Instance().Store;
    Subs.Add(
        store.Select(RootSelectors::SelectHiddenHudElements).Subscribe([this](const auto& names) {
            HideOnly(names);
        }));
    Subs.Add(
        store.Select(RootSelectors::SelectVisibleHudElements).Subscribe([this](const auto& names) {
            if (!names.empty()) ToggleAllElementsExcept(true, names);
        }));
}

// Takes the complete new list and compares it with the last one. If a and b were hidden and the
// list is now b and c, a is shown again, and b and c are hidden.
void TrovHudSection::HideOnly(const std::vector<std::string>& names) {
    for (const std::string& name : _hidden) {
        if (!IsAmong(names, name)) ToggleHudElement(true, name);
    }
    for (const std::string& name : names) ToggleHudElement(false, name);
    _hidden = names;
}

void TrovHudSection::ToggleAllElementsExcept(bool, const std::vector<std::string>& names) {
    std::vector<std::string> others;
    for (const toolkit::Element* element : All({}, "tutorial-disable")) {
        if (!IsAmong(names, element->Name())) others.push_back(element->Name());
    }
    // Goes through the store instead of hiding the elements here, so the store's lists stay the
    // one source of what is hidden.
    GameUIManager::Instance().Store.Dispatch(SetHudElementVisibility(false, others));
}

}  // namespace ui
