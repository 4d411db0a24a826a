#pragma once

#include <functional>
#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"
#include "engagement/bulletins/BulletinWithState.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace engagement {

/// Whether there is a way to show mails of this kind.
bool IsBulletinType(const std::string& type);

/// What a mail says. `overrides` are its own values for variables, null for none.
BulletinPresentable PresentBulletin(const BulletinWithState::Config& config,
                                    const zek::assets::proto2any::common::Any* overrides);

namespace MessagingUtil {

/// Replaces each "$NAME" by what `valueOf` says for the name. Names are of letters and digits of
/// any script, "-" and "_"; a "$" without a name stays.
std::string Substitute(const std::string& text,
                       const std::function<std::string(const std::string&)>& valueOf);

/// The rewards in the mails that an exchange has sent, as lines of their own.
std::vector<economy::LedgerResultPtr> GetBulletinRewardsFromLedger(
    const std::vector<economy::LedgerResultPtr>& lines);

}  // namespace MessagingUtil
}  // namespace engagement
