/*
 * Animates experience bars and level labels when a possible gain changes. The bar keeps the
 * progress it was last given, writes the new texts at once, and then compares old and new to
 * choose its movement: through a full bar when levels are added, backwards when they are taken
 * away, or straight to the new share. The indicator only shows two levels and makes the second one
 * pop.
 */
#include "ui/widgets/heroes/LevelProgress.h"

#include "base/CompositeFormat.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

using base::CompositeFormat;
using engine::Ease;

namespace {

constexpr toolkit::Color White{1, 1, 1, 1}, Green{167 / 255.f, 237 / 255.f, 124 / 255.f, 1},
    Night{5 / 255.f, 22 / 255.f, 46 / 255.f, 1};

// Turns a share from 0 to 1 into a width in percent, so 0.75 becomes 75. With 0 seconds the fill
// jumps, which is how the bar is reset between levels.
MarbolenTween::Tween Fill(toolkit::Element& fill, float share, float seconds = 0.25f,
                          Ease ease = Ease::InOutCirc) {
    return MarbolenTween::Width(fill, share * 100, seconds, ease, 0, {}, true);
}

/// Makes the element pop up to its size and shake.
void Pop(engine::Sequence& sequence, float at, toolkit::Element& element, float seconds) {
    sequence.Insert(at, MarbolenTween::ScaleFromTo(element, seconds, 1.65f, 1, Ease::OutBack));
    sequence.Insert(at, MarbolenTween::Shake(element, {}, seconds, {2, 2, 0}));
}

}  // namespace

float LevelProgress::Share(int32_t xp, int32_t nextLevelXP) {
    // Without a requirement the bar is full; this also avoids dividing by zero. Otherwise 150 of
    // 200 gives 0.75, and 250 of 200 is limited to 1.
    if (nextLevelXP < 1) return 1;
    return std::clamp(static_cast<float>(xp) / static_cast<float>(nextLevelXP), 0.f, 1.f);
}

void LevelProgressBar::SetDataAnimated(const LevelProgress& progress) {
    // The old progress is needed below to tell the direction. The new one must be stored before
    // ShowTexts, which reads it.
    const LevelProgress before = std::exchange(_progress, progress);
    ShowTexts();
    auto* const edge = Q<TrovShape>("progress-bar-background");
    Element *const current = Q("progress-bar-current"), *const next = Q("progress-bar-delta");
    if (!edge || !current || !next) return;
    const int32_t gain = progress.LevelsToGain;
    const float share = LevelProgress::Share(progress.XP, progress.NextLevelXP);
    const float newShare =
        progress.IsMax ? 1 : LevelProgress::Share(progress.NewXP, progress.NextLevelXP);

    // Finishes a running animation first, so that the new one starts from final widths and not
    // from halfway.
    _animProgress.End(true);
    const auto sequence = _animProgress.Begin();
    float at = 0;
    // If the gain goes from 0 to 1, the bar fills, is emptied at 0.3 seconds and grows to the new
    // share from 0.35. A jump of several levels also takes only one such pass.
    if (gain > before.LevelsToGain) {  // fill the bar, then start the next level
        sequence->Insert(at, Fill(*next, 1, 0.25f, Ease::InOutQuad));
        at += 0.3f;
        sequence->InsertCallback(at, [edge] { edge->SetFillColor(Green); });
        sequence->Insert(at, Fill(*next, 0, 0));
        sequence->Insert(at, Fill(*current, 0, 0));
        at += 0.05f;
    } else if (gain < before.LevelsToGain - (before.IsMax ? 1 : 0)) {  // the same in reverse
        // Runs empty and then jumps to full, to shrink from there. Coming from the highest level,
        // one level less skips this: the bar is already full, so from a gain of 3 to 2 it just
        // shrinks, while 3 to 1 passes through here.
        sequence->Insert(at, Fill(*next, 0));
        at += 0.3f;
        sequence->Insert(at, Fill(*next, 1, 0));
        at += 0.05f;
    }
    sequence->Insert(at, Fill(*next, newShare));
    // Only without a gained level does the current XP belong to the level that the bar shows.
    // Otherwise its fill stays empty and the edge stays green.
    if (gain < 1) {
        sequence->Insert(at, Fill(*current, share, before.XP == progress.XP ? 0 : 0.25f));
        sequence->InsertCallback(at, [edge] { edge->SetFillColor(White); });
    }
    Element* const gained = Q("gain-level-label");
    if (gained && gain > before.LevelsToGain) Pop(*sequence, at, *gained, 0.25f);
}

void LevelProgressBar::ShowTexts() {
    const auto& now = _progress;
    const bool isHigher = !now.IsMax && (now.XPToGain > 0 || now.LevelsToGain > 0);
    if (Element* const xp = Q("xp-label-current")) {
        xp->EnableClass("green-text", isHigher);
        xp->EnableClass("white-text", !isHigher);
    }
    EnableClass("max-level", now.IsMax);
    if (auto* const next = Q<TrovShape>("next-level-bg")) {
        next->SetFillColor(now.IsMax ? Green : Night);
    }
    WriteText(*this, "current-level-label", std::to_string(now.Level));
    ShowText(*this, "gain-level-label",
             now.LevelsToGain > 0 ? CompositeFormat(" +{0}", now.LevelsToGain) : "");
    // The level after the one that would be reached: level 5 with 2 to gain shows 8.
    WriteText(*this, "next-level-label",
              now.IsMax ? std::string(CommonStrings::Max)
                        : std::to_string(now.Level + now.LevelsToGain + 1));
    WriteText(*this, "xp-label-current", now.IsMax ? "" : StringUtils::FormatNumber(now.NewXP));
    WriteText(*this, "xp-label-next",
              now.IsMax ? ""
                        : CompositeFormat("/{0} {1}", StringUtils::FormatNumber(now.NextLevelXP),
                                          CommonStrings::XP));
    WriteText(*this, "xp-label-added",
              now.XPToGain > 0
                  ? CompositeFormat(" +{0} {1}", StringUtils::FormatNumber(now.XPToGain),
                                    CommonStrings::XP)
                  : "");
}

void LevelIndicator::SetDataAnimated(int32_t level, int32_t levelsToGain,
                                     const std::string& prefix) {
    WriteText(*this, "current-level-label", CompositeFormat("{0} {1}", prefix, level));
    WriteText(*this, "next-level-label", CompositeFormat("{0} {1}", prefix, level + levelsToGain));
    EnableClass("level-change--none", levelsToGain < 1);
    Element *const next = Q("next-level"), *const label = Q("next-level-label");
    // The texts and the class are already up to date here; only a real gain is animated.
    if (!next || !label || levelsToGain < 1) return;
    _animNext.End(true);
    const auto sequence = _animNext.Begin();
    Pop(*sequence, 0.25f, *next, 0.25f);
    Pop(*sequence, 0.25f, *label, 0.35f);
}

}  // namespace ui
