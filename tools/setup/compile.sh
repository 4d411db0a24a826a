#!/usr/bin/env bash
# compile.sh <compiler> <argument>... -MF <dependencies> -o <object> -c <source>
# Compiles a source file. Where the sources of a batch don't go together after all, each is compiled
# alone, and one object made of theirs.
source=${!#} object=${*: -3:1}
[[ $source = *.batch.cpp ]] || exec "$@"
messages=$("$@" 2>&1) && { [ -z "$messages" ] || echo "$messages"; exit 0; }

echo "$source doesn't go together: $(grep -m1 error: <<<"$messages")"
parts=()
for single in $(sed 's/^#include "\(.*\)"$/\1/' "$source"); do
    part=$object.${#parts[@]}
    parts+=("$part")
    "${@:1:$#-6}" -MF "$part.d" -o "$part" -c "${0%/tools/*}/src/$single" || exit 1
done
ld.lld-19 -r -o "$object" "${parts[@]}" && cat "${parts[@]/%/.d}" >"$object.d" &&
    rm "${parts[@]}" "${parts[@]/%/.d}"
