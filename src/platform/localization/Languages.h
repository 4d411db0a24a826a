#pragma once

#include <string>
#include <vector>

#include "base/Task.h"
#include "zek/assets/localization/common/localization.fwd.h"

namespace platform {

class Root;

/// The languages that a namespace of the server offers, from which the player can choose before a
/// login.
namespace Localization {

using Languages = std::vector<zek::assets::localization::common::Language>;

/// Returns only English.
const Languages& DefaultLanguages();

/// Sends a single request, on a separate connection.
base::Task<Languages> GetLanguages(std::string url, std::string nameSpace);

/// These functions return the default languages if the server can't be reached or offers none.
base::Task<Languages> TryGetLanguages(std::string url, std::string nameSpace);
base::Task<Languages> TryGetLanguages(std::shared_ptr<Root> root);

}  // namespace Localization
}  // namespace platform
