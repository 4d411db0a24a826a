# floors.sh <room> <stamp> [folder]...: fails where a file of the room includes one that stands above its
# own folder. The folders are named from the ground up; what lies beside them stands on top of them all.
# Tests, benchmarks and their helpers may include everything. <stamp>.d tells ninja what to watch.
room=$1 stamp=$2
shift 2
name=${room##*/} result=0

complain() { echo "$room/CMakeLists.txt:1: error: $*"; result=1; }
for folder; do
    [ -d "$room/$folder" ] || complain "there is no folder $folder/"
done
for folder in "$room"/*/; do
    [ -d "$folder" ] || continue  # there is none
    folder=$(basename "$folder")
    case " $* testing " in
        *" $folder "*) ;;
        *) complain "FOLDERS doesn't say where $folder/ stands" ;;
    esac
done

grep -rn --include='*.h' --include='*.cpp' "^#include \"$name/" "$room" |
    awk -F: -v skip=$((${#room} + 2)) -v name="$name" -v folders="$*" '
    function floor_of(path) { return path ~ "/" ? floors[substr(path, 1, index(path, "/") - 1)] : top }
    BEGIN {
        top = split(folders, names, " ") + 1
        for (i = 1; i < top; ++i) floors[names[i]] = i
    }
    {
        path = substr($1, skip)
        if (path ~ /(Test|Bench|Testing)\.(h|cpp)$|(^|\/)testing\// || path == "Pch.h") next
        split($3, parts, "\"")
        if (floor_of(substr(parts[2], length(name) + 2)) > floor_of(path)) {
            printf "%s:%s: error: includes %s, which stands above it\n", $1, $2, parts[2]
            failed = 1
        }
    }
    END { exit failed }' || result=1
[ $result = 0 ] || exit 1

find "$room" -type d -o -name '*.h' -o -name '*.cpp' |
    awk -v stamp="$stamp" 'BEGIN { printf "%s:", stamp } { printf " \\\n %s", $0 }' >"$stamp.d"
touch "$stamp"
