#pragma once

#include <set>

#include "base/SingletonWithObservable.h"
#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A status effect: its picture in the `AsyncImage` "status-badge__icon", and how much of its time
/// is left in "status-badge__progress", in the colour of its kind.
class StatusBadgeElement final : public VisualElementWithSubscriptions {
public:
    void Show(const fight::UIStatusEffect& effect);

protected:
    void Awake() override;

private:
    void ShowProgress();

    fight::UIStatusEffect _shown;
};

/// The status effects of a fighter, in his order. Its badges are used again and again.
class StatusBadgeGrid final : public VisualElementWithSubscriptions {
public:
    static constexpr size_t MaxStatusBadges = 20;
    void SetStatusEffects(const std::vector<fight::UIStatusEffect>& effects);

private:
    StatusBadgeElement& BadgeAt(size_t index);

    std::vector<StatusBadgeElement*> _badges;
};

/// Loads the pictures of a fight's status effects before they are needed.
class StatusBadgeManager final : public base::SingletonWithObservable<StatusBadgeManager> {
public:
    static constexpr const char* StatusBadgeCacheName = "StatusBadge";

    void AddStatus(const std::string& iconAddress) { _icons.insert(iconAddress); }
    /// The cache is there until `ReleaseStatusBadgesForGameplay`. May be called again for what was
    /// added meanwhile.
    void InitStatusBadgesForGameplay();
    void ReleaseStatusBadgesForGameplay();

private:
    std::set<std::string> _icons;
    bool _hasCache = false;
    base::DisposableCollection _preloaded;
};

}  // namespace ui
