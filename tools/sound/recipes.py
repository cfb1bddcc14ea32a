"""What effects are made of: blows, splashes, rubber, engines and voices."""

import numpy as np
from scipy.signal import fftconvolve

from instruments import ORCHESTRA, bubble, clap, cork, fizz, glass, whoosh
from notes import key, pitch
from sampler import play
from synth import bandpass, decay, glide, held, highpass, loop, lowpass, mix, noise, sine


def phrase(instrument, melody, step, length=0.2):
    """The notes one after another, a step apart; '+' joins notes that sound together."""
    return mix(
        *(
            (step * i, instrument(pitch(name), length))
            for i, together in enumerate(melody.split())
            for name in together.split("+")
            if name != "-"
        )
    )


def tune(instrument, melody, step, length=0.2, velocity=110):
    """The same with an instrument of the orchestra."""
    program, ring = ORCHESTRA[instrument][:2]
    notes = [
        (step * i, (False, program, key(name), max(length, ring), velocity))
        for i, together in enumerate(melody.split())
        for name in together.split("+")
        if name != "-"
    ]
    return mix(*((start, sound.mean(axis=0)) for (start, _), sound in zip(notes, play([note for _, note in notes]))))


def drum(frequency, length):
    return sine(glide(frequency * 2, frequency, length + 0.2, 0.5)) * decay(length + 0.2, 0.1)


def thud(frequency, length, seed, softness=900):
    """Something soft lands."""
    body = sine(glide(frequency * 1.6, frequency, length, 0.4)) * decay(length, length / 4)
    return body + 0.7 * lowpass(noise(length, seed), softness) * decay(length, length / 8)


def rubber(start, end, length):
    """A stretched glove lets go: a wobbling slide."""
    wobble = 1 + 0.05 * np.sin(np.linspace(0, 2 * np.pi * length * 34, int(length * 44100)))
    slide = glide(start, end, length) * wobble
    return (sine(slide) + 0.4 * sine(2 * slide) + 0.2 * sine(3 * slide)) * decay(length, length / 2.5, 0.006)


def hop(height, seed):
    """A ball of dust pushes itself off the floor."""
    return mix(rubber(height, 1.8 * height, 0.16), 0.5 * thud(0.54 * height, 0.12, seed, 1200))


def gulp(size):
    """A big mouth snaps shut and swallows."""
    return mix(0.5 * clap(), (0.02, bubble(size, 0.09, 0.45)))


def spray(length, seed, low=2500, attack=0.004):
    """Soda under pressure."""
    return fizz(length, seed, 2500, low) * decay(length, length / 3, attack)


def punch(start, end, length):
    """A blow that one feels: the overtones of the limiter carry it on small speakers."""
    return np.tanh(2.2 * sine(glide(start, end, length, 0.35)) * decay(length, length / 3.5, 0.003))


def nearby(signal, seed, share=0.16, length=0.4):
    """Puts a dry sound into the laboratory: early, dull reflections."""
    wall = lowpass(noise(length, seed), 2600) * np.exp(-np.linspace(0, 7, int(length * 44100)))
    wall[: int(0.011 * 44100)] = 0
    wet = fftconvolve(signal, wall / np.sqrt(np.sum(wall**2)))
    return mix(signal, share * wet)


def burst(size, seed):
    """How every enemy ends: a blow, a cork, a skin that tears, and bubbles that rise, never quite the same."""
    random = np.random.default_rng(seed)
    rise = [
        (0.08 + 0.055 * i + random.uniform(0, 0.03), (0.5 - 0.08 * i) * bubble(size * random.uniform(1.4, 3.1), 0.1))
        for i in range(4)
    ]
    skin = bandpass(noise(0.12, seed), 700 + size, 3600) * decay(0.12, 0.022, 0.001)
    dry = mix(
        0.5 * punch(size * 0.6, 75, 0.2),
        0.8 * cork(),
        (0.004, 2.4 * skin),
        (0.02, 0.5 * spray(0.22, seed)),
        *rise,
    )
    return nearby(dry, seed + 500)


def hit(size, seed):
    """A shot lands: something soft gives way."""
    slap = bandpass(noise(0.07, seed), 700 + size, 4200) * decay(0.07, 0.013, 0.001)
    return nearby(
        mix(0.5 * punch(size * 0.7, 85, 0.13), 2.2 * slap, 0.5 * rubber(size, size * 0.7, 0.1)), seed + 500, 0.1
    )


