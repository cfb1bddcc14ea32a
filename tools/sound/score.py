"""Plays a written piece: themes and the parts of a band become notes, notes become sound."""

from dataclasses import dataclass, field
from functools import cached_property
from zlib import crc32

import numpy as np

from instruments import DRUMS, HIGHEST, LABORATORY, ORCHESTRA
from notes import frequency, key, root, tones, voicing
from sampler import play
from synth import RATE, highpass, loudness, lowpass, reverberate, room

BEATS = 4  # a bar
PHRASE = 4  # bars
HEAD_START = int(0.08 * RATE)  # slow instruments begin before the beat, so that one hears them on it
VELOCITIES = (44, 60, 76, 92, 108, 122)  # instruments sound brighter when played harder
# Loudness in dB of what plays a role, while it plays
ROLES = {
    "lead": 1.5,
    "second": -5,
    "counter": -4,
    "comp": -7,
    "pad": -10,
    "ripple": -9,
    "bass": -4,
    "drums": 0,
    "lab": -7,
}


@dataclass(frozen=True)
class Theme:
    """Chords such as "F6 | Gm7 C7", and a melody such as "C5 1.5 - .5 A4' 2": notes with their lengths in beats. A note
    with an apostrophe is played short."""

    chords: str
    melody: str = ""

    @cached_property
    def bars(self):
        return len(self.chords.split("|"))

    @cached_property
    def harmony(self):
        """Start, length and name of each chord."""
        result = []
        for number, bar in enumerate(self.chords.split("|")):
            share = BEATS / len(bar.split())
            result += [(number * BEATS + i * share, share, name) for i, name in enumerate(bar.split())]
        return result

    @cached_property
    def tune(self):
        return written(self.melody)

    def chord(self, beat):
        return next(name for start, share, name in self.harmony if start <= beat < start + share)

    def following(self, beat):
        """The chord after the one at this beat."""
        return next((name for start, _, name in self.harmony if start > beat), self.harmony[0][2])


def written(melody):
    """Start, length and key of each note."""
    notes = []
    for number, bar in enumerate(melody.split("|") if melody else []):
        start = number * BEATS
        words = bar.split()
        for name, length in zip(words[::2], map(float, words[1::2])):
            if name != "-":
                notes.append((start, length * (0.45 if name.endswith("'") else 0.95), key(name.rstrip("'"))))
            start += length
        if abs(start - (number + 1) * BEATS) > 1e-6:
            raise ValueError(f"not a whole bar: {bar}")
    return notes


def steps(pattern, bars):
    """The hits of a pattern, as start, length and sign. It has 16 steps a bar: "-" holds, "." rests. Several bars take
    turns."""
    patterns = pattern.split()
    for number in range(bars):
        bar = patterns[number % len(patterns)]
        if len(bar) != 16:
            raise ValueError(f"not 16 steps: {bar}")
        for step, sign in enumerate(bar):
            if sign not in "-.":
                held = len(bar[step + 1 :]) - len(bar[step + 1 :].lstrip("-"))
                yield number * BEATS + step / 4, (1 + held) / 4, sign


# The parts of a band: a role, an instrument, and a function that gives the notes for a theme as start, length, key and
# strength from 0 to 1.


def lead(instrument, octave=0, strength=0.85, role="lead"):
    def notes(theme):
        for start, length, note in theme.tune:
            yield start, length, note + 12 * octave, strength * (1 if start % 2 == 0 else 0.88)

    return role, instrument, notes


def second(instrument, octave=0, strength=0.75):
    """A second voice, on the nearest note of the chord at least a minor third below the melody."""

    def notes(theme):
        for start, length, note in theme.tune:
            below = next(n for n in range(note - 3, note - 12, -1) if n % 12 in tones(theme.chord(start)))
            yield start, length, below + 12 * octave, strength

    return "second", instrument, notes


def counter(instrument, melody, strength=0.7):
    """A written answer to the melody."""
    return "counter", instrument, lambda theme: ((*note, strength) for note in written(melody))


def bass(instrument, pattern, octave=0, strength=0.85):
    """r root, 3 third, 5 fifth, 8 octave; l leads to the next chord from a half step below its root."""

    def notes(theme):
        for start, length, sign in steps(pattern, theme.bars):
            chord = theme.chord(start)
            low = 28 + (root(chord) - 28) % 12
            degrees = {
                "r": low,
                "3": low + (tones(chord)[1] - root(chord)) % 12,
                "5": low + 7 if low < 36 else low - 5,
                "8": low + 12,
                "l": 27 + (root(theme.following(start)) - 28) % 12,
            }
            yield start, length * 0.9, degrees[sign] + 12 * octave, strength * (1 if start % 2 == 0 else 0.87)

    return "bass", instrument, notes


