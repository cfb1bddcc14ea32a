"""Plays a written piece: sections with chords and a melody become notes, and notes become sound."""

from dataclasses import dataclass, field
from zlib import crc32

import numpy as np

import instruments
from notes import frequency, key, root, tones, voicing
from synth import RATE, highpass, loudness, lowpass, reverberate, room

BEATS = 4  # a bar
TAKES = {"snare": 4, "brush": 4, "hat": 4, "open_hat": 3, "shaker": 4}  # played a little differently each time
PUMPED = ("bass", "pad", "keys")  # make room for the kick
ECHOED = {"reed": 0.22, "bottle": 0.25, "glass": 0.3}
WIDE = ("pad",)  # one take on each side


@dataclass
class Section:
    """Chords such as "F6 | Gm7 C7", and a melody such as "C5 1.5 - .5 A4 2": notes with their lengths in beats."""

    chords: str
    melody: str
    players: dict  # how each layer plays, by its name; see Player
    drums: dict  # hits by drum: 16 steps per bar with a loudness from 1 to 9; several bars alternate
    fill: dict = field(default_factory=dict)  # drums of the last bar
    start: dict = field(default_factory=dict)  # drums of the first bar


@dataclass
class Piece:
    tempo: float
    swing: float  # delay of the second half of each beat, in beats
    levels: dict  # by instrument: loudness, position from -1 (left) to 1, and share sent to the room
    intro: list
    body: list  # repeats without end
    transpose: int = 0  # half steps
    cast: dict = field(default_factory=dict)  # instruments that stand in for the written ones
    air: float = 0.0  # more of what is above 3 kHz
    tail: float = 4.0  # seconds until the last sound of a section has faded


