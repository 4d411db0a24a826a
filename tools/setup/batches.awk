# Divides source files into batches that are compiled as one: prints each batch as a line.
#
# A batch has neighbours. It ends before a file that has a name for itself alone (in an unnamed
# namespace, say) which another one of the batch has, too; or calls a function of that name, since it might
# call the other's. Where else it ends depends on the file's own name, so that a new file changes no
# batch but its own.

function end() {
    if (batch != "") print batch
    batch = ""
    size = 0
    split("", taken)
    split("", called)
}

# The sum's last digit is as good as thrown dice.
function is_last(path, i, sum) {
    for (i = 1; i <= length(path); i++) sum = (sum * 31 + index(letters, substr(path, i, 1))) % 65521
    return sum % 16 == 0
}

function is_others(name, names) {
    return name in names && names[name] != (name in own ? own[name] : "")
}

function clashes(name) {
    for (name in own) if (is_others(name, taken) || is_others(name, called)) return 1
    for (name in calls) if (is_others(name, taken)) return 1
    return 0
}

function add(path, name) {
    if (clashes()) end()
    for (name in calls) called[name] = name in own ? own[name] : ""
    for (name in own) taken[name] = own[name]
    batch = batch (batch == "" ? "" : " ") path
    if (++size == 12 || is_last(path)) end()
    split("", own)
    split("", calls)
}

BEGIN { letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_./-" }

FNR == 1 && NR > 1 { add(path) }
{
    path = FILENAME
    line = $0
    gsub(/\/\/.*|"[^"]*"|(::|\.|->)[A-Za-z0-9_]+/, " ", line)
    while (match(line, /[A-Za-z0-9_]+\(/)) {
        calls[substr(line, RSTART, RLENGTH - 1)]
        line = substr(line, RSTART + RLENGTH)
    }
}
/^namespace \{/ { inside = 1; next }
/^}  \/\/ namespace$/ { inside = 0; next }
/^#define / { sub(/\(.*/, "", $2); own[$2] = path; next }
/^using [^=]*;/ {  # the same in two files is no clash
    name = $2
    sub(/;.*/, "", name)
    whole = name
    sub(/.*::/, "", name)
    own[name] = whole
    next
}
/^(using|namespace) [A-Za-z_0-9]+ = / { own[$2] = $0; next }
/^(struct|class|enum|union|concept) / && inside {
    name = $2 == "class" ? $3 : $2
    sub(/[^A-Za-z0-9_].*/, "", name)
    own[name] = path
    next
}
/^[A-Za-z]/ && (inside || /^static /) && !/^(template|public|private|protected|TEST)/ {
    name = $0
    sub(/ *[(={;[].*/, "", name)
    sub(/.*[^A-Za-z0-9_]/, "", name)
    own[name] = path
}
END {
    add(path)
    end()
}
