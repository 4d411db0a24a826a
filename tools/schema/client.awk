# Writes a header with a client for each service of a schema: one member per method, to be called.
function cpp(type) { gsub(/\./, "::", type); return type }

{ sub(/\/\/.*/, "") }
/^package / { package = $2; sub(/;/, "", package) }
/^import "/ { split($0, part, "\""); imports[++count] = part[2] }
/^service / { service = $2; services = services sprintf("\n/// Calls %s.%s.\nstruct %sClient {\n    std::shared_ptr<platform::CallInvoker> Invoker;\n\n", package, service, service) }
/^ *rpc / { rpc = ""; reading = 1 }
reading { rpc = rpc " " $0 }
reading && /returns *\([^)]*\)/ {
    reading = 0
    gsub(/[(){;]/, " ", rpc)
    split(rpc, word, " ")  # rpc Name [stream] Request returns [stream] Reply
    at = 3
    from = word[at] == "stream"; at += from; request = word[at]
    at += 2
    to = word[at] == "stream"; at += to; reply = word[at]
    kind = from ? "StreamMethod" : to ? "ServerStreamMethod" : "UnaryMethod"
    services = services sprintf("    platform::%s<%s, %s> %s{Invoker, {\"%s.%s\", \"%s\"}};\n", \
        kind, cpp(request), cpp(reply), word[2], package, service, word[2])
    google = google || (request reply) ~ /google\.protobuf/
}
(/^}/ || /^service .*}/) && service { services = services "};\n"; service = "" }

END {
    print "#pragma once"
    if (!services) exit
    print "#include \"platform/core/net/ServiceClient.h\""
    imports[++count] = schema
    for (i = 1; i <= count; i++) {
        sub(/\.proto$/, "", imports[i])
        if (imports[i] !~ /^google\//) print "#include \"" imports[i] ".fwd.h\""
        else if (google) print "#include <" imports[i] ".pb.h>"
    }
    print "\nnamespace " cpp(package) " {"
    print services "\n}  // namespace " cpp(package)
}
