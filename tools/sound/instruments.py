"""The orchestra of the laboratory: bottles blown and struck, corks, bubbles and fizz, and a few electric helpers.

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


def keys(frequency, length):
    """An electric piano: the hammer brightens the start of each note."""
    length += 0.15
    t = clock(length)
    hammer = 0.9 * np.exp(-t / 0.25) * sine(frequency, length) + 0.12 * np.exp(-t / 0.05) * sine(frequency * 7, length)
    return np.sin(2 * np.pi * frequency * t + hammer) * decay(length, 0.9, 0.004) * held(length, 0.004, 0.12)


def bass(frequency, length):
    """A plucked string whose upper partials die first, driven hard, so that small speakers can play it, too."""
    length += 0.05
    t = clock(length)
    wave = sum(np.sin(2 * np.pi * n * frequency * t) / n * np.exp(-t * n * 2.2) for n in range(1, 9))
    driven = highpass(lowpass(np.tanh(2.5 * wave), 1800), 110)
    return (0.55 * wave + 0.7 * driven) * held(length, 0.004, 0.05)


def reed(frequency, length):
    """Two reeds a little apart, as in a melodica."""
    length += 0.06
    voice = 0
    for detune in (0.9975, 1.0025):
        pitch = _vibrato(frequency * detune, length, 0.005, 5.8, 0.2)
        voice = voice + sum(level * sine(n * pitch) for n, level in ((1, 1), (2, 0.45), (3, 0.5), (4, 0.2), (5, 0.22)))
    return 0.5 * voice * held(length, 0.018, 0.06)


def pad(frequency, length, take=0):
    length += 0.3
    voice = sum(
        sine(frequency * detune, length) + 0.4 * sine(2 * frequency * detune, length) + 0.2 * sine(3 * frequency, length)
        for detune in ((0.996, 1.004), (0.9935, 1.0065))[take % 2]
    )
    return 0.5 * voice * held(length, 0.12, 0.3)


def kick():
    return sine(glide(150, 46, 0.28, 0.35)) * decay(0.28, 0.09) + 0.15 * highpass(noise(0.28, 1), 2000) * decay(0.28, 0.004)


def snare(take=0):
    rattle = bandpass(noise(0.2, 2 + 100 * take), 1500, 8000) * decay(0.2, 0.055)
    return 0.9 * rattle + 0.6 * sine(glide(240 + 4 * take, 180, 0.2)) * decay(0.2, 0.035)


def brush(take=0):
    return bandpass(noise(0.16, 3 + 100 * take), 2500, 9000) * decay(0.16, 0.045, 0.012)


def hat(take=0):
    return highpass(noise(0.07, 4 + 100 * take), 7200 + 250 * take) * decay(0.07, 0.016)


def open_hat(take=0):
    return highpass(noise(0.3, 5 + 100 * take), 6500) * decay(0.3, 0.09)


def crash():
    """A cymbal at the start of a section."""
    shimmer = sum(sine(f, 1.8) for f in (3170, 4210, 5330, 6790, 8120)) / 12
    return (highpass(noise(1.8, 8), 3500) * 0.8 + shimmer * noise(1.8, 9)) * decay(1.8, 0.45, 0.003)


def shaker(take=0):
    return bandpass(noise(0.09, 10 + 100 * take), 4500, 10000) * held(0.09, 0.025, 0.05)


def riser():
    """Air that leads into the next section."""
    t = np.linspace(0, 1, int(1.7 * 44100))
    air = bandpass(noise(1.7, 11), 600, 2500) * (1 - t) + highpass(noise(1.7, 12), 3000) * t
    return air * t**2 * held(1.7, 0.1, 0.02)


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
