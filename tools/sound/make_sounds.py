#!/usr/bin/python3 -B
"""Makes the game's effects and music, and writes them to content/. The results are committed, so you only need this
after changing a sound. apt-get install python3-numpy python3-scipy vorbis-tools fluidsynth musescore-general-soundfont

make_sounds.py [NAME ...]    all, or only those whose names begin with NAME
"""

import subprocess
import sys
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

import numpy as np

from bosses import BELCHIOR, REGISTRA, SQUINT, TANTRUNK
from effects import EFFECTS
from labs import GLASS_GARDEN, HALL, SPECIMEN_ARCHIVE, STAR_DOME
from score import perform
from songs import ARCADE, FAREWELL, MENU, RESULTS, RIDE, VICTORY
from synth import RATE, highpass, loudness, trim

CONTENT = Path(__file__).resolve().parents[2] / "content"
# Loudness in LUFS: of the whole piece for music, of the loudest 400 ms for effects
MUSIC = {
    "menu": (-18, MENU),
    "results": (-18, RESULTS),
    "victory": (-13, VICTORY),
    "arcade": (-18, ARCADE),
    "ride": (-17, RIDE),
    "hall": (-18, HALL),
    "garden": (-18, GLASS_GARDEN),
    "archive": (-18, SPECIMEN_ARCHIVE),
    "dome": (-18, STAR_DOME),
    "belchior": (-17, BELCHIOR),
    "tantrunk": (-17, TANTRUNK),
    "registra": (-17, REGISTRA),
    "squint": (-17, SQUINT),
}
JINGLES = {"run_over": (-20, FAREWELL)}
LIFT = 3  # dB by which effects are louder than their recipes say: the game plays mono sounds 5 dB softer
PEAK = 0.55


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
    print(f"{path.relative_to(CONTENT)}  {len(channels[0]) / RATE:.2f} s  peak {abs(channels).max():.2f}", flush=True)


def make_effect(name):
    target, recipe = next((target, recipe) for other, target, recipe in EFFECTS if other == name)
    is_loop = name.endswith("_loop")
    sound = recipe() if is_loop else trim(highpass(recipe(), 28))
    sound = sound * 10 ** ((target + LIFT - loudness(sound)) / 20)
    sound = np.tanh(sound / PEAK) * PEAK
    write(CONTENT / "sound" / f"{name}.ogg", sound, 3, 0 if is_loop else None)


def make_music(name):
    folder = "sound" if name in JINGLES else "music"
    target, piece = {**MUSIC, **JINGLES}[name]
    sound, start = perform(piece, target)
    write(CONTENT / folder / f"{name}.ogg", sound, 1.7, start)


def main(wanted):
    def are_wanted(names):
        return [name for name in names if not wanted or name.startswith(tuple(wanted))]

    with ProcessPoolExecutor(4) as workers:
        list(workers.map(make_music, are_wanted([*MUSIC, *JINGLES])))
        list(workers.map(make_effect, are_wanted([name for name, _, _ in EFFECTS])))


if __name__ == "__main__":
    main(sys.argv[1:])
