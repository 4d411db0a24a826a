/*
 * Provides fake fighters and teams, plus a fixture that runs the HUD on them. The fakes keep their
 * changing state in public subjects: the overrides hand those same subjects to the views as
 * observables, and the plain getters read their current values, so one OnNext serves both.
 * FightHud owns the two teams and the test application, and its helpers look up elements in the
 * documents under Root. Of these helpers, only Dispatch runs frames; after Move or a direct
 * OnNext, the test has to advance them itself.
 */
#pragma once

#include "engine/core/Node.h"
#include "engine/core/World.h"
#include "fight/core/FightUI.h"
#include "screens/ScreensTesting.h"
#include "screens/hud/AbilityPanel.h"
#include "screens/hud/Hud.h"
#include "screens/hud/HudStateManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/UIDocument.h"

namespace ui {

/// For tests: a fighter and a team as the interface sees them, with values set by the test.
class TestFighter final : public fight::IVisualEntityUI, public fight::IVisualFighterUI {
public:
    TestFighter(uint32_t id, std::string name) : _id(id), _name(std::move(name)) {}

    // Two specials, costing 100 and 200 energy. CharacterStats returns the address of this field,
    // so a test can change the values for one fighter in place.
    fight::VisualFighterCharacterStats Stats{.EnergyCostForSpecials = {100, 200}, .NumSpecials = 2};
    fight::UIStatusEffects Effects;
    // Holds the address of this fighter's own Effects, so the fighter must outlive whoever keeps
    // the pointer. Adding to Effects does not go through this subject.
    base::BehaviorSubject<const fight::UIStatusEffects*> StatusEffectsSubject{&Effects};
    base::BehaviorSubject<fight::UIGaugeData> Gauge;
    base::BehaviorSubject<float> HealthSubject{1000}, MaxHealthSubject{1000}, WhiteHealthSubject;
    base::BehaviorSubject<std::optional<int>> Portrait;

    uint32_t ID() const override { return _id; }
    uint32_t TeamID() const override { return 0; }
    // One object plays both roles, so the result is never null and lives exactly as long as the
    // entity.
    fight::IVisualFighterUI* VisualFighterUI() override { return this; }
    const fight::VisualFighterCharacterStats* CharacterStats() const override { return &Stats; }
    const base::Observable<const fight::UIStatusEffects*>& StatusEffects() const override {
        return StatusEffectsSubject;
    }
    const base::Observable<fight::UIGaugeData>& GaugeData() const override { return Gauge; }
    const base::Observable<float>& HealthObservable() const override { return HealthSubject; }
    const base::Observable<float>& MaxHealthObservable() const override { return MaxHealthSubject; }
    const base::Observable<float>& WhiteHealthObservable() const override {
        return WhiteHealthSubject;
    }
    const base::Observable<std::optional<int>>& PortraitIndexObservable() const override {
        return Portrait;
    }
    float Health() const override { return HealthSubject.Value(); }
    float MaxHealth() const override { return MaxHealthSubject.Value(); }
    float WhiteHealth() const override { return WhiteHealthSubject.Value(); }
    std::string CharacterName() const override { return _name; }

private:
    const uint32_t _id;
    const std::string _name;
};

class TestTeam final : public fight::IVisualTeamUI {
public:
    // Derives the fighter IDs from the team's: team 10 gets 11 and 12, team 20 gets 21 and 22.
    // Adjacent team IDs would collide, as 10 and 11 would both use 12. The initialisers take the
    // parameter because _id is declared after Main and Bench and is not set yet when they are
    // built.
    TestTeam(uint32_t id, const char* main, const char* bench)
        : Main(id + 1, main), Bench(id + 2, bench), _id(id), _lineup{id + 1, id + 2} {}

