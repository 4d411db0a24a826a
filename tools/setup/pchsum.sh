# pchsum.sh <precompiled header> <the precompiled header that it is based on>
#
# Writes <precompiled header>.sum, a checksum of the contents of all headers that went into it. It doesn't
# depend on where they lie, so it is the same in every checkout.
{
    echo "$2"
    sed 's/^[^:]*: //; s/\\$//; s/[^ ]*\.pch\b//' "$1.d" | xargs cat
} | sha256sum >"$1.sum"
