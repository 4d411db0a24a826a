/*
 * Covers the round trip through the any container, the two ways to name a type, and malformed
 * bytes.
 */
#include "platform/assets/Any.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"

namespace zek::assets::proto2any::common {
namespace {

using services::errors::common::v1::AuthenticationErrorDetails;
using services::errors::common::v1::StatusErrorDetails;

TEST(Any, IsOfATypeByItsUrlOrItsHash) {
    StatusErrorDetails message;
    message.set_code(7);
    const Any packed = Pack(message);
    EXPECT_EQ(packed.type_url_any(), "");
    EXPECT_EQ(Unpack<StatusErrorDetails>(packed).code(), 7);
    EXPECT_FALSE(TryUnpack<AuthenticationErrorDetails>(packed));
    EXPECT_THROW(Unpack<AuthenticationErrorDetails>(packed), base::InvalidOperationError);

    Any named;
    EXPECT_FALSE(Is<StatusErrorDetails>(named));
    named.set_type_url_any("type.googleapis.com/zek.services.errors.common.v1.StatusErrorDetails");
    // The value is still empty, and empty bytes parse as a message with default fields, so
    // unpacking succeeds.
    EXPECT_TRUE(TryUnpack<StatusErrorDetails>(named));
    // The URL still names the status type while the hash now names the other one, so this shows
    // that a matching hash is enough even when the URL disagrees.
    named.set_type_hash(Pack(AuthenticationErrorDetails()).type_hash());
    EXPECT_TRUE(Is<AuthenticationErrorDetails>(named));
}

TEST(Any, RefusesMalformedBytes) {
    Any any = Pack(StatusErrorDetails());
    // In a lone 0xff byte the continuation bit announces another byte that never comes, so no
    // field tag can be read.
    any.set_value("\xff");
    EXPECT_THROW(Unpack<StatusErrorDetails>(any), base::FormatError);
    EXPECT_FALSE(TryUnpack<StatusErrorDetails>(any));
}

TEST(Any, UsesTheServersHash) {
    // FNV-1a of "type.googleapis.com/zek.assets.proto2any.common.Any", computed independently.
    EXPECT_EQ(Pack(Any()).type_hash(), 0xa988ab67u);
}

}  // namespace
}  // namespace zek::assets::proto2any::common
