#pragma once

#include "economy/gamestore/GamestoreManager.h"
#include "economy/offers/Offers.h"
#include "screens/battlepass/BattlePassWidgets.h"
#include "ui/foundation/screens/Screen.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

class StandardButton;

struct BattlePassScreenData : ScreenData {
    BattlePassScreenData();

    float ScrollOffset = 0;  ///< scroll position at which the player left the track
};

/// The season's track: a column for each level, whose cards are created when it comes near the
/// viewport, and a fixed column that always shows the next major reward. Here the player claims
/// rewards, and buys levels and the premium track.
class BattlePassScreen final : public Screen<BattlePassScreenData> {
public:
    /// Returns to the home screen, whichever screen the player came from.
    static void GoBack();
    /// Tells the player that the season has ended, and then returns to the home screen.
    static void TellEnd();

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    /// A level on the track.
    struct Place {
        Element* Frame = nullptr;
        BattlePassColumn* Column = nullptr;        // null until it comes near the viewport
        BattlePassProgressBar* Behind = nullptr;   // to the next level; null for the last one
        std::optional<BattlePassColumnData> Data;  // unset until its rewards are loaded
        bool IsAsked = false;
    };

    void ShowPass(const pursuits::BattlepassPtr& pass);
    void BuildTrack();
    void LetColumnsIn();
    void ShowProgress();
    void ShowButtons();
    void FollowScroll();
    void FollowPrices();
    void FollowEnd();
    void EndSeason();

    void AskForCards(int place);
    void ShowCards(int place);
    void ShowChase(std::optional<int> place);

    void AskForPremium();
    base::Task<> AskForLevels();

    pursuits::BattlepassPtr _pass;
    pursuits::BattlepassWithState::AssetPtr _config;  // the config that the track was built from
    std::vector<std::shared_ptr<Place>> _places;
    std::optional<int> _chase;
    std::optional<float> _scrollBack;  // offset to restore after the new columns' layout
    toolkit::ScrollView* _track = nullptr;
    StandardButton *_unlock = nullptr, *_claim = nullptr, *_addLevels = nullptr;
    economy::OfferInstancePtr _offer;
    std::vector<economy::GamestoreManager::PricePtr> _levelPrices;
    bool _isOver = false;
    base::Subscription _offers, _prices, _end;
    Animation _animShow{*this}, _animColumns{*this}, _animChase{*this};
};

}  // namespace ui
