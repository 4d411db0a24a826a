#pragma once

#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class OutlinedLabel;

/// What a side's combo is called, if it has a name. It goes by itself.
class ComboCalloutElement final : public VisualElementWithSubscriptions {
public:
    void SetTeam(const fight::IVisualTeamUI* team);
    /// In the place of a text that is on show.
    void Update(const std::string& text);

protected:
    void Bind() override;

private:
    OutlinedLabel* _label = nullptr;
    bool _isShowing = false;
    Animation _anim{*this};
    base::Subscription _combos;
};

/// How many hits a side has landed in a row, from 2 on. Each pops up and leaves an echo.
class HitCounterElement final : public VisualElementWithSubscriptions {
public:
    void SetTeam(const fight::IVisualTeamUI* team);
    void UpdateHitCount(std::optional<int> count);
    void Hide();
    void SetHideCallout(bool hide);

protected:
    void Bind() override;

private:
    void InsertFadeOut(engine::Sequence& sequence, float at);

    OutlinedLabel *_count = nullptr, *_old = nullptr;
    Element* _frame = nullptr;
    ComboCalloutElement* _combo = nullptr;
    bool _isShowing = false;
    Animation _anim{*this};
    base::Subscription _hits;
};

/// A word of praise that rises into view, in the label "gameplay-affirmation__label".
class GameplayAffirmationElement final : public VisualElementWithSubscriptions {
public:
    void SetTeam(const fight::IVisualTeamUI* team);
    void ShowCallout(const std::string& message);
    bool IsActive() const { return _isActive; }

protected:
    void Bind() override;

private:
    bool _isActive = false;
    Animation _anim{*this};
    base::Subscription _affirmations;
};

}  // namespace ui
