// The synthesiser makes a 16-bit mono WAV file from an XML file. The build runs it for every file
// data/sounds/FOLDER/NAME.xml, and the game loads the result as the resource "sounds/FOLDER/NAME".
//
//   <sound level="-18" tempo="120" reverb="0.2">
//     <pattern name="rise">C5 D5 E5 G5</pattern>
//     <track instrument="bell" step="0.25">@rise*2 C6! - . .</track>
//     <track level="-8"><noise bandpass="0 400, 0.3 3000" volume="0 0, 0.1 1, 0.3 0"/></track>
//   </sound>
//
// A file named instruments.xml is a <library> of instruments and patterns, not a sound. The one in
// data/sounds serves all sounds, and one in a sub-folder serves that folder.
//
// <sound> holds instruments, patterns and tracks. Define a name before using it. Defaults are in brackets.
//   level    the loudness in LUFS, see Loudness.h: the mean of a loop, and the loudest 100 ms of any other
//            sound. The result is scaled to it, and refused if it then peaks above -6 dB.
//   tempo    beats per minute [60, so that a beat is a second]
//   bar      beats per bar [4]
//   loop     "true" wraps whatever rings past the end round to the start. All tracks must be equally long.
//   reverb   the share of reverberation, 0 to 1 [0]
//   room     the seconds in which the reverberation dies away [1]
//
// <track> plays the notes in its text, or one "x" if it has none.
//   instrument  a name; without it, the track holds layers of its own
//   level       its loudest 100 ms relative to the other tracks, in dB [0]
//   step        beats per step [1]
//   at          beats before its first step [0]
//   transpose   semitones [0]
//   swing       delays every second step by this share of a step [0]
//   strum       seconds between the notes of a chord [0]
//   reverb      replaces the sound's share
//
// Notes are separated by spaces, and each takes one step. <pattern name="..."> holds notes for reuse.
//   C4 F#5 Bb3   a note; A4 is 440 Hz         x            A4, for instruments without a pitch
//   -            holds the previous note      .            a rest
//   C4+E4+G4     a chord                      D5/E5        slides quickly from D5 to E5
//   C5! C5?      louder, softer               C5,D5,E5     divides the step evenly
//   @name        a pattern                    @name^-5     a pattern, transposed by semitones
//   @name*4 .*8  repeats a pattern or step    |            takes no time, and must fall on a bar line
//
// <instrument name="..."> holds layers, which sound together. A layer is a <tone> or a <noise>. Times are in
// seconds. Members marked ~ take a number or an envelope of times and values, such as "0 200, 0.1 800".
//   gain         dB relative to the other layers [0]
//   delay        time before the layer starts [0]
//   attack       time of the fade in [0.002]
//   decay        time in which it falls by 60 dB, and ends [none]
//   volume ~     a factor; an envelope ends the layer at its last point [1]
//   release      time of the fade out after the note's end. Without it, a layer that ends by decay or volume
//                ignores the note's length, and any other layer has a release of 0.02.
//   tremolo ~    depth, 0 to 1, at tremoloRate ~ Hz [6]
//   lowpass ~, highpass ~, bandpass ~   filter frequencies in Hz; they can be combined
//   resonance    the filters' Q [0.707]
//   follow       "true" makes the filter frequencies multiples of the layer's pitch
//   ratio        the pitch as a multiple of the note's [1]
//   hertz ~      a pitch that ignores the note
//   bend ~       semitones added to the pitch
//   vibrato ~    depth in semitones, at vibratoRate ~ Hz [5.5]
// Only for <tone>:
//   wave         sine, triangle, square, saw or string [sine]
//   pluck        where a string is plucked, as a share of its length [0.2]
//   harmonics    the amplitudes of harmonics 1, 2, 3 and so on, instead of a wave
//   damping      dB per second that each harmonic loses more than the one below it [0]
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace synth {

// A value over time: straight lines between points, and constant outside them.
struct Envelope {
    struct Point {
        double Time;
        double Value;
    };
    std::vector<Point> Points;

    bool IsSet() const { return !Points.empty(); }
    double At(double time) const;
    // For frequencies: equal times cover equal musical intervals.
    double ExponentialAt(double time) const;
};

struct Layer {
    std::vector<double> Harmonics; // empty for noise
    double Damping;
    double Gain;
    double Delay;
    double Attack;
    std::optional<double> Decay;
    std::optional<double> Release;
    Envelope Volume;
    Envelope Tremolo;
    Envelope TremoloRate;
    Envelope Lowpass;
    Envelope Highpass;
    Envelope Bandpass;
    double Resonance;
    bool FiltersFollowPitch;
    double Ratio;
    Envelope Hertz;
    Envelope Bend;
    Envelope Vibrato;
    Envelope VibratoRate;
};

using Instrument = std::vector<Layer>;

struct Note {
    double Start;  // in seconds
    double Length; // in seconds
    double Pitch;  // in semitones above A4
    double Slide;  // the note starts this many semitones above its pitch
    double Gain;   // in dB
};

struct Track {
    std::string Place; // file and line, for errors
    Instrument Layers;
    std::vector<Note> Notes;
    double Level;
    double Reverb;
};

// The content of a sound's file, with all names and patterns resolved.
struct Score {
    std::string Place;
    std::vector<Track> Tracks;
    double Level;
    double Room;
    std::optional<double> LoopLength; // in seconds
};

} // namespace synth
