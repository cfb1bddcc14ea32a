"""The orchestra. The laboratory's own instruments are made here: bottles blown and struck, kettles, corks, bubbles and
fizz. Ordinary ones are numbers in the sound font.

A pitched instrument takes a frequency and a length in seconds and returns a signal with its own tail.
"""

import numpy as np

from synth import bandpass, clock, decay, glide, held, highpass, lowpass, mix, noise, sine


def _partials(frequency, length, rows, attack=0.002):
    """Struck things: each row is a partial's ratio, level and time to fall to 1/e."""
    return sum(
        level * sine(frequency * ratio, length) * decay(length, tau, attack)
        for ratio, level, tau in rows
        if frequency * ratio < 18000
    )


def _vibrato(frequency, length, depth, rate, delay):
    t = clock(length)
    return frequency * (1 + depth * np.clip((t - delay) / 0.3, 0, 1) * np.sin(2 * np.pi * rate * t))


def bottle(frequency, length):
    """Blown across the neck: nearly a sine, with breath around the note."""
    length += 0.12
    pitch = _vibrato(frequency, length, 0.006, 5.2, 0.25)
    breath = bandpass(noise(length, int(frequency)), frequency * 0.9, frequency * 1.15)
    body = sine(pitch) + 0.22 * sine(2 * pitch) + 0.1 * sine(3 * pitch)
    return (body + 0.9 * breath) * held(length, 0.035, 0.12)


def glass(frequency, length):
    """A bottle struck with a spoon."""
    del length
    return _partials(frequency, 1.4, [(1, 1, 0.35), (2.32, 0.35, 0.2), (4.25, 0.22, 0.09), (6.63, 0.1, 0.04)])


def marimba(frequency, length):
    del length
    return _partials(frequency, 0.6, [(1, 1, 0.14), (3.93, 0.3, 0.05), (9.2, 0.12, 0.015)])


def reed(frequency, length):
    """Two reeds a little apart, as in a melodica."""
    length += 0.06
    voice = 0
    for detune in (0.9975, 1.0025):
        pitch = _vibrato(frequency * detune, length, 0.005, 5.8, 0.2)
        voice = voice + sum(level * sine(n * pitch) for n, level in ((1, 1), (2, 0.45), (3, 0.5), (4, 0.2), (5, 0.22)))
    return 0.5 * voice * held(length, 0.018, 0.06)


def kettle(frequency, length):
    """A kettle that whistles a tune: two tones that never quite agree, in a jet of steam."""
    length += 0.1
    pitch = _vibrato(frequency, length, 0.012, 7, 0.1) * (1 - 0.06 * np.exp(-clock(length) / 0.03))
    steam = bandpass(noise(length, int(frequency)), frequency * 1.5, frequency * 4)
    tones = sine(pitch) + 0.5 * sine(1.012 * pitch) + 0.35 * sine(2 * pitch) + 0.2 * sine(3 * pitch)
    return (tones + 0.5 * steam) * held(length, 0.03, 0.1)


def theremin(frequency, length):
    """A hand in the air: it slides into each note and trembles."""
    length += 0.14
    pitch = _vibrato(frequency, length, 0.016, 5.6, 0.12) * (1 - 0.08 * np.exp(-clock(length) / 0.04))
    partials = ((1, 1), (2, 0.5), (3, 0.3), (4, 0.16), (5, 0.1))
    return sum(level * sine(n * pitch) for n, level in partials) * held(length, 0.05, 0.14)


def kick():
    return sine(glide(150, 46, 0.28, 0.35)) * decay(0.28, 0.09) + 0.15 * highpass(noise(0.28, 1), 2000) * decay(
        0.28, 0.004
    )


def clap():
    burst = bandpass(noise(0.18, 6), 900, 4500)
    return burst * (decay(0.18, 0.05) + np.roll(decay(0.18, 0.005), 500) + np.roll(decay(0.18, 0.005), 1000)) * 0.7


def cork():
    """A cork leaves a bottle: a short low knock with air behind it."""
    knock = sine(glide(420, 900, 0.09, 0.6)) * decay(0.09, 0.018)
    return knock + 0.5 * bandpass(noise(0.09, 7), 700, 3500) * decay(0.09, 0.01)


def tom():
    return sine(glide(210, 110, 0.3, 0.5)) * decay(0.3, 0.1)


def bubble(frequency=700, length=0.09, rise=1.8):
    """A bubble rings higher as it nears the surface."""
    return sine(glide(frequency, frequency * rise, length, 1.6)) * decay(length, length / 3, 0.004)


def bubbles():
    """A short run of bubbles, for fills."""
    return mix(*((0.055 * i, bubble(420 * 1.17**i, 0.08)) for i in range(7)))