def _voicings(pattern, theme, low, high):
    """Start, length, sign and chord for each hit of a pattern; the voices move as little as they can."""
    name, keys = None, None
    for start, length, sign in steps(pattern, theme.bars):
        if theme.chord(start) != name:
            name = theme.chord(start)
            keys = voicing(name, keys, low, high)
        yield start, length, sign, keys


def comp(instrument, pattern, low=53, high=70, strength=0.7):
    """Chords in a rhythm: x, or X with an accent."""

    def notes(theme):
        for start, length, sign, keys in _voicings(pattern, theme, low, high):
            for note in keys:
                yield start, length * 0.9, note, strength * (1.15 if sign == "X" else 0.95)

    return "comp", instrument, notes


def pad(instrument, low=53, high=70, strength=0.6):
    """Held chords."""

    def notes(theme):
        keys = None
        for start, length, name in theme.harmony:
            keys = voicing(name, keys, low, high)
            for note in keys:
                yield start, length * 0.98, note, strength

    return "pad", instrument, notes


def ripple(instrument, pattern="xxxxxxxxxxxxxxxx", low=60, high=78, strength=0.6):
    """The chord's notes one after another, up and down."""

    def notes(theme):
        place, before = 0, None
        for start, length, _, keys in _voicings(pattern, theme, low, high):
            place = place + 1 if keys is before else 0
            before = keys
            wave = [*keys, keys[0] + 12, *keys[:0:-1]]
            yield start, length, wave[place % len(wave)], strength * (1 if place % 4 == 0 else 0.8)

    return "ripple", instrument, notes


@dataclass
class Section:
    theme: Theme
    parts: list
    drums: dict = field(default_factory=dict)  # patterns by drum: 16 steps a bar with a loudness from 1 to 9
    fill: dict = field(default_factory=dict)  # drums of the last bar
    start: dict = field(default_factory=dict)  # drums of the first bar
    force: tuple = (1, 1)  # how hard all play, at the start and at the end


@dataclass
class Piece:
    tempo: float
    body: list = field(default_factory=list)  # repeats without end
    intro: list = field(default_factory=list)
    ending: list = field(default_factory=list)  # a piece with an ending doesn't repeat
    swing: float = 0  # delay of the second half of each beat, in beats
    kit: int = 0  # the drum kit
    mix: dict = field(default_factory=dict)  # dB by instrument, on top of its role's loudness
    echo: dict = field(default_factory=dict)  # shares of instruments that are repeated in time with the piece
    tail: float = 4.0  # seconds until the last sound of a section has faded


