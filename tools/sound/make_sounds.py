#!/usr/bin/python3 -B
"""Makes the game's effects and music, and writes them to content/. The results are committed, so you only need this
after changing a sound. apt-get install python3-numpy python3-scipy vorbis-tools

make_sounds.py [NAME ...]    all, or only those whose names begin with NAME
"""

import subprocess
import sys
from pathlib import Path

import numpy as np

from effects import EFFECTS
from score import perform
from songs import BOSS, MENU, RIDE, RUN, RUN_GARDEN
from synth import RATE, loudness, trim

CONTENT = Path(__file__).resolve().parents[2] / "content"
MUSIC = [("menu", MENU), ("run", RUN), ("run_garden", RUN_GARDEN), ("boss", BOSS), ("ride", RIDE)]
MUSIC_LOUDNESS = -18
LIFT = 3.5  # dB by which effects are louder than their recipes say: the game plays mono sounds 5 dB softer
PEAK = 0.95


def write(path, sound, quality, loop_start=None):
    """Encodes a signal between -1 and 1, mono or stereo."""
    channels = sound.reshape(-1, sound.shape[-1])
    samples = np.round(channels.T * 32767).astype("<i2").tobytes()
    comment = [] if loop_start is None else ["-c", f"LOOPSAMPLES={loop_start}"]
    form = ["-r", "-R", str(RATE), "-C", str(len(channels)), "-B", "16"]
    path.parent.mkdir(parents=True, exist_ok=True)
    # A fixed serial number: the same sound gives the same file.
    command = ["oggenc", "-Q", *form, "-s", "1", "-q", str(quality), *comment, "-o", str(path), "-"]
    subprocess.run(command, input=samples, check=True)
    print(f"{path.relative_to(CONTENT)}  {len(channels[0]) / RATE:.2f} s  peak {abs(channels).max():.2f}")


def main(wanted):
    def is_wanted(name):
        return not wanted or name.startswith(tuple(wanted))

    for name, target, recipe in EFFECTS:
        if is_wanted(name):
            is_loop = name.endswith("_loop")
            sound = recipe() if is_loop else trim(recipe())
            sound = sound * 10 ** ((target + LIFT - loudness(sound)) / 20)
            sound = np.tanh(sound / PEAK) * PEAK
            write(CONTENT / "sound" / f"{name}.ogg", sound, 3, 0 if is_loop else None)
    for name, piece in MUSIC:
        if is_wanted(name):
            sound, start = perform(piece, MUSIC_LOUDNESS)
            write(CONTENT / "music" / f"{name}.ogg", sound, 3, start)


if __name__ == "__main__":
    main(sys.argv[1:])
