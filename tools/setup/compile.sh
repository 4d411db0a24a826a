#!/usr/bin/env bash
# compile.sh <compiler> <argument>... -MF <dependencies> -o <object> -c <source>
# Compiles a source file. A batch is compiled as one. Where its sources don't go together after all, or
# only one of them has changed, each is compiled alone, and one object made of theirs: ccache has those of
# the others from the second change on.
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
    echo "$source doesn't go together: $(grep -m1 error: <<<"$messages")"
fi

# One batch at a time: with those of all of ninja's jobs at once the memory might not suffice.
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
