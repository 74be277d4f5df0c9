#!/bin/bash
# Plays the game for two minutes of its own time, and records what OpenAL mixes: the menu, a run with a dash, its results
# and a fight with the boss.
#   tools/record_play.sh FOLDER    writes for each part, such as "run":
#       run.wav, run_music.wav, run_effects.wav    the mix, and the music and the effects alone
#       run.png, run.txt                           the mix's spectrogram, and when each sound starts
# It prints the loudness of all recordings, also as a phone plays them.
set -eo pipefail
folder=$(realpath -m "${1:?name the folder for the recording}")
cd "$(dirname "$0")/.."
source tools/build.sh
install sox

mkdir -p "$folder"
ZEPHRUN_RECORDING=$folder ./test RecordedPlay
synth=$PWD/build/test/tools/synth/synth
cd "$folder"
parts=(menu run results boss)
for part in "${parts[@]}"; do
    for mix in ${part}{,_music,_effects}; do
        sox -D -r 32000 -c 1 $mix.f32 -b 16 $mix.wav
        rm $mix.f32
    done
    sox $part.wav -n rate 16k spectrogram -x 2000 -z 90 -o $part.png
done
echo "LUFS: the mean and the loudest 100 ms, and the same two on a phone; then the peak in dB"
for part in "${parts[@]}"; do "$synth" --loudness ${part}{,_music,_effects}.wav; done
