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

    float ScrollOffset = 0;  ///< where the player left the track
};

/// The season's track: a column for each level, which gets its cards when it comes near the view,
/// and one that always shows the next great reward. Here the player claims what waits, and buys
/// levels and the premium track.
class BattlePassScreen final : public Screen<BattlePassScreenData> {
public:
    /// Home, from wherever the player came.
    static void GoBack();

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    /// A level on the track.
    struct Place {
        Element* Frame = nullptr;
        BattlePassColumn* Column = nullptr;        // once it has come near the view
        BattlePassProgressBar* Behind = nullptr;   // none behind the last one
        std::optional<BattlePassColumnData> Data;  // once its cards are known
        bool IsAsked = false;
    };

    void ShowPass(const pursuits::BattlepassPtr& pass);
    void BuildTrack();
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
    pursuits::BattlepassWithState::AssetPtr _config;  // of which the track was built
    std::vector<std::shared_ptr<Place>> _places;
    std::optional<int> _chase;
    std::optional<float> _scrollBack;  // until the new columns have their places
    toolkit::ScrollView* _track = nullptr;
    StandardButton *_unlock = nullptr, *_claim = nullptr, *_addLevels = nullptr;
    economy::OfferInstancePtr _offer;
    std::vector<economy::GamestoreManager::PricePtr> _levelPrices;
    bool _isOver = false;
    base::Subscription _offers, _prices, _end;
    Animation _animShow{*this}, _animChase{*this};
};

}  // namespace ui
