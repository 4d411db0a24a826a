/*
 * Finds its parts when attached and lets go of them when detached. The setters store their number
 * and call `Show`, which skips the label while there is none; `Bind` calls it again to catch up.
 */
#include "toolkit/example/ScoreCard.h"

using toolkit::Attributes;
using toolkit::Button;
using toolkit::Label;

namespace example {

ScoreCard::ScoreCard() {
    On<toolkit::AttachEvent>([this](auto&) { Bind(); }).Keep();
    On<toolkit::DetachEvent>([this](auto&) {
        _subs.Clear();
        _scoreLabel = nullptr;
    }).Keep();
}

void ScoreCard::Bind() {
    _scoreLabel = Q<Label>("score");
    if (auto* button = Q<Button>("cheer")) {
        _subs.Add(button->OnClicked([this] {
            // Tested at each click, so `Cheered` may be set after binding or stay empty.
            if (Cheered) Cheered();
        }));
    }
    Show();
}

void ScoreCard::SetBest(int best) {
    _best = best;
    Show();
}

void ScoreCard::SetScore(int score) {
    _score = score;
    Show();
}

void ScoreCard::Show() {
    if (_scoreLabel) _scoreLabel->SetText(std::to_string(_score));
    EnableClass("score-card--leads", _score > _best);
}

void ScoreCard::DeclareAttributes(Attributes& attributes) const {
    Element::DeclareAttributes(attributes);
    attributes.Add("best", &ScoreCard::SetBest);
}

}  // namespace example
