/*
 * Plays the opening of a chest from which reward cards emerge one by one. SetData must come first:
 * it fills the chest and the row and hides all cards, so that Show can reveal them on a single
 * timeline.
 */
#include "ui/widgets/items/RewardChest.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

void RewardChest::SetData(const RewardChestData& data) {
    // The running sequence animates cards that are about to be replaced, so it has to end first.
    _animShowHide.End();
    if (auto* const chest = TryQFromInstance<RewardCard>(*this, "chest")) {
        chest->SetData(economy::StandardPresentationEntry(nullptr, data.Icon, 1));
        chest->HideImmediately();
    }
    Element* const row = Q("reward-container");
    ShowRewards(row, data.Rewards, true);
    if (!row) return;
    for (RewardCard* const card : row->All<RewardCard>()) card->HideImmediately();
}

MarbolenTween::Sequence RewardChest::Show(bool skipAnim) {
    using namespace MarbolenTween;
    constexpr float CardWidth = 73, First = 0.45f, Next = 0.6f;
    const auto reveal = _animShowHide.Begin();
    auto* const chest = TryQFromInstance<RewardCard>(*this, "chest");
    if (chest) reveal->Insert(0, chest->Show());
    Element* const row = Q("reward-container");
    const auto cards = row ? row->All<RewardCard>() : std::vector<RewardCard*>();
    if (row) row->InlineStyle().SetWidth(toolkit::Length(0));
    // The first card starts at 0.45 seconds and the second at 1.05, each becoming visible 0.65
    // later. The row opens to 73 and then 146, while each card slides from minus that width to 0.
    float at = First, width = 0;
    for (RewardCard* const card : cards) {
        width += CardWidth;
        card->SetTransformScale({0, 0, 1});
        card->InlineStyle().SetLeft(toolkit::Length(-width));
        // The chest shakes and shrinks, swells as the card leaves, then settles. Without a chest
        // the cards keep the same timing.
        if (chest) {
            reveal->Insert(at, Shake(*chest, {}, 0.45f, {1.5f, 1.5f, 0}, 20, 0, false));
            reveal->Insert(at, Scale(*chest, 0.85f, 0.45f, Ease::InOutQuad));
            reveal->Insert(at + 0.45f, Scale(*chest, 1.25f, 0.2f));
            reveal->Insert(at + 0.65f, Scale(*chest, 1, 0.25f, Ease::OutBack));
        }
        reveal->Insert(at + 0.65f, card->Show());
        reveal->Insert(at + 0.65f, ScaleFromTo(*card, 0.45f, 0, 1.5f));
        reveal->Insert(at + 0.9f, Width(*row, width, 0.35f, Ease::OutBack));
        reveal->Insert(at + 0.9f, Left(*card, 0, 0.35f, Ease::InOutCirc));
        reveal->Insert(at + 1.1f, Scale(*card, 1, 0.35f, Ease::OutBack));
        at += Next;
    }
    if (skipAnim) reveal->Complete();
    return reveal;
}

}  // namespace ui
