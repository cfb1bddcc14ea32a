"""The effects, each a short recipe. Pitched ones keep to the notes of F major, the key of all music."""

from functools import partial

import numpy as np

from instruments import bottle, bubble, clap, cork, fizz, glass, kick, marimba, reed, tom, whoosh
from recipes import (
    belch,
    breakdown,
    burst,
    chatter,
    clang,
    coin,
    coin_of_length,
    drum,
    explosion,
    fall,
    filling,
    gulp,
    hit,
    hop,
    hum,
    ignition,
    jetpack,
    leaves,
    machinery,
    motor,
    nearby,
    night,
    offices,
    ouch,
    peg,
    phrase,
    punch,
    rubber,
    shot,
    shutdown,
    siren,
    slap,
    spit,
    spray,
    squawk,
    tap,
    thud,
    trumpet,
    tune,
)
from synth import bandpass, decay, glide, held, highpass, mix, noise, sine

# Name, loudness of its loudest 400 ms in LUFS, recipe. Music plays at -18: important sounds are near that,
# constant ones well below. make_sounds.py makes all of them louder by the same amount.
EFFECTS = [
    # Menus
    *((f"ui_tap_{i + 1}", -23.7, partial(tap, size)) for i, size in enumerate((880, 840, 925, 800))),
    ("ui_select", -26, lambda: mix(bubble(700, 0.06), (0.06, bubble(1050, 0.08)))),
    ("ui_back", -27, lambda: mix(bubble(1050, 0.06, 0.8), (0.06, bubble(700, 0.09, 0.7)))),
    ("ui_open", -26.5, lambda: mix(0.8 * whoosh(0.28, 500, 3500, 10), (0.12, 0.5 * bubble(600, 0.1)))),
    ("ui_denied", -25, lambda: phrase(bottle, "E4 Eb4", 0.13, 0.08)),
    ("ui_equip", -22.5, lambda: mix(cork(), (0.05, 0.6 * phrase(glass, "C5 G5", 0.07)))),
    ("ui_remove", -25, lambda: mix(0.8 * cork(), (0.05, 0.5 * phrase(marimba, "G5 C5", 0.07)))),
    ("ui_swap", -26, lambda: mix(cork(), (0.1, cork()), (0.02, 0.5 * whoosh(0.2, 500, 3000, 12)))),
    (
        "ui_unlock",
        -21,
        lambda: mix(
            cork(),
            0.4 * spray(0.5, 13),
            (0.08, tune("vibraphone", "F5 A5 C6 F6", 0.075, 0.5)),
            (0.3, 0.4 * phrase(glass, "F6", 0.1)),
        ),
    ),
    (
        "ui_upgrade",
        -21,
        lambda: mix(
            tune("marimba", "C5 E5 G5 C6", 0.06, 0.3),
            (0.18, tune("glockenspiel", "C6+G6", 0.1)),
            (0.2, 0.4 * spray(0.4, 14)),
        ),
    ),
    ("ui_fill_loop", -24, filling),
    (
        "ui_level_up",
        -19,
        lambda: mix(
            tune("brass", "F4+A4+C5 F4+A4+C5 A4+C5+F5 C5+F5+A5", 0.13, 0.14, 120),
            (0.39, tune("trumpet", "C6+A5", 0.1, 0.4, 120)),
            (0.39, 0.8 * kick()),
            (0.39, 0.7 * spray(0.8, 15)),
        ),
    ),
    (
        "ui_claim",
        -20.2,
        lambda: mix(cork(), (0.05, tune("glockenspiel", "C6 F6", 0.08)), (0.05, tune("marimba", "A5 C6", 0.08))),
    ),
    # Things that turn: a peg that is passed, and where it all ends
    *((f"wheel_tick_{i + 1}", -22.3, partial(peg, note, 210 + i)) for i, note in enumerate(("C5", "D5", "C5", "Bb4"))),
    # The wheel of levels takes a second to fill its next slice.
    (
        "wheel_turn",
        -21,
        lambda: mix(
            *((0.08 * i, (0.4 + 0.05 * i) * bubble(330 * 1.07**i, 0.09, 1.4)) for i in range(12)),
            (1, tune("vibraphone", "F5+A5 C6+F6", 0.09, 0.6)),
            (1, 0.7 * cork()),
        ),
    ),
    (
        "wheel_stop",
        -21,
        lambda: mix(cork(), 0.7 * punch(220, 70, 0.2), (0.05, tune("vibraphone", "F5+A5+C6", 0.1, 0.6))),
    ),
    # Numbers in the purses
    *((f"purse_{i + 1}", -27, partial(coin, note)) for i, note in enumerate("F6 G6 A6 C7".split())),
    ("purse_pay", -25, lambda: mix(0.6 * cork(), phrase(coin_of_length, "A6 F6 D6", 0.05))),
    *((f"talk_{i + 1}", -19, partial(chatter, 200 + i)) for i in range(6)),
    # Rewards
    ("reward_coin", -23, lambda: phrase(glass, "A5 D6 A5 D6 F6", 0.055)),
    ("reward_gem", -23, lambda: phrase(glass, "F6 C7 A6 F7", 0.07)),
    ("reward_energy", -23, lambda: mix(0.7 * spray(0.6, 20), phrase(bubble, "F5 A5 C6 F6", 0.07, 0.1))),
    ("reward_experience", -23, lambda: phrase(marimba, "F5 G5 A5 C6 D6", 0.05)),
    ("reward_token", -23, lambda: mix(cork(), (0.04, phrase(glass, "G5 C6", 0.09)))),
    (
        "reward_item",
        -21,
        lambda: mix(
            whoosh(0.35, 500, 5000, 21), (0.25, tune("vibraphone", "F5+A5 C6+F6", 0.12, 0.5)), (0.37, 0.6 * cork())
        ),
    ),
    (
        "reward_great",
        -18,
        lambda: mix(
            tune("brass", "C4+F4+A4 C4+F4+A4 C4+F4+A4 D4+F4+Bb4 E4+G4+C5 F4+A4+C5", 0.15, 0.16, 122),
            tune("trumpet", "A4 A4 A4 Bb4 C5 F5", 0.15, 0.17, 122),
            (0.75, tune("trumpet", "F5+A5+C6", 0.1, 0.7, 122)),
            *((0.15 * i, 0.5 * kick()) for i in (0, 3, 5)),
            (0.75, 0.6 * spray(1.2, 22)),
            (0.75, 0.5 * tune("glockenspiel", "F5 A5 C6 F6 A6 C7", 0.08)),
        ),
    ),
    # Surroundings
    ("hall_loop", -34, machinery),
    ("garden_loop", -32, leaves),
    ("archive_loop", -31, offices),
    ("dome_loop", -32, night),
    # The hero
    *((f"jetpack_start_{i + 1}", -25.5, partial(ignition, 30 + 300 * i)) for i in range(4)),
    ("jetpack_loop", -27.5, jetpack),
    *(
        (f"jetpack_stop_{i + 1}", -25, partial(shutdown, size, 32 + 300 * i))
        for i, size in enumerate((500, 560, 450, 520))
    ),
    ("step_1", -24.9, lambda: thud(170, 0.08, 33)),
    ("step_2", -24.9, lambda: thud(150, 0.08, 34)),
    ("step_3", -24.9, lambda: thud(182, 0.08, 35)),
    ("step_4", -24.9, lambda: thud(160, 0.08, 36)),
    ("land", -25, lambda: mix(thud(110, 0.2, 37), (0.02, 0.4 * cork()))),
    *((f"shot_{i + 1}", -21.5, partial(shot, size, 60 + 300 * i)) for i, size in enumerate((900, 980, 840, 940, 870))),
    *((f"hero_hit_{i + 1}", -17, partial(ouch, size, 63 + 300 * i)) for i, size in enumerate((620, 680, 570, 650))),
    # Each hero falls with his own voice.
    ("down_telmo", -18, lambda: fall(720, 230, 0.8, "aao")),
    ("down_wenna", -18, lambda: fall(980, 380, 0.9, "iaeu", 0.07)),
    ("down_robotelmo", -18, lambda: nearby(mix(breakdown(), (0.95, 0.9 * punch(150, 50, 0.25)), (1.1, clap())), 565)),
    ("down_osric", -18, lambda: fall(330, 120, 1.0, "ouo", 0.05)),
    (
        "hero_revive",
        -20,
        lambda: mix(
            0.8 * spray(0.7, 65),
            tune("vibraphone", "C5 F5 A5 C6", 0.09, 0.5),
            (0.27, tune("brass", "F4+A4+C5", 0.1, 0.3)),
        ),
    ),
    ("shield_on", -23, lambda: mix(bubble(300, 0.35, 2.5), (0.15, 0.5 * phrase(glass, "C6", 0.1)))),
    ("shield_off", -23, lambda: mix(cork(), 0.7 * spray(0.3, 66), bubble(900, 0.2, 0.3))),
    # Things to take
    # soundcues.json puts them in the order of Telmo's theme.
    *((f"coin_{i + 1}", -27, partial(coin, note)) for i, note in enumerate("A5 Bb5 C6 D6 E6 F6 G6 A6".split())),
    ("gem", -22, lambda: mix(tune("glockenspiel", "C6 F6 A6 C7", 0.045), 0.4 * phrase(glass, "C6", 0.1))),
    (
        "powerup",
        -19,
        lambda: mix(
            cork(),
            0.8 * spray(0.6, 70),
            0.6 * punch(180, 70, 0.25),
            (0.04, tune("brass", "F4+C4 C5+F4 F5+C5 A5+F5", 0.07, 0.09, 122)),
        ),
    ),
    ("powerup_end", -21.5, lambda: mix(tune("marimba", "C5 A4 F4", 0.09), (0.1, 0.4 * spray(0.3, 71, 4000)))),
    (
        "ride_start",
        -16,
        lambda: mix(
            cork(),
            0.8 * whoosh(0.5, 500, 5000, 72),
            0.9 * spray(0.9, 73),
            (0.05, tune("brass", "C5+F4 F5+A4 A5+C5", 0.09, 0.1, 122)),
            (0.32, tune("trumpet", "C6+F5+A5", 0.1, 0.45, 122)),
            (0.32, 0.8 * kick()),
        ),
    ),
    # Enemies and hazards
    ("warning", -21, lambda: phrase(reed, "B4+F5 - B4+F5", 0.1, 0.06)),
    *((f"enemy_hit_{i + 1}", -22, partial(hit, size, 180 + i)) for i, size in enumerate((420, 470, 380, 440, 400))),
    *((f"enemy_pop_{i + 1}", -19, partial(burst, size, 80 + i)) for i, size in enumerate((420, 480, 370, 540, 330))),
    *((f"enemy_slap_{i + 1}", -21, partial(slap, 200 - 15 * i, 83 + 300 * i)) for i in range(4)),
    *((f"enemy_spit_{i + 1}", -23, partial(spit, size, 85 + 300 * i)) for i, size in enumerate((500, 560, 450, 530))),
    ("enemy_rocket", -21.5, lambda: mix(cork(), highpass(fizz(0.9, 86, 3000, 1200), 600) * held(0.9, 0.05, 0.5))),
    ("enemy_snap", -22, lambda: mix(cork(), (0.05, 1.2 * clap()), (0.05, phrase(marimba, "D4", 0.1)))),
    ("can_throw", -22, lambda: mix(whoosh(0.3, 400, 2500, 87), (0.02, 0.8 * phrase(glass, "Bb4+E5", 0.1)))),
    ("glass_break", -21, lambda: mix(clap(), 0.5 * phrase(glass, "Ab6+D7 F#6 B6+F7 C#7", 0.03), 0.4 * spray(0.3, 88))),
    # The boss
    ("boss_alarm", -20, siren),
    ("boss_belch", -20, belch),
    *((f"boss_hit_{i + 1}", -20, partial(clang, note, 190 + i)) for i, note in enumerate("D4 F4 D4 A3 C4".split())),
    (
        "nut_burst",
        -21,
        lambda: nearby(mix(cork(), 1.2 * clap(), 0.5 * punch(240, 90, 0.12), (0.03, 0.4 * spray(0.15, 96))), 566),
    ),
    (
        "boss_pop",
        -13.5,
        lambda: nearby(
            mix(
                explosion(1.6, 90),
                (0.16, 0.8 * burst(300, 91)),
                (0.3, 0.7 * explosion(0.9, 97)),
                (0.46, 0.8 * burst(260, 92)),
                (0.1, 0.9 * spray(1.8, 93, 1500)),
            ),
            567,
            0.25,
            1,
        ),
    ),
    # The run
    (
        "run_start",
        -19,
        lambda: mix(
            tune("timpani", "F2 F2 F2", 0.16, 0.3, 120),
            phrase(drum, "F2 F2 F2", 0.16),
            (0.48, tune("brass", "F4+A4+C5", 0.1, 0.25, 122)),
            (0.48, cork()),
            (0.48, 0.8 * spray(0.8, 94, 1500)),
        ),
    ),
    ("extra_time", -21, lambda: mix(tune("celesta", "C6 F6 A6", 0.07), (0.05, 0.5 * cork()))),
    (
        "choice",
        -22,
        lambda: mix(
            *((0.05 * i, 0.6 * whoosh(0.16, 800, 4500, 220 + i)) for i in range(3)),
            (0.1, tune("vibraphone", "C5+G5 F5+C6", 0.12, 0.6)),
        ),
    ),
    (
        "boss_defeated",
        -18,
        lambda: mix(
            tune("brass", "F4+A4 F4+A4 A4+C5+F5", 0.11, 0.12, 122),
            (0.22, tune("trumpet", "F5+A5", 0.1, 0.5, 122)),
            (0.22, kick()),
        ),
    ),
    ("heart_won", -20, lambda: mix(bubble(260, 0.3, 2.2), (0.1, tune("vibraphone", "F5+A5 C6+F6", 0.11, 0.5)))),
    ("heart_lost", -22, lambda: mix(0.7 * punch(170, 60, 0.25), (0.03, tune("pizzicato", "A4 F4", 0.12, 0.2)))),
    (
        "new_record",
        -18,
        lambda: mix(
            tune("trumpet", "C5 F5 A5 C6+A5 A5 C6+A5+F5", 0.12, 0.13, 122),
            (0.6, tune("brass", "F4+A4+C5", 0.1, 0.6, 122)),
            (0.6, 0.8 * kick()),
            (0.6, 0.6 * spray(1.2, 95)),
        ),
    ),
    ("time_tick", -23, lambda: tune("marimba", "A5", 0.1)),
    ("time_up", -20, lambda: tune("accordion", "A4+C5 A4+C5 F4+A4", 0.14, 0.12, 120)),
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
    *((f"dustin_hop_{i + 1}", -26, partial(hop, height, 140 + 300 * i)) for i, height in enumerate((240, 214, 270))),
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
        -22.8,
        lambda: mix(*((0.03 * i, (0.3 + 0.03 * i) * clap()) for i in range(18)), 0.4 * whoosh(0.6, 700, 4200, 145)),
    ),
    (
        "registra_hush",
        -19.7,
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
        -17.7,
        lambda: mix(
            bandpass(noise(2.9, 150), 350, 2600) * np.linspace(0.4, 1, int(2.9 * 44100)) * held(2.9, 0.15, 0.2),
            0.5 * highpass(motor(70, 120, 2.9, 151), 200) * held(2.9, 0.15, 0.2),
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
    (
        "quackuum_sneeze",
        -20,
        lambda: mix(squawk(700, 300, 0.14), 0.8 * thud(170, 0.16, 156, 2600), spray(0.25, 157, 1800)),
    ),
    # The Star Dome
    *((f"crescenzo_gulp_{i + 1}", -27, partial(gulp, size)) for i, size in enumerate((520, 455, 600))),
    ("crescenzo_rush", -21, lambda: mix(rubber(180, 420, 0.5), 0.8 * whoosh(0.5, 250, 2200, 160))),
    ("rolf_snap", -23, lambda: mix(rubber(300, 900, 0.12), (0.1, clap()), (0.1, 0.5 * phrase(marimba, "C5", 0.1)))),
    (
        "ring_blow",
        -21.6,
        lambda: mix(
            phrase(bottle, "F4", 0.3, 0.25),
            0.7 * phrase(glass, "C6+F6", 0.1),
            0.4 * whoosh(0.4, 400, 2600, 161),
        ),
    ),
    (
        "squint_aim",
        -25.5,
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
    ("squint_search", -21, lambda: hum(150, 175, 2.0, 164, 3800)),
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
