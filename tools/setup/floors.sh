# floors.sh <room> <stamp> [folder]...: fails where a file of the room includes one that stands above its
# own folder, or one of a room that README.md lists below its own. The folders are named from the ground
# up; what lies beside them stands on top of them all. Tests, benchmarks and their helpers may include
# everything. <stamp>.d tells ninja what to watch.
room=$1 stamp=$2
shift 2
name=${room##*/} readme=${room%/*/*}/README.md result=0
rooms=$(sed -n 's/^| `\([a-z]*\)\/` .*/\1/p' "$readme" | tr '\n' ' ')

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

grep -rn --include='*.h' --include='*.cpp' '^#include "[a-z]*/' "$room" |
    awk -F: -v skip=$((${#room} + 2)) -v name="$name" -v rooms="$rooms" -v folders="$*" '
    function floor_of(path) { return path ~ "/" ? floors[substr(path, 1, index(path, "/") - 1)] : top }
    BEGIN {
        top = split(folders, names, " ") + 1
        for (i = 1; i < top; ++i) floors[names[i]] = i
        for (i = split(rooms, names, " "); i > 0; --i) places[names[i]] = i
    }
    {
        path = substr($1, skip)
        if (path ~ /(Test|Bench|Testing)\.(h|cpp)$|(^|\/)testing\// || path == "Pch.h") next
        split($3, parts, "\"")
        included = parts[2]
        if (included ~ /\.(pb|fwd|client|methods)\.h$/) next  # of the schema, whose packages are no rooms
        other = substr(included, 1, index(included, "/") - 1)
        problem = ""
        if (other != name && places[other] > places[name] && places[name]) {
            problem = "whose room README.md lists below " name "/"
        } else if (other == name && floor_of(substr(included, length(name) + 2)) > floor_of(path)) {
            problem = "which stands above it"
        }
        if (problem) {
            printf "%s:%s: error: includes %s, %s\n", $1, $2, included, problem
            failed = 1
        }
    }
    END { exit failed }' || result=1
[ $result = 0 ] || exit 1

find "$room" -type d -o -name '*.h' -o -name '*.cpp' |
    awk -v stamp="$stamp" -v readme="$readme" 'BEGIN { printf "%s: \\\n %s", stamp, readme } { printf " \\\n %s", $0 }' >"$stamp.d"
touch "$stamp"
