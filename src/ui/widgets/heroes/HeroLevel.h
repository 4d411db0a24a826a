#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A hero's level in the label "label", its rank in "hero-level__rank-label", and in "progress-bar"
/// a pie that tells how near the next level is.
class HeroLevel : public TrovVisualElement {
public:
    int CurrentLevel() const { return _currentLevel; }
    void SetCurrentLevel(int level);
    void SetRank(int rank);
    void SetData(int level, int rank);
    /// How far the hero's level has come, from 0 to 1.
    float Progress() const { return _progress; }
    void SetProgress(float progress);
    void AnimateProgress(float to);
    /// Where others put what explains it.
    Element* InfoIconTarget() { return Q("hero-level__more-info"); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    int _currentLevel = 0, _rank = 0;
    float _progress = 0;
    Animation _animProgress{*this};
};

/// One that tells the highest level too, in the label "hero-level__progress-label".
class HeroLevelWithDetails : public HeroLevel {
public:
    void SetMaxLevel(int level);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    int _maxLevel = 0;
};

}  // namespace ui
