#include "base/Equal.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/message_lite.h>

namespace base {
namespace {

/// Serializes a message so that equal contents give equal bytes, whatever the order of maps.
std::string Bytes(const google::protobuf::MessageLite& message) {
    std::string bytes;
    google::protobuf::io::StringOutputStream stream(&bytes);
    google::protobuf::io::CodedOutputStream output(&stream);
    output.SetSerializationDeterministic(true);
    message.SerializePartialToCodedStream(&output);
    output.Trim();
    return bytes;
}

}  // namespace

bool SameMessage(const google::protobuf::MessageLite& a, const google::protobuf::MessageLite& b) {
    return &a == &b || (a.ByteSizeLong() == b.ByteSizeLong() &&
                        a.GetTypeName() == b.GetTypeName() && Bytes(a) == Bytes(b));
}

}  // namespace base
