#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Shows a hero's level in the label "label", its rank in "hero-level__rank-label", and the
/// progress to the next level as a pie chart in "progress-bar".
class HeroLevel : public TrovVisualElement {
public:
    int CurrentLevel() const { return _currentLevel; }
    void SetCurrentLevel(int level);
    void SetRank(int rank);
    void SetData(int level, int rank);
    /// The progress to the next level, from 0 to 1.
    float Progress() const { return _progress; }
    void SetProgress(float progress);
    void AnimateProgress(float to);
    /// The container for an info icon, which the owner adds.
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

/// Also shows the highest level, in the label "hero-level__progress-label".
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
