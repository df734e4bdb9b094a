#!/bin/sh
# Takes the pictures of all monsters and things for docs/content.md, with the help of ImageMagick: tools/rows.sh BUILD_FOLDER
set -e
here=$(cd "$(dirname "$0")/.." && pwd)
build=$(cd "${1:-$here/build}" && pwd)
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

show() {  # show SCENE COUNT: its rows, one after the other, in front of the camera
    echo "wait 1.2" > "$work/row.play"
    for number in $(seq "$2"); do printf 'picture %s\nwait 1.5\n' "$number" >> "$work/row.play"; done
    xvfb-run -a -s "-screen 0 3200x800x24" "$build/app/lamplit" --developer --mute --seed 1 --resolution 3200x760 \
        --data "$work" --scene "$1" --script "$work/row.play"
    cd "$work/pictures"
}
paste() {  # paste NAME PICTURES...
    name=$1
    shift
    convert "$@" -append -resize 1600x -quality 84 "$here/docs/$name.jpg"
}

show MonsterRow 5
paste monsters 1.png 2.png 3.png
paste monsters-strike 4.png 5.png
show ThingsRow 3
paste things 1.png 2.png 3.png
