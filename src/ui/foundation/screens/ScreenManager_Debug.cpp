/*
 * Builds and fills an on-screen panel that lists the manager's history, queue, overlays and state,
 * and switches the visibility of that panel and of the whole screen root. RefreshDebugText
 * collects the text when something changes, and Update copies it to the label. With NDEBUG
 * defined, the building, refreshing and updating methods have empty bodies, so the rest of the
 * manager can call them without a check.
 */
#include "toolkit/controls/Button.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

// Without an argument the view is toggled. The flag is set before the refresh, because
// RefreshDebugText returns early while the view is off.
void ScreenManager::ToggleDebugView(std::optional<bool> show) {
    _showDebugStack = show.value_or(!_showDebugStack);
    SetVisible(_debugContainer.get(), _showDebugStack);
    RefreshDebugText();
}

void ScreenManager::ToggleScreenRoot(std::optional<bool> show) {
    _showScreenRoot = show.value_or(!_showScreenRoot);
    SetVisible(_root.get(), _showScreenRoot);
}

#ifdef NDEBUG

void ScreenManager::BuildDebugView() {}
void ScreenManager::RefreshDebugText() {}
void ScreenManager::Update() {}

#else

namespace {

// Adds the new element to its parent, so a caller may drop the returned pointer and find the
// element again by name through Q.
template <class T>
std::shared_ptr<T> Make(toolkit::Element& parent, std::string_view name,
                        std::string_view className) {
    auto element = std::make_shared<T>();
    element->SetName(name);
    element->AddClass(className);
    parent.Add(element);
    return element;
}

}  // namespace

// The names given here are lookup keys: RefreshDebugText and Update search for screen-close,
// log-label and debug-text, so a rename must be made in both places.
void ScreenManager::BuildDebugView() {
    _debugContainer =
        Make<toolkit::Element>(*_document->Root(), "ScreenManagerDebug", "debug-container");
    // The panel and its text ignore the pointer so that they do not block the screen below; the
    // buttons keep their default.
    _debugContainer->SetPicking(toolkit::Picking::Ignore);
    Hide(_debugContainer.get());
    toolkit::Element& container = *_debugContainer;
    Make<toolkit::Label>(container, "debug-text", "debug-text")
        ->SetPicking(toolkit::Picking::Ignore);

    const auto buttons = Make<toolkit::Element>(container, "debug-buttons", "debug-buttons");
    const auto close = Make<toolkit::Button>(*buttons, "screen-close", "debug-button");
    close->SetText("Close Current");
    close
        ->OnClicked([this] {
            if (_currentScreen) CloseScreen(*_currentScreen, false);
        })
        .Keep();
    const auto hide = Make<toolkit::Button>(*buttons, "menu-close", "debug-button");
    hide->SetText("x");
    hide->OnClicked([this] { ToggleDebugView(false); }).Keep();

    const auto foldout = Make<toolkit::Foldout>(container, "debug-log-foldout", "debug-log");
    foldout->SetText("Log");
    // Starts folded, which spares RefreshDebugText from copying the log until someone opens it.
    foldout->SetValueWithoutNotify(false);
    const auto scroll = Make<toolkit::ScrollView>(*foldout, "", "debug-log__view");
    Make<toolkit::Label>(*scroll, "log-label", "debug-text");
}

// Lists the stack from the top down, so A with B above it reads B, A, while the queue and the
// overlays keep their stored order.
void ScreenManager::RefreshDebugText() {
    if (!_debugContainer || !_showDebugStack) return;
    SetVisible(_debugContainer->Q("screen-close"), _currentScreen != nullptr);
    if (_debugContainer->Q<toolkit::Foldout>()->Value()) {
        _debugContainer->Q<toolkit::Label>("log-label")->SetText(Log());
    }
    _debugText.clear();
    // With nothing to list, the text stays empty rather than showing bare headings.
    if (_stack.empty() && _pending.empty() && _overlays.empty()) return;
    const auto add = [this](const std::string& line) { _debugText += line + "\n"; };
    add("<b>Stack:</b>");
    for (auto entry = _stack.rbegin(); entry != _stack.rend(); ++entry) add(entry->Id);
    add("\n<b>Queued:</b>");
    for (const ScreenStackEntry& entry : _pending) add(entry.Id);
    add("\n<b>Overlays:</b>");
    for (const ScreenPtr& overlay : _overlays) add(overlay->Id());
    if (_currentScreen) add("\n<b>Current: </b>\n" + _currentScreen->Id());
    if (_transitionScreen) add("\n<b>Transition: </b>\n" + _transitionScreen->Id);
    add("\n<b>State: </b>\n" + base::TextOf(_currentState));
}

void ScreenManager::Update() {
    if (!_debugContainer || !_showDebugStack) return;
    // The flag can be set while the container is still hidden, as BuildDebugView leaves it; this
    // call then shows and fills it.
    if (_debugContainer->InlineStyle().Display() != toolkit::Display::Flex) {
        Show(_debugContainer.get());
        RefreshDebugText();
    }
    _debugContainer->Q<toolkit::Label>("debug-text")->SetText(_debugText);
}

#endif

}  // namespace ui
