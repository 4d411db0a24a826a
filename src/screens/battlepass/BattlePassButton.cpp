/*
 * Keeps a button in step with the current battle pass. Bind subscribes to the pass, and ShowPass
 * stores each one it receives and rewrites classes, level, labels and progress bar from it. The
 * stored pass also decides whether the button looks enabled, shows its badge and reacts to clicks,
 * so those methods depend on ShowPass having run.
 */
#include "screens/battlepass/BattlePassButton.h"

#include "screens/battlepass/BattlePassWidgets.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"

namespace ui {

void BattlePassButton::Bind() {
    StandardButton::Bind();
    WriteText(*this, "bp-button__title", BattlePassStrings::BattlePassText);
    WriteText(*this, "bp-button__locked-message", BattlePassStrings::ComingSoonText);
    AddSubscription(BattlePassTrack::Follow().Subscribe(
        [this](const pursuits::BattlepassPtr& pass) { ShowPass(pass); }));
}

void BattlePassButton::ShowPass(const pursuits::BattlepassPtr& pass) {
    _pass = pass;
    // The enabled state depends on the pass just stored, so it is applied again here. Before a
    // data source is set there is nothing to apply.
    if (const auto* const data = DataSourceOfType()) ApplyEnabledState(*data);
    EnableClass("bp-button--locked", !pass);
    EnableClass("bp-button--premium", pass && pass->PremiumUnlocked());
    EnableClass("bp-button--no-season-tag", !pass || pass->Name().empty());
    ShowBadge();
    auto* const level = Q<BattlePassLevel>();
    // Without a pass the level shown is 1.
    if (level) level->SetCurrentLevel(pass ? pass->Progress().Level : 1);
    if (level) level->SetIsPremium(pass && pass->PremiumUnlocked());
    if (!pass) return;
    const bool isMaxLevel = BattlePassTrack::IsMaxLevel(*pass);
    const auto [present, xp] = pass->Progress();
    // With 40 XP in a level of 100 the label reads "40/100" and the bar is scaled to the level's
    // share. At the highest level the text is MaxText and the bar is full.
    const std::string progress =
        isMaxLevel ? std::string(BattlePassStrings::MaxText)
                   : std::to_string(xp) + "/" + std::to_string(pass->LevelXPTotal());
    WriteText(*this, "bp-button__season-label", pass->Name());
    WriteText(*this, "bp-button__progress-label", progress);
    WriteText(*this, "bp-button__progress-label-shadow", progress);
    if (Element* const fill = Q("bp-button__progress-bar-fill")) {
        fill->SetTransformScale(
            {isMaxLevel ? 1 : BattlePassTrack::ProgressBehind(*pass, present), 1, 1});
    }
}

void BattlePassButton::ShowBadge() {
    auto* const badge = Q<NotificationBadge>();
    const auto* const data = DataSourceOfType();
    if (!badge) return;
    const size_t waiting = _pass ? _pass->UnclaimedLevels().Levels().size() : 0;
    if (waiting > 0) badge->SetCount(static_cast<int>(waiting));
    // The badge needs both unclaimed levels and enabled data, which is why changes of either lead
    // here.
    badge->SetVisible(waiting > 0 && data && data->IsEnabled());
}

void BattlePassButton::ApplyEnabledState(const BaseButtonData& data) {
    EnableClass("button--disabled", !_pass || !data.CanBePressed());
    ShowBadge();
}

void BattlePassButton::OnClick(BaseButtonData& data) {
    if (_pass) StandardButton::OnClick(data);
}

}  // namespace ui
