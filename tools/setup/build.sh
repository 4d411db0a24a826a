# Functions of ./run, ./test and ./bench that install missing packages and build.

cd "$(dirname "${BASH_SOURCE[0]}")/../.." || exit 1

fail() { echo "$*" >&2; exit 1; }

# alone <name> <command>...: runs the command while holding the lock <name>, which all processes in this
# checkout share.
alone() {
    local lock name=$1 result
    shift
    mkdir -p build || exit 1  # mkdir has printed the reason
    exec {lock}>"build/$name.lock" || exit 1
    flock "$lock"
    "$@"
    result=$?
    exec {lock}>&-
    return $result
}

# Installs the packages in packages.txt that are missing on this machine.
install_packages() {
    command -v apt-get >/dev/null || fail "Debian 12 is required: there is no apt-get here."
    local missing root=() log
    missing=$(comm -23 <(sort tools/setup/packages.txt) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Install these packages first (there is no sudo to do it for you):" $missing
        root=(sudo)
    fi
    echo "Installing $(wc -w <<<"$missing") packages."
    log=$(mktemp)
    { "${root[@]}" apt-get update -qq && "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -qq --no-install-recommends $missing; } >"$log" 2>&1 ||
        fail "Installing packages failed: $(grep -m1 '^E:' "$log" || tail -n 1 "$log") (see $log)"
    rm -f "$log"
}

# build <preset> [target]...
build() {
    alone install install_packages
    alone "$1" build_alone "$@"
}
build_alone() {
    local preset=$1 log=build/$1.log
    shift
    : >"$log" || exit 1
    if [ -f "build/$preset/build.ninja" ]; then
        echo "Building ($preset)."
    else
        echo "Building ($preset). The first build takes several minutes."
    fi
    if [ ! -f "build/$preset/build.ninja" ] && ! cmake --preset "$preset" >"$log" 2>&1; then
        grep -m1 -A6 'CMake Error' "$log"
        fail "CMake failed; see $log."
    fi
    if ! ninja -C "build/$preset" "$@" >"$log" 2>&1; then
        grep -E -m5 -A3 'error:|ninja: error' "$log"
        fail "The build failed; see $log."
    fi
}
