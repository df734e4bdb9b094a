#!/usr/bin/env bash
# Plays the levels as people do who don't know them: with detours, deaths, restarts and a game that is killed. Says from where
# the end couldn't be reached any more, and what was missing or wrong on the way, keeps that run's folder, and counts what was
# tried.
#   tests/attack/levels.sh RUNS [FIRST [LEVEL]]    each run is another one; every seventh makes no detours
set -u
cd "$(dirname "$0")/../.."
game=${LAMPLIT_GAME:-build/app/lamplit} runs=${1:-100} first=${2:-1} level=${3:-}
room=$(mktemp -d)
trap 'rm -f "$room/tried"; rmdir "$room" 2>/dev/null' EXIT

play() {  # until the level is won, through as many lives of the game as it takes
    local run=$1 levels=(17001 17002 17003) folder=$room/$1 life begins detours
    local level=${2:-${levels[run % 3]}}
    mkdir -p "$folder"
    for life in {1..20}; do
        begins="do EnterMission $level"
        [ -e "$folder/data/SaveData" ] && begins="tap continueBtn"
        detours=$((run % 7))
        [ "$life" -gt 10 ] && detours=0  # who kills the game again and again doesn't get far in a night that isn't saved
        printf '%s\n' "until screen == MainUI 60" "do FinishLessons" "wait 1" "$begins" "until battle == plays 60" \
            "wander 0.$detours" >"$folder/play"
        "$game" --headless --developer --mute --seed "$((run * 100 + life))" --data "$folder/data" --script "$folder/play" \
            >"$folder/log" 2>&1
        case $? in
            0) echo "reaches the end of $level" >>"$folder/tried" ;;
            137) ;;  # he has ended it without a word
            *) echo "fails in $level" >>"$folder/tried" ;;
        esac
        grep -ao 'detour: .*' "$folder/log" >>"$folder/tried"
        grep -q "^reaches\|^fails" "$folder/tried" && break
    done
    cat "$folder/tried" >>"$room/tried"
    grep -q "^reaches" "$folder/tried" && { rm -rf "$folder"; return 0; }
    printf 'Run %s, level %s, life %s, in %s: %s\n%s\n' "$run" "$level" "$life" "$folder" \
        "$(grep -ao 'play:.*; before that' "$folder/log")" "$(grep -a '^[0-9]* s' "$folder/log" | tail -n 16)"
    return 1
}
export -f play
export game room

seq "$first" "$((first + runs - 1))" | xargs -P "${JOBS:-$(nproc)}" -I{} bash -c "play {} $level"
faults=$?
sort "$room/tried" | uniq -c | sort -k2,2r -k1,1nr
[ $faults = 0 ] && echo "$runs runs, and the end was always within reach."
exit $faults
