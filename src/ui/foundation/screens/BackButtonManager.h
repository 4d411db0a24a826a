#pragma once

#include <string>
#include <vector>

#include "base/SingletonWithObservable.h"

namespace toolkit {
class Element;
}

namespace ui {

class ScreenBase;
class ScreenManager;

/// Handles the device's back button: closes the top overlay, or else leaves the current screen.
/// Screens can override this with `OnBackOverride`, and the button doesn't leave anchored ones.
class BackButtonManager : public base::SingletonWithObservable<BackButtonManager> {
public:
    /// Returns true if the press was consumed by an overlay or a transition. Returns false if it
    /// went to the current screen, or if there is nothing to go back from.
    bool TryGoBack();
};

/// Finds the screens and elements that tutorials point at.
class FTEScreenManager {
public:
    explicit FTEScreenManager(const ScreenManager& screens);
    ~FTEScreenManager();
    FTEScreenManager(const FTEScreenManager&) = delete;
    /// Null until there is a screen manager.
    static FTEScreenManager* Instance();

    ScreenBase* GetActiveScreen() const;
    ScreenBase* GetScreenByName(const std::string& id) const;
    /// Searches the screen or element named `parent`, or everything if it is empty. The name
    /// "Header" means the header itself.
    toolkit::Element* GetElementByName(const std::string& name,
                                       const std::string& parent = {}) const;
    /// Finds elements by a path of names, separated by spaces.
    std::vector<toolkit::Element*> GetElementsByNameWithAncestry(const std::string& names) const;

private:
    const ScreenManager& _screens;
};

}  // namespace ui
