# pchsum.sh <precompiled header> <the one below it>: writes <precompiled header>.sum out of the contents
# of all files that went into it, wherever they lie.
{
    echo "$2"
    sed 's/^[^:]*: //; s/\\$//' "$1.d" | xargs cat
} | sha256sum >"$1.sum"
