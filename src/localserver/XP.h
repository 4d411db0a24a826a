#pragma once

#include <cstdint>
#include <string>

#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/curves/common/curves.fwd.h"

/// Rules for reaching levels, and for feeding heroes and gears.
namespace localserver {

class AssetsService;

/// What some XP items cost and give. The price "<id>/xp" defines this for a single item.
struct Meal {
    zek::assets::brokerage::common::BrokerageListAsset Costs;
    double XP = 0;
};

/// Adds items to a meal. Throws if they aren't food of this kind; the ids of such food begin with
/// `kind`.
void AddFood(Meal& meal, AssetsService& assets, const std::string& kind, const std::string& itemId,
             int64_t quantity);

/// Throws if the meal has led to a level or XP other than the player was shown, which undoes the
/// whole exchange. This keeps an accidental second tap from using up more items.
template <class Request, class Level>
void MustBe(const Request& request, const Level& level) {
    if (level.level() != request.expected_level() || level.x_p() != request.expected_x_p()) {
        throw BadRequest("the resulting level differs from the expected one");
    }
}

struct Progress {
    int32_t Level = 0;
    int32_t XP = 0;  ///< within the level
};

/// Returns the value of a curve, which consists of polynomials for one or more ranges of `x`.
/// Returns 0 after its end.
double ValueAt(const zek::assets::curves::common::Curve& curve, double x);

/// Returns the XP that a level needs for the next one.
double XPForNextLevel(const zek::assets::curves::common::Curve& curve, int32_t level);

/// Returns the progress after gaining `xp` by such a curve. XP beyond the last level is lost.
Progress Gain(Progress now, double xp, const zek::assets::curves::common::Curve& curve,
              int32_t lastLevel);

}  // namespace localserver
