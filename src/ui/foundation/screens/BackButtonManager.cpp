/*
 * Handles the back button and looks up screens and elements by name. A press goes to the top
 * overlay if there is one, and otherwise to the top screen; an anchor can make either ignore it,
 * and an `OnBackOverride` replaces the usual closing or going back. The lookups read the screen
 * manager's current state on each call and return null or an empty list when nothing is found.
 */
#include "ui/foundation/screens/BackButtonManager.h"

#include "engine/device/Log.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

namespace {

constexpr const char* HeaderElement = "Header";
// Set by the constructor and reset by the destructor; it doesn't own the object.
FTEScreenManager* instance = nullptr;

bool StaysFor(const ScreenManager& screens, const std::string& id, const char* what) {
    // `Discard` drops the press, not the screen: the caller stops and leaves everything open.
    if (screens.CheckAnchor(id) != AnchorBackBehaviour::Discard) return false;
    engine::Log::Information(std::string("Back button ignored for ") + what + " " + id +
                             " due to anchor");
    return true;
}

}  // namespace

bool BackButtonManager::TryGoBack() {
    ScreenManager* screens = ScreenManager::Instance();
    if (!screens) return false;
    // As long as the stack has an overlay, the screen below is not touched, even if the overlay
    // ignores the press.
    if (const auto overlay = screens->TopOfOverlayStack()) {
        ScreenBase* const open = screens->OverlayOf(overlay->Data);
        if (!open) return true;  // it is already closing
        if (StaysFor(*screens, overlay->Id, "overlay")) return true;
        if (overlay->Data && overlay->Data->OnBackOverride) {
            overlay->Data->OnBackOverride();
        } else {
            open->Close();
        }
        return true;
    }
    const auto screen = screens->TopOfScreenStack();
    if (!screen) return false;
    if (StaysFor(*screens, screen->Id, "screen")) return true;
    // The next screen is already on its way in, and expects this one below it in the history.
    const bool isThere = screens->CurrentState() == ScreenStates::ShowingScreen;
    if (!isThere && screens->HasPendingScreens()) return true;
    if (screen->Data->OnBackOverride) {
        screen->Data->OnBackOverride();
    } else {
        screens->TryGoBack();
    }
    return false;
}

FTEScreenManager::FTEScreenManager(const ScreenManager& screens) : _screens(screens) {
    instance = this;
}

FTEScreenManager::~FTEScreenManager() { instance = nullptr; }

FTEScreenManager* FTEScreenManager::Instance() { return instance; }

ScreenBase* FTEScreenManager::GetActiveScreen() const { return _screens.CurrentScreen().get(); }

// The current screen takes precedence over an overlay with the same id.
ScreenBase* FTEScreenManager::GetScreenByName(const std::string& id) const {
    ScreenBase* current = GetActiveScreen();
    if (current && current->Id() == id) return current;
    for (const auto& overlay : _screens.OverlayScreens()) {
        if (overlay->Id() == id) return overlay.get();
    }
    return nullptr;
}

toolkit::Element* FTEScreenManager::GetElementByName(const std::string& name,
                                                     const std::string& parent) const {
    toolkit::Element* root = _screens.Root();
    if (!root) return nullptr;
    toolkit::Element* within = root;
    if (parent == HeaderElement) {
        within = _screens.Header();
    } else if (!parent.empty()) {
        // A parent is first taken for the id of an open screen or overlay, then for the name of
        // any element below the root.
        within = GetScreenByName(parent);
        // `Header` is special only as the parent, or as the name when no parent is given; with
        // another parent it is searched for like any other name.
        if (!within) within = root->Q(parent);
    } else if (name == HeaderElement) {
        return _screens.Header();
    }
    return within ? within->Q(name) : nullptr;
}

std::vector<toolkit::Element*> FTEScreenManager::GetElementsByNameWithAncestry(
    const std::string& names) const {
    if (!_screens.Root()) return {};
    return GetElementsByName(*_screens.Root(), names);
}

}  // namespace ui
