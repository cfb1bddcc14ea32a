"""Waves, envelopes, filters and loudness: what effects and music are made of. All signals are float arrays at RATE."""

import numpy as np
from scipy.signal import butter, fftconvolve, lfilter, sosfilt

RATE = 44100


def clock(length):
    """The time of each sample, in seconds."""
    return np.arange(int(length * RATE)) / RATE


def noise(length, seed):
    return np.random.default_rng(seed).uniform(-1, 1, int(length * RATE))


def glide(start, end, length, bend=1.0):
    """A frequency that moves evenly to the ear; bend above 1 keeps it near the start for longer."""
    t = np.linspace(0, 1, int(length * RATE)) ** bend
    return start * (end / start) ** t


def sine(frequency, length=None):
    """A sine of a fixed frequency for a length, or of one that moves, given sample by sample."""
    if length is not None:
        frequency = np.full(int(length * RATE), float(frequency))
    return np.sin(2 * np.pi * np.cumsum(frequency) / RATE)


def decay(length, tau, attack=0.002):
    """Rises within the attack, then falls to 1/e in each tau, and reaches silence at the end."""
    t = clock(length)
    return np.minimum(1, t / attack) * np.exp(-t / tau) * np.minimum(1, (length - t) / 0.004)


def held(length, attack, release):
    """Rises, stays, and falls within the length."""
    t = clock(length)
    return np.clip(np.minimum(t / attack, (length - t) / release), 0, 1)


def _filtered(signal, kind, cutoff, order):
    return sosfilt(butter(order, cutoff, kind, fs=RATE, output="sos"), signal)


def lowpass(signal, cutoff, order=2):
    return _filtered(signal, "lowpass", cutoff, order)


def highpass(signal, cutoff, order=2):
    return _filtered(signal, "highpass", cutoff, order)


def bandpass(signal, low, high, order=1):
    return _filtered(signal, "bandpass", (low, high), order)


def mix(*parts):
    """Adds signals of different lengths; a part is a signal, or a pair of its start in seconds and the signal."""
    placed = [part if isinstance(part, tuple) else (0, part) for part in parts]
    total = np.zeros(max(int(start * RATE) + len(signal) for start, signal in placed))
    for start, signal in placed:
        first = int(start * RATE)
        total[first : first + len(signal)] += signal
    return total


def loop(signal, overlap):
    """Lays the end over the start, so that the signal repeats without a seam."""
    n = int(overlap * RATE)
    rise = np.sin(np.linspace(0, np.pi / 2, n))
    body = signal[:-n].copy()
    body[:n] = body[:n] * rise + signal[-n:] * rise[::-1]
    return body


def trim(signal):
    """Ends the signal where nothing of it is heard any more, and begins it with 2 ms of silence for the encoder."""
    loud = np.flatnonzero(abs(signal) > abs(signal).max() * 0.004)
    signal = signal[: loud[-1] + 1].copy()
    fade = min(len(signal), int(0.01 * RATE))
    signal[-fade:] *= np.linspace(1, 0, fade)
    return np.concatenate([np.zeros(88), signal])


def room(length, seed, brightness):
    """The two impulse responses of a room, left and right."""
    t = clock(length)
    sides = [lowpass(noise(length, seed + side), brightness) * np.exp(-6 * t / length) for side in range(2)]
    return [side / np.sqrt(np.sum(side**2)) for side in sides]


def reverberate(stereo, impulses):
    return np.stack([fftconvolve(stereo[side], impulses[side])[: stereo.shape[1]] for side in range(2)])


def _weigh(signal):
    """The ear's weighting of ITU-R BS.1770, at 44,100 Hz."""
    shelf = lfilter([1.5308412, -2.6509799, 1.1690790], [1, -1.6636551, 0.7125954], signal)
    return lfilter([1, -2, 1], [1, -1.9891696, 0.9891992], shelf)


def loudness(signal, gated=False):
    """Loudness in LUFS: of the loudest 400 ms, or of the whole by the standard's gates. Mono counts as both sides."""
    channels = signal if signal.ndim == 2 else np.stack([signal, signal])
    block = int(0.4 * RATE)
    padded = np.pad(channels, ((0, 0), (0, block)))
    power = np.cumsum(sum(_weigh(channel) ** 2 for channel in padded))
    blocks = (power[block :: block // 4] - power[: -block : block // 4]) / block
    if not gated:
        return -0.691 + 10 * np.log10(blocks.max() + 1e-12)
    blocks = blocks[blocks > 10 ** ((-70 + 0.691) / 10)]
    blocks = blocks[blocks > blocks.mean() / 10]
    return -0.691 + 10 * np.log10(blocks.mean())
