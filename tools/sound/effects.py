"""The effects, each a short recipe. Pitched ones keep to the notes of F major, the key of both pieces of music."""

from functools import partial

import numpy as np
from scipy.signal import fftconvolve

from instruments import bottle, bubble, clap, cork, fizz, glass, kick, marimba, reed, tom, whoosh
from notes import pitch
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


def machinery():
    """The hall behind everything: pumps that turn over slowly, and a drop now and then; repeats without end."""
    length = 9
    t = np.linspace(0, 2 * np.pi * 6, int(length * 44100))
    pumps = (sine(55, length) + 0.5 * sine(110, length)) * (0.7 + 0.3 * np.sin(t))
    air = 0.5 * bandpass(noise(length, 150), 120, 500) * (0.8 + 0.2 * np.sin(t / 2))
    drops = [(at, 0.25 * bubble(size, 0.12, 1.5)) for at, size in ((0.9, 900), (2.6, 640), (4.1, 1080), (6.7, 760))]
    return loop(mix(pumps, air, *drops)[: int(length * 44100)], 1)


def leaves():
    """A warm draught in the leaves, and something small that chirps; repeats without end."""
    length = 9
    t = np.linspace(0, 2 * np.pi * 2, int(length * 44100))
    draught = bandpass(noise(length, 151), 500, 2200) * (0.6 + 0.4 * np.sin(t))
    chirp = mix(*((0.045 * i, sine(4300, 0.03) * decay(0.03, 0.012)) for i in range(4)))
    chirps = [(at, 0.12 * chirp) for at in (0.7, 1.5, 3.9, 4.7, 5.5, 7.4)]
    return loop(mix(draught, *chirps)[: int(length * 44100)], 1)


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
    return lowpass(stroke * (0.8 + 0.4 * noise(length, seed)) + 0.25 * noise(length, seed + 1), 1800)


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


