# Generates a header with forward declarations of the classes and enums in a *.pb.h file.
BEGIN { print "#pragma once" }
/^PROTOBUF_NAMESPACE_OPEN/ { foreign = 1 }
/^PROTOBUF_NAMESPACE_CLOSE/ { foreign = 0 }
foreign { next }
/^namespace [a-zA-Z0-9_]+ \{$/ { space[++depth] = $2; next }
/^\}  \/\/ namespace/ { depth--; next }
depth && (/^class [A-Za-z0-9_]+;$/ || /^enum [A-Za-z0-9_]+ : int \{$/) {
    path = space[1]
    for (i = 2; i <= depth; i++) path = path "::" space[i]
    sub(/ \{$/, ";")
    print "namespace " path " { " $0 " }"
}
