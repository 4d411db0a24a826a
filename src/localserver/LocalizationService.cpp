/*
 * Reads and parses the language list once, at construction, and answers each request from that
 * copy. Later changes to the file on disk show up only when the service is constructed again.
 */
#include "localserver/LocalizationService.h"

#include "base/Files.h"
#include "localserver/Server.h"
#include "zek/services/localization/common/v1/localization.methods.h"

namespace localserver {

namespace v1 = zek::services::localization::common::v1;

LocalizationService::LocalizationService(Server& server, const std::filesystem::path& folder) {
    zek::assets::localization::common::Languages languages;
    languages.ParseFromString(base::ReadFile(folder / "languages"));
    // Captures the parsed list by value, because the local variable is gone by the time requests
    // arrive.
    server.Handle(v1::LocalizationServiceMethods::GetLanguages,
                  [languages](const v1::GetLanguagesRequest&, Call&) {
                      v1::GetLanguagesResponse response;
                      *response.mutable_languages() = languages.languages();
                      return response;
                  });
}

}  // namespace localserver
