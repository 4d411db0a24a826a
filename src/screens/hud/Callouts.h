#pragma once

#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class OutlinedLabel;

/// Shows the name of a team's combo for a short time. Combos without a name are ignored.
class ComboCalloutElement final : public VisualElementWithSubscriptions {
public:
    void SetTeam(const fight::IVisualTeamUI* team);
    /// Replaces the text if one is on show.
    void Update(const std::string& text);

protected:
    void Bind() override;

private:
    OutlinedLabel* _label = nullptr;
    bool _isShowing = false;
    Animation _anim{*this};
    base::Subscription _combos;
};

/// Counts the hits that a team has landed in a row, from 2 on. Each number pops up and leaves an
/// echo.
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

/// Praise for the player that rises into view, in the label "gameplay-affirmation__label".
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
