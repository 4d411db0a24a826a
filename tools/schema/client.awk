# Generates two headers from the services in a .proto file: the clients that call their methods (printed), and
# the constants that the local server uses to register handlers for them (written to the file `methods`).
BEGIN { if (!methods) methods = "/dev/null" }
function cpp(type) { gsub(/\./, "::", type); return type }

{ sub(/\/\/.*/, "") }
/^package / { package = $2; sub(/;/, "", package) }
/^import "/ { split($0, part, "\""); imports[++count] = part[2] }
/^service / {
    service = $2
    clients = clients sprintf("\n/// Calls %s.%s.\nstruct %sClient {\n    std::shared_ptr<platform::CallInvoker> Invoker;\n\n", package, service, service)
    names = names sprintf("\n/// The methods of %s.%s.\nnamespace %sMethods {\n", package, service, service)
}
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
    types = "<" cpp(request) ", " cpp(reply) "> " word[2]
    path = sprintf("{\"%s.%s\", \"%s\"}", package, service, word[2])
    kind = from ? "StreamMethod" : to ? "ServerStreamMethod" : "UnaryMethod"
    clients = clients "    platform::" kind types "{Invoker, " path "};\n"
    kind = from || to ? "StreamMethod" : "UnaryMethod"
    names = names "inline constexpr localserver::" kind types path ";\n"
    google = google || (request reply) ~ /google\.protobuf/
}
(/^}/ || /^service .*}/) && service {
    clients = clients "};\n"
    names = names "}  // namespace " service "Methods\n"
    service = ""
}

END {
    print "#pragma once"
    print "#pragma once" > methods
    if (!clients) exit
    print "#include \"platform/core/net/ServiceClient.h\""
    print "#include \"localserver/Method.h\"" > methods
    imports[++count] = schema
    for (i = 1; i <= count; i++) {
        sub(/\.proto$/, "", imports[i])
        if (imports[i] !~ /^google\//) print "#include \"" imports[i] ".fwd.h\""
        else if (google) print "#include <" imports[i] ".pb.h>"
    }
    print "#include \"" imports[count] ".pb.h\"" > methods
    print "\nnamespace " cpp(package) " {"
    print clients "\n}  // namespace " cpp(package)
    print "\nnamespace " cpp(package) " {" > methods
    print names "\n}  // namespace " cpp(package) > methods
}
