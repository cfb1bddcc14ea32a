"""The pieces: an easy swing for the menus, a race for the run, a march for the boss, a gallop for rides. Each theme begins
with the notes of its first chord."""

from dataclasses import replace

from score import Piece, Section

# Menu: F major, with a borrowed minor chord in the middle part

_menu_bass = [(0, 1.4, "root"), (1.5, 0.45, "fifth"), (2, 1.4, "root"), (3.5, 0.45, "lead")]
_menu_chords = ("keys", [(0, 0.9), (1.5, 0.4), (2.5, 0.8)])
_menu_drums = {
    "kick": "7.....4.7.......",
    "brush": "....6.......6..2",
    "hat": "4.2.4.2.4.2.4.2.",
    "cork": "......5......... ..........4...5.",
}
_menu_light = {"hat": "3...3...3...3...", "brush": "....3.......3..."}
_menu_fill = {"bubbles": "........7.......", "brush": "....6...4.4.6.66"}

_menu_theme = """
    - .5 C5 .5 F5 .5 A5 1 G5 .5 F5 1 | D5 1.5 F5 .5 A4 2 |
    - .5 Bb4 .5 D5 .5 G5 1 F5 .5 D5 1 | E5 1.5 G5 .5 C5 2 |
    - .5 C5 .5 E5 .5 A5 1 G5 .5 E5 1 | F5 1.5 A5 .5 D5 2 |
    Bb5 .5 A5 .5 G5 .5 D5 .5 E5 1 G5 .5 E5 .5 |"""
_menu_changes = "F6 | Dm7 | Gm7 | C7 | Am7 | Dm7 | Gm7 C7 |"


def _menu_a(close, melody, **players):
    base = {"bass": _menu_bass, "chords": _menu_chords, "lead": "bottle"}
    return Section(_menu_changes + close, _menu_theme + melody, {**base, **players}, _menu_drums, _menu_fill)


_menu_b = Section(
    "Bbmaj7 | Bbm6 | Am7 | D7 | Gm7 | C7 | F6 Dm7 | Gm7 C7",
    """D5 2.5 F5 .5 Bb5 1 | Db5 2.5 F5 .5 G5 1 | C5 1.5 E5 1.5 G5 1 | F#5 1.5 A5 1.5 C5 1 |
    Bb4 .5 D5 .5 F5 .5 A5 1.5 G5 1 | E5 1.5 G5 .5 Bb5 1.5 A5 .5 |
    A5 .5 G5 .5 F5 .5 C5 .5 D5 .5 F5 .5 A4 1 | Bb4 .5 D5 .5 G5 .5 F5 .5 E5 1 - 1""",
    {"bass": _menu_bass, "chords": ("pad", [(0, 1.9), (2, 1.9)]), "ripple": ("marimba", 0.5), "lead": "reed"},
    _menu_drums,
    _menu_fill,
)
_menu_solo = Section(
    _menu_changes + "F6",
    """F5 .5 A5 .5 C6 .5 A5 .5 D6 .5 C6 .5 A5 .5 F5 .5 | - .5 F5 .5 A5 .5 C6 .5 D6 1 A5 1 |
    G5 .5 Bb5 .5 D6 .5 Bb5 .5 F6 .5 D6 .5 Bb5 .5 G5 .5 | - .5 E5 .5 G5 .5 Bb5 .5 C6 1 G5 1 |
    E6 1.5 C6 .5 A5 1 G5 1 | F6 1.5 D6 .5 A5 1 F5 1 |
    D6 .5 Bb5 .5 G5 .5 D5 .5 E5 .5 G5 .5 Bb5 .5 E6 .5 | F6 1 C6 .5 A5 .5 F5 1 - 1""",
    {"bass": _menu_bass, "chords": _menu_chords, "lead": "marimba"},
    _menu_light,
    _menu_fill,
)

