# Divides source files into batches that can be compiled as one. Prints one line per batch.
#
# Two files can't share a batch if both define the same file-local name, for example in an unnamed namespace,
# or if one defines such a name and the other uses it, because it could mean something else there.
#
# The files are divided in groups of neighbors, which don't affect each other. A group ends after a file whose
# name has a certain hash. So a new file changes only the batches of its own group.

function end_group(batch) {
    for (batch = 1; batch <= batches; batch++) print files[batch]
    batches = 0
    split("", size)
    split("", taken)
    split("", mentioned)
}

# True for about one name in 32.
function is_last(path, i, sum) {
    for (i = 1; i <= length(path); i++) sum = (sum * 31 + index(letters, substr(path, i, 1))) % 65521
    return sum % 32 == 0
}

function is_others(batch, name, names) {
    return (batch, name) in names && names[batch, name] != (name in own ? own[name] : "")
}

function clashes(batch, name) {
    for (name in own) if (is_others(batch, name, taken) || is_others(batch, name, mentioned)) return 1
    for (name in mentions) if (is_others(batch, name, taken)) return 1
    return 0
}

function add(path, batch, name) {
    for (batch = 1; size[batch] == 12 || clashes(batch); batch++) continue
    if (batch > batches) batches = batch
    for (name in mentions) mentioned[batch, name] = name in own ? own[name] : ""
    for (name in own) taken[batch, name] = own[name]
    files[batch] = size[batch]++ ? files[batch] " " path : path
    if (is_last(path)) end_group()
    split("", own)
    split("", mentions)
}

BEGIN { letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_./-" }

FNR == 1 && NR > 1 {
    add(path)
    inside = 0
}
{
    path = FILENAME
    line = $0
    gsub(/\/\/.*|"[^"]*"|(::|\.|->)[A-Za-z0-9_]+/, " ", line)
    if (inside || /^namespace \{/) {
        inside += gsub(/\{/, "(", line) - gsub(/}/, ")", line)
        if (inside < 1 && !/^}/) inside = 1  # a brace in a multi-line string literal
    }
    while (match(line, /[A-Z][A-Za-z0-9_]*|[a-z][A-Za-z0-9_]*\(/)) {
        name = substr(line, RSTART, RLENGTH)
        sub(/\(/, "", name)
        mentions[name]
        line = substr(line, RSTART + RLENGTH)
    }
}
/^namespace \{/ { next }
/^#define / { sub(/\(.*/, "", $2); own[$2] = path; next }
/^using [^=]*;/ {  # two files may import the same name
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
    end_group()
}
