#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Cancellation.h"
#include "base/Task.h"
#include "zek/services/storage/common/v1/storage.fwd.h"

/// Packs what the client hands to the platform's storage, and sends it there by itself if asked to.
namespace platform::UploadToStorage {

struct UploadToStorageOptions {
    std::string ContentType = "application/octet-stream";
    bool UseGzipCompression = true;
    std::function<void(float fractionSent)>
        Progress;  ///< on the connections' thread: keep it short
    std::string Version;
};

std::string PrepareForUpload(std::string buffer, bool zip);

zek::services::storage::common::v1::UploadContent ContentForUpload(
    std::string buffer, const UploadToStorageOptions& options = {});

/// None for an empty text.
std::optional<zek::services::storage::common::v1::UploadContent> JSONContentForUpload(
    std::string json, UploadToStorageOptions options = {});

/// Both PUT to an address that carries its own permission.
base::Task<> UploadJSON(std::string signedUrl, std::string json,
                        UploadToStorageOptions options = {},
                        base::CancellationToken cancellationToken = {});
base::Task<> UploadBuffer(std::string signedUrl, std::string buffer,
                          UploadToStorageOptions options = {},
                          base::CancellationToken cancellationToken = {});

}  // namespace platform::UploadToStorage
