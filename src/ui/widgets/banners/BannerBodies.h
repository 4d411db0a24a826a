#pragma once

#include "ui/widgets/banners/BannerBody.h"

namespace ui {

/// Shows rewards as item cards, in the `BrokerageList` "banner-rewards__reward-list", below the
/// labels "title" and "sub-title".
class BannerRewards final : public BannerBody {
public:
    BannerRewards();
    void SetData(const BannerData& data) override;
};

/// Shows a chest that opens: a `RewardChest` below the labels "title" and "sub-title".
class BannerChestRewards final : public BannerBody {
public:
    BannerChestRewards();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
};

/// Lets the player select cards in a `SelectableList`. The label "message" shows how many are
/// selected.
class BannerChoice : public BannerBody {
public:
    BannerChoice();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
    virtual void AddCards(const BannerData& data) = 0;
    virtual MarbolenTween::Sequence ShowCard(Element& card) = 0;
    /// Adds an instance of the document to the list, and returns it, or null if that fails. `index`
    /// identifies the card when it is selected.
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

/// Announces a feature that has been unlocked, in the labels "title", "message" and "sub-title".
class BannerFeatureUnlock final : public BannerBody {
public:
    BannerFeatureUnlock();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
};

/// Shows the statistics of a fight in a `StatsBlock`.
class BannerBattleStats final : public BannerBody {
public:
    BannerBattleStats();
    void SetData(const BannerData& data) override;
};

/// Shows how stats have increased, with an instance of the document "StatDelta" for each in
/// "stat-container".
class BannerUpgradeStats final : public BannerBody {
public:
    BannerUpgradeStats();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
};

}  // namespace ui
