/*
 * Fills the different contents of a banner from the same data, and extends their entrance. Each
 * body passes a table of slides to its base, which moves those parts; cards, chests and stat rows
 * aren't slides, so the bodies add them to the reveal themselves. Choices share one base that
 * manages the list, the limit and the counter, and leave it to the derived classes to create and
 * reveal the cards.
 */
#include "ui/widgets/banners/BannerBodies.h"

#include "toolkit/controls/Documents.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/inputs/SelectableList.h"

namespace ui {

using engine::Ease;
using namespace MarbolenTween;

namespace {

// Each slide names a part, the vertical offset where it starts, and the second of the reveal when
// it starts. Here, the title moves from 40 to 0, beginning at 0.15.
constexpr BannerSlide RewardsSlides[] = {
    {"title", 40, 0.15f}, {"banner-rewards__reward-list", 60, 0.15f}, {"sub-title", -12, 0.25f}};
constexpr BannerSlide ChestSlides[] = {{"title", 40, 0.15f}, {"sub-title", -12, 0.45f}};
constexpr BannerSlide ChoiceSlides[] = {
    {"sub-title", -12, 0}, {"title", 24, 0.1f}, {"message", 12, 0.2f}};
constexpr BannerSlide UnlockSlides[] = {
    {"title", -12, 0}, {"message", 24, 0.1f}, {"sub-title", 12, 0.2f}};
constexpr BannerSlide StatsSlides[] = {{"title", 40, 0}, {"stats", 60, 0.1f}};
constexpr BannerSlide UpgradeSlides[] = {{"stat-container", 60, 0}};

}  // namespace

BannerRewards::BannerRewards() : BannerBody(RewardsSlides) {}

void BannerRewards::SetData(const BannerData& data) {
    WriteText(*this, "title", data.Title);
    ShowText(*this, "sub-title", data.SubTitle);
    // The list gets a new data source each time, so the one from an earlier call isn't modified.
    const auto cards = std::make_shared<BrokerageListData>();
    cards->SetBrokerageList(data.Rewards);
    if (auto* const list = Q<BrokerageList>()) list->SetDataSource(cards);
}

BannerChestRewards::BannerChestRewards() : BannerBody(ChestSlides) {}

void BannerChestRewards::SetData(const BannerData& data) {
    WriteText(*this, "title", data.Title);
    ShowText(*this, "sub-title", data.SubTitle);
    if (auto* const chest = Q<RewardChest>()) {
        // Without chest data, a default value replaces what an earlier banner may have left.
        chest->SetData(data.Chest.value_or(RewardChestData()));
    }
}

void BannerChestRewards::AddReveal(engine::Sequence& reveal) {
    BannerBody::AddReveal(reveal);
    // The chest starts between the title at 0.15 and the subtitle at 0.45.
    if (auto* const chest = Q<RewardChest>()) reveal.Insert(0.35f, chest->Show());
}

BannerChoice::BannerChoice() : BannerBody(ChoiceSlides) {}

void BannerChoice::SetData(const BannerData& data) {
    WriteText(*this, "title", data.Title);
    ShowText(*this, "sub-title", data.SubTitle);
    _info = data.Info;
    _max = data.MaxSelections;
    // These pointers refer to cards in the list, so they are dropped together with its items.
    _cards.clear();
    auto* const list = Q<SelectableList>();
    if (!list) return Count(0);
    list->ClearItems();
    // Set before the cards and the limit, so that reports caused by either already update the
    // counter and reach the caller's handler.
    list->OnSelectionChanged = [this, changed = data.OnSelectionChanged](const auto& selected,
                                                                         std::optional<int> max) {
        Count(static_cast<int>(selected.size()));
        if (changed) changed(selected, max);
    };
    AddCards(data);
    // Otherwise, a choice with too few cards could never be completed.
    if (_max) _max = std::min(*_max, static_cast<int>(_cards.size()));
    // With a limit of 3 and only 2 cards, the limit becomes 2. Without a limit, it stays unset.
    list->SetMaxSelections(_max);
    Count(0);
    // Stays hidden until the reveal shows it.
    list->Hide(true);
}

// The list must exist, which `SetData` ensures before it calls `AddCards`. Only cards that the
// list accepted are remembered for the reveal.
Element* BannerChoice::AddCard(const char* document, int index) {
    const toolkit::ElementPtr card = UserInterface::Current().Documents().Instantiate(document);
    if (!card || !Q<SelectableList>()->AddItem(index, card)) return nullptr;
    _cards.push_back(card.get());
    return card.get();
}

void BannerChoice::Count(int selected) {
    const std::string max = _max ? std::to_string(*_max) : "";
    // One of three selected cards with the info "heroes" reads "1/3 heroes".
    WriteText(*this, "message", std::to_string(selected) + "/" + max + " " + _info);
}

void BannerChoice::AddReveal(engine::Sequence& reveal) {
    BannerBody::AddReveal(reveal);
    float at = 0.2f;
    if (auto* const list = Q<SelectableList>()) reveal.Insert(at, list->Show());
    // Cards follow each other by 0.12 seconds, at 0.2, 0.32, 0.44 and so on. One without an
    // animation still takes its turn.
    for (Element* const card : _cards) {
        if (auto shown = ShowCard(*card)) reveal.Insert(at, std::move(shown));
        at += 0.12f;
    }
}

void BannerChooseRewards::AddCards(const BannerData& data) {
    std::set<int> known;  // an entry with several presentations gets only one card
    int place = 0;
    for (const auto& entry : data.Choices) {
        // An entry with a negative index uses its position among the choices. Indices -1, 4, 4, -1
        // give cards 0, 4 and 3: the third entry is a duplicate, but still counts as a position.
        const int inList = entry->IndexInBrokerageList, index = inList < 0 ? place : inList;
        ++place;
        if (!known.insert(index).second) continue;
        Element* const document = AddCard("RewardCard", index);
        auto* const card = document ? document->Q<RewardCard>() : nullptr;
        if (!card) continue;
        card->SetData(*entry);
        // Hidden until `ShowCard` plays the card's own entrance.
        card->HideImmediately();
    }
}

Sequence BannerChooseRewards::ShowCard(Element& card) {
    auto* const reward = card.Q<RewardCard>();
    // Null tells the reveal to insert nothing for this card.
    return reward ? reward->Show() : nullptr;
}

void BannerChooseHero::AddCards(const BannerData& data) {
    int index = 0;
    for (const heroes::ICharacterPtr& hero : data.Heroes) {
        // The index is the position in `data.Heroes`. It advances even if the card can't be added,
        // so later cards still match their heroes.
        Element* const document = AddCard("HeroCardSmall", index++);
        auto* const card = document ? document->Q<HeroCard>() : nullptr;
        if (!card) continue;
        card->SetData(hero);
        card->SetBasic(true);
        // Keeps the card invisible until its turn, when `ShowCard` fades it in.
        document->InlineStyle().SetOpacity(0);
    }
}

Sequence BannerChooseHero::ShowCard(Element& card) {
    const Sequence shown = MarbolenTweenSequence();
    shown->Insert(0, ScaleFromTo(card, 0.45f, 0.25f, 1, Ease::OutBack));
    shown->Insert(0, FadeFromTo(card, 0, 1, 0.15f, Ease::OutQuad));
    return shown;
}

BannerFeatureUnlock::BannerFeatureUnlock() : BannerBody(UnlockSlides) {}

void BannerFeatureUnlock::SetData(const BannerData& data) {
    // The labels don't match the fields of the same name: the subtitle goes on top, the title into
    // the message, and the info below.
    ShowText(*this, "title", data.SubTitle);
    WriteText(*this, "message", data.Title);
    ShowText(*this, "sub-title", data.Info);
}

void BannerFeatureUnlock::AddReveal(engine::Sequence& reveal) {
    BannerBody::AddReveal(reveal);
    reveal.Insert(0.2f, Shake(*this, {}, 0.15f, {0, 2, 0}));
}

BannerBattleStats::BannerBattleStats() : BannerBody(StatsSlides) {}

void BannerBattleStats::SetData(const BannerData& data) {
    // The heading is fixed; a title in the data is ignored.
    WriteText(*this, "title", BannerStrings::BattleStats);
    auto* const block = Q<StatsBlock>();
    if (!block) return;
    // Otherwise, the lines of an earlier fight would remain above the new ones.
    block->ClearStats();
    for (const auto& line : data.BattleStatsList) block->AddStat(line);
}

BannerUpgradeStats::BannerUpgradeStats() : BannerBody(UpgradeSlides) {}

void BannerUpgradeStats::SetData(const BannerData& data) {
    ShowStats(Q("stat-container"), data.UpgradeStatsList);
}

void BannerUpgradeStats::AddReveal(engine::Sequence& reveal) {
    BannerBody::AddReveal(reveal);
    // The stats start while their container, which begins at 0, is still sliding in.
    reveal.Insert(0.2f, RevealStats(Q("stat-container")));
}

}  // namespace ui
