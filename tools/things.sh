#!/bin/sh
# Takes the pictures of the things of the world for docs/content.md, with the help of ImageMagick: tools/things.sh BUILD_FOLDER
set -e
here=$(cd "$(dirname "$0")/.." && pwd)
build=$(cd "${1:-$here/build}" && pwd)
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cat > "$work/row.play" <<STEPS
wait 1.2
picture 1
wait 1.5
picture 2
wait 1.5
picture 3
STEPS
xvfb-run -a -s "-screen 0 3200x800x24" "$build/app/lamplit" --developer --mute --seed 1 --resolution 3200x760 \
  --data "$work" --scene ThingsRow --script "$work/row.play"
cd "$work/pictures"
convert 1.png 2.png 3.png -append -resize 1600x -quality 84 "$here/docs/things.jpg"
