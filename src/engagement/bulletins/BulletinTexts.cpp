/*
 * Turns a mail's template and variables into display texts, and extracts the rewards of sent mails
 * from ledger lines. PresentBulletin picks a presenter by the template's type; the presenter
 * unpacks the template, collects the values of the variables in a map and fills the texts through
 * Substitute. IsBulletinType uses the same lookup, so a type is displayable exactly if it has a
 * presenter. GetBulletinRewardsFromLedger is independent of this path. Nothing is stored between
 * calls.
 */
#include "engagement/bulletins/BulletinTexts.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <map>

#include "base/Text.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/compoundbulletin.pb.h"
#include "messaging/assets/bulletin/common/bulletin/simplebulletin.pb.h"
#include "platform/assets/Any.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace engagement {
namespace {

using namespace messaging::assets::bulletin::common::bulletin;
using zek::assets::proto2any::common::Any;
using zek::assets::proto2any::common::TryUnpack;

using Values = std::map<std::string, std::string>;
using ValueOf = std::function<std::string(const std::string&)>;

/// Adds the payload's values, which replace existing ones. Returns false if the payload has another
/// type.
template <class Payload>
bool Add(const Any& any, Values& values) {
    const auto payload = TryUnpack<Payload>(any);
    if (!payload) return false;
    // If a payload contains a key twice, the later pair wins.
    for (const auto& pair : payload->data()) values[pair.key()] = pair.value();
    return true;
}

// Both pointers in the config must be set, which PresentBulletin checks before it calls a
// presenter. Values are added from general to specific, and later ones win: with A=1 and B=2 in
// the subtemplate and A=3 in the overrides, the texts get A=3 and B=2.
template <class Template, class Payload, class F>
BulletinPresentable Present(const BulletinWithState::Config& config, const Any* overrides,
                            F present) {
    const auto shown = TryUnpack<Template>(config.Template->data().type_data().data());
    const auto& subtemplate = *config.Subtemplate;
    Values values;
    // A missing payload is fine, but one of the wrong type discards the whole mail, so the result
    // is `monostate` and not a text with gaps.
    if (!shown ||
        (subtemplate.has_payload() && !Add<Payload>(subtemplate.payload().data(), values)) ||
        (overrides && !Add<Payload>(*overrides, values))) {
        return {};
    }
    // Set last, so that neither payload can replace the player's name.
    if (config.PlayerName) values["PLAYERNAME"] = *config.PlayerName;
    // The function refers to the local map, so `present` must fill its texts before it returns and
    // must not keep it.
    return present(*shown, [&values](const std::string& text) {
        return MessagingUtil::Substitute(text, [&values](const std::string& name) {
            const auto found = values.find(name);
            return found == values.end() ? name : found->second;
        });
    });
}

BulletinPresentable PresentSimple(const BulletinWithState::Config& config, const Any* overrides) {
    return Present<SimpleBulletinTemplate, SimpleBulletinPayload>(
        config, overrides, [](const SimpleBulletinTemplate& shown, const ValueOf& fill) {
            return SimpleBulletinPresentable{fill(shown.title_localized().translated()),
                                             fill(shown.body_localized().translated())};
        });
}

// The type and the icon are passed on as they are; the image URL is filled like the texts, so
// variables can select the image.
BulletinPresentable PresentCompound(const BulletinWithState::Config& config, const Any* overrides) {
    return Present<CompoundBulletinTemplate, CompoundBulletinPayload>(
        config, overrides, [](const CompoundBulletinTemplate& shown, const ValueOf& fill) {
            return CompoundBulletinPresentable{shown.type(),
                                               shown.icon(),
                                               fill(shown.title_localized().translated()),
                                               fill(shown.subtitle_localized().translated()),
                                               fill(shown.body_localized().translated()),
                                               fill(shown.image_url())};
        });
}

using Presenter = BulletinPresentable (*)(const BulletinWithState::Config&, const Any*);

// A new kind of mail needs a presenter here and an alternative in BulletinPresentable.
Presenter PresenterOf(const std::string& type) {
    if (type == "bulletin:simple") return PresentSimple;
    if (type == "bulletin:compound") return PresentCompound;
    return nullptr;
}

}  // namespace