MENU = Piece(
    tempo=108,
    swing=0.1,
    levels={
        "bottle": (0.27, 0.1, 0.35),
        "reed": (0.3, -0.1, 0.3),
        "marimba": (0.55, 0.35, 0.3),
        "glass": (0.2, -0.35, 0.5),
        "keys": (0.1, -0.3, 0.2),
        "pad": (0.075, 0.0, 0.4),
        "bass": (0.42, 0.0, 0.03),
        "kick": (0.7, 0.0, 0.03),
        "brush": (0.85, 0.1, 0.15),
        "hat": (0.85, 0.3, 0.05),
        "cork": (0.85, -0.5, 0.3),
        "bubbles": (0.25, 0.4, 0.4),
    },
    intro=[
        Section(
            "Gm7 | C7 | F6 | Gm7 C7",
            "- 4 | - 4 | - .5 C5 .5 F5 .5 A5 2.5 | - 4",
            {"bass": _menu_bass, "chords": _menu_chords, "lead": "glass"},
            _menu_light,
            _menu_fill,
        )
    ],
    body=[
        _menu_a("F6", "F5 2.5 - 1.5"),
        _menu_a("F6 F7", "F5 1.5 - .5 A5 .5 C6 .5 Eb5 1", octave="glass"),
        _menu_b,
        _menu_a("F6", "F5 2.5 - 1.5", second="bottle", ripple=("marimba", 0.5)),
        _menu_solo,
        _menu_b,
        _menu_a("F6", "F5 2.5 - 1.5", octave="glass", second="reed"),
    ],
)

# Run: D minor, opening to F major in the middle part

_run_bass = [(i / 2, 0.42, "octave" if i % 2 else "root") for i in range(7)] + [(3.5, 0.42, "lead")]
_run_chords = ("keys", [(0.5, 0.3), (1.5, 0.3), (2.5, 0.3), (3.5, 0.3)])
_run_drums = {
    "kick": "9...8...9...8... 9...8...9...8.5.",
    "snare": "....8.......8... ....8.......8..3",
    "hat": "5.3.7.3.5.3.7.3.",
    "open_hat": "..4...4...4...4.",
    "cork": "...........5.... ......4....5..4.",
}
_run_light = {"kick": "8.......8.......", "hat": "5.3.5.3.5.3.5.3.", "cork": "......5.....5..."}
_run_fill = {"snare": "....8...5.5.6788", "tom": "........7..7..7.", "bubbles": "8...............", "riser": "7..............."}
_run_start = {"crash": "8..............."}

_run_theme = """
    D5 .5 F5 .5 A5 1 G5 .5 F5 .5 E5 .5 F5 .5 | D5 1.5 F5 .5 Bb4 1 - 1 |
    C5 .5 F5 .5 A5 1 G5 .5 F5 .5 G5 .5 A5 .5 | G5 1.5 E5 .5 C5 1 - 1 |
    D5 .5 F5 .5 A5 1 G5 .5 F5 .5 E5 .5 F5 .5 | Bb5 1.5 A5 .5 F5 1 D5 1 |"""
_run_open = ("Gm | A7", "G5 .5 A5 .5 Bb5 1 A5 .5 G5 .5 F5 .5 D5 .5 | E5 1.5 C#5 .5 A4 1 - 1")
_run_shut = ("Gm A7 | Dm", "G5 .5 A5 .5 Bb5 .5 G5 .5 E5 .5 G5 .5 C#5 .5 E5 .5 | D5 2 - 2")


def _run_a(close, **players):
    base = {"bass": _run_bass, "chords": _run_chords, "lead": "reed"}
    return Section(
        "Dm | Bb | F | C | Dm | Bb |" + close[0],
        _run_theme + close[1],
        {**base, **players},
        _run_drums,
        _run_fill,
        _run_start,
    )