def clang(note, seed):
    """A shot lands on something as large as a boss."""
    plate = sum(
        level * sine(pitch(note) * ratio, 0.5) * decay(0.5, tau, 0.001)
        for ratio, level, tau in ((1, 1, 0.1), (1.5, 0.6, 0.08), (2.76, 0.5, 0.05), (5.4, 0.3, 0.03))
    )
    slap = bandpass(noise(0.1, seed), 900, 5000) * decay(0.1, 0.018, 0.001)
    return nearby(mix(0.8 * punch(190, 58, 0.24), 2 * slap, 0.5 * plate), seed + 500, 0.14)


def explosion(length, seed):
    """Something very large bursts."""
    roar = lowpass(noise(length, seed), 1500) * decay(length, length / 5, 0.004)
    crack = bandpass(noise(0.3, seed + 1), 600, 6000) * decay(0.3, 0.05, 0.001)
    return mix(punch(150, 36, 1.0), 3 * roar, 3 * crack)


def coin(note):
    """A cap that lands on others: one short note with a bright edge, over its own octave."""
    ring = mix(sine(pitch(note), 0.3) * decay(0.3, 0.075), 0.5 * sine(2.76 * pitch(note), 0.14) * decay(0.14, 0.035))
    edge = highpass(noise(0.012, 190), 5000) * decay(0.012, 0.003, 0.0005)
    return mix(ring, 0.3 * sine(pitch(note) / 2, 0.16) * decay(0.16, 0.045), 0.9 * edge)


def jetpack():
    """Fizz that rushes out of the nozzle over a gurgling bottle; repeats without end."""
    length = 2.4
    rush = bandpass(noise(length, 40), 350, 2600) * 0.8 + fizz(length, 41, 3000, 2800) * 0.5
    gurgle = mix(*((0.06 * i, bubble(190 + 60 * ((i * 7) % 5), 0.12, 1.5)) for i in range(38)))
    return loop(mix(rush, 0.35 * gurgle)[: int(length * 44100)], 0.3)


def filling():
    """A bottle fills up: bubbles in even steps; repeats without end."""
    steps = [(0.05 * i, bubble((520, 610, 690, 610)[i % 4], 0.05, 1.4)) for i in range(16)]
    return mix(*steps, np.zeros(int(0.8 * 44100)))[: int(0.8 * 44100)]


def scattered(length, count, seed, sound):
    """A sound that comes again and again, never quite evenly."""
    random = np.random.default_rng(seed)
    starts = (np.arange(count) + random.uniform(0, 0.8, count)) * length / count
    return mix(*((start, random.uniform(0.4, 1) * sound(random)) for start in starts), np.zeros(int(length * 44100)))


def surroundings(length, *parts):
    """Sounds from the other end of a large room; repeats without end."""
    far = lowpass(mix(*parts), 4000)
    return highpass(loop(nearby(far, 149, 0.9, 1.6)[: int(length * 44100)], 1.5), 120)


def machinery():
    """Belts carry bottles that touch each other, and a valve lets off steam."""
    length = 15.5
    t = np.linspace(0, 2 * np.pi * 26, int(length * 44100))
    belt = bandpass(noise(length, 150), 280, 900) * (0.6 + 0.4 * np.sin(t) ** 2)
    clink = scattered(length, 34, 151, lambda random: 0.16 * glass(random.choice([1047, 1175, 1397, 1568]), 0.1))
    steam = scattered(length, 3, 152, lambda random: 0.5 * highpass(noise(0.9, 153), 1500) * held(0.9, 0.1, 0.6))
    pump = scattered(length, 12, 154, lambda random: 0.9 * thud(random.uniform(150, 170), 0.3, 155, 700))
    return surroundings(length, 0.5 * belt, clink, steam, pump)


