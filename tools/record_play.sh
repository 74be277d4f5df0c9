#!/bin/bash
# Plays the game for about a minute in a virtual display, and records its sound through OpenAL's file output.
#   tools/record_play.sh FOLDER    writes play.wav, its spectrogram play.png, and the times of the actions
set -eo pipefail
folder=$(realpath -m "${1:?name the folder for the recording}")
cd "$(dirname "$0")/.."
source tools/build.sh
install "${PACKAGES[@]}" xvfb evilwm xdotool sox
build play

mkdir -p "$folder"
rm -f "$folder"/{mix.wav,output,actions}
home=$(mktemp -d)
trap 'set +e; kill $game $manager 2>/dev/null; wait $manager; kill $screen; rm -rf "$home"' EXIT
printf 'drivers = wave\nsample-type = int16\nchannels = stereo\nfrequency = 48000\n[wave]\nfile = %s\n' \
    "$folder/mix.wav" >"$home/openal.conf"

exec {ready}< <(exec Xvfb -displayfd 1 -screen 0 720x1280x24 -nolisten tcp 2>/dev/null)
screen=$!
read -r -u "$ready" display
export DISPLAY=:$display
evilwm -fn fixed &
manager=$!
HOME=$home ALSOFT_CONF=$home/openal.conf build/play/zephrun >"$folder/output" &
game=$!

wait_for() { timeout 60 sh -c "until grep -q '^$1$' '$folder/output'; do sleep 0.05; done"; }
# act NAME SECONDS INPUT...: notes the recording's length so far, sends the input and waits.
act() {
    awk "BEGIN { printf \"%6.2f $1\n\", $(stat -c %s "$folder/mix.wav") / 4 / 48000 }" >>"$folder/actions"
    xdotool "${@:3}" sleep "$2"
}
tap() { act "$1" "$2" mousemove "$3" "$4" click 1; }

wait_for "first page"
sleep 3
tap splash 3 360 1145
tap start 0 360 1145
wait_for "first run"
sleep 6
act jump 1 key Up
act pause 3 key Escape
tap settings 1.5 500 880
tap "music off" 2 360 590
tap "effects off" 1 360 740
act resume 2.2 key Escape
act "silent roll" 0.6 key Down
act pause 1.5 key Escape
tap settings 1 500 880
tap "effects on" 1.5 360 740
tap "music on" 2 360 590
act resume 2.2 key Escape
for _ in {1..8}; do
    for key in Left Up Right Down; do act $key 0.9 key $key; done
    act dash 0.9 key space space # the tutorial waits for it, too
    tap continue 0.9 360 1145 # after a death, this leads through the results into the next run
done
act close 0 key ctrl+alt+Escape # the window manager's key to close a window
wait $game

sox "$folder/mix.wav" "$folder/play.wav" stats
sox "$folder/play.wav" -n remix 1 rate 16k spectrogram -x 2000 -z 90 -o "$folder/play.png"
rm "$folder/mix.wav"
