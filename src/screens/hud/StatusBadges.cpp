/*
 * Shows a fighter's status effects as badges and keeps their icons loaded during a fight. The grid
 * hands the effects that aren't destroyed to its badges by position, and a badge stores the effect
 * it was given, from which it takes its icon, style classes and remaining time. The manager works
 * apart from the grid: it gathers icon addresses in a set and preloads them into a named cache,
 * which lives from the init call to the release call.
 */
#include "screens/hud/StatusBadges.h"

#include <cmath>

#include "screens/hud/HudLook.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using fight::StatusBadgeType;

void StatusBadgeElement::Awake() {
    AddClass("animate-in");
    ShowProgress();
}

void StatusBadgeElement::Show(const fight::UIStatusEffect& effect) {
    _shown = effect;
    auto* const icon = Q<AsyncImage>("status-badge__icon");
    if (icon && icon->ImageKey() != effect.Icon) icon->SetImageKey(effect.Icon);
    EnableClass("status-badge--buff", effect.BadgeType == StatusBadgeType::BUFF);
    EnableClass("status-badge--debuff", effect.BadgeType == StatusBadgeType::DEBUFF);
    EnableClass("status-badge--stacked", effect.StackCount > 1);
    ShowProgress();
}

void StatusBadgeElement::ShowProgress() {
    Element* const progress = Q("status-badge__progress");
    if (!progress) return;
    const char* const property =
        _shown.BadgeType == StatusBadgeType::BUFF     ? "--status-buff-color-prop"
        : _shown.BadgeType == StatusBadgeType::DEBUFF ? "--status-debuff-color-prop"
                                                      : "--status-neutral-color-prop";
    const auto color = CustomStyle<toolkit::Color>(property);
    // If the style sheet doesn't define the property, the fill is transparent.
    HudLook::SetColor(*progress, "_FillColor", color.value_or(toolkit::Color::Clear));
    // Update the picture only in visible steps.
    const float left = std::clamp(_shown.NormalizedTimeRemaining, 0.f, 1.f);
    // Rounding up to 1/32 keeps a sliver visible until the time is really over: 0.01 gives 1/32,
    // 0.51 gives 17/32, and only 0 gives an empty bar.
    HudLook::SetFloat(*progress, "_Progress", std::ceil(left * 32) / 32);
}

StatusBadgeElement& StatusBadgeGrid::BadgeAt(size_t index) {
    if (index < _badges.size()) return *_badges[index];
    // The caller counts up from 0, so a missing index is always the next one, and the new badge
    // lands exactly there.
    auto& badge = AddInstance<StatusBadgeElement>(*this);
    badge.Parent()->SetPicking(toolkit::Picking::Ignore);
    return *_badges.emplace_back(&badge);
}

void StatusBadgeGrid::SetStatusEffects(const std::vector<fight::UIStatusEffect>& effects) {
    size_t count = 0;
    for (const fight::UIStatusEffect& effect : effects) {
        // Skipped effects don't advance `count`, so the badges have no gaps. Of 22 live effects
        // the last two are left out.
        if (effect.IsDestroyed || count == MaxStatusBadges) continue;
        StatusBadgeElement& badge = BadgeAt(count++);
        badge.Show(effect);
        SetVisible(badge.Parent(), true);
    }
    // Badges left over from a longer list are hidden but kept for later: going from five effects
    // to three hides those at 3 and 4.
    for (; count < _badges.size(); ++count) SetVisible(_badges[count]->Parent(), false);
}

void StatusBadgeManager::InitStatusBadgesForGameplay() {
    auto& caches = AsyncImageCacheManager::Get();
    // `std::exchange` returns the old flag, so a repeated call reuses the cache and only preloads
    // again.
    if (!std::exchange(_hasCache, true)) caches.SetupCache(StatusBadgeCacheName, 100);
    _preloaded.Clear();  // the cache keeps them while it has room
    for (const std::string& icon : _icons) {
        _preloaded.Add(caches.GetCache(StatusBadgeCacheName).PreloadImage(icon));
    }
}

void StatusBadgeManager::ReleaseStatusBadgesForGameplay() {
    // Without a cache there is nothing to release. `_icons` is kept, so the next init loads the
    // same icons again.
    if (!std::exchange(_hasCache, false)) return;
    _preloaded.Clear();
    AsyncImageCacheManager::Get().ReleaseCache(StatusBadgeCacheName);
}

}  // namespace ui
