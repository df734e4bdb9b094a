# Read by ./play and ./test: installs what is missing and builds. Says little, and shows the log when something fails.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

show() {  # show WHAT PERCENT: on one line, or without a terminal a line for each tenth
    if [ -t 2 ]; then
        printf '\r%s, %d %%' "$1" "$2" >&2
    elif (($2 / 10 > shown / 10)); then
        echo "$1, $2 %" >&2
    fi
    shown=$2
}

tell_progress() {  # tell_progress WHAT: passes on what ninja or apt-get says, and tells how far it is
    local what=$1 line did=0 all=0 shown=0
    [ -t 2 ] && printf '%s' "$what" >&2 || echo "$what" >&2
    while IFS= read -r line || [ -n "$line" ]; do
        printf '%s\n' "$line"
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
            did=${BASH_REMATCH[1]} all=${BASH_REMATCH[2]}
        elif [[ $line =~ ([0-9]+)\ newly\ installed ]]; then
            did=0 all=$((3 * BASH_REMATCH[1]))
        elif [[ $line =~ ^(Get:|Unpacking |Setting up ) ]]; then
            did=$((did + 1))
        fi
        ((did > all || did * 100 <= shown * all)) || show "$what" $((did * 100 / all))
    done
    [ ! -t 2 ] || echo >&2
}

explain() {  # explain LOG: what to do about faults that others tell in riddles
    local log=$1
    command -v apt-get >/dev/null || log+="Unable to locate package"
    case $log in
        *"No space left on device"* | *"reason: Success"*) echo "The disk is full: please make room, as a build takes 600 MB." ;;
        *"Killed signal"* | *"[Killed]"*) echo "The memory is full: close other programs, and start again." ;;
        *"create symbolic link"*) echo "This disk can't hold all that a build needs: copy $PWD to your home folder." ;;
        *"Unable to locate package"* | *"no installation candidate"*)
            echo "Only Debian 12 and 13 have all that the game needs. Other systems play it in a container:"
            echo "distrobox create --image debian:13 --name lamplit && distrobox enter lamplit -- ./play" ;;
    esac
}

quietly() {  # quietly WHAT COMMAND...: its output only when it fails, but for warnings
    local what=$1 log file
    shift
    if ! log=$(LANGUAGE=C "$@" 2>&1 | tell_progress "$what"); then
        echo "$log" | tail -n 60 >&2
        file=$(mktemp) && echo "$log" >"$file" && echo "$what: failed, the whole log is $file" >&2
        explain "$log" >&2
        return 1
    fi
    echo "$log" | grep -A 4 "warning: " >&2 || true
}

install_packages() {
    local wanted missing by_hand root=()
    command -v apt-get >/dev/null || return 0  # what is there may do
    wanted=$(grep -v '^#' tools/packages.txt)
    # shellcheck disable=SC2086
    missing=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u |
        comm -13 - <(sort -u <<<"$wanted")) || true
    [ -n "$missing" ] || return 0
    by_hand="Please install these packages first, as root: apt-get install ${missing//$'\n'/ }"
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null || { echo "$by_hand" >&2; return 1; }
        root=(sudo -p $'\n[sudo] password for %p: ')  # on a line of its own
    fi
    quietly "Looking for packages" "${root[@]}" apt-get update || { echo "$by_hand" >&2; return 1; }
    # shellcheck disable=SC2086
    quietly "Installing $(wc -w <<<"$missing") packages" "${root[@]}" env DEBIAN_FRONTEND=noninteractive LC_ALL=C \
        apt-get install -y --no-install-recommends $missing
}

build() {  # build FOLDER TARGET [cmake options...]
    local folder=$1 target=$2 place old="" way cache
    shift 2
    [[ $PWD != *[][\<\>\|\"\#\;\\]* ]] ||
        { echo "Nothing can be built in $PWD: please rename the folder, without any of [ ] < > | \" # ; \\" >&2; return 1; }
    place=$(sed -n 's/^# For build in directory: //p' "$folder/CMakeCache.txt" 2>/dev/null) || true
    if [ -n "$place" ] && ! [ "$place" -ef "$folder" ]; then
        old="This folder was moved or copied: what was built in $place is built anew."
    elif [[ $(ldd "$folder"/{app/lamplit,engine/libfilms.so,tools/{art,sounds,tables,texts}} 2>&1) == *"not found"* ]]; then
        old="The system has other libraries than when the game was built: it is built anew."
    fi
    if ! { mkdir -p "$folder" && : >>"$folder/.ninja_log"; } 2>/dev/null; then
        # Somebody else's, or on a disk that only reads: what is whole can be played as it is.
        way="Copy $PWD to a folder of your own."
        [ -O . ] || way="Let $(stat -c %U .) start ./play once, or copy $PWD to a folder of your own."
        [ ! -w . ] || way="It is yours again after: sudo chown -R $(id -un) ${PWD@Q}/$folder"
        if [ "$target" != lamplit ] || [ ! -e "$folder/app/lamplit" ] || [ -n "$old" ]; then
            echo "Nothing can be built here, as you can't write in $PWD/$folder. $way" >&2
            return 1
        fi
        [ -z "$(find app content engine framework game tools -newer "$folder/.ninja_log" -print -quit)" ] ||
            echo "The game has changed since it was built, and may have faults, as you can't write in $PWD/$folder. $way" >&2
        return 0
    fi
    if [ -n "$old" ]; then
        echo "$old" >&2
        rm -f "$folder"/{build.ninja,.ninja_log,app/lamplit}  # without its log ninja takes nothing for done
    fi
    export NINJA_STATUS='[%f/%t] '
    # Checkouts share what is compiled, but ccache misreads blanks and $ in their names.
    [[ $PWD == *[\ $]* ]] || export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1
    # It refuses to compile where it can't write, as without a home, or where root has been.
    cache=$(ccache --get-config cache_dir 2>/dev/null) || true
    { mkdir -p "$cache" && [ -z "$(find "$cache" -maxdepth 2 -type d ! -writable -print -quit)" ]; } 2>/dev/null ||
        export CCACHE_DISABLE=1
    # Sources go to the compiler in batches, as much of its time is headers. For work on one room, a folder of
    # its own without this option compiles file by file.
    [ -f "$folder/build.ninja" ] || quietly "Preparing $folder" cmake --fresh -G Ninja -S . -B "$folder" -DCMAKE_UNITY_BUILD=ON "$@"
    [ -e "$folder/app/lamplit" ] ||
        echo "This happens once and takes three to ten minutes. Later builds only do what has changed." >&2
    # A compiler may take 1.5 GB: on small machines fewer run at a time than there are cores.
    local jobs=$(($(awk '/^MemAvailable/ { print $2 }' /proc/meminfo) / 1500000)) most=$(($(nproc) + 2))
    quietly "Building" cmake --build "$folder" --target "$target" --parallel $((jobs < 1 ? 1 : jobs < most ? jobs : most)) &&
        touch "$folder/.ninja_log"  # also where nothing had to be done: others ask it how old the build is
}
