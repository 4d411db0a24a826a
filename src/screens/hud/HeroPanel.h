#pragma once

#include "fight/core/FightUI.h"
#include "ui/core/store/FightRecords.h"
#include "ui/core/store/UIPosition.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class Label;
}

namespace ui {

class AbilityMeter;
class GaugeElement;
class HealthMeter;
class HealthMeterMini;
class HeroPanelPortrait;
class StatusBadgeGrid;

/// A team's heroes: the active one large and with all details, the other one small. When the other
/// hero is tagged in, they swap places. While both fight together, the swap waits until that ends.
class HeroPanel final : public VisualElementWithSubscriptions {
public:
    using FightData = std::shared_ptr<const PresentableFightData>;

    /// Null keeps the content, but stops following the previous team.
    void SetTeam(const fight::IVisualTeamUI* team);
    /// Sets the names and portraits. They may arrive after the team.
    void SetPresentableData(FightData data);
    /// All values except `Left` select the right side, which is mirrored.
    void SetSide(UIPosition side);
    void SetIsRightSide(bool is) { SetSide(is ? UIPosition::Right : UIPosition::Left); }

    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    /// A hero with the values that the fight has last reported.
    struct Hero {
        const fight::IVisualEntityUI* Entity;  // used only for comparison
        bool IsLeader;
        std::string Name;  // used if there is no name in the presentable data
        float Health = 0, MaxHealth = 0, WhiteHealth = 0;
        std::optional<int> PortraitIndex;
        fight::UIGaugeData Gauge;
        std::vector<fight::UIStatusEffect> Effects;

        float Percent(float health) const { return MaxHealth > 0 ? 100 * health / MaxHealth : 0; }
    };
    /// The elements that show the hero on the bench. There are two sets: beside the active hero,
    /// and for the time when both can fight together. Each element is optional.
    struct BenchView {
        HeroPanelPortrait* Portrait = nullptr;
        HealthMeterMini* Health = nullptr;
        GaugeElement* Gauge = nullptr;
        toolkit::Label* Name = nullptr;
    };

    void Follow(size_t index, const fight::IVisualFighterUI& fighter);
    bool IsActive(const Hero& hero) const { return &hero == &_heroes[_active]; }
    std::string NameOf(const Hero& hero) const;
    std::string PortraitOf(const Hero& hero) const;
    const PresentableFighterData* PresentableOf(bool isLeader) const;
    void ShowHealth(const Hero& hero);
    void ShowWhiteHealth(const Hero& hero);
    void ShowPortrait(const Hero& hero);
    void ShowGauge(const Hero& hero);
    void ShowEffects(const Hero& hero);
    void ShowPlayerName();
    void OnTaggedIn(const fight::IVisualEntityUI* entity);
    void OnCombinationSpecial(const fight::CombinationSpecialStateData& state);
    void SwapHeroes();
    void ShowHeroes();
    void ShowCooldown(float seconds);

    bool _isRightSide = false;
    FightData _fightPresentables;
    std::vector<Hero> _heroes;
    size_t _active = 0, _inPlay = 0;  // the heroes active on the panel, and in the fight
    bool _isSwapping = false, _fightTogether = false;

    HeroPanelPortrait* _portrait = nullptr;
    HealthMeter* _health = nullptr;
    GaugeElement* _gauge = nullptr;
    AbilityMeter* _abilityMeter = nullptr;
    StatusBadgeGrid* _badges = nullptr;
    toolkit::Label *_name = nullptr, *_playerName = nullptr;
    Element* _bench = nullptr;
    std::array<BenchView, 2> _benchViews;

    Animation _animShowHide{*this}, _animSwapHeroes{*this};
    base::DisposableCollection _teamSubs;
};

}  // namespace ui
