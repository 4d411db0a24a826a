/*
 * Shows a hero's level, rank and progress. The setters for level and rank store their value and
 * call the virtual `UpdateElement`, so a change made through the base class also refreshes the
 * additional labels of `HeroLevelWithDetails`. Progress takes its own path: it only repaints the
 * pie, whose draw handler reads `_progress` anew each time.
 */
#include "ui/widgets/heroes/HeroLevel.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/DrawContext.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

constexpr toolkit::Color Accent{121 / 255.f, 1, 1, 1};

}  // namespace

void HeroLevel::Bind() {
    TrovVisualElement::Bind();
    Element* const pie = Q("progress-bar");
    if (!pie) return;
    // Kept in `Subs`, because the handler captures `this`.
    Subs.Add(pie->OnDraw([this, pie](toolkit::DrawContext& context) {
        const toolkit::Rect bound = pie->LocalBound();
        const toolkit::Vector2 center = bound.Center();
        toolkit::Painter& painter = context.Painter;
        painter.FillColor = Accent;
        painter.BeginPath();
        // Starting at the center gives the slice its two straight edges; a full circle needs only
        // the arc. With a progress of 0.25 in an area of 40 x 30, the slice spans 90 degrees with
        // a radius of 15.
        if (_progress < 1) painter.MoveTo(center);
        painter.Arc(center, std::min(bound.width, bound.height) / 2, 0, _progress * 360);
        painter.ClosePath();
        painter.Fill();
    }));
}

void HeroLevel::SetCurrentLevel(int level) {
    _currentLevel = level;
    UpdateElement();
}

void HeroLevel::SetRank(int rank) {
    _rank = rank;
    UpdateElement();
}

// Stores both values first, so the texts are written just once.
void HeroLevel::SetData(int level, int rank) {
    _currentLevel = level;
    _rank = rank;
    UpdateElement();
}

void HeroLevel::SetProgress(float progress) {
    // Values outside the range are cut off, so 1.4 shows a full pie.
    _progress = std::clamp(progress, 0.f, 1.f);
    if (Element* const pie = Q("progress-bar")) pie->Repaint();
}

void HeroLevel::AnimateProgress(float to) {
    // The duration grows with the distance, at 2 s for the whole pie: from 0.25 to 0.75 takes 1 s.
    // Each step goes through `SetProgress`, so `_progress` follows along and a later animation
    // starts from what is shown.
    _animProgress.Begin()->Insert(
        0, MarbolenTween::FloatUpdate(_progress, to, std::abs(to - _progress) * 2,
                                      engine::Ease::InOutQuad, 0,
                                      [this](float progress) { SetProgress(progress); }));
}

void HeroLevel::UpdateElement() {
    WriteText(*this, "label", std::to_string(_currentLevel));
    WriteText(
        *this, "hero-level__rank-label",
        StringUtils::ToUpper(std::string(HeroStrings::RankText)) + " " + std::to_string(_rank));
}

void HeroLevel::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("current-level", &HeroLevel::SetCurrentLevel);
    attributes.Add("progress", &HeroLevel::SetProgress);
    attributes.Add("rank", &HeroLevel::SetRank);
}

void HeroLevelWithDetails::SetMaxLevel(int level) {
    _maxLevel = level;
    UpdateElement();
}

void HeroLevelWithDetails::UpdateElement() {
    HeroLevel::UpdateElement();
    WriteText(*this, "max-label", StringUtils::ToUpper(std::string(CommonStrings::Max)));
    WriteText(*this, "hero-level__progress-label",
              std::string(HeroStrings::LevelText) + " " + std::to_string(CurrentLevel()) + "/" +
                  std::to_string(_maxLevel));
    // Compares for equality, so the class goes away again when either the level or the maximum
    // changes to a different value.
    EnableClass("hero-level--max", CurrentLevel() == _maxLevel);
}

void HeroLevelWithDetails::DeclareAttributes(toolkit::Attributes& attributes) const {
    HeroLevel::DeclareAttributes(attributes);
    attributes.Add("max-level", &HeroLevelWithDetails::SetMaxLevel);
}

}  // namespace ui
