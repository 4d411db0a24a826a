/*
 * Derives the price id, the price context and the XP item prefix of a gear from its template and
 * id.
 */
#include "heroes/gears/GearsUtils.h"

#include "heroes/gears/GearsManager.h"

namespace heroes::GearsUtils {

std::string GetGearPriceId(const GearWithState& gear) { return gear.Now()->TemplateID + "/base"; }

economy::GamestoreManager::PriceContext NewGearContext(const std::string& gearId) {
    return {{GearsManager::BrokerContextGearID, gearId}};
}

std::string GetXPItemPrefix(const GearWithState& gear) {
    using namespace GearConstants;
    // The four rune tags share one prefix: "m" and "t" both give "gxp/rune", whereas a tag "x"
    // would give "gxp/x".
    const std::string tag = gear.Now()->Template->socket_tag();
    for (const char* rune :
         {SocketTagMight, SocketTagResilience, SocketTagAgility, SocketTagTactics}) {
        if (tag == rune) return "gxp/rune";
    }
    return "gxp/" + tag;
}

}  // namespace heroes::GearsUtils
