# pchsum.sh <precompiled header> <the one below it>: writes <precompiled header>.sum out of the contents
# of all headers that went into it, wherever they lie.
{
    echo "$2"
    sed 's/^[^:]*: //; s/\\$//; s/[^ ]*\.pch\b//' "$1.d" | xargs cat
} | sha256sum >"$1.sum"
