/*
 * Turns items into XP and XP into levels. AddFood collects the costs and XP of a meal, and Gain
 * then spends XP level by level, at the prices that XPForNextLevel reads from a curve.
 */
#include "localserver/XP.h"

#include <cmath>

#include "base/PortableMath.h"
#include "economy/assets/gamestore/common/gamestore.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace localserver {

using zek::assets::curves::common::Curve;

void AddFood(Meal& meal, AssetsService& assets, const std::string& kind, const std::string& itemId,
             int64_t quantity) {
    const auto price = assets.Find<economy::assets::gamestore::common::Price>(itemId + "/xp");
    if (!price || !itemId.starts_with(kind) || quantity < 1) {
        throw BadRequest("this item can't be used as XP: " + itemId);
    }
    auto& item = *meal.Costs.add_entries();
    item.set_type("itm");
    item.set_i_d(itemId);
    item.set_quantity(std::to_string(quantity));
    // The price comes on top of the item itself, which was added above.
    meal.Costs.MergeFrom(Times(price->buy_price(), static_cast<double>(quantity)));
    meal.XP += QuantityOf(price->entry()) * static_cast<double>(quantity);
}

double ValueAt(const Curve& curve, double at) {
    // Use the same number types as the clients, because both must arrive at the same level or
    // price.
    const auto x = static_cast<float>(at);
    // The first segment that contains x counts. The start is inclusive and the end exclusive, so
    // adjoining segments can share a bound; a missing bound leaves that side open.
    for (const auto& segment : curve.segments()) {
        if ((segment.has_start() && x < segment.start()) ||
            (segment.has_end() && x >= segment.end())) {
            continue;
        }
        const auto& p = segment.polynomial();
        using base::PortableMath::Pow;
        return p.a() * Pow(x, 4) + p.b() * Pow(x, 3) + p.c() * (x * x) + p.d() * x + p.e();
    }
    return 0;
}

double XPForNextLevel(const Curve& curve, int32_t level) {
    return std::ceil(ValueAt(curve, level));
}

Progress Gain(Progress now, double xp, const Curve& curve, int32_t lastLevel) {
    double left = now.XP + xp;
    while (now.Level < lastLevel) {
        const double needed = XPForNextLevel(curve, now.Level);
        // With 50 XP, a gain of 100 and a need of 100, the level rises and 50 remain. A need below
        // 1, such as the 0 outside the curve's segments, ends the climb, as levels would otherwise
        // be free.
        if (needed < 1 || left < needed) break;
        left -= needed;
        ++now.Level;
    }
    now.XP = now.Level < lastLevel ? static_cast<int32_t>(left) : 0;
    return now;
}

}  // namespace localserver
