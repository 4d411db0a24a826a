#pragma once

#include "base/UtcTime.h"
#include "screens/battlepass/BattlePassTrack.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// A card with one of the season's rewards. Pressing it shows a description; it doesn't claim the
/// reward. The document sets the card's track, and the style sheet does the rest through classes
/// that begin with "bp-card--".
class BattlePassCard : public AnimatedButtonBase {
public:
    using Type = BattlePassCardType;
    using TrackType = BattlePassTrackType;
    using State = BattlePassCardState;

    void SetData(const BattlePassCardData& card);

    void SetCardType(Type type);
    void SetCardTrackType(TrackType track);
    void SetCardState(State state);
    /// Rarities above `T5` have no style of their own and keep the previous one.
    void SetRarity(Rarity rarity);
    void SetHeroPoseAddress(const std::string& key);
    void SetItemAddressableIconName(const std::string& key);
    void SetQuantity(int quantity);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    void Breathe();
    void ShowClaimed();

    State _state = State::Unspecified;
    Animation _animState{*this};
    Explanation _explanation{*this, false};
};

/// A level with the cards of both tracks.
class BattlePassColumn : public TrovVisualElement {
public:
    using State = BattlePassColumnState;

    void SetData(const BattlePassColumnData& column);
    void SetTrackState(State state);
    void SetLevelNumber(int level);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// The progress bar between a level and the next one.
class BattlePassProgressBar : public TrovVisualElement {
public:
    /// Animates the bar to `progress`, from 0 to 1.
    void SetCurrentProgress(float progress);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override { AnimateProgress(); }

private:
    void AnimateProgress();

    float _currentProgress = 0;
    Animation _animLevel{*this};
};

/// The player's level in the season, highlighted if the premium track is unlocked.
class BattlePassLevel : public TrovVisualElement {
public:
    void SetCurrentLevel(int level);
    void SetIsPremium(bool isPremium);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ApplicationBind() override;
    void UpdateElement() override;

private:
    int _currentLevel = 1;
    bool _isPremium = false;
};

/// Counts down to the season's end.
class BattlePassDuration : public TrovVisualElement {
public:
    /// Hides the countdown if the season has no end.
    void SetEndTime(std::optional<base::UtcTime> end);

protected:
    void ApplicationBind() override;
    void Dispose() override;

private:
    std::optional<CountdownLabelController> _countdown;
};

}  // namespace ui