def fizz(length, seed, grains=900, low=3500):
    """Foam: many tiny bubbles that burst at random, over a soft hiss."""
    random = np.random.default_rng(seed)
    count = int(length * 44100)
    clicks = np.zeros(count)
    clicks[random.integers(0, count, int(grains * length))] = random.uniform(-1, 1, int(grains * length))
    crackle = bandpass(clicks, low, min(low * 3, 16000))
    return 3 * crackle + 0.12 * highpass(noise(length, seed + 1), low)


def whoosh(length, low, high, seed):
    """Air that passes, brightest in the middle."""
    swell = np.sin(np.pi * np.linspace(0, 1, int(length * 44100))) ** 2
    dull, bright = (lowpass(noise(length, seed), cutoff) for cutoff in (low, high))
    return (dull * (1 - swell) + bright * swell) * swell


# Recipe, place from -1 (left) to 1, share of the sound that fills the room
LABORATORY = {
    "bottle": (bottle, 0.1, 0.35),
    "glass": (glass, -0.35, 0.4),
    "kettle": (kettle, 0.15, 0.3),
    "theremin": (theremin, 0.05, 0.4),
    "cork": (cork, -0.5, 0.25),
    "bubbles": (bubbles, 0.4, 0.4),
}

# Program, seconds that a note rings at least, place, share of the room
ORCHESTRA = {
    "piano": (0, 0, -0.2, 0.15),
    "honky_tonk": (3, 0, -0.15, 0.15),
    "electric_piano": (4, 0, -0.25, 0.2),
    "harpsichord": (6, 0.2, -0.3, 0.25),
    "clavinet": (7, 0, -0.35, 0.1),
    "celesta": (8, 0.6, 0.35, 0.35),
    "glockenspiel": (9, 0.8, 0.35, 0.35),
    "vibraphone": (11, 0.7, 0.3, 0.3),
    "marimba": (12, 0.4, 0.3, 0.25),
    "xylophone": (13, 0.3, 0.25, 0.25),
    "organ": (17, 0, -0.3, 0.15),
    "church_organ": (19, 0, 0, 0.4),
    "accordion": (21, 0, -0.25, 0.2),
    "nylon_guitar": (24, 0.3, -0.35, 0.15),
    "jazz_guitar": (26, 0, -0.4, 0.15),
    "muted_guitar": (28, 0, -0.45, 0.1),
    "upright_bass": (32, 0, 0, 0.04),
    "finger_bass": (33, 0, 0, 0.02),
    "synth_bass": (38, 0, 0, 0.02),
    "tremolo": (44, 0, -0.15, 0.35),
    "pizzicato": (45, 0.2, 0.25, 0.3),
    "timpani": (47, 0.8, 0.1, 0.3),
    "strings": (48, 0, -0.1, 0.35),
    "synth_strings": (50, 0, 0, 0.3),
    "choir": (52, 0, 0, 0.4),
    "trumpet": (56, 0, 0.1, 0.22),
    "trombone": (57, 0, -0.25, 0.22),
    "tuba": (58, 0, 0, 0.12),
    "muted_trumpet": (59, 0, 0.15, 0.25),
    "horn": (60, 0, -0.3, 0.35),
    "brass": (61, 0, 0.05, 0.22),
    "alto_sax": (65, 0, 0.15, 0.22),
    "baritone_sax": (67, 0, -0.2, 0.15),
    "oboe": (68, 0, 0.2, 0.28),
    "bassoon": (70, 0, -0.2, 0.22),
    "clarinet": (71, 0, 0.15, 0.26),
    "piccolo": (72, 0, 0.3, 0.3),
    "flute": (73, 0, 0.2, 0.3),
    "whistle": (78, 0, 0.2, 0.3),
    "square": (80, 0, 0.25, 0.2),
    "saw": (81, 0, -0.2, 0.25),
    "banjo": (105, 0.1, -0.35, 0.15),
    "kalimba": (108, 0.4, -0.3, 0.3),
    "steel_drum": (114, 0.4, 0.25, 0.28),
}

# The highest key that sounds well, where the themes go beyond it
HIGHEST = {
    "alto_sax": 82,
    "banjo": 84,
    "baritone_sax": 65,
    "bassoon": 69,
    "brass": 84,
    "horn": 77,
    "muted_trumpet": 85,
    "saw": 86,
    "trombone": 72,
    "trumpet": 86,
}

# Keys in the font's drum kits
DRUMS = {
    "kick": 36,
    "stick": 37,
    "snare": 38,
    "claps": 39,
    "low_tom": 45,
    "tom": 48,
    "hat": 42,
    "pedal": 44,
    "open_hat": 46,
    "crash": 49,
    "ride": 51,
    "splash": 55,
    "tambourine": 54,
    "cowbell": 56,
    "conga": 63,
    "low_conga": 64,
    "timbale": 65,
    "agogo": 67,
    "shaker": 70,
    "woodblock": 76,
    "low_woodblock": 77,
    "triangle": 81,
    "castanets": 85,
}
