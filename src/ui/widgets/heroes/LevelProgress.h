#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// The progress to the next level, and what could be gained. All XP values count from the start of
/// a level.
struct LevelProgress {
    int32_t Level = 0, XP = 0;
    int32_t NewXP = 0, NextLevelXP = 0;  ///< at the level that would be reached
    int32_t LevelsToGain = 0, XPToGain = 0;
    bool IsMax = false;  ///< whether that is the highest level, which needs no more XP

    /// Returns the progress to the next level, from 0 to 1.
    static float Share(int32_t xp, int32_t nextLevelXP);
};

/// A progress bar for experience. A possible gain is shown ahead in another color, and animated
/// through each level. Its parts are the labels "current-level-label", "gain-level-label",
/// "next-level-label", "xp-label-current", "xp-label-next" and "xp-label-added", the shapes
/// "progress-bar-background" and "next-level-bg", and the fills "progress-bar-current" and
/// "progress-bar-delta".
class LevelProgressBar : public TrovVisualElement {
public:
    void SetDataAnimated(const LevelProgress& progress);

private:
    void ShowTexts();

    LevelProgress _progress;
    Animation _animProgress{*this};
};

/// Shows a level and the level that could be reached: "current-level-label", and "next-level" with
/// "next-level-label" inside.
class LevelIndicator : public TrovVisualElement {
public:
    /// `prefix` is the text in front of each level.
    void SetDataAnimated(int32_t level, int32_t levelsToGain, const std::string& prefix);

private:
    Animation _animNext{*this};
};

}  // namespace ui
