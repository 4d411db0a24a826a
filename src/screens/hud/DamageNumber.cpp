/*
 * Turns fly-up events into animated numbers over the fight. The layer filters the events by
 * fighter, takes an element from a pool, places it and hands the data to the number inside. The
 * number resets what its last flight left behind, builds one sequence for a heal or a hit, and
 * calls back at the end, whereupon the layer hides the element and returns it to the pool.
 * Elements remain children of the layer between uses.
 */
#include "screens/hud/DamageNumber.h"

#include <cmath>

#include "engine/math/Math.h"
#include "toolkit/controls/Label.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
using toolkit::Color;

namespace {

const std::map<NumberType, std::string> TypeClasses = {{NumberType::Critical, "damage-critical"},
                                                       {NumberType::Basic, "damage-basic"},
                                                       {NumberType::Healing, "healing"},
                                                       {NumberType::Mitigated, "damage-mitigated"}};

}  // namespace

void DamageNumber::Bind() {
    _container = &MustQ(*this, "container");
    _value = &MustQ<toolkit::Label>(*this, "valueField");
    _outline = &MustQ<toolkit::Label>(*this, "valueOutlineField");
    _shadow = &MustQ<toolkit::Label>(*this, "valueShadowField");
}

// Numbers are reused, so the previous flight is ended first and then its opacity, position,
// rotation and scale are undone. In the other order the old animation could still write over the
// reset values.
void DamageNumber::SetDamageNumberData(const FlyUpData& data, Done done) {
    if (!_container) return;
    const auto flight = _animShow.Begin();
    _container->InlineStyle().SetOpacity(0);
    _container->InlineStyle().SetTranslate({});
    _container->SetTransformRotation({});
    _container->SetTransformScale({0.15f, 0.15f, 1});
    const bool isHeal = data.Type == NumberType::Healing;
    // Rounds up, so damage of 0.2 shows as 1 instead of 0, and 12.1 as 13.
    const std::string text =
        (isHeal ? "+" : "") + std::to_string(static_cast<int>(std::ceil(data.Amount)));
    for (toolkit::Label* const label : {_value, _outline, _shadow}) {
        label->SetText(text);
        label->InlineStyle().SetTranslate({});
    }
    // The inline color left by the fade to white would override the color of the type's class. The
    // stored color goes too, so that the next fade reads that of the new type.
    _value->InlineStyle().SetColor({});
    _color.reset();
    SwapInClassList(*this, data.Type, TypeClasses);
    isHeal ? InsertHeal(*flight) : InsertHit(*flight, data);
    flight->InsertCallback(0.05f, [this] { _container->InlineStyle().SetOpacity(1); });
    flight->Insert(isHeal ? 0.75f : 1, MarbolenTween::Fade(*_container, 0, 0.2f, Ease::OutQuad));
    // Appended after the longest tween: at 0.95 s for a heal, 1.3 s for a critical hit, whose
    // rotation and last scaling run that long, and 1.2 s for other hits.
    flight->AppendCallback([this, done = std::move(done)] { done(*this); });
}

// A heal rises straight up without tilt or sideways flight, and its movement, shrinking and fade
// end together at 0.95 s.
void DamageNumber::InsertHeal(engine::Sequence& flight) {
    flight.Insert(0, TrovUtils::ScaleFromTo(*_container, 0.15f, 0.25f, 1, Ease::OutBack));
    flight.Insert(0.3f, TrovUtils::Scale(*_container, 0.5f, 0.65f, Ease::OutQuad));
    flight.Insert(0, TrovUtils::TranslateYFromTo(*_container, 0, -50, 0.95f, Ease::OutQuad));
}