def leaves():
    """A warm draught in the leaves, drops from the roof, and something small that chirps."""
    length = 15.5
    t = np.linspace(0, 2 * np.pi * 3, int(length * 44100))
    draught = bandpass(noise(length, 151), 400, 1900) * (0.6 + 0.4 * np.sin(t))

    def chirp(random):
        height = random.uniform(1700, 2300)
        notes = [
            sine(glide(height, height * 1.25, 0.05)) * decay(0.05, 0.02, 0.006) for _ in range(random.integers(2, 6))
        ]
        return 0.35 * mix(*((0.075 * i, note) for i, note in enumerate(notes)))

    drops = scattered(length, 16, 156, lambda random: 0.5 * bubble(random.uniform(600, 1300), 0.1, 1.6))
    return surroundings(length, 0.45 * draught, scattered(length, 11, 157, chirp), drops)


def offices():
    """A clock, a typewriter behind a door, and paper."""
    length = 15.5
    tick = [(0.5 * i, 0.4 * bandpass(noise(0.03, 160 + i % 2), 900, 2600) * decay(0.03, 0.006)) for i in range(31)]
    hush = bandpass(noise(length, 162), 250, 900)

    def typing(random):
        return mix(*((i * random.uniform(0.11, 0.15), 0.5 * clap()) for i in range(random.integers(4, 11))))

    pages = scattered(length, 5, 164, lambda random: 0.5 * whoosh(random.uniform(0.3, 0.5), 700, 3500, 165))
    return surroundings(length, 0.2 * hush, *tick, scattered(length, 6, 163, typing), pages)


def night():
    """Motors that follow the stars, and signals from very far away."""
    length = 15.5
    t = np.linspace(0, 2 * np.pi * 2, int(length * 44100))
    motors = np.tanh(2 * sine(349, length)) * (0.5 + 0.5 * np.sin(t)) + np.tanh(2 * sine(262, length)) * (
        0.5 - 0.5 * np.sin(t)
    )

    def signal(random):
        height = random.choice([1047, 1175, 1397, 1760])
        return 0.5 * mix(
            *((0.11 * i, sine(height, 0.07) * held(0.07, 0.01, 0.02)) for i in range(random.integers(2, 5)))
        )

    wind = bandpass(noise(length, 168), 300, 1100) * (0.7 + 0.3 * np.sin(2 * t))
    return surroundings(length, 0.12 * lowpass(motors, 900), 0.35 * wind, scattered(length, 8, 169, signal))


def belch():
    """The kettle's belch: a rough, slowly falling throat."""
    length = 1.1
    throat = glide(105, 62, length) * (1 + 0.12 * lowpass(noise(length, 50), 25) * 8)
    rough = np.tanh(3 * (sine(throat) + 0.6 * sine(2 * throat) + 0.5 * sine(3 * throat)))
    return bandpass(rough + 0.3 * noise(length, 51), 90, 900) * held(length, 0.05, 0.35)


def siren():
    wail = np.concatenate([glide(440, 660, 0.3), glide(660, 440, 0.3)] * 2)
    return lowpass(np.tanh(2 * sine(wail)), 2500) * held(1.2, 0.03, 0.15)


def motor(start, end, length, seed):
    """A small engine with a bad temper: strokes that come faster or slower."""
    speed = glide(start, end, length)
    stroke = np.tanh(4 * np.maximum(sine(speed), 0)) - 0.5
    return highpass(lowpass(stroke * (0.8 + 0.4 * noise(length, seed)) + 0.25 * noise(length, seed + 1), 1800), 30)


def trumpet(start, end, length, seed):
    """An elephant through a watering can."""
    wobble = 1 + 0.02 * np.sin(np.linspace(0, 2 * np.pi * length * 28, int(length * 44100)))
    call = glide(start, end, length, 0.5) * wobble
    brass = sum(sine(n * call) / n**0.7 for n in range(1, 8))
    return bandpass(np.tanh(brass) + 0.15 * noise(length, seed), 300, 3200) * held(length, 0.03, 0.12)


def squawk(start, end, length):
    """One of the staff has seen something."""
    voice = glide(start, end, length, 0.6)
    return np.tanh(2 * (sine(voice) + 0.7 * sine(2 * voice))) * held(length, 0.008, length / 3)


VOWELS = {"a": (800, 1250), "e": (480, 1900), "i": (320, 2300), "o": (480, 900), "u": (340, 720)}


