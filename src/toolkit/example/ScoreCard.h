#pragma once

#include "base/DisposableCollection.h"
#include "toolkit/controls/Button.h"

namespace example {

/// The element to copy. Its tree stands in ScoreCard.xml and its looks in ScoreCard.css; the code
/// finds the parts by name. It shows a player's score, marks one that leads, and lets others cheer.
class ScoreCard : public toolkit::Element {
public:
    ScoreCard();

    /// The score to beat: the attribute "best".
    void SetBest(int best);
    void SetScore(int score);

    std::function<void()> Cheered;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Bind();
    void Show();

    int _best = 0, _score = 0;
    toolkit::Label* _scoreLabel = nullptr;  // while it is attached
    base::DisposableCollection _subs;       // from one attach to the next detach
};

}  // namespace example
