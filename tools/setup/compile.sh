#!/usr/bin/env bash
# compile.sh <compiler> <argument>... -MF <dependencies> -o <object> -c <source>
#
# Compiles a source file. If that is a batch (see cmake/Batches.cmake), its files are usually compiled as one.
# They are compiled separately, and their objects linked into one, if
#   - only one of them has changed. From the second change on, ccache has the results of the others.
#   - they can't be compiled together, for example because a name is ambiguous.
source=${!#} object=${*: -3:1}
[[ $source = *.batch.cpp ]] || exec "$@"
folder=${0%/tools/*}/src
mapfile -t singles < <(sed 's/^#include "\(.*\)"$/\1/' "$source")

changed=0
for single in "${singles[@]}"; do
    [ "$folder/$single" -nt "$object" ] && ((++changed))
done
if [ ! -e "$object" ] || [ $changed != 1 ]; then
    messages=$("$@" 2>&1) && { [ -z "$messages" ] || echo "$messages"; exit 0; }
    echo "$source can't be compiled as one: $(grep -m1 error: <<<"$messages")"
fi

# Only one batch at a time: if all of ninja's jobs did this at once, they could run out of memory.
exec {turn}>singles.lock && flock "$turn"
parts=() jobs=() failed=
for single in "${singles[@]}"; do
    part=$object.${#parts[@]}
    parts+=("$part")
    "${@:1:$#-6}" -MF "$part.d" -o "$part" -c "$folder/$single" &
    jobs+=($!)
done
for job in "${jobs[@]}"; do wait "$job" || failed=1; done
[ -z "$failed" ] && ld.lld-19 -r -o "$object" "${parts[@]}" && cat "${parts[@]/%/.d}" >"$object.d" &&
    rm "${parts[@]}" "${parts[@]/%/.d}"