def _run_b(**players):
    return Section(
        "Bb | C | F | Dm | Gm | C | F | A7",
        """D5 1.5 F5 1.5 Bb5 1 | G5 3 E5 1 | A5 1.5 C6 1.5 F5 1 | F5 3 A5 1 |
        Bb5 1.5 A5 1.5 G5 1 | E5 1.5 G5 1.5 C6 1 | A5 3 F5 1 | E5 2 C#5 1 A4 1""",
        {"bass": _run_bass, "chords": ("pad", [(0, 3.8)]), "ripple": ("marimba", 0.25), "lead": "bottle", **players},
        {**_run_drums, "shaker": "5353535353535353"},
        _run_fill,
        _run_start,
    )


_run_break = Section(
    "Dm | Dm | Gm | Gm | Bb | C | A7 | A7",
    """A5 .5 G5 .5 F5 .5 A5 .5 - 2 | - 2 D5 .5 F5 .5 A5 1 | Bb5 .5 A5 .5 G5 .5 Bb5 .5 - 2 | - 2 D5 .5 G5 .5 Bb5 1 |
    D6 1 Bb5 1 F5 1 D5 1 | E6 1 C6 1 G5 1 E5 1 |
    C#6 .5 A5 .5 E5 .5 A5 .5 C#6 .5 E6 .5 C#6 .5 A5 .5 | G5 .5 E5 .5 C#5 .5 E5 .5 A4 1 - 1""",
    {"bass": [(0, 1.8, "root"), (2, 1.3, "fifth"), (3.5, 0.4, "lead")], "chords": ("pad", [(0, 3.8)]), "lead": "glass"},
    _run_light,
    _run_fill,
)

RUN = Piece(
    tempo=138,
    swing=0,
    air=0.2,
    levels={
        "bottle": (0.32, 0.05, 0.3),
        "reed": (0.36, -0.05, 0.22),
        "marimba": (0.42, 0.4, 0.2),
        "glass": (0.34, -0.3, 0.4),
        "keys": (0.12, -0.35, 0.15),
        "pad": (0.08, 0.0, 0.35),
        "bass": (0.36, 0.0, 0.02),
        "kick": (0.75, 0.0, 0.02),
        "snare": (0.95, 0.05, 0.15),
        "hat": (0.8, 0.3, 0.03),
        "open_hat": (0.5, 0.3, 0.05),
        "cork": (0.9, -0.5, 0.25),
        "tom": (0.36, -0.2, 0.15),
        "crash": (0.2, 0.2, 0.3),
        "shaker": (0.35, -0.4, 0.1),
        "riser": (0.16, 0.0, 0.3),
        "bubbles": (0.25, 0.4, 0.4),
    },
    intro=[
        Section("Dm | Dm | Bb | A7", "", {"bass": _run_bass, "ripple": ("marimba", 0.25)}, _run_light, _run_fill),
    ],
    body=[
        _run_a(_run_open),
        _run_a(_run_shut, octave="glass", ripple=("marimba", 0.25)),
        _run_b(),
        _run_a(_run_open, second="reed"),
        _run_break,
        _run_b(second="bottle", octave="glass"),
        _run_a(_run_shut, second="reed", ripple=("marimba", 0.25)),
    ],
)

# The other laboratories play the same race with their own instruments.
RUN_GARDEN = replace(
    RUN,
    tempo=120,
    swing=0.12,
    cast={"reed": "marimba", "marimba": "glass", "snare": "brush", "hat": "shaker", "open_hat": "-", "tom": "bubbles"},
    levels={
        **RUN.levels,
        "marimba": (0.75, 0.1, 0.3),
        "glass": (0.2, -0.4, 0.45),
        "brush": (1.0, 0.1, 0.2),
        "shaker": (0.6, -0.35, 0.1),
        "keys": (0.16, -0.35, 0.25),
        "kick": (0.6, 0.0, 0.02),
    },
)

# Boss: a pompous march in D minor for a king with a crown cap

