#pragma once

#include <functional>
#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"
#include "engagement/bulletins/BulletinWithState.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace engagement {

/// Returns whether mails of this type can be displayed.
bool IsBulletinType(const std::string& type);

/// Returns the texts of a mail. `overrides` contains the mail's own values for variables; null if
/// there are none.
BulletinPresentable PresentBulletin(const BulletinWithState::Config& config,
                                    const zek::assets::proto2any::common::Any* overrides);

namespace MessagingUtil {

/// Replaces each "$NAME" with what `valueOf` returns for the name. Names consist of letters and
/// digits of any script, "-" and "_". A "$" without a name is kept.
std::string Substitute(const std::string& text,
                       const std::function<std::string(const std::string&)>& valueOf);

/// Returns the rewards of the mails that an exchange has sent, as separate lines.
std::vector<economy::LedgerResultPtr> GetBulletinRewardsFromLedger(
    const std::vector<economy::LedgerResultPtr>& lines);

}  // namespace MessagingUtil
}  // namespace engagement
