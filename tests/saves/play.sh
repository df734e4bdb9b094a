#!/usr/bin/env bash
# Goes on with a save of another version to the end of its night, from the stretch that its folder is named by: play.sh SAVE LAMPLIT
set -euo pipefail
room=$(mktemp -d)
trap 'rm -r "$room"' EXIT
cp -r "$1" "$room/data"
stretch=$(basename "$1")
printf '%s\n' "until screen == MainUI 60" "do FinishLessons" "wait 1" "tap continueBtn" "until battle == plays 60" \
    "expect node == ${stretch%%-*}" "wander 0" >"$room/play"
"$2" --headless --developer --mute --seed 1 --data "$room/data" --script "$room/play"