class Player:
    """Writes the notes of one piece, section after section, and renders them."""

    def __init__(self, piece):
        self.piece = piece
        self.beat = 0
        self.notes = []  # start in beats, instrument, key or None, length in beats, loudness

    def play(self, section):
        bars = [bar.split() for bar in section.chords.split("|")]
        chords = []  # start, length, name
        for number, names in enumerate(bars):
            share = BEATS / len(names)
            chords += [(self.beat + number * BEATS + i * share, share, name) for i, name in enumerate(names)]
        for layer, style in section.players.items():
            getattr(self, "_" + layer)(style, chords, section)
        self._drums(section, len(bars))
        self.beat += len(bars) * BEATS

    def _add(self, start, instrument, note, length, loudness_=1.0):
        instrument = self.piece.cast.get(instrument, instrument)
        note = None if note is None else note + self.piece.transpose
        if instrument == "-":
            return
        # The same place of a section is always played alike, so that its repetition sounds like its start.
        chance = crc32(f"{instrument} {note} {start - self.beat:.3f}".encode())
        self.notes.append((start, instrument, note, length, loudness_ * (0.88 + 0.24 * (chance % 97) / 96), chance))

    def _written(self, section):
        for number, bar in enumerate(section.melody.split("|")):
            start = self.beat + number * BEATS
            words = bar.split()
            for name, length in zip(words[::2], map(float, words[1::2])):
                if name != "-":
                    yield start, key(name), length
                start += length
            if words and abs(start - self.beat - (number + 1) * BEATS) > 1e-6:
                raise ValueError(f"not a whole bar: {bar}")

    def _lead(self, instrument, chords, section):
        for start, note, length in self._written(section):
            self._add(start, instrument, note, length * 0.92, 1.0 if start % 2 == 0 else 0.88)

    def _octave(self, instrument, chords, section):
        """Sparkle above the melody."""
        for start, note, length in self._written(section):
            self._add(start, instrument, note + 12, length, 0.4)

    def _second(self, instrument, chords, section):
        """A second voice on the nearest chord note at least a minor third below the melody."""
        for start, note, length in self._written(section):
            chord = next(name for begin, share, name in chords if begin <= start < begin + share)
            below = next(n for n in range(note - 3, note - 12, -1) if n % 12 in tones(chord))
            self._add(start, instrument, below, length * 0.92, 0.7)

    def _chords(self, style, chords, section):
        """Chords in a rhythm: style is an instrument and the beats at which it plays, with their lengths."""
        instrument, hits = style
        previous = voicing(section.chords.split()[0], None)
        for start, share, name in chords:
            previous = voicing(name, previous)
            for beat, length in hits:
                if beat < share:
                    for note in previous:
                        self._add(start + beat, instrument, note, length, 0.9 if beat else 1.0)

    def _ripple(self, style, chords, section):
        """Chord notes one after another, up and down."""
        instrument, step = style
        previous = voicing(section.chords.split()[0], None, 60, 78)
        for start, share, name in chords:
            previous = voicing(name, previous, 60, 78)
            wave = previous + [previous[0] + 12] + previous[:0:-1]
            for i in range(int(share / step)):
                self._add(start + i * step, instrument, wave[i % len(wave)], step, 0.45 if i % 4 == 0 else 0.3)

    def _bass(self, style, chords, section):
        """Root and fifth in a rhythm; the last note of each chord leads to the next root from a half step below."""
        for i, (start, share, name) in enumerate(chords):
            low = 28 + (root(name) - 28) % 12
            following = 28 + (root(chords[(i + 1) % len(chords)][2]) - 28) % 12
            notes = {"root": low, "fifth": low + 7 if low < 36 else low - 5, "octave": low + 12, "lead": following - 1}
            for beat, length, role in style:
                if beat < share:
                    self._add(start + beat, "bass", notes[role], length, 1.0 if beat % 2 == 0 else 0.85)

    def _drums(self, section, bars):
        for number in range(bars):
            first = section.start if number == 0 else {}
            last = section.fill if number == bars - 1 else {}
            patterns = {**section.drums, **first, **last}
            for drum, pattern in patterns.items():
                hits = pattern.split()[number % len(pattern.split())]
                for step, hit in enumerate(hits):
                    if hit != ".":
                        self._add(self.beat + number * BEATS + step / 4, drum, None, 0, int(hit) / 9)

    def frame(self, beat):
        """Each beat has the same whole number of frames, so that a repeated section repeats exactly."""
        whole, part = divmod(beat, 1)
        late = self.piece.swing * (part / 0.5 if part <= 0.5 else (1 - part) / 0.5)
        beat_frames = round(60 / self.piece.tempo * RATE)
        return int(whole) * beat_frames + round((part + late) * beat_frames)

    def render(self, count):
        """Left and right, with the room. The same notes give the same sound wherever they stand."""
        buses = {name: np.zeros((2, count)) for name in ("dry", "pumped", "wet", "echo")}
        made, kicks = {}, []
        for start, name, note, beats, strength, chance in self.notes:
            late = 0 if name == "kick" else (chance >> 8) % 265  # up to 6 ms
            first = self.frame(start) + late
            if first >= count:
                continue
            if name == "kick":
                kicks.append((first, strength))
            takes = (0, 1) if name in WIDE else (chance % TAKES.get(name, 1),)
            level, place, share = self.piece.levels[name]
            for take in takes:
                sound = self._sound(made, name, note, beats, take)[: count - first]
                angle = ((0.75 if take else -0.75) if name in WIDE else place) * np.pi / 4 + np.pi / 4
                for side, gain in enumerate((np.cos(angle), np.sin(angle))):
                    part = gain * level * strength / len(takes) ** 0.5 * sound
                    buses["pumped" if name in PUMPED else "dry"][side, first : first + len(sound)] += part
                    buses["wet"][side, first : first + len(sound)] += share * part
                    if name in ECHOED:
                        buses["echo"][side, first : first + len(sound)] += ECHOED[name] * part
        return (
            buses["dry"]
            + buses["pumped"] * self._pump(kicks, count)
            + reverberate(buses["wet"], room(1.3, 100, 5000))
            + self._echo(buses["echo"])
        )

    def _sound(self, made, name, note, beats, take):
        key_ = name, note, beats, take
        if key_ not in made:
            instrument = getattr(instruments, name)
            options = {"take": take} if name in TAKES or name in WIDE else {}
            notes = () if note is None else (frequency(note), beats * 60 / self.piece.tempo)
            made[key_] = instrument(*notes, **options)
        return made[key_]

    def _pump(self, kicks, count):
        """Softer for a moment after each kick."""
        dip = np.zeros(count)
        length = int(0.3 * RATE)
        t = np.arange(length) / RATE
        shape = 0.5 * np.minimum(1, t / 0.004) * np.exp(-t / 0.07)
        for first, strength in kicks:
            piece = shape[: count - first] * strength
            dip[first : first + len(piece)] = np.maximum(dip[first : first + len(piece)], piece)
        return 1 - dip

    def _echo(self, sound):
        """Repeats that go from side to side, in time with the piece."""
        step = int(0.75 * 60 / self.piece.tempo * RATE)
        soft = np.stack([highpass(lowpass(side, 4500), 300) for side in sound[::-1]])
        result = np.zeros_like(sound)
        for repeat in range(1, 4):
            result[:, repeat * step :] += 0.55 ** (repeat - 1) * soft[:: -1 if repeat % 2 else 1, : -repeat * step]
        return result


def perform(piece, target):
    """The piece as stereo sound of the target loudness, and the frame at which it begins again after its end.

    The file runs on for a tail's length into the repetition. There the sound is what it was at the loop's start, so
    that the jump back can't be heard.
    """
    player = Player(piece)
    for section in piece.intro:
        player.play(section)
    tail = int(piece.tail * RATE)
    start = player.frame(player.beat) + tail
    for section in piece.body:
        player.play(section)
    end = player.frame(player.beat) + tail
    player.play(piece.body[0])

    sound = player.render(end)
    sound += piece.air * np.stack([highpass(side, 3000, 1) for side in sound])
    for _ in range(3):  # the soft limit takes a little of the loudness away
        sound = np.tanh(sound * 10 ** ((target - loudness(sound, gated=True)) / 20) / 0.6) * 0.6
    return sound, start
