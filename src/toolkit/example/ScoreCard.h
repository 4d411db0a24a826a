#pragma once

#include "base/DisposableCollection.h"
#include "toolkit/controls/Button.h"

namespace example {

/// An example to copy for new elements. ScoreCard.xml contains its tree and ScoreCard.css its
/// style; the code finds the parts by name. Shows a player's score, highlights one that leads, and
/// lets others cheer.
class ScoreCard : public toolkit::Element {
public:
    ScoreCard();

    /// The score to beat. Set by the attribute "best".
    void SetBest(int best);
    void SetScore(int score);

    std::function<void()> Cheered;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Bind();
    void Show();

    int _best = 0, _score = 0;
    toolkit::Label* _scoreLabel = nullptr;  // null unless attached
    base::DisposableCollection _subs;       // active while the element is attached
};

}  // namespace example
