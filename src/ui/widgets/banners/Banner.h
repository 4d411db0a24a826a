#pragma once

#include "ui/widgets/banners/BannerTitle.h"

namespace ui {

class BannerBackground;

enum class BannerState : int32_t {
    NOT_SET,
    GENERIC,
    TITLE,
    CHEST,
    REWARDS,
    CHOOSE_REWARDS,
    CHOOSE_HERO,
    UNLOCK,
    STATS_BATTLE,
    STATS_UPGRADE,
    VICTORY,
    DEFEAT,
    LEVEL_UP
};
ENUM_NAMES(BannerState, NOT_SET, GENERIC, TITLE, CHEST, REWARDS, CHOOSE_REWARDS, CHOOSE_HERO,
           UNLOCK, STATS_BATTLE, STATS_UPGRADE, VICTORY, DEFEAT, LEVEL_UP)

/// A band across the whole screen that presents results, rewards or choices, with buttons. It shows
/// one kind of content at a time; the previous content leaves before the next one enters. Tutorials
/// are notified of each kind by its name.
///
/// The element "holder" contains one `BannerBody` of each class and the `StandardButtonRow`
/// "banner-buttons". A `BannerBackground` lies behind it.
class Banner final : public VisualElementWithSubscriptions {
public:
    using Sequence = MarbolenTween::Sequence;

    BannerState CurState() const { return _curState; }

    Sequence Show(BannerState kind, BannerData data, bool skipAnim = false);
    Sequence Hide(std::function<void()> done = {}, bool skipAnim = false);

    Sequence Show(BannerData data, bool skipAnim = false) {
        return Show(BannerState::GENERIC, std::move(data), skipAnim);
    }
    Sequence ShowTitle(BannerData data, const std::string& title, const std::string& subTitle,
                       bool skipAnim = false);
    Sequence ShowLevelUp(BannerData data, int level, bool skipAnim = false);
    Sequence ShowVictory(BannerData data, bool skipAnim = false) {
        return Show(BannerState::VICTORY, std::move(data), skipAnim);
    }
    Sequence ShowDefeat(BannerData data, bool skipAnim = false) {
        return Show(BannerState::DEFEAT, std::move(data), skipAnim);
    }
    Sequence ShowChestRewards(BannerData data, bool skipAnim = false) {
        return Show(BannerState::CHEST, std::move(data), skipAnim);
    }
    Sequence ShowRewards(BannerData data, bool skipAnim = false) {
        return Show(BannerState::REWARDS, std::move(data), skipAnim);
    }
    Sequence ShowChooseRewards(BannerData data, bool skipAnim = false) {
        return Show(BannerState::CHOOSE_REWARDS, std::move(data), skipAnim);
    }
    Sequence ShowChooseHero(BannerData data, bool skipAnim = false) {
        return Show(BannerState::CHOOSE_HERO, std::move(data), skipAnim);
    }
    Sequence ShowUnlock(BannerData data, bool skipAnim = false) {
        return Show(BannerState::UNLOCK, std::move(data), skipAnim);
    }
    Sequence ShowStatsBattle(BannerData data, bool skipAnim = false) {
        return Show(BannerState::STATS_BATTLE, std::move(data), skipAnim);
    }
    Sequence ShowStatsUpgrade(BannerData data, bool skipAnim = false) {
        return Show(BannerState::STATS_UPGRADE, std::move(data), skipAnim);
    }

protected:
    void Bind() override;

private:
    struct Kind;
    static const Kind Kinds[];
    static const Kind& KindOf(BannerState state);

    /// Fills the body of this kind, and opens the band.
    void Enter(const Kind& kind, bool skipAnim);
    void AddLeave(engine::Sequence& into, bool skipAnim);
    void MakeButtons();
    void ShowButtons(bool show, bool skipAnim);

    BannerState _curState = BannerState::NOT_SET;
    BannerData _data;
    int _shown = 0;  // incremented by each change, to recognize the buttons of earlier content
    std::string _look;
    Animation _animShowHide{*this}, _animButtons{*this};
};

}  // namespace ui
