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

/// Does what the device's back button means: closes the top overlay, or leaves the current screen.
/// Screens can overrule it, and anchored ones stay.
class BackButtonManager : public base::SingletonWithObservable<BackButtonManager> {
public:
    /// False when the press went to a screen, or found nothing to go back from.
    bool TryGoBack();
};

/// How tutorials find what they point at.
class FTEScreenManager {
public:
    explicit FTEScreenManager(const ScreenManager& screens);
    ~FTEScreenManager();
    FTEScreenManager(const FTEScreenManager&) = delete;
    /// None before there is a screen manager.
    static FTEScreenManager* Instance();

    ScreenBase* GetActiveScreen() const;
    ScreenBase* GetScreenByName(const std::string& id) const;
    /// Below the screen or element `parent`; "Header" means the header itself.
    toolkit::Element* GetElementByName(const std::string& name,
                                       const std::string& parent = {}) const;
    /// Along a path of names with blanks between them.
    std::vector<toolkit::Element*> GetElementsByNameWithAncestry(const std::string& names) const;

private:
    const ScreenManager& _screens;
};

}  // namespace ui