bool IsBulletinType(const std::string& type) { return PresenterOf(type) != nullptr; }

BulletinPresentable PresentBulletin(const BulletinWithState::Config& config, const Any* overrides) {
    const auto present = config.Template && config.Subtemplate
                             ? PresenterOf(config.Template->data().type())
                             : nullptr;
    return present ? present(config, overrides) : BulletinPresentable();
}

// Copies the text up to each "$", then appends the value and goes on behind the name. In "Hi
// $PLAYERNAME!" the "$" is at 3 and the name ends at 14, where the search continues. Inserted
// values aren't searched again, so a "$" in a value stays as it is.
std::string MessagingUtil::Substitute(const std::string& text, const ValueOf& valueOf) {
    const auto nameEnd = [&text](size_t start) {
        const auto size = static_cast<int32_t>(text.size());
        // Reads whole code points, because a letter can take several bytes. U8_NEXT moves `at`
        // past the sign, so `before` is kept as the end of the name. Names are as long as
        // possible: "$A-1" asks for "A-1", not for "A".
        for (auto at = static_cast<int32_t>(start); at < size;) {
            const int32_t before = at;
            UChar32 sign = 0;
            U8_NEXT(text.data(), at, size, sign);
            // The sign is negative for malformed UTF-8, which ends the name.
            const bool isInName = sign == '-' || sign == '_' || (sign >= 0 && u_isalnum(sign));
            if (!isInName) return static_cast<size_t>(before);
        }
        return text.size();
    };
    std::string filled;
    size_t at = 0;
    for (size_t dollar; (dollar = text.find('$', at)) != std::string::npos;) {
        const size_t end = nameEnd(dollar + 1);
        const std::string name = text.substr(dollar + 1, end - dollar - 1);
        filled.append(text, at, dollar - at);
        filled += name.empty() ? "$" : valueOf(name);
        // This is at least one past the "$", even without a name, so the loop always advances. In
        // "$$A" the first "$" is kept and the second starts the name "A".
        at = end;
    }
    return filled.append(text, at);
}

std::vector<economy::LedgerResultPtr> MessagingUtil::GetBulletinRewardsFromLedger(
    const std::vector<economy::LedgerResultPtr>& lines) {
    std::vector<economy::LedgerResultPtr> rewards;
    for (const auto& line : lines) {
        const auto& sent = line->Line();
        const auto& extra = sent.extra().fields();
        const auto list = extra.find("rew");
        if (sent.op() != zek::services::brokerage::common::OP_GIVE || sent.type() != "bul" ||
            list == extra.end()) {
            continue;
        }
        // A value that isn't a list yields an empty one here, and so no rewards. Likewise, an
        // entry that isn't an object has no fields and is skipped below.
        for (const auto& value : list->second.list_value().values()) {
            const auto& fields = value.struct_value().fields();
            const auto id = fields.find("id");
            const auto type = fields.find("t");
            const auto quantity = fields.find("q");
            if (id == fields.end() || type == fields.end() || quantity == fields.end()) continue;
            // The quantity is a text that may have spaces and a plus sign: " +5 " becomes 5.
            auto number = base::Trim(quantity->second.string_value());
            if (number.starts_with('+')) number.remove_prefix(1);
            const auto reward = std::make_shared<economy::LedgerResult::Message>();
            reward->set_type(type->second.string_value());
            reward->set_i_d(id->second.string_value());
            // An unreadable quantity counts as 1, so the reward is still listed.
            reward->set_q(base::ParseNumber<double>(number).value_or(1));
            // The exchange id and the parents come from the line that sent the mail, so each
            // reward stays linked to that exchange.
            reward->set_exchange_entry_i_d(sent.exchange_entry_i_d());
            *reward->mutable_parents() = sent.parents();
            rewards.push_back(std::make_shared<const economy::LedgerResult>(reward));
        }
    }
    return rewards;
}

}  // namespace engagement