# Name, loudness of its loudest 400 ms in LUFS, recipe. Music plays at -18: important sounds are near that,
# constant ones well below. make_sounds.py makes all of them louder by the same amount.
EFFECTS = [
    # Menus
    ("ui_tap", -29, lambda: mix(bubble(880, 0.05), 0.3 * cork())),
    ("ui_select", -26, lambda: mix(bubble(700, 0.06), (0.06, bubble(1050, 0.08)))),
    ("ui_back", -27, lambda: mix(bubble(1050, 0.06, 0.8), (0.06, bubble(700, 0.09, 0.7)))),
    ("ui_open", -28, lambda: mix(0.8 * whoosh(0.28, 500, 3500, 10), (0.12, 0.5 * bubble(600, 0.1)))),
    ("ui_close", -29, lambda: mix(0.8 * whoosh(0.22, 400, 2200, 11), (0.08, 0.4 * bubble(620, 0.08, 0.6)))),
    ("ui_denied", -25, lambda: phrase(bottle, "E4 Eb4", 0.13, 0.08)),
    ("ui_equip", -25, lambda: mix(cork(), (0.05, 0.6 * phrase(glass, "C5 G5", 0.07)))),
    ("ui_remove", -26, lambda: mix(0.8 * cork(), (0.05, 0.5 * phrase(marimba, "G5 C5", 0.07)))),
    ("ui_swap", -26, lambda: mix(cork(), (0.1, cork()), (0.02, 0.5 * whoosh(0.2, 500, 3000, 12)))),
    ("ui_unlock", -22, lambda: mix(cork(), 0.4 * spray(0.5, 13), (0.08, 0.7 * phrase(glass, "F5 A5 C6 F6", 0.075)))),
    ("ui_upgrade", -23, lambda: mix(phrase(marimba, "C5 E5 G5 C6", 0.06), (0.2, 0.5 * spray(0.4, 14)))),
    ("ui_fill_loop", -32, filling),
    ("ui_level_up", -20, lambda: mix(phrase(reed, "F4+A4 F4+A4 A4+C5 C5+F5+A5", 0.13, 0.16), (0.39, spray(0.8, 15)))),
    ("ui_claim", -22, lambda: mix(cork(), (0.05, phrase(glass, "C6 F6", 0.08)), (0.05, phrase(marimba, "A5 C6", 0.08)))),
    *((f"talk_{i + 1}", -24, partial(chatter, 200 + i)) for i in range(6)),
    # Rewards
    ("reward_coin", -23, lambda: phrase(glass, "A5 D6 A5 D6 F6", 0.055)),
    ("reward_gem", -23, lambda: phrase(glass, "F6 C7 A6 F7", 0.07)),
    ("reward_energy", -23, lambda: mix(0.7 * spray(0.6, 20), phrase(bubble, "F5 A5 C6 F6", 0.07, 0.1))),
    ("reward_experience", -23, lambda: phrase(marimba, "F5 G5 A5 C6 D6", 0.05)),
    ("reward_token", -23, lambda: mix(cork(), (0.04, phrase(glass, "G5 C6", 0.09)))),
    ("reward_item", -21, lambda: mix(whoosh(0.35, 500, 5000, 21), (0.25, phrase(glass, "F5+A5 C6+F6", 0.12)))),
    (
        "reward_great",
        -19,
        lambda: mix(
            phrase(reed, "C4+F4+A4 C4+F4+A4 C4+F4+A4 D4+F4+Bb4 E4+G4+C5 F4+A4+C5+F5", 0.15, 0.18),
            (0.75, spray(1.2, 22)),
            (0.75, 0.5 * phrase(glass, "F5 A5 C6 F6 A6 C7", 0.08)),
        ),
    ),
    # Surroundings
    ("hall_loop", -38, machinery),
    ("garden_loop", -38, leaves),
    # The hero
    ("jetpack_start", -23, lambda: mix(cork(), spray(0.4, 30, 1800), 0.6 * thud(120, 0.2, 31))),
    ("jetpack_loop", -29, jetpack),
    ("jetpack_stop", -28, lambda: mix(0.6 * spray(0.35, 32, 3500), (0.05, 0.5 * bubble(500, 0.12, 0.5)))),
    ("step_1", -31, lambda: thud(170, 0.08, 33)),
    ("step_2", -31, lambda: thud(150, 0.08, 34)),
    ("step_3", -31, lambda: thud(182, 0.08, 35)),
    ("step_4", -31, lambda: thud(160, 0.08, 36)),
    ("land", -25, lambda: mix(thud(110, 0.2, 37), (0.02, 0.4 * cork()))),
    ("shot_1", -26, lambda: mix(bubble(900, 0.07, 0.45), 0.4 * spray(0.09, 60))),
    ("shot_2", -26, lambda: mix(bubble(980, 0.07, 0.45), 0.4 * spray(0.09, 61))),
    ("shot_3", -26, lambda: mix(bubble(840, 0.07, 0.45), 0.4 * spray(0.09, 62))),
    (
        "hero_hit",
        -17,
        lambda: nearby(
            mix(
                0.7 * punch(260, 62, 0.26),
                3 * bandpass(noise(0.12, 63), 800, 4200) * decay(0.12, 0.025, 0.001),
                (0.015, 0.8 * rubber(620, 300, 0.26)),
            ),
            563,
        ),
    ),
    ("hero_down", -19, lambda: mix(rubber(880, 150, 0.9), (0.8, thud(90, 0.3, 64)), (1.0, 0.5 * cork()))),
    ("hero_revive", -20, lambda: mix(spray(0.7, 65), phrase(bottle, "C5 F5 A5 C6", 0.09, 0.1))),
    ("shield_on", -23, lambda: mix(bubble(300, 0.35, 2.5), (0.15, 0.5 * phrase(glass, "C6", 0.1)))),
    ("shield_off", -23, lambda: mix(cork(), 0.7 * spray(0.3, 66), bubble(900, 0.2, 0.3))),
    # Things to take
    *((f"coin_{i + 1}", -27, partial(coin, note)) for i, note in enumerate("C6 D6 F6 G6 A6 G6 F6 D6".split())),
    ("gem", -22, lambda: phrase(glass, "C6 F6 A6 C7", 0.045)),
    ("powerup", -20, lambda: mix(cork(), spray(0.6, 70), (0.04, phrase(reed, "F4 C5 F5 A5", 0.07, 0.09)))),
    ("powerup_end", -24, lambda: mix(phrase(marimba, "C5 A4 F4", 0.09), (0.1, 0.4 * spray(0.3, 71, 4000)))),
    (
        "ride_start",
        -17,
        lambda: mix(
            cork(),
            whoosh(0.5, 500, 5000, 72),
            1.2 * spray(0.9, 73),
            (0.05, phrase(reed, "C5+F4 F5+A4 A5+C5", 0.09, 0.1)),
            (0.32, phrase(reed, "C6+F5+A5", 0.1, 0.35)),
            (0.32, 0.8 * kick()),
        ),
    ),
    # Enemies and hazards
    ("warning", -21, lambda: phrase(reed, "B4+F5 - B4+F5", 0.1, 0.06)),
    ("enemy_hit_1", -24, lambda: mix(rubber(420, 300, 0.1), 0.6 * clap())),
    ("enemy_hit_2", -24, lambda: mix(rubber(470, 320, 0.1), 0.6 * clap())),
    ("enemy_hit_3", -24, lambda: mix(rubber(380, 280, 0.1), 0.6 * clap())),
    *((f"enemy_pop_{i + 1}", -19, partial(burst, size, 80 + i)) for i, size in enumerate((420, 480, 370, 540, 330))),
    ("enemy_slap", -22, lambda: mix(0.7 * whoosh(0.16, 400, 3000, 83), (0.1, clap()), (0.1, thud(200, 0.1, 84)))),
    ("enemy_spit", -23, lambda: mix(bubble(500, 0.12, 0.4), 0.6 * spray(0.12, 85, 1500))),
    ("enemy_rocket", -22, lambda: mix(cork(), highpass(fizz(0.9, 86, 3000, 1200), 600) * held(0.9, 0.05, 0.5))),
    ("enemy_snap", -22, lambda: mix(cork(), (0.05, 1.2 * clap()), (0.05, phrase(marimba, "D4", 0.1)))),
    ("can_throw", -22, lambda: mix(whoosh(0.3, 400, 2500, 87), (0.02, 0.8 * phrase(glass, "Bb4+E5", 0.1)))),
    ("glass_break", -21, lambda: mix(clap(), 0.5 * phrase(glass, "Ab6+D7 F#6 B6+F7 C#7", 0.03), 0.4 * spray(0.3, 88))),
    # The boss
    ("boss_alarm", -20, siren),
    ("boss_belch", -20, belch),
    ("boss_hit", -20, lambda: mix(tom(), phrase(glass, "D4+Ab4", 0.1), 0.5 * clap())),
    (
        "boss_pop",
        -16,
        lambda: mix(
            burst(210, 90),
            1.5 * kick(),
            (0.12, burst(300, 91)),
            (0.26, burst(260, 92)),
            (0.1, 1.4 * spray(1.8, 93, 1500)),
        ),
    ),
    # The run
    ("run_start", -20, lambda: mix(phrase(drum, "F2 F2 F2", 0.16), (0.48, cork()), (0.48, spray(0.8, 94, 1500)))),
    ("run_end", -20, lambda: phrase(bottle, "C5+A4 A4+F4 Bb4+G4 A4+F4+C4", 0.2, 0.16)),
    ("new_record", -19, lambda: mix(phrase(reed, "C5 F5 A5 C6+A5 A5 C6+A5+F5", 0.12, 0.14), (0.6, spray(1.2, 95)))),
    ("time_tick", -24, lambda: phrase(marimba, "A5", 0.1)),
    ("time_up", -20, lambda: phrase(reed, "A4+C5 A4+C5 F4+A4", 0.14, 0.1)),
    # The Glass Garden
    (
        "pot_swoop",
        -22,
        lambda: mix(
            whoosh(0.5, 250, 2600, 100),
            (0.04, 0.6 * clap()),
            (0.2, 0.5 * clap()),
            rubber(1500, 2100, 0.14),
        ),
    ),
    (
        "radish_leap",
        -21,
        lambda: mix(
            thud(110, 0.25, 101, 1500),
            0.7 * whoosh(0.4, 300, 2400, 102),
            (0.1, rubber(260, 620, 0.2)),
        ),
    ),
    (
        "arm_throw",
        -24,
        lambda: mix(
            *((0.16 * i, (0.9 - 0.15 * i) * whoosh(0.2, 350, 2600, 103 + i)) for i in range(4)),
        ),
    ),
    (
        "mower_start",
        -20,
        lambda: mix(
            0.8 * whoosh(0.2, 300, 2500, 110),
            (0.14, motor(26, 18, 0.24, 111)),
            (0.4, motor(24, 70, 0.5, 112) * held(0.5, 0.03, 0.08)),
        ),
    ),
    (
        "mower_charge",
        -19,
        lambda: mix(
            motor(60, 105, 0.8, 113) * held(0.8, 0.03, 0.2),
            0.5 * whoosh(0.8, 300, 2500, 114),
        ),
    ),
    ("mower_cough", -24, lambda: mix(motor(30, 14, 0.3, 115) * decay(0.3, 0.1), (0.16, 0.6 * bubble(220, 0.14, 0.5)))),
    ("tantrunk_trumpet", -20, lambda: mix(trumpet(330, 520, 0.42, 120), (0.1, 0.5 * phrase(bubble, "F5 A5 C6", 0.07)))),
    (
        "tantrunk_shower",
        -21,
        lambda: mix(
            spray(0.5, 121, 1400),
            *((0.04 * i, 0.5 * bubble(500 + 70 * i, 0.07, 0.5)) for i in range(5)),
        ),
    ),
    (
        "tantrunk_stamp",
        -18,
        lambda: mix(
            1.2 * kick(),
            thud(65, 0.35, 122, 700),
            (0.03, 0.4 * phrase(glass, "F4", 0.1)),
        ),
    ),
    (
        "tantrunk_swell",
        -23,
        lambda: mix(
            trumpet(180, 300, 0.55, 123) * np.linspace(0.2, 1, int(0.55 * 44100)),
            0.6 * whoosh(0.55, 300, 1800, 124),
        ),
    ),
    (
        "tantrunk_sneeze",
        -18,
        lambda: mix(
            clap(),
            trumpet(620, 190, 0.35, 125),
            1.3 * spray(0.5, 126, 1500),
            (0.02, cork()),
        ),
    ),
    # The Specimen Archive
    ("dustin_hop", -26, lambda: mix(rubber(240, 430, 0.16), 0.5 * thud(130, 0.12, 140, 1200))),
    (
        "mothilda_ram",
        -23,
        lambda: mix(
            0.8 * whoosh(0.35, 500, 4200, 141),
            *((0.035 * i, 0.25 * clap()) for i in range(6)),
            (0.12, 0.4 * phrase(glass, "E6", 0.1)),
        ),
    ),
    (
        "stamp_thump",
        -19,
        lambda: mix(
            0.7 * whoosh(0.14, 300, 2400, 142),
            (0.1, 1.2 * kick()),
            (0.1, clap()),
            (0.11, thud(85, 0.3, 143, 1600)),
        ),
    ),
    ("card_flick", -27, lambda: mix(0.7 * whoosh(0.16, 900, 5000, 144), (0.03, 0.5 * clap()))),
    (
        "card_riffle",
        -25,
        lambda: mix(*((0.03 * i, (0.3 + 0.03 * i) * clap()) for i in range(18)), 0.4 * whoosh(0.6, 700, 4200, 145)),
    ),
    (
        "registra_hush",
        -22,
        lambda: mix(
            bandpass(noise(0.7, 146), 2600, 7500) * held(0.7, 0.06, 0.25),
            (0, 0.6 * phrase(reed, "F5 C5", 0.12, 0.1)),
        ),
    ),
    (
        "drawer_slam",
        -20,
        lambda: mix(
            motor(40, 90, 0.22, 147) * held(0.22, 0.02, 0.05),
            (0.2, clap()),
            (0.2, thud(100, 0.3, 149, 2600)),
            (0.22, 0.6 * phrase(marimba, "F3 C4", 0.05)),
        ),
    ),
    (
        "quackuum_breath",
        -22,
        lambda: mix(
            bandpass(noise(2.9, 150), 350, 2600) * np.linspace(0.4, 1, int(2.9 * 44100)) * held(2.9, 0.15, 0.2),
            0.5 * motor(70, 120, 2.9, 151) * held(2.9, 0.15, 0.2),
        ),
    ),
    (
        "quackuum_cough",
        -21,
        lambda: mix(
            *((0.3 * i, squawk(520 - 60 * i, 260 - 30 * i, 0.16)) for i in range(3)),
            *((0.3 * i + 0.05, 0.7 * thud(150, 0.14, 153 + i, 2200)) for i in range(3)),
        ),
    ),
    ("quackuum_tickle", -23, lambda: mix(squawk(230, 330, 0.22), (0.36, squawk(260, 460, 0.4)))),
    ("quackuum_sneeze", -20, lambda: mix(squawk(700, 300, 0.14), 0.8 * thud(170, 0.16, 156, 2600), spray(0.25, 157, 1800))),
    # The Star Dome
    ("crescenzo_gulp", -27, lambda: mix(0.5 * clap(), (0.02, bubble(520, 0.09, 0.45)))),
    ("crescenzo_rush", -21, lambda: mix(rubber(180, 420, 0.5), 0.8 * whoosh(0.5, 250, 2200, 160))),
    ("rolf_snap", -23, lambda: mix(rubber(300, 900, 0.12), (0.1, clap()), (0.1, 0.5 * phrase(marimba, "C5", 0.1)))),
    (
        "ring_blow",
        -23,
        lambda: mix(
            phrase(bottle, "F4", 0.3, 0.25),
            0.7 * phrase(glass, "C6+F6", 0.1),
            0.4 * whoosh(0.4, 400, 2600, 161),
        ),
    ),
    (
        "squint_aim",
        -28,
        lambda: sine(glide(520, 1400, 1.5, 1.6)) * (0.6 + 0.4 * sine(glide(5, 22, 1.5))) * held(1.5, 0.1, 0.05),
    ),
    (
        "squint_burn",
        -20,
        lambda: mix(
            hum(190, 120, 0.45, 162, 5200),
            0.6 * spray(0.45, 163, 2600),
        ),
    ),
    ("squint_search", -22, lambda: hum(150, 175, 2.0, 164, 3800)),
    (
        "heftor_heave",
        -20,
        lambda: mix(
            0.8 * tom(),
            squawk(150, 95, 0.25),
            (0.25, 1.2 * kick()),
            (0.26, 0.5 * phrase(glass, "D5+Ab5", 0.1)),
        ),
    ),
    # Hazards
    (
        "steam",
        -24,
        lambda: mix(
            highpass(noise(1.1, 130), 1800) * held(1.1, 0.04, 0.5),
            (0, 0.6 * spray(0.9, 131, 2200)),
        ),
    ),
    (
        "spark",
        -24,
        lambda: bandpass(np.sign(sine(glide(90, 140, 0.25))) * noise(0.25, 132), 1200, 7000) * decay(0.25, 0.09),
    ),
    (
        "crate_crash",
        -20,
        lambda: mix(
            thud(90, 0.3, 133, 2500),
            clap(),
            (0.05, 0.8 * clap()),
            (0.09, phrase(marimba, "D4 A3 F3", 0.05)),
        ),
    ),
    # The staff
    ("staff_squawk_1", -24, lambda: mix(squawk(700, 1150, 0.1), (0.1, squawk(1100, 620, 0.16)))),
    (
        "staff_squawk_2",
        -24,
        lambda: mix(
            squawk(820, 1300, 0.08),
            (0.09, squawk(900, 1400, 0.08)),
            (0.18, squawk(1200, 560, 0.18)),
        ),
    ),
    ("staff_squawk_3", -24, lambda: squawk(540, 980, 0.2)),
    ("staff_bounce", -23, lambda: mix(thud(150, 0.14, 134), rubber(300, 480, 0.16))),
]
