#!/usr/bin/env bash
# Plays, and fails, too, unless claps of wood are heard, each from its beginning: heard.sh LAMPLIT OPTIONS...
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
"$@" --hear "$folder/heard.wav"
# The first line of each sound tells where in it it began: engine/audio/SoundLog.h
awk '!begun[$2]++ && $3 ~ /Wood_tap/ { claps++; if ($4 > 0.001) { print "a clap at", $1, "s lacks its first", $4, "s"; late++ } }
     END { print claps + 0, "claps"; exit !claps || late }' "$folder/heard.sounds"
