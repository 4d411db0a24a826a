#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// How near something is to its next level, and what it would gain. All XP count from the beginning
/// of a level.
struct LevelProgress {
    int32_t Level = 0, XP = 0;
    int32_t NewXP = 0, NextLevelXP = 0;  ///< at the level that it would reach
    int32_t LevelsToGain = 0, XPToGain = 0;
    bool IsMax = false;  ///< whether that is the last one, which needs no more XP

    /// How much of the way to the next level is done, from 0 to 1.
    static float Share(int32_t xp, int32_t nextLevelXP);
};

/// Experience as a bar. What would be gained runs ahead in another colour, through each level: the
/// labels "current-level-label", "gain-level-label" and "next-level-label", "xp-label-current",
/// "xp-label-next" and "xp-label-added"; the shapes "progress-bar-background" and "next-level-bg";
/// and the fills "progress-bar-current" and "progress-bar-delta".
class LevelProgressBar : public TrovVisualElement {
public:
    void SetDataAnimated(const LevelProgress& progress);

private:
    void ShowTexts();

    LevelProgress _progress;
    Animation _animProgress{*this};
};

/// A level, and the one that it would become: "current-level-label", "next-level" and in it
/// "next-level-label".
class LevelIndicator : public TrovVisualElement {
public:
    /// `prefix` says what it is a level of.
    void SetDataAnimated(int32_t level, int32_t levelsToGain, const std::string& prefix);

private:
    Animation _animNext{*this};
};

}  // namespace ui
