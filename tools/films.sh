#!/bin/sh
# Shoots the films that the talents show into content/bundles/Video, with the help of FFmpeg: tools/films.sh BUILD_FOLDER [NAME...]
# Each is played by tools/films/NAME.play in the Arena. Its line "#film 15007 twice 552x700+284+0" says which talent
# it is of and what of the picture is seen. What is played twice has two halves: without the talent, and with it.
set -e
here=$(cd "$(dirname "$0")/.." && pwd)
build=$(cd "${1:-$here/build}" && pwd)
[ $# = 0 ] || shift
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cd "$here/tools/films"

shoot() {  # shoot NAME TALENT FOLDER: without a talent when that is empty
    mkdir "$work/$3"
    echo '{"AssTipShow": 1, "FirstGetSoulTip": 1}' > "$work/$3/Preferences.json"  # no hint, and the purse at once
    { cat begin.play; [ -z "$2" ] || echo "do StudyGift $2"; cat "$1.play"; } > "$work/$3/take.play"
    xvfb-run -a -s "-screen 0 1120x700x24" "$build/app/lamplit" --developer --mute --seed 1 --resolution 1120x700 \
        --scene Arena --data "$work/$3" --script "$work/$3/take.play" > "$work/$3/log" 2>&1 || { cat "$work/$3/log"; exit 1; }
}
cut_out() {  # cut_out 552x700+284+0 WIDTH: as FFmpeg has it
    echo "$1" | sed "s/\(.*\)x\(.*\)+\(.*\)+\(.*\)/crop=\1:\2:\3:\4,scale=$2:350:flags=lanczos/"
}

[ $# != 0 ] || set -- $(grep -l '^#film' ./*.play | sed 's/.*\/\(.*\).play/\1/')
for name; do
    read -r _ talent times part < "$name.play"
    rm -rf "$work/with" "$work/without"
    shoot "$name" "$talent" with
    if [ "$times" = twice ]; then
        shoot "$name" "" without
        # Dull as things are now, lit as they will be.
        set_side="-framerate 30 -i $work/without/pictures/shot-%04d.png"
        picture="[1]$(cut_out "$part" 278),eq=saturation=0.45:brightness=-0.02[now];[0]$(cut_out "$part" 278)[then];
            [now][then]hstack,pad=560:350:2:0,drawbox=278:0:4:350:0x171210:fill"
    else
        set_side=
        picture="[0]$(cut_out "$part" 560)"
    fi
    # It ends in the dark, out of which it begins again.
    length=$(find "$work/with/pictures" -name 'shot-*' | wc -l)
    # shellcheck disable=SC2086
    ffmpeg -v error -y -framerate 30 -i "$work/with/pictures/shot-%04d.png" $set_side \
        -filter_complex "$picture,fade=out:$((length - 8)):8,format=yuv420p" \
        -c:v libvpx-vp9 -b:v 0 -crf 42 -g 300 -deadline good -cpu-used 1 "$here/content/bundles/Video/$name.webm"
    ls -l "$here/content/bundles/Video/$name.webm" | awk '{print $5, $9}'
done
