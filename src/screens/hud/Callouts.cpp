/*
 * Shows short-lived fight texts: combo names, a hit counter and praise. Each element subscribes to
 * one of the team's observables in SetTeam, and each new value restarts the element's single
 * animation, which brings the text in, holds it and fades it out. A flag records whether something
 * is on show, so that a value arriving meanwhile updates the text instead of replaying the full
 * entrance where the element makes that distinction. The counter also contains a combo callout,
 * and passes its team on to it.
 */
#include "screens/hud/Callouts.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

namespace {

// Seconds from the start of an animation to its fade-out, so the entrance is included.
constexpr float OnScreenDelay = 1.5f;

/// Returns an empty string if the combo has no name.
std::string NameOf(const fight::ComboProgressionData& combo) {
    // The number of moves selects the case, then their kind decides. Five moves with a tag-in are
    // great, and five without a tag-in, a heavy or exactly two mediums are good. Three moves have
    // no name.
    switch (combo.MovesTotal()) {
        case 2:
            return combo.MediumAttacks == 2 ? std::string(HudStrings::WeakComboText) : "";
        case 4:
            return combo.LightAttacks == 4 ? std::string(HudStrings::DecentComboText) : "";
        case 5:
            return combo.MediumAttacks == 2 || combo.DidTagIn || combo.DidHeavy
                       ? HudStrings::GreatComboText
                       : HudStrings::GoodComboText;
        default:
            return "";
    }
}

}  // namespace

void ComboCalloutElement::Bind() {
    _label = TryQFromInstance<OutlinedLabel>(*this, "combo-callout__label");
    if (_label) _label->InlineStyle().SetOpacity(0);
    _isShowing = false;
}

void ComboCalloutElement::SetTeam(const fight::IVisualTeamUI* team) {
    // A null team leaves the present subscription running.
    if (!team) return;
    // Skip the last combo, which is emitted on subscription.
    _combos = team->ComboProgressionObservable().Skip(1).Subscribe([this](const auto& combo) {
        if (const std::string name = NameOf(combo); !name.empty()) Update(name);
    });
}

// A name that comes while another is on show replaces it in place, without sliding in, and the
// time starts anew: one that arrives after 1 s begins to fade 2.5 s after the first appeared.
void ComboCalloutElement::Update(const std::string& text) {
    if (!_label) return;
    _label->SetText(text);
    const auto anim = _anim.Begin();
    if (!std::exchange(_isShowing, true)) {
        _label->InlineStyle().SetOpacity(0);
        anim->Insert(0, MarbolenTween::TranslateXFromTo(*_label, 70, 0, 0.5f));
    }
    anim->Insert(0, MarbolenTween::Fade(*_label, 1, 0.5f));
    // The flag drops when the fade begins, not when it ends, so a name that comes during the fade
    // slides in from the start.
    anim->InsertCallback(OnScreenDelay, [this] { _isShowing = false; });
    anim->Insert(OnScreenDelay, MarbolenTween::Fade(*_label, 0, 0.5f));
}

void HitCounterElement::Bind() {
    _count = TryQFromInstance<OutlinedLabel>(*this, "hit-counter__count-label");
    _old = TryQFromInstance<OutlinedLabel>(*this, "hit-counter__old-label");
    _frame = Q("hit-counter__frame-background");
    _combo = TryQFromInstance<ComboCalloutElement>(*this, "hit-counter__combo-callout");
    WriteText(*this, "hit-counter__hits", HudStrings::HitsText);
    Utils::IgnoreDownTheHierarchy(this, true);
    _isShowing = false;
    // The parts are optional, and each starts transparent until the first count of 2 or more.
    for (Element* const part : std::initializer_list<Element*>{_frame, _count, _old, _combo}) {
        if (part) part->InlineStyle().SetOpacity(0);
    }
}

void HitCounterElement::SetTeam(const fight::IVisualTeamUI* team) {
    if (!team) return;
    _hits = team->HitCountObservable().Subscribe(
        [this](const std::optional<int>& count) { UpdateHitCount(count); });
    if (_combo) _combo->SetTeam(team);
}