class Performance:
    """The notes of a piece, section after section, and their sound."""

    def __init__(self, piece):
        self.piece = piece
        self.beat = 0
        self.notes = []  # frame, role, instrument, key, seconds, strength

    def add(self, section):
        for role, instrument, play_theme in section.parts:
            notes = list(play_theme(section.theme))
            octaves = -(-max(0, *(note[2] - HIGHEST.get(instrument, 127) for note in notes)) // 12)
            for start, length, note, strength in notes:
                self._note(section, start, role, instrument, note - 12 * octaves, length, strength)
        for number in range(section.theme.bars):
            first = section.start if number == 0 else {}
            last = section.fill if number == section.theme.bars - 1 else {}
            for drum, pattern in {**section.drums, **first, **last}.items():
                bar = pattern.split()[number % len(pattern.split())]
                if drum == "snare" and number % PHRASE == PHRASE - 1 and not last:
                    bar = bar[:13] + "3.5"  # a breath before the next phrase
                for start, _, hit in steps(bar, 1):
                    role = "lab" if drum in LABORATORY else "drums"
                    self._note(section, number * BEATS + start, role, drum, None, 0, int(hit) / 9)
        self.beat += section.theme.bars * BEATS

    def _note(self, section, start, role, instrument, note, length, strength):
        # The same place of a section is always played alike, so that its repetition sounds like its start.
        chance = crc32(f"{instrument} {note} {start:.3f}".encode())
        soft, loud = section.force
        strength *= 0.95 + 0.09 * np.sin(np.pi * (start / BEATS / PHRASE % 1))
        strength *= soft + (loud - soft) * start / (section.theme.bars * BEATS)
        strength *= 0.93 + 0.14 * (chance % 97) / 96
        late = 0 if role == "drums" else (chance >> 8) % 309  # up to 7 ms
        seconds = round(length * 60 / self.piece.tempo, 3)
        self.notes.append((self.frame(self.beat + start) + late, role, instrument, note, seconds, min(strength, 1)))

    def frame(self, beat):
        """Each beat has the same whole number of frames, so that a repeated section repeats exactly."""
        whole, part = divmod(beat, 1)
        late = self.piece.swing * (part / 0.5 if part <= 0.5 else (1 - part) / 0.5)
        beat_frames = round(60 / self.piece.tempo * RATE)
        return int(whole) * beat_frames + round((part + late) * beat_frames)

    def render(self, count):
        """Left and right, with the room."""
        dry, wet, echo = np.zeros((2, count)), np.zeros((2, count)), np.zeros((2, count))
        for (role, name), stem in self._stems(count).items():
            place, share = (0, 0.1) if name == "drums" else (LABORATORY.get(name) or ORCHESTRA[name])[-2:]
            level = ROLES[role] + self.piece.mix.get(name, 0) - loudness(stem, gated=True) - 23
            stem = stem * 10 ** (level / 20) * np.array([[min(1, 1 - place)], [min(1, 1 + place)]])
            dry += stem
            wet += share * stem
            echo += self.piece.echo.get(name, 0) * stem
        return dry + reverberate(wet, room(1.6, 100, 6000)) + self._repeat(echo)

    def _stems(self, count):
        """What each instrument plays in each of its roles; all ordinary drums together."""
        sounds = self._record()
        onsets = {take: _onset(sound) for take, sound in sounds.items()}
        stems = {}
        for frame, role, instrument, note, seconds, strength in self.notes:
            take = self._take(instrument, note, seconds, strength)
            frame += HEAD_START - onsets[take]
            if frame >= count:
                continue
            sound = sounds[take][:, : count - frame]
            gain = strength if instrument in LABORATORY else 127 * strength / take[-1]
            stem = stems.setdefault((role, "drums" if role == "drums" else instrument), np.zeros((2, count)))
            stem[:, frame : frame + sound.shape[1]] += gain * sound
        return stems

    def _take(self, instrument, note, seconds, strength):
        """What must be recorded for a note. Notes that differ less than one can hear share it."""
        if instrument in LABORATORY:
            return instrument, note, seconds if note else 0
        velocity = min(VELOCITIES, key=lambda v: abs(v - 127 * strength))
        if instrument in DRUMS:
            return True, self.piece.kit, DRUMS[instrument], 0.1, velocity
        program, ring = ORCHESTRA[instrument][:2]
        return False, program, note, max(seconds, ring), velocity

    def _record(self):
        takes = sorted({self._take(*note[2:]) for note in self.notes}, key=str)
        ordinary = [take for take in takes if take[0] not in LABORATORY]
        sounds = dict(zip(ordinary, play(ordinary)))
        for name, note, seconds in (take for take in takes if take[0] in LABORATORY):
            recipe = LABORATORY[name][0]
            signal = recipe(frequency(note), seconds) if note else recipe()
            sounds[name, note, seconds] = np.stack([signal, signal])
        return sounds

    def _repeat(self, sound):
        """Repeats that go from side to side, in time with the piece."""
        step = int(0.75 * 60 / self.piece.tempo * RATE)
        soft = np.stack([highpass(lowpass(side, 4500), 300) for side in sound])
        result = np.zeros_like(sound)
        for repeat in range(1, 4):
            gain = np.array([[0.8], [0.3]])[:: -1 if repeat % 2 else 1] * 0.6 ** (repeat - 1)
            result[:, repeat * step :] += gain * soft[:, : -repeat * step]
        return result


def _onset(sound):
    """The frame at which one hears a note begin."""
    start = abs(sound[:, : RATE // 3]).max(axis=0)
    return min(int(np.argmax(start > 0.35 * start.max())), HEAD_START)


def perform(piece, target):
    """The piece as stereo sound of the target loudness, and the frame where it goes on after its end, if it repeats.

    The file runs on for a tail's length into the repetition. There the sound is what it was at the loop's start, so
    that the jump back can't be heard.
    """
    band = Performance(piece)
    for section in piece.intro:
        band.add(section)
    tail = int(piece.tail * RATE)
    start = band.frame(band.beat) + tail
    for section in piece.body + piece.ending:
        band.add(section)
    end = band.frame(band.beat) + tail
    if not piece.ending:
        band.add(piece.body[0])

    sound = np.stack([highpass(side, 32) for side in band.render(end)])
    for _ in range(3):  # the soft limit takes a little of the loudness away
        sound = np.tanh(sound * 10 ** ((target - loudness(sound, gated=True)) / 20) / 0.6) * 0.6
    return sound, None if piece.ending else start