void DamageNumber::InsertHit(engine::Sequence& flight, const FlyUpData& data) {
    Element& box = *_container;
    const auto random = [](float from, float to) { return engine::Random::Range(from, to); };
    if (data.Type == NumberType::Critical) {
        flight.Insert(0, TrovUtils::ScaleFromTo(box, 0.15f, 0.65f, 2, Ease::OutCirc));
        // This step and the next start at 0.15 and 0.3 s, so the scalings follow one another
        // instead of competing for the same property.
        flight.Insert(0.15f, TrovUtils::Scale(box, 1.25f, 0.15f, Ease::InCirc));
        flight.Insert(0.3f, TrovUtils::Scale(box, 1, 1, Ease::OutQuad));
        flight.Insert(0.12f, TrovUtils::Shake(*_value, {}, 0.35f, {3, 3, 0}, 20, 1));
        flight.Insert(0.12f, TrovUtils::Shake(*_shadow, {}, 0.45f, {4, 4, 0}, 20, 1));
        flight.Insert(0, TrovUtils::Rotation(box, 0, random(-9, 9), 1.3f, Ease::OutQuad));
    } else {
        flight.Insert(0, TrovUtils::ScaleFromTo(box, 0.15f, 0.85f, 1.5f, Ease::OutBack));
        flight.Insert(0.2f, TrovUtils::Scale(box, 0.5f, 0.65f, Ease::OutQuad));
        flight.Insert(0.1f, TrovUtils::Rotation(box, 0, random(-16, 16), 1.1f, Ease::InOutQuad));
        flight.Insert(0.25f,
                      MarbolenTween::FloatUpdate(0, 1, 0.25f, Ease::InOutQuad, 0,
                                                 [this](float share) { FadeTextColor(share); }));
    }
    flight.Insert(0, TrovUtils::TranslateY(box, -30, 0.3f));
    // Y grows downwards, so going from -30 to -20 lets the number sink a little after its rise.
    flight.Insert(0.3f, TrovUtils::TranslateY(box, -20, 0.9f, Ease::InQuad));
    // Fly outwards, away from the fight.
    const float side = data.Side == NumberSide::Right ? 1 : -1;
    // A number on the right starts at -30 and ends between 120 and 180. On the left the signs are
    // reversed.
    flight.Insert(0.04f, TrovUtils::TranslateXFromTo(box, -30 * side, side * random(120, 180), 0.4f,
                                                     Ease::OutCubic));
}

// The color is read once, at the first step. Later the resolved color would already include the
// white written here, and the fade would speed up. A part of 0.2 becomes 0.6 at a share of 0.5,
// and 1 at the end.
void DamageNumber::FadeTextColor(float share) {
    if (!_color) _color = _value->ResolvedStyle().Color;
    const auto toWhite = [share](float part) { return part + (1 - part) * share; };
    _value->InlineStyle().SetColor(
        Color{toWhite(_color->r), toWhite(_color->g), toWhite(_color->b), toWhite(_color->a)});
}

// The ids are compared when a number arrives, so SetupForEntities may be called after this.
// Without a state manager the layer stays empty.
void DamageLayer::Awake() {
    if (!HudStateManager::IsInitialized()) return;
    AddSubscription(HudStateManager::Instance().FlyUps().Subscribe([this](const FlyUpData& data) {
        // Healing has no effect on a fighter without recoverable health.
        if (data.Type == NumberType::Healing && data.Amount <= 0) return;
        if (std::ranges::find(_entityIds, data.Id) != _entityIds.end()) AddFlyUp(data);
    }));
}

void DamageLayer::AddFlyUp(const FlyUpData& data) {
    // The pool is created with the first number. If the layout can't be found, that number is
    // dropped and the next one tries again.
    if (!_numbers) {
        const auto document = UserInterface::Current().Documents().Layout("DamageNumber");
        if (!document) return;
        _numbers = std::make_unique<Pool>(8, true, document);
    }
    const toolkit::ElementPtr instance = _numbers->GetItem();
    auto* const number = instance->Q<DamageNumber>();
    if (!number) return _numbers->ReturnToPool(instance);
    // An element that was used before is still a child of the layer, so its class and input
    // settings are applied just once.
    if (instance->Parent() != this) {
        instance->AddClass("damage-layer__number");
        Utils::IgnoreDownTheHierarchy(instance.get(), true);
        Add(instance);
    }
    instance->BringToFront();
    ui::Show(instance.get());
    const toolkit::Panel& panel = *GetPanel();
    // Keep enough distance from the edges for the sideways flight.
    constexpr float longestWay = 225;
    // In a layer 1000 wide, x stays between 225 and 775. Below a width of 450 the limits cross,
    // and the outer max settles on 225, where std::clamp would be undefined.
    const float x = std::max(
        longestWay,
        std::min(PanelToLocal(panel.ScreenToPanel(data.Position)).x, Layout().width - longestWay));
    // Choose a random height, but not that of the previous number.
    _height = engine::Repeat(_height + engine::Random::Range(0.17f, 0.33f), 0.5f);
    // The height moves on by 0.17 to 0.33 and wraps at 0.5, so 0.4 + 0.3 becomes 0.2. Even across
    // the wrap it differs from the last by at least 0.17. The number starts between 25% and 75% of
    // the layer's height.
    const float y = Layout().height * (0.25f + _height);
    instance->InlineStyle().SetTranslate(toolkit::Translation{x, y});
    number->SetDamageNumberData(data, [this](DamageNumber& done) {
        // The pool deals in whole document instances, so this relies on the number being a direct
        // child of its instance.
        const toolkit::ElementPtr own = done.Parent()->shared_from_this();
        ui::Hide(own.get());
        _numbers->ReturnToPool(own);
    });
}

}  // namespace ui
