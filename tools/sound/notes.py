"""Names of notes and chords, and how chords follow each other."""

from itertools import product

_STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
_CHORDS = {
    "": (0, 4, 7),
    "6": (0, 4, 7, 9),
    "7": (0, 4, 7, 10),
    "maj7": (0, 4, 7, 11),
    "m": (0, 3, 7),
    "m6": (0, 3, 7, 9),
    "m7": (0, 3, 7, 10),
    "m7b5": (0, 3, 6, 10),
}


def _split(name):
    """The step of the scale that a name begins with, and what follows it."""
    length = 2 if name[1:2] in ("#", "b") else 1
    return _STEPS[name[0]] + {"#": 1, "b": -1}.get(name[1:2], 0), name[length:]


def key(name):
    """The number of a note: C4 is 60."""
    step, octave = _split(name)
    return step + 12 * (int(octave) + 1)


def frequency(number):
    return 440 * 2 ** ((number - 69) / 12)


def pitch(name):
    return frequency(key(name))


def root(chord):
    return _split(chord)[0]


def tones(chord):
    """The chord's notes within the octave, root first."""
    step, quality = _split(chord)
    return [(step + interval) % 12 for interval in _CHORDS[quality]]


def voicing(chord, previous, low=53, high=70):
    """The chord's notes in the order that moves each voice least from the chord before."""
    choices = product(*([n for n in range(low, high) if n % 12 == tone] for tone in tones(chord)))
    close = [sorted(choice) for choice in choices if max(choice) - min(choice) <= 12]

    def movement(notes):
        if not previous:
            return abs(sum(notes) / len(notes) - 62)
        return sum(min(abs(note - other) for other in previous) for note in notes)

    return min(close, key=movement)
