# layers.sh MODULE STAMP [FOLDER]...
#
# Checks the includes of a module, whose source folder is MODULE, and fails if one of its files includes
#   - a header of a module that README.md lists further down, or
#   - a header from a higher layer of the same module. FOLDERs are its layers, lowest first; files that
#     lie directly in the module's folder are the top layer.
# Tests, benchmarks and test helpers may include anything.
#
# Creates STAMP if all is well, and STAMP.d, from which ninja knows which files to watch.
module=$1 stamp=$2
shift 2
name=${module##*/} readme=${module%/*/*}/README.md result=0
modules=$(sed -n 's/^| `\([a-z]*\)\/` .*/\1/p' "$readme" | tr '\n' ' ')

complain() { echo "$module/CMakeLists.txt:1: error: $*"; result=1; }
for folder; do
    [ -d "$module/$folder" ] || complain "FOLDERS names $folder/, which doesn't exist"
done
for folder in "$module"/*/; do
    [ -d "$folder" ] || continue  # the module has no folders
    folder=$(basename "$folder")
    case " $* testing " in
        *" $folder "*) ;;
        *) complain "$folder/ is missing in FOLDERS" ;;
    esac
done
[ $result = 0 ] || exit 1

grep -rn --include='*.h' --include='*.cpp' '^#include "[a-z]*/' "$module" |
    awk -F: -v skip=$((${#module} + 2)) -v name="$name" -v modules="$modules" -v folders="$*" '
    function layer_of(path) { return path ~ "/" ? layers[substr(path, 1, index(path, "/") - 1)] : top }
    BEGIN {
        top = split(folders, names, " ") + 1
        for (i = 1; i < top; ++i) layers[names[i]] = i
        for (i = split(modules, names, " "); i > 0; --i) positions[names[i]] = i
    }
    {
        path = substr($1, skip)
        if (path ~ /(Test|Bench|Testing)\.(h|cpp)$|(^|\/)testing\// || path == "Pch.h") next
        split($3, parts, "\"")
        included = parts[2]
        if (included ~ /\.(pb|fwd|client|methods)\.h$/) next  # generated from proto/, not part of a module
        other = substr(included, 1, index(included, "/") - 1)
        problem = ""
        if (other != name && positions[other] > positions[name] && positions[name]) {
            problem = ", but " name "/ must not depend on " other "/, a higher layer (see the modules in README.md)"
        } else if (other == name && layer_of(substr(included, length(name) + 2)) > layer_of(path)) {
            problem = " from a higher layer (see FOLDERS in " name "/CMakeLists.txt)"
        }
        if (problem) {
            printf "%s:%s: error: includes %s%s\n", $1, $2, included, problem
            failed = 1
        }
    }
    END { exit failed }' || exit 1

find "$module" -type d -o -name '*.h' -o -name '*.cpp' |
    awk -v stamp="$stamp" -v readme="$readme" 'BEGIN { printf "%s: \\\n %s", stamp, readme } { printf " \\\n %s", $0 }' >"$stamp.d"
touch "$stamp"
