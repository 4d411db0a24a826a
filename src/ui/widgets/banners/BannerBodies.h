#pragma once

#include "ui/widgets/banners/BannerBody.h"

namespace ui {

/// Item cards, in the `BrokerageList` "banner-rewards__reward-list", below the labels "title" and
/// "sub-title".
class BannerRewards final : public BannerBody {
public:
    BannerRewards();
    void SetData(const BannerData& data) override;
};

/// A chest that opens: the `RewardChest` below the labels "title" and "sub-title".
class BannerChestRewards final : public BannerBody {
public:
    BannerChestRewards();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
};

/// Lets the player choose among cards in a `SelectableList`. Its label "message" counts the
/// choices.
class BannerChoice : public BannerBody {
public:
    BannerChoice();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
    virtual void AddCards(const BannerData& data) = 0;
    virtual MarbolenTween::Sequence ShowCard(Element& card) = 0;
    /// An instance of the document in the list, told by `index` when it is chosen.
    Element* AddCard(const char* document, int index);

private:
    void Count(int selected);

    std::string _info;
    std::optional<int> _max;
    std::vector<Element*> _cards;
};

class BannerChooseRewards final : public BannerChoice {
protected:
    void AddCards(const BannerData& data) override;
    MarbolenTween::Sequence ShowCard(Element& card) override;
};

class BannerChooseHero final : public BannerChoice {
protected:
    void AddCards(const BannerData& data) override;
    MarbolenTween::Sequence ShowCard(Element& card) override;
};

/// Three lines about something that the player may use from now on: "title", "message" and
/// "sub-title".
class BannerFeatureUnlock final : public BannerBody {
public:
    BannerFeatureUnlock();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
};

/// What a fight has counted, in a `StatsBlock`.
class BannerBattleStats final : public BannerBody {
public:
    BannerBattleStats();
    void SetData(const BannerData& data) override;
};

/// How numbers have grown: a "StatDelta" document for each, in "stat-container".
class BannerUpgradeStats final : public BannerBody {
public:
    BannerUpgradeStats();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
};

}  // namespace ui
