#pragma once

#include "base/UtcTime.h"
#include "screens/battlepass/BattlePassTrack.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// A reward of the season, which a press explains. It isn't claimed by itself. Its track stands in
/// the document; the style sheet shows all else by classes that begin with "bp-card--".
class BattlePassCard : public AnimatedButtonBase {
public:
    using Type = BattlePassCardType;
    using TrackType = BattlePassTrackType;
    using State = BattlePassCardState;

    void SetData(const BattlePassCardData& card);

    void SetCardType(Type type);
    void SetCardTrackType(TrackType track);
    void SetCardState(State state);
    /// One without a look of its own leaves the last one.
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

/// The way from one level to the next one.
class BattlePassProgressBar : public TrovVisualElement {
public:
    /// From 0 to 1. The bar goes there.
    void SetCurrentProgress(float progress);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override { AnimateProgress(); }

private:
    void AnimateProgress();

    float _currentProgress = 0;
    Animation _animLevel{*this};
};

/// The player's level in the season, golden with the premium track.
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
    /// A season without an end shows nothing.
    void SetEndTime(std::optional<base::UtcTime> end);

protected:
    void ApplicationBind() override;
    void Dispose() override;

private:
    std::optional<CountdownLabelController> _countdown;
};

}  // namespace ui
