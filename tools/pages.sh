#!/bin/sh
# Makes docs/pages.jpg, all screens in both languages, with the help of ImageMagick: tools/pages.sh BUILD_FOLDER
set -e
here=$(cd "$(dirname "$0")/.." && pwd)
build=$(cd "${1:-$here/build}" && pwd)
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

# What tests/play/texts.play opens, without its reading.
grep -v '^texts' "$here/tests/play/texts_screens.play" > "$work/texts_screens.play"
cp "$here/tests/play/everything.play" "$work"
for language in chinese english; do
    {
        echo 'until screen == MainUI 60'
        [ $language = chinese ] || echo 'do ChangeLanguage'
        cat << 'END'
do FinishLessons
wait 1.5
picture MainUI
do EnterThings
until screen == GameUI 90
until loading == false 10
wait 1
picture GameUI
play everything.play
play texts_screens.play
END
    } > "$work/$language.play"
    xvfb-run -a -s "-screen 0 1280x720x24" "$build/app/lamplit" --developer --mute --seed 1 --resolution 1280x720 \
        --data "$work/$language" --script "$work/$language.play" &
done
wait

# Each screen with its other language beside it, three of them in a row.
cd "$work"
for picture in $(ls -tr chinese/pictures); do
    [ ! -f "english/pictures/$picture" ] || pairs="$pairs chinese/pictures/$picture english/pictures/$picture"
done
# shellcheck disable=SC2086
montage $pairs -tile 6x -geometry 400x225+4+4 -background '#0E0B0A' -quality 82 "$here/docs/pages.jpg"
