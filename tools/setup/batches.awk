# Divides source files into batches that are compiled as one: prints each batch as a line.
#
# A batch has neighbours. It ends before a file that has a name for itself alone (in an
# unnamed namespace, say) which another one of the batch has, too. Where else it ends depends on the
# file's own name, so that a new file changes no batch but its own.

function end() {
    if (batch != "") print batch
    batch = ""
    size = 0
    split("", taken)
}

# The sum's last digit is as good as thrown dice.
function is_last(path, i, sum) {
    for (i = 1; i <= length(path); i++) sum = (sum * 31 + index(letters, substr(path, i, 1))) % 65521
    return sum % 16 == 0
}

function add(path, name) {
    for (name in own) if (name in taken && taken[name] != own[name]) { end(); break }
    for (name in own) taken[name] = own[name]
    batch = batch (batch == "" ? "" : " ") path
    if (++size == 12 || is_last(path)) end()
    split("", own)
}

BEGIN { letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_./-" }

FNR == 1 && NR > 1 { add(path) }
{ path = FILENAME }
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
/^(using|namespace) [A-Za-z_]+ = / { own[$2] = $0; next }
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
