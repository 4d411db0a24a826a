#pragma once

#include <set>

#include "base/SingletonWithObservable.h"
#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A status effect, with its icon in the `AsyncImage` "status-badge__icon" and the remaining time
/// in "status-badge__progress", in the color of its type.
class StatusBadgeElement final : public VisualElementWithSubscriptions {
public:
    void Show(const fight::UIStatusEffect& effect);

protected:
    void Awake() override;

private:
    void ShowProgress();

    fight::UIStatusEffect _shown;
};

/// The status effects of a fighter, in the given order. The badges are reused.
class StatusBadgeGrid final : public VisualElementWithSubscriptions {
public:
    static constexpr size_t MaxStatusBadges = 20;
    void SetStatusEffects(const std::vector<fight::UIStatusEffect>& effects);

private:
    StatusBadgeElement& BadgeAt(size_t index);

    std::vector<StatusBadgeElement*> _badges;
};

/// Preloads the icons of a fight's status effects.
class StatusBadgeManager final : public base::SingletonWithObservable<StatusBadgeManager> {
public:
    static constexpr const char* StatusBadgeCacheName = "StatusBadge";

    void AddStatus(const std::string& iconAddress) { _icons.insert(iconAddress); }
    /// Creates the cache, which exists until `ReleaseStatusBadgesForGameplay`, and loads the icons.
    /// Call it again to load icons that were added later.
    void InitStatusBadgesForGameplay();
    void ReleaseStatusBadgesForGameplay();

private:
    std::set<std::string> _icons;
    bool _hasCache = false;
    base::DisposableCollection _preloaded;
};

}  // namespace ui
