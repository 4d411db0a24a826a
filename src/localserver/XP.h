#pragma once

#include <cstdint>
#include <string>

#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/curves/common/curves.fwd.h"

/// How levels are reached, and heroes and gears fed.
namespace localserver {

class AssetsService;

/// What some XP items cost and give. The price "<id>/xp" tells that of one.
struct Meal {
    zek::assets::brokerage::common::BrokerageListAsset Costs;
    double XP = 0;
};

/// Adds items to a meal. Fails where they aren't food of that kind, which their ids begin with.
void AddFood(Meal& meal, AssetsService& assets, const std::string& kind, const std::string& itemId,
             int64_t quantity);

/// Fails, and with it the whole meal, where it has led elsewhere than the player saw: a second tap
/// eats nothing.
template <class Request, class Level>
void MustBe(const Request& request, const Level& level) {
    if (level.level() != request.expected_level() || level.x_p() != request.expected_x_p()) {
        throw BadRequest("this leads to another level than expected");
    }
}

struct Progress {
    int32_t Level = 0;
    int32_t XP = 0;  ///< within the level
};

/// What the level needs for the next one: a polynomial, in one segment or in several. 0 where the
/// curve has ended.
double XPForNextLevel(const zek::assets::curves::common::Curve& curve, int32_t level);

/// Where more XP lead to by such a curve. At the last level the rest is lost.
Progress Gain(Progress now, double xp, const zek::assets::curves::common::Curve& curve,
              int32_t lastLevel);

}  // namespace localserver