_boss_bass = [(0, 0.8, "root"), (1.5, 0.3, "root"), (2, 0.8, "fifth"), (3.5, 0.4, "lead")]
_boss_chords = ("reed", [(1, 0.3), (3, 0.3)])
_boss_drums = {
    "kick": "9.......8.......  9.....5.8.......",
    "snare": "....7...3.3.7.33",
    "tom": "..............4.  ..........4.5.6.",
    "hat": "..4...4...4...4.",
    "cork": "............5...",
}
_boss_boil = {"kick": "8...8...8...8...", "bubbles": "........5....... ................", "hat": "3.3.3.3.3.3.3.3."}
_boss_fill = {"snare": "5.5.6.6.77778899", "tom": "7...7...7...7.7."}

_boss_theme = """
    D4 1 F4 .5 A4 .5 D5 1.5 C#5 .5 | D5 1 A4 .5 F4 .5 D4 2 | G4 1 Bb4 .5 D5 .5 G5 1.5 F#5 .5 | E5 1 C#5 .5 E5 .5 A4 2 |
    D4 1 F4 .5 A4 .5 D5 1.5 C#5 .5 | Bb4 1 D5 .5 F5 .5 Bb5 1.5 A5 .5 |
    G5 .5 D5 .5 Bb4 1 A4 .5 C#5 .5 E5 1 | D5 1.5 A4 .5 D4 1 - 1"""


def _boss_a(**players):
    base = {"bass": _boss_bass, "chords": _boss_chords, "lead": "reed"}
    return Section(
        "Dm | Dm | Gm | A7 | Dm | Bb | Gm A7 | Dm", _boss_theme, {**base, **players}, _boss_drums, _boss_fill
    )


BOSS = Piece(
    tempo=126,
    swing=0,
    levels={
        "bottle": (0.34, 0.1, 0.3),
        "reed": (0.32, -0.05, 0.3),
        "marimba": (0.45, 0.4, 0.25),
        "glass": (0.32, -0.3, 0.45),
        "pad": (0.09, 0.0, 0.4),
        "bass": (0.45, 0.0, 0.03),
        "kick": (0.8, 0.0, 0.05),
        "snare": (0.8, 0.05, 0.25),
        "tom": (0.5, -0.2, 0.25),
        "hat": (0.6, 0.3, 0.05),
        "cork": (0.9, -0.5, 0.3),
        "bubbles": (0.35, 0.4, 0.4),
    },
    intro=[Section("A7 | A7", "", {"bass": _boss_bass, "chords": ("pad", [(0, 3.8)])}, _boss_boil, _boss_fill)],
    body=[
        _boss_a(),
        _boss_a(octave="glass", second="bottle"),
        Section(
            "F | C7 | F | A7 | Bb | F | Gm | A7",
            """A5 1.5 G5 .5 F5 1 C5 1 | Bb4 1 E5 1 G5 2 | A5 1.5 G5 .5 F5 1 A5 1 | G5 1 E5 1 C#5 2 |
            D5 1.5 F5 .5 Bb5 1 D6 1 | C6 1.5 A5 .5 F5 2 | Bb5 1 A5 .5 G5 .5 F5 1 D5 1 | E5 .5 E5 .5 C#5 .5 E5 .5 A5 1 - 1""",
            {"bass": _boss_bass, "chords": _boss_chords, "ripple": ("marimba", 0.5), "lead": "bottle"},
            _boss_drums,
            _boss_fill,
        ),
        Section(
            "Dm | Dm | Gm | Gm | Dm | Dm | Bb | A7",
            """D5 .5 Eb5 .5 D5 .5 C#5 .5 D5 2 | - 4 | G5 .5 Ab5 .5 G5 .5 F#5 .5 G5 2 | - 4 |
            A5 .5 Bb5 .5 A5 .5 G#5 .5 A5 1 F5 1 | D5 1 F5 1 A5 2 |
            Bb5 .5 A5 .5 F5 .5 D5 .5 Bb5 .5 A5 .5 F5 .5 D5 .5 | C#5 .5 E5 .5 G5 .5 Bb5 .5 A5 1 - 1""",
            {"bass": [(i / 2, 0.4, "root") for i in range(8)], "chords": ("pad", [(0, 3.8)]), "lead": "marimba"},
            _boss_boil,
            _boss_fill,
        ),
        _boss_a(second="reed", octave="glass"),
    ],
)