void HitCounterElement::SetHideCallout(bool hide) {
    // Look up the element here, since the owner may call this before `Bind`.
    SetVisible(TryQFromInstance<ComboCalloutElement>(*this, "hit-counter__combo-callout"), !hide);
}

void HitCounterElement::UpdateHitCount(std::optional<int> count) {
    if (!_count || !_frame) return;
    // A missing count is treated as 0. Past this line the count has a value, so it can be
    // dereferenced.
    if (count.value_or(0) < 2) return Hide();
    const std::string text = std::to_string(*count);
    const bool wasShowing = std::exchange(_isShowing, true);
    const auto anim = _anim.Begin();
    // The counter's fade-out also fades the callout as a whole, so it has to be made opaque again
    // for its label to be seen.
    if (_combo) _combo->InlineStyle().SetOpacity(1);
    _count->SetText(text);
    _count->InlineStyle().SetOpacity(0);
    anim->Insert(0, MarbolenTween::ScaleFromTo(*_count, 0.5f, 2, 1, Ease::OutBack));
    anim->Insert(0, MarbolenTween::Fade(*_count, 1, 0.5f));
    anim->Insert(0, MarbolenTween::Fade(*_frame, 1, 0.5f));
    if (!wasShowing) {
        anim->Insert(0, MarbolenTween::ScaleFromTo(*_frame, 0.5f, 2, 1, Ease::OutBack));
    } else {
        // A hit that follows quickly has interrupted the animation above.
        anim->Insert(0, MarbolenTween::Scale(*_frame, 1, 0.5f, Ease::OutBack));
        if (_old) {
            // The echo carries the new number, stays for 0.2 s behind the number popping in and is
            // gone at 0.4 s.
            _old->SetText(text);
            _old->InlineStyle().SetOpacity(1);
            anim->Insert(0.2f, MarbolenTween::Fade(*_old, 0, 0.2f, Ease::Linear));
        }
    }
    InsertFadeOut(*anim, OnScreenDelay);
}

// Once a fade-out has begun the flag is down, so calling this again doesn't restart the fade.
void HitCounterElement::Hide() {
    if (_isShowing) InsertFadeOut(*_anim.Begin(), 0);
}

// Clears the flag as the fade starts, so a hit during the fade makes the frame pop up as for a
// first one.
void HitCounterElement::InsertFadeOut(engine::Sequence& sequence, float at) {
    sequence.InsertCallback(at, [this] { _isShowing = false; });
    for (Element* const part : std::initializer_list<Element*>{_frame, _count, _old, _combo}) {
        if (part) sequence.Insert(at, MarbolenTween::Fade(*part, 0, 0.5f));
    }
}

void GameplayAffirmationElement::Bind() {
    Utils::IgnoreDownTheHierarchy(this, true);
    InlineStyle().SetOpacity(0);
    _isActive = false;
}

void GameplayAffirmationElement::SetTeam(const fight::IVisualTeamUI* team) {
    if (!team) return;
    _affirmations = team->AffirmationTextObservable().Subscribe(
        [this](const auto& affirmation) { ShowCallout(affirmation.Message); });
}

// An empty message leaves the praise on show untouched.
void GameplayAffirmationElement::ShowCallout(const std::string& message) {
    auto* const label = Q<toolkit::Label>("gameplay-affirmation__label");
    if (message.empty() || !label) return;
    label->SetText(Text{message});
    _isActive = true;
    const auto anim = _anim.Begin();
    anim->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.25f));
    anim->Insert(0, MarbolenTween::TranslateYFromTo(*this, 40, 0, 0.5f));
    anim->Insert(OnScreenDelay, MarbolenTween::Fade(*this, 0, 0.25f, Ease::InCirc));
    // Runs at the end of the fade, 1.75 s after the start, so IsActive covers the whole time on
    // screen. A new message restarts the sequence and keeps the flag set until its own end.
    anim->AppendCallback([this] { _isActive = false; });
}

}  // namespace ui
