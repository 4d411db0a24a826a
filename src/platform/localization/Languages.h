#pragma once

#include <string>
#include <vector>

#include "base/Task.h"
#include "zek/assets/localization/common/localization.fwd.h"

namespace platform {

class Root;

/// The languages that a namespace of the server offers, for the choice before a login.
namespace Localization {

using Languages = std::vector<zek::assets::localization::common::Language>;

/// English alone.
const Languages& DefaultLanguages();

/// Asks once, on a connection of its own.
base::Task<Languages> GetLanguages(std::string url, std::string nameSpace);

/// These give the default languages where the server can't or doesn't tell.
base::Task<Languages> TryGetLanguages(std::string url, std::string nameSpace);
base::Task<Languages> TryGetLanguages(std::shared_ptr<Root> root);

}  // namespace Localization
}  // namespace platform