# Rides: a gallop in F major. They are short, so the theme comes at once.

_ride_bass = [(beat, 0.45, "fifth" if beat % 2 else "root") for beat in range(4)]
_ride_chords = ("reed", [(beat + 0.5, 0.22) for beat in range(4)])
_ride_drums = {
    "kick": "9...7...9...7...",
    "snare": "..6...6...6...66",
    "hat": "4.6.4.6.4.6.4.6.",
    "cork": "..............7. ......5.......7.",
}
_ride_fill = {"snare": "6.666.666.667788", "tom": "........6...7.8."}
_ride_theme = """
    C6 .5 A5 .5 F5 .5 A5 .5 C6 1 F6 1 | Bb5 .5 G5 .5 E5 .5 G5 .5 Bb5 1 E6 1 |
    D6 .5 C6 .5 Bb5 .5 A5 .5 G5 .5 Bb5 .5 E5 .5 G5 .5 | A5 .5 F5 .5 C5 .5 F5 .5 A5 1 - 1 |
    C6 .5 A5 .5 F5 .5 A5 .5 C6 1 F6 1 | D6 .5 Bb5 .5 F5 .5 Bb5 .5 D6 1 F6 1 |
    E6 .5 C6 .5 G5 .5 Bb5 .5 D6 .5 Bb5 .5 G5 .5 E5 .5 | F5 1 C6 1 F5 1 - 1"""


def _ride_a(**players):
    base = {"bass": _ride_bass, "chords": _ride_chords, "lead": "marimba", "second": "reed"}
    return Section("F | C7 | C7 | F | F | Bb | C7 | F", _ride_theme, {**base, **players}, _ride_drums, _ride_fill)


RIDE = Piece(
    tempo=172,
    swing=0,
    levels={
        "bottle": (0.34, 0.05, 0.25),
        "reed": (0.2, -0.2, 0.2),
        "marimba": (0.6, 0.2, 0.2),
        "glass": (0.34, -0.3, 0.35),
        "bass": (0.42, 0.0, 0.02),
        "kick": (0.75, 0.0, 0.02),
        "snare": (0.6, 0.05, 0.15),
        "tom": (0.4, -0.2, 0.15),
        "hat": (0.7, 0.3, 0.03),
        "cork": (0.9, -0.5, 0.25),
    },
    intro=[
        Section(
            "C7",
            "C5 .5 D5 .5 E5 .5 F5 .5 G5 .5 A5 .5 Bb5 .5 B5 .5",
            {"bass": _ride_bass, "lead": "marimba"},
            {"snare": "4.5.5.6.6.7.7788"},
        )
    ],
    body=[
        _ride_a(octave="glass"),
        Section(
            "Dm | A7 | Dm | G7 | Bb | F | G7 | C7",
            """F5 1.5 E5 .5 D5 1 A5 1 | G5 1.5 E5 .5 C#5 2 | F5 .5 G5 .5 A5 .5 F5 .5 D6 1 A5 1 | B5 1.5 A5 .5 G5 2 |
            D6 1 Bb5 1 F5 1 D5 1 | C6 1 A5 1 F5 1 C5 1 | B4 .5 D5 .5 F5 .5 G5 .5 B5 .5 G5 .5 F5 .5 D5 .5 |
            C5 .5 E5 .5 G5 .5 Bb5 .5 C6 1 - 1""",
            {"bass": _ride_bass, "chords": _ride_chords, "ripple": ("marimba", 0.5), "lead": "bottle"},
            _ride_drums,
            _ride_fill,
        ),
    ],
)