def voice(melody, vowels):
    """Sings vowels, each for an equal part of a frequency that moves."""
    throat = sum(sine(n * melody) / n**0.8 for n in range(1, 14))
    length = len(melody) / 44100
    share = length / len(vowels)
    t = np.linspace(0, length, len(melody))
    total = 0
    for i, vowel in enumerate(vowels):
        low, high = VOWELS[vowel]
        mouth = bandpass(throat, low * 0.85, low * 1.18) + 0.6 * bandpass(throat, high * 0.9, high * 1.12)
        total = total + mouth * np.clip(1.5 - abs(t - (i + 0.5) * share) / share, 0, 1)
    return total


def fall(start, end, length, vowels, trembling=0.03):
    """A hero loses his jetpack, and lands."""
    tremble = 1 + trembling * np.sin(np.linspace(0, 2 * np.pi * length * 7, int(length * 44100)))
    cry = voice(glide(start, end, length, 1.6) * tremble, vowels) * held(length, 0.02, 0.25)
    return nearby(
        mix(cry, (length, 0.9 * punch(150, 50, 0.25)), (length, thud(90, 0.3, 64)), (length + 0.2, 0.5 * cork())),
        564,
        0.2,
    )


def chatter(seed):
    """Someone says a sentence, in no language."""
    random = np.random.default_rng(seed)
    syllables, at = [], 0
    for i in range(random.integers(5, 8)):
        length = random.uniform(0.07, 0.13)
        height = random.uniform(0.85, 1.25) * (290 - 9 * i)
        vowel = random.uniform(600, 1500)
        melody = glide(height, height * random.uniform(0.85, 1.2), length)
        voice = np.tanh(2 * sum(sine(n * melody) / n for n in range(1, 9)))
        syllables.append((at, bandpass(voice, vowel * 0.7, vowel * 1.5) * held(length, 0.012, 0.04)))
        at += length * random.uniform(0.95, 1.4)
    return nearby(mix(*syllables), seed + 500, 0.1)


def hum(start, end, length, seed, brightness):
    """A light so strong that one hears it."""
    light = np.tanh(4 * sine(glide(start, end, length))) + 0.5 * noise(length, seed)
    return bandpass(light, 250, brightness) * held(length, 0.02, min(length / 3, 0.3))


def tap(size):
    return mix(bubble(size, 0.05), 0.3 * cork())


def peg(note, seed):
    """A wheel's pointer snaps over a peg."""
    snap = bandpass(noise(0.05, seed), 900, 4500) * decay(0.05, 0.008, 0.0005)
    return mix(1.4 * snap, 0.5 * sine(pitch(note), 0.1) * decay(0.1, 0.025))


def coin_of_length(frequency, length):
    """For phrases: a softer coin."""
    return sine(frequency, length) * decay(length, 0.06)


def ignition(seed):
    """Soda meets the air."""
    return mix(cork(), spray(0.4, seed, 1800), 0.5 * punch(150, 70, 0.2), 0.5 * thud(120, 0.2, seed + 1))


def shutdown(size, seed):
    return mix(0.6 * spray(0.35, seed, 3500), (0.05, 0.5 * bubble(size, 0.12, 0.5)))


def shot(size, seed):
    return mix(bubble(size, 0.07, 0.45), 0.4 * spray(0.09, seed))


def ouch(size, seed):
    """The hero is hit: a blow that one feels, and a glove that twangs."""
    smack = bandpass(noise(0.12, seed), 800, 4200) * decay(0.12, 0.025, 0.001)
    return nearby(mix(0.7 * punch(260, 62, 0.26), 3 * smack, (0.015, 0.8 * rubber(size, size / 2, 0.26))), seed + 500)


def slap(size, seed):
    return mix(
        0.7 * whoosh(0.16, 400, 3000, seed),
        (0.1, clap()),
        (0.1, thud(size, 0.1, seed + 1)),
        (0.1, 0.5 * punch(size, 80, 0.12)),
    )


def spit(size, seed):
    return mix(bubble(size, 0.12, 0.4), 0.6 * spray(0.12, seed, 1500))


def breakdown():
    """A robot's voice runs out of power, step by step."""
    steps = [np.full(int(0.09 * 44100), 620 * 0.86**i) for i in range(10)]
    melody = np.concatenate(steps)
    buzz = np.tanh(3 * sine(melody)) * (0.6 + 0.4 * np.sign(sine(38, len(melody) / 44100)))
    return lowpass(buzz, 2600) * held(len(melody) / 44100, 0.01, 0.1)