    TestFighter Main, Bench;
    base::BehaviorSubject<float> EnergySubject, MaxEnergySubject{300};
    base::BehaviorSubject<std::optional<int>> Hits;
    base::BehaviorSubject<fight::ComboProgressionData> Combo;
    // The main fighter starts as the active one. Pushing &Bench makes the other fighter active;
    // null must not be pushed, because ActivePlayerId dereferences the value.
    base::BehaviorSubject<fight::IVisualEntityUI*> Active{&Main};
    // These four are plain subjects, without a starting value or a getter that reads one. A value
    // therefore has to be pushed after the views have subscribed.
    base::Subject<float> Cooldown;
    base::Subject<fight::UICalloutData> Callout;
    base::Subject<fight::UIGameplayAffirmationData> Affirmation;
    base::Subject<fight::CombinationSpecialStateData> Combination;

    uint32_t ID() const override { return _id; }
    const std::string& PlayerNickName() const override { return _nickName; }
    bool IsLocal() const override { return true; }
    const std::vector<uint32_t>& Lineup() const override { return _lineup; }
    const std::vector<fight::IVisualEntityUI*>& UIEntities() const override { return _entities; }
    float Energy() const override { return EnergySubject.Value(); }
    float MaxEnergy() const override { return MaxEnergySubject.Value(); }
    std::optional<uint32_t> ActivePlayerId() const override { return Active.Value()->ID(); }
    std::optional<int> HitCount() const override { return Hits.Value(); }
    const base::Observable<float>& EnergyObservable() const override { return EnergySubject; }
    const base::Observable<float>& MaxEnergyObservable() const override { return MaxEnergySubject; }
    const base::Observable<std::optional<int>>& HitCountObservable() const override { return Hits; }
    const base::Observable<fight::ComboProgressionData>& ComboProgressionObservable()
        const override {
        return Combo;
    }
    const base::Observable<fight::IVisualEntityUI*>& ActiveEntityObservable() const override {
        return Active;
    }
    const base::Observable<float>& TagInCooldownTimeRemainingObservable() const override {
        return Cooldown;
    }
    const base::Observable<fight::UICalloutData>& CalloutTextObservable() const override {
        return Callout;
    }
    const base::Observable<fight::UIGameplayAffirmationData>& AffirmationTextObservable()
        const override {
        return Affirmation;
    }
    const base::Observable<fight::CombinationSpecialStateData>& CombinationSpecialStateObservable()
        const override {
        return Combination;
    }

private:
    const uint32_t _id;
    const std::string _nickName;
    const std::vector<uint32_t> _lineup;
    // Same order as _lineup, main first, so an index means the same fighter in both. The pointers
    // lead into this object and are valid only as long as the team is.
    const std::vector<fight::IVisualEntityUI*> _entities{&Main, &Bench};
};

/// The complete HUD over a fight in which nothing happens unless the test changes something.
class FightHud {
public:
    explicit FightHud(TestInterface::Outputs output = TestInterface::Outputs::None,
                      engine::Vector2 pixels = {1280, 720});
    ~FightHud();

    /// Dispatches the action, and runs frames until the views have received it.
    template <class TAction>
    void Dispatch(const TAction& action) {
        GameUIManager::Instance().Store.Dispatch(action);
        Test.Application.Run(2);
    }
    // Index 0 is the InWorldHud document and 1 is ForwardHud, following the order in which the
    // constructor creates them. The index is not checked.
    toolkit::Element& Document(int index);
    // Searches document 0, although the element names begin with "forward-hud". The panel must
    // exist, since the result of the query is dereferenced.
    toolkit::Element& Panel(bool isLeft);
    /// Sets health, energy, gauges and effects as if both teams had exchanged blows.
    void Move();
    /// Returns the active hero with the health, and the hero on the bench.
    std::string Heroes(bool isLeft = true);
    /// Returns the special moves that the player can use now.
    std::string Specials();
    // Compares the element's resolved display with Flex; opacity and position play no part. The
    // name must exist in document 0.
    bool IsShown(const char* element);

    // Declared first, so the application exists before the node for Root is created and is
    // destroyed after the teams.
    TestInterface Test;
    TestTeam Left{10, "Aska", "Borin"}, Right{20, "Torv", "Tock"};
    // Being a reference, it does not release the node when the fixture ends; the destructor has to
    // call engine::Destroy.
    engine::Node& Root = engine::Node::Create("Hud");
};

}  // namespace ui
