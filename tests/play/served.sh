#!/bin/sh
# Plays with the game's server beside it: served.sh GAMESERVER LAMPLIT OPTIONS... SERVER in the script becomes its address.
set -eu
gameserver=$1
shift
folder=$(mktemp -d)
"$gameserver" >"$folder/address" &
trap 'kill $!; rm -r "$folder"' EXIT
until [ -s "$folder/address" ]; do sleep 0.05; done
for word; do
    shift
    case $word in *.play)
        script=$folder/$(basename "$word")
        sed "s|SERVER|$(cat "$folder/address")|" "$word" >"$script"
        word=$script ;;
    esac
    set -- "$@" "$word"
done
"$@"
