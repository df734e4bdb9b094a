#!/usr/bin/env bash
# Runs ./play and ./test in a Debian of its own, with this checkout as it is, committed or not: debian.sh [SUITE], 13 if none is
# named. Where a game is built here, each of the two goes on with a save of the other. Needs root and debootstrap. The system and
# what it builds stay in build-SUITE, which makes the next time shorter.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
export suite=${1:-trixie}
if [ "$(id -u)" -ne 0 ] || ! command -v debootstrap >/dev/null; then
    echo "This needs root and the package debootstrap." >&2
    exit 1
fi

play() {  # play SCRIPT SAVE
    build/app/lamplit --headless --developer --mute --seed 1 --script "tests/play/$1.play" --data "build-$suite/$2"
}

there() {
    mount --bind "build-$suite" /mnt
    if [ ! -e /mnt/system ]; then
        rm -rf /mnt/unfinished
        debootstrap --variant=minbase "$suite" /mnt/unfinished
        mkdir /mnt/unfinished/lamplit
        mv /mnt/unfinished /mnt/system
    fi
    mount --bind . /mnt/system/lamplit
    mount --bind /mnt/build /mnt/system/lamplit/build
    mount --bind /mnt/build-sanitize /mnt/system/lamplit/build-sanitize
    mount --rbind /dev /mnt/system/dev
    mount -t proc proc /mnt/system/proc
    exec env -i HOME=/root PATH="$PATH" suite="$suite" chroot /mnt/system bash -euc "$(declare -f play)"'
        cd /lamplit
        ./play
        [ ! -e "build-$suite/from-here" ] || play growth_again from-here
        play growth from-there
        ./test'
}

mkdir -p build build-sanitize "build-$suite"/{build,build-sanitize}
rm -rf "build-$suite"/from-*
[ ! -e build/app/lamplit ] || play growth from-here
export -f play there
unshare --mount --pid --kill-child bash -euc there &  # whatever it mounts and starts ends with it
trap 'kill -9 $! 2>/dev/null || true' EXIT
wait $!
[ ! -e build/app/lamplit ] || play growth_again from-there
