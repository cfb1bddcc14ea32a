"""Notes of real instruments, played by FluidSynth from a free sound font. Each note is played once, and used wherever
it is needed."""

import struct
import subprocess
import tempfile
from pathlib import Path

import numpy as np

from synth import RATE

# Its licence, a copy of which is in content/music, allows anyone to publish what it plays.
FONT = "/usr/share/sounds/sf3/MuseScore_General_Full.sf3"
GRID = 640  # ms. The player begins a note at a block of 64 frames and at a whole millisecond: here, both agree.
TAIL = 1.4  # seconds that a note may ring on
DRUMS = 9  # the channel of drum kits


def _number(value):
    """A number of variable length, as files of this kind write times."""
    rest = [value & 0x7F]
    while value := value >> 7:
        rest.insert(0, value & 0x7F | 0x80)
    return bytes(rest)


def _file(events):
    """A MIDI file whose ticks are milliseconds."""
    track, now = b"\x00\xff\x51\x03" + (1_000_000).to_bytes(3, "big"), 0
    for time, message in events:
        track += _number(time - now) + message
        now = time
    track += b"\x00\xff\x2f\x00"
    return b"MThd" + struct.pack(">IHHH", 6, 0, 1, 1000) + b"MTrk" + struct.pack(">I", len(track)) + track


def play(notes):
    """A stereo signal for each note. Notes are tuples: is a drum, program, key, seconds, velocity from 1 to 127."""
    events, places, now = [], [], GRID
    for is_drum, program, key, length, velocity in notes:
        channel = DRUMS if is_drum else 0
        events += [
            (now - 20, bytes((0xC0 | channel, program))),
            (now, bytes((0x90 | channel, key, velocity))),
            (now + max(int(1000 * length), 10), bytes((0x80 | channel, key, 0))),
        ]
        places.append(now)
        now += -int(-1000 * (length + TAIL) // GRID) * GRID + GRID
    events.append((now, bytes((0xB0, 123, 0))))

    with tempfile.TemporaryDirectory() as folder:
        score, sound = Path(folder) / "notes.mid", Path(folder) / "notes.raw"
        score.write_bytes(_file(events))
        options = [
            "-ni",
            "-q",
            "-R",
            "0",
            "-C",
            "0",
            "-g",
            "0.5",
            "-r",
            str(RATE),
            "-T",
            "raw",
            "-O",
            "float",
            "-E",
            "little",
        ]
        options += ["-o", "synth.dynamic-sample-loading=1"]
        subprocess.run(["fluidsynth", *options, "-F", str(sound), FONT, str(score)], check=True, capture_output=True)
        recording = np.fromfile(sound, "<f4").reshape(-1, 2).T.astype(float)

    return [_cut(recording, start, note[3]) for start, note in zip(places, notes)]


def _cut(recording, start, length):
    first = start * RATE // 1000
    sound = recording[:, first : first + int((length + TAIL) * RATE)].copy()
    loud = np.flatnonzero(abs(sound).max(axis=0) > 0.0003)
    sound = sound[:, : loud[-1] + 1 if len(loud) else 1]
    fade = min(sound.shape[1], int(0.03 * RATE))
    sound[:, sound.shape[1] - fade :] *= np.linspace(1, 0, fade)
    return sound
