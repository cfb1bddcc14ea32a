"""The melodies, most of them heard in several pieces. Nearly all begin by climbing the first chord and stepping down
again: that is Telmo taking off. All stay in F major and D minor, the keys that the effects are tuned to."""

from score import Theme

# Telmo, as the menus know him

_TELMO = """
    - .5 C5 .5 F5 .5 A5 1 G5 .5 F5 1 | D5 1.5 F5 .5 A4 2 |
    - .5 Bb4 .5 D5 .5 G5 1 F5 .5 D5 1 | E5 1.5 G5 .5 C5 2 |
    - .5 C5 .5 E5 .5 A5 1 G5 .5 E5 1 | F5 1.5 A5 .5 D5 2 |
    Bb5 .5 A5 .5 G5 .5 D5 .5 E5 1 G5 .5 E5 .5 |"""
TELMO = Theme("F6 | Dm7 | Gm7 | C7 | Am7 | Dm7 | Gm7 C7 | F6", _TELMO + "F5 2.5 - 1.5")
TELMO_OPEN = Theme("F6 | Dm7 | Gm7 | C7 | Am7 | Dm7 | Gm7 C7 | F6 F7", _TELMO + "F5 1.5 - .5 A5 .5 C6 .5 Eb5 1")
DREAM = Theme(
    "Bbmaj7 | Bbm6 | Am7 | D7 | Gm7 | C7 | F6 Dm7 | Gm7 C7",
    """D5 2.5 F5 .5 Bb5 1 | Db5 2.5 F5 .5 G5 1 | C5 1.5 E5 1.5 G5 1 | F#5 1.5 A5 1.5 C5 1 |
    Bb4 .5 D5 .5 F5 .5 A5 1.5 G5 1 | E5 1.5 G5 .5 Bb5 1.5 A5 .5 |
    A5 .5 G5 .5 F5 .5 C5 .5 D5 .5 F5 .5 A4 1 | Bb4 .5 D5 .5 G5 .5 F5 .5 E5 1 - 1""",
)
STROLL = Theme(
    "F6 | Dm7 | Gm7 | C7 | Am7 | Dm7 | Gm7 C7 | F6",
    """F5 .5 A5 .5 C6 .5 A5 .5 D6 .5 C6 .5 A5 .5 F5 .5 | - .5 F5 .5 A5 .5 C6 .5 D6 1 A5 1 |
    G5 .5 Bb5 .5 D6 .5 Bb5 .5 F6 .5 D6 .5 Bb5 .5 G5 .5 | - .5 E5 .5 G5 .5 Bb5 .5 C6 1 G5 1 |
    E6 1.5 C6 .5 A5 1 G5 1 | F6 1.5 D6 .5 A5 1 F5 1 |
    D6 .5 Bb5 .5 G5 .5 D5 .5 E5 .5 G5 .5 Bb5 .5 E6 .5 | F6 1 C6 .5 A5 .5 F5 1 - 1""",
)

# The race through the Bottling Hall

_RACE = """
    D5 .5 F5 .5 A5 1 G5 .5 F5 .5 E5 .5 F5 .5 | D5 1.5 F5 .5 Bb4 1 - 1 |
    C5 .5 F5 .5 A5 1 G5 .5 F5 .5 G5 .5 A5 .5 | G5 1.5 E5 .5 C5 1 - 1 |
    D5 .5 F5 .5 A5 1 G5 .5 F5 .5 E5 .5 F5 .5 | Bb5 1.5 A5 .5 F5 1 D5 1 |"""
RACE_OPEN = Theme(
    "Dm | Bb | F | C | Dm | Bb | Gm | A7",
    _RACE + "G5 .5 A5 .5 Bb5 1 A5 .5 G5 .5 F5 .5 D5 .5 | E5 1.5 C#5 .5 A4 1 - 1",
)
RACE = Theme(
    "Dm | Bb | F | C | Dm | Bb | Gm A7 | Dm",
    _RACE + "G5 .5 A5 .5 Bb5 .5 G5 .5 E5 .5 G5 .5 C#5 .5 E5 .5 | D5 2 - 2",
)
CLIMB = Theme(
    "Bb | C | F | Dm | Gm | C | F | A7",
    """D5 1.5 F5 1.5 Bb5 1 | G5 3 E5 1 | A5 1.5 C6 1.5 F5 1 | F5 3 A5 1 |
    Bb5 1.5 A5 1.5 G5 1 | E5 1.5 G5 1.5 C6 1 | A5 3 F5 1 | E5 2 C#5 1 A4 1""",
)
CONVEYOR = Theme(
    "Dm | Dm | Gm | Gm | Bb | C | A7 | A7",
    """A5' .5 G5' .5 F5' .5 A5 .5 - 2 | - 2 D5' .5 F5' .5 A5 1 | Bb5' .5 A5' .5 G5' .5 Bb5 .5 - 2 |
    - 2 D5' .5 G5' .5 Bb5 1 |
    D6 1 Bb5 1 F5 1 D5 1 | E6 1 C6 1 G5 1 E5 1 |
    C#6 .5 A5 .5 E5 .5 A5 .5 C#6 .5 E6 .5 C#6 .5 A5 .5 | G5 .5 E5 .5 C#5 .5 E5 .5 A4 1 - 1""",
)

# The Glass Garden, where it is warm

_GARDEN = """
    C5 .5 F5 1 A5 .5 - .5 A5 .5 G5 .5 F5 .5 | A5 1.5 C6 1.5 - 1 |
    Bb5 .5 A5 1 G5 .5 - .5 G5 .5 F5 .5 D5 .5 | E5 1.5 G5 1.5 - 1 |
    D5 .5 G5 1 Bb5 .5 - .5 Bb5 .5 A5 .5 G5 .5 | E5 1.5 Bb5 1.5 - .5 G5 .5 |"""
GARDEN_OPEN = Theme(
    "F6 | F6 | Gm7 | C7 | Gm7 | C7 | F6 | C7", _GARDEN + "A5 .5 G5 .5 F5 .5 D5 .5 C5 1 F5 1 | G5 1 E5 .5 C5 .5 - 2"
)
GARDEN = Theme(
    "F6 | F6 | Gm7 | C7 | Gm7 | C7 | F6 C7 | F6",
    _GARDEN + "A5 .5 G5 .5 F5 .5 D5 .5 E5 .5 G5 .5 Bb5 .5 G5 .5 | F5 1 C5 1 F5' 1 - 1",
)
LEAVES = Theme(
    "Bbmaj7 | Bbm6 | Am7 | D7 | Gm7 | C7 | F6 | F6",
    """D6 2.5 C6 .5 A5 1 | Db6 2.5 C6 .5 G5 1 | C6 1.5 A5 .5 E5 2 | F#5 1 A5 1 C6 1 D6 1 |
    Bb5 2.5 A5 .5 G5 1 | E5 1 G5 1 Bb5 1 C6 1 | A5 2.5 G5 .5 F5 1 | C5 2 - 2""",
)
UNDERGROWTH = Theme(
    "Dm7 | G7 | Dm7 | G7 | Bbmaj7 | C7 | A7 | A7",
    """D5 .5 F5 .5 G5 .5 A5 1 G5 .5 F5 .5 D5 .5 | B4 1.5 D5 .5 F5 1 - 1 |
    A5 .5 C6 .5 D6 .5 C6 1 A5 .5 G5 .5 F5 .5 | G5 1.5 F5 .5 D5 1 - 1 |
    F5 .5 A5 .5 D6 1.5 C6 .5 A5 1 | G5 .5 Bb5 .5 E6 1.5 D6 .5 C6 1 |
    C#6 1.5 A5 .5 G5 1 E5 1 | A5 1 E5 1 C#5 1 - 1""",
)

# The Specimen Archive, on tiptoe

ARCHIVE = Theme(
    "Dm | A7 | A7 | Dm | Gm | Dm | A7 | Dm",
    """D5' .5 E5' .5 F5' .5 A5' .5 D6 1 A5' .5 F5' .5 | G5 1.5 E5' .5 C#5 1 - 1 |
    E5' .5 F5' .5 G5' .5 Bb5' .5 E6 1 C#6' .5 G5' .5 | A5 1.5 F5' .5 D5 1 - 1 |
    Bb5' .5 A5' .5 Bb5' .5 D6' .5 G5 1 - .5 G5' .5 | A5' .5 G#5' .5 A5' .5 D6' .5 F5 1 - .5 F5' .5 |
    G5 .5 F5 .5 E5 .5 D5 .5 C#5 .5 E5 .5 A5 .5 G5 .5 | F5' 1 A5' 1 D5' 1 - 1""",
)
MEMORIES = Theme(
    "F | C7 | C7 | F | Bb | F | Gm A7 | Dm",
    """A5 2 G5 .5 F5 .5 C5 1 | E5 2 D5 .5 E5 .5 G5 1 | Bb5 2 A5 .5 G5 .5 E5 1 | A5 1.5 G5 .5 F5 2 |
    D6 2 C6 .5 Bb5 .5 F5 1 | C6 2 Bb5 .5 A5 .5 F5 1 | Bb5 1 G5 1 C#5 1 E5 1 | D5 3 - 1""",
)
CATALOGUE = Theme(
    "Dm | Gm | C7 | F | Bb | Em7b5 | A7 | Dm",
    """F5 .5 A5 .5 D6 .5 A5 .5 F5 .5 E5 .5 D5 .5 F5 .5 | G5 .5 Bb5 .5 D6 .5 Bb5 .5 G5 .5 F5 .5 D5 .5 G5 .5 |
    E5 .5 G5 .5 C6 .5 G5 .5 E5 .5 D5 .5 C5 .5 E5 .5 | F5 .5 A5 .5 C6 .5 A5 .5 F5 .5 E5 .5 C5 .5 F5 .5 |
    D5 .5 F5 .5 Bb5 .5 F5 .5 D5 .5 C5 .5 Bb4 .5 D5 .5 | E5 .5 G5 .5 Bb5 .5 G5 .5 E5 .5 D5 .5 E5 .5 G5 .5 |
    A5 .5 G5 .5 E5 .5 G5 .5 C#5 .5 E5 .5 G5 .5 A5 .5 | F5 1 D5 1 D5' 1 - 1""",
)

# The Star Dome, with nothing below

DOME = Theme(
    "Dm7 | Bbmaj7 | C | Am7 | Dm7 | Bbmaj7 | Gm7 | A7",
    """A5 2.5 D6 1.5 | C6 1 Bb5 1 A5 1.5 F5 .5 | G5 2.5 C6 1.5 | E6 1 D6 .5 C6 .5 A5 2 |
    A5 2.5 F6 1.5 | E6 .5 D6 1.5 A5 1 Bb5 1 | Bb5 2 D6 1 F6 1 | E6 2 C#6 1 A5 1""",
)
ORBIT = Theme(
    "Dm | Dm | F | F | Gm | Gm | Bb | C",
    """D5' .5 D5' .5 F5' .5 D5' .5 G5' .5 F5' .5 D5' .5 C5' .5 | D5 1 A4 1 - 2 |
    F5' .5 F5' .5 A5' .5 F5' .5 Bb5' .5 A5' .5 F5' .5 E5' .5 | F5 1 C5 1 - 2 |
    G5' .5 G5' .5 Bb5' .5 G5' .5 C6' .5 Bb5' .5 G5' .5 F5' .5 | G5 1 D5 1 - 2 |
    Bb5 .5 D6 .5 F6 1 D6 1 Bb5 1 | C6 .5 E6 .5 G6 1 E6 1 C6 1""",
)
STARS = Theme(
    "Bbmaj7 | Bbmaj7 | Am7 | Am7 | Gm7 | Gm7 | A7 | A7",
    """- 1 D5 .5 F5 .5 A5 2 | - 1 A5 .5 G5 .5 F5 1 D5 1 | - 1 C5 .5 E5 .5 A5 2 | - 1 C6 .5 A5 .5 G5 1 E5 1 |
    - 1 D5 .5 G5 .5 Bb5 2 | - 1 D6 .5 Bb5 .5 A5 1 G5 1 | C#5 .5 E5 .5 G5 .5 A5 .5 C#6 2 | E6 1 C#6 1 A5 1 G5 1""",
)

# The bosses. Trouble turns around its first note by half steps.

MARCH = Theme(
    "Dm | Dm | Gm | A7 | Dm | Bb | Gm A7 | Dm",
    """D4 1 F4 .5 A4 .5 D5 1.5 C#5 .5 | D5 1 A4 .5 F4 .5 D4 2 | G4 1 Bb4 .5 D5 .5 G5 1.5 F#5 .5 |
    E5 1 C#5 .5 E5 .5 A4 2 |
    D4 1 F4 .5 A4 .5 D5 1.5 C#5 .5 | Bb4 1 D5 .5 F5 .5 Bb5 1.5 A5 .5 |
    G5 .5 D5 .5 Bb4 1 A4 .5 C#5 .5 E5 1 | D5 1.5 A4 .5 D4 1 - 1""",
)
CROWN = Theme(
    "F | C7 | F | A7 | Bb | F | Gm | A7",
    """A5 1.5 G5 .5 F5 1 C5 1 | Bb4 1 E5 1 G5 2 | A5 1.5 G5 .5 F5 1 A5 1 | G5 1 E5 1 C#5 2 |
    D5 1.5 F5 .5 Bb5 1 D6 1 | C6 1.5 A5 .5 F5 2 | Bb5 1 A5 .5 G5 .5 F5 1 D5 1 | E5' .5 E5' .5 C#5 .5 E5 .5 A5 1 - 1""",
)
TROUBLE = Theme(
    "Dm | Dm | Gm | Gm | Dm | Dm | Bb | A7",
    """D5 .5 Eb5 .5 D5 .5 C#5 .5 D5 2 | - 4 | G5 .5 Ab5 .5 G5 .5 F#5 .5 G5 2 | - 4 |
    A5 .5 Bb5 .5 A5 .5 G#5 .5 A5 1 F5 1 | D5 1 F5 1 A5 2 |
    Bb5 .5 A5 .5 F5 .5 D5 .5 Bb5 .5 A5 .5 F5 .5 D5 .5 | C#5 .5 E5 .5 G5 .5 Bb5 .5 A5 1 - 1""",
)
STAMPEDE = Theme(
    "Dm | Dm | Dm | Dm | Gm | Gm | Dm | A7",
    """D5 1 F5' .5 G5 .5 Ab5 .5 G5 .5 F5' .5 D5 .5 | - 4 | D5 1 F5' .5 G5 .5 A5 1 C6' .5 A5 .5 | - 4 |
    G5 1 Bb5' .5 C6 .5 Db6 .5 C6 .5 Bb5' .5 G5 .5 | - 4 | A5 .5 G5 .5 F5 .5 D5 .5 F5 1 D5' .5 C5 .5 |
    E5 1 - .5 C#5' .5 A4' 1 - 1""",
)
PEANUTS = Theme(
    "Bb | Bb | Dm | Dm | Gm | Gm | A7 | A7",
    """D6' .5 D6' .5 - .5 D6' .5 C6 .5 Bb5 .5 F5' 1 | - 1 F5' .5 Bb5' .5 D6 2 |
    D6' .5 D6' .5 - .5 D6' .5 C6 .5 A5 .5 F5' 1 |
    - 1 F5' .5 A5' .5 D6 2 | Bb5' .5 Bb5' .5 - .5 Bb5' .5 A5 .5 G5 .5 D5' 1 | - 1 D5' .5 G5' .5 Bb5 2 |
    A5 .5 C#6 .5 E6 1 C#6 .5 A5 .5 G5 .5 E5 .5 | A5 3 - 1""",
)
DECREE = Theme(
    "Dm | Gm | C7 | F | Gm | Dm | E7 | A7",
    """D5 .25 C#5 .25 D5 1.5 - .5 A5 .5 G5 .5 F5 .5 | G5 .25 F#5 .25 G5 1.5 - .5 Bb5 .5 A5 .5 G5 .5 |
    E5 .5 G5 .5 Bb5 .5 C6 .5 Bb5 .5 A5 .5 G5 .5 E5 .5 | F5 .5 A5 .5 C6 .5 F6 .5 C6 1 A5 1 |
    Bb5 .5 D6 .5 G5 .5 Bb5 .5 D5 .5 G5 .5 Bb4 .5 D5 .5 | A5 .5 D6 .5 F5 .5 A5 .5 D5 .5 F5 .5 A4 .5 D5 .5 |
    G#5 .5 B5 .5 D6 .5 E6 .5 D6 .5 B5 .5 G#5 .5 E5 .5 | C#6 1 A5 1 E5 1 - 1""",
)
GLARE = Theme(
    "Dm | Bbm | Dm | Bbm | Gm | Dm | Bb | A7",
    """D5 3 A5 1 | Db6 2 Bb5 1 F5 1 | D5 3 A5 1 | Db6 1 F6 1 Db6 1 Bb5 1 |
    D6 2 Bb5 1 G5 1 | A5 2 F5 1 D5 1 | F5 1 Bb5 1 D6 1 F6 1 | E6 2 C#6 2""",
)

# Rides, the arcade, results

GALLOP = Theme(
    "F | C7 | C7 | F | F | Bb | C7 | F",
    """C6 .5 A5 .5 F5 .5 A5 .5 C6 1 F6 1 | Bb5 .5 G5 .5 E5 .5 G5 .5 Bb5 1 E6 1 |
    D6 .5 C6 .5 Bb5 .5 A5 .5 G5 .5 Bb5 .5 E5 .5 G5 .5 | A5 .5 F5 .5 C5 .5 F5 .5 A5 1 - 1 |
    C6 .5 A5 .5 F5 .5 A5 .5 C6 1 F6 1 | D6 .5 Bb5 .5 F5 .5 Bb5 .5 D6 1 F6 1 |
    E6 .5 C6 .5 G5 .5 Bb5 .5 D6 .5 Bb5 .5 G5 .5 E5 .5 | F5 1 C6 1 F5' 1 - 1""",
)
CANYON = Theme(
    "Dm | A7 | Dm | G7 | Bb | F | G7 | C7",
    """F5 1.5 E5 .5 D5 1 A5 1 | G5 1.5 E5 .5 C#5 2 | F5 .5 G5 .5 A5 .5 F5 .5 D6 1 A5 1 | B5 1.5 A5 .5 G5 2 |
    D6 1 Bb5 1 F5 1 D5 1 | C6 1 A5 1 F5 1 C5 1 | B4 .5 D5 .5 F5 .5 G5 .5 B5 .5 G5 .5 F5 .5 D5 .5 |
    C5 .5 E5 .5 G5 .5 Bb5 .5 C6 1 - 1""",
)
PRAIRIE = Theme(
    "F | F | Bb | F | Bb | F | C7 | C7",
    """F5 2 A5 2 | C6 3 A5 1 | D6 2 C6 1 Bb5 1 | A5 3 F5 1 | D6 2 F6 1 D6 1 | C6 2 A5 1 F5 1 | G5 1 A5 1 Bb5 1 A5 1 |
    G5 3 - 1""",
)
RAG = Theme(
    "F | F | C7 | C7 | C7 | C7 | F | C7",
    """A5 .5 C6 1 A5 .5 F5 .5 A5 .5 C6 1 | - .5 F5 .5 A5 .5 C6 1 A5 .5 F5 1 |
    Bb5 .5 C6 1 Bb5 .5 G5 .5 Bb5 .5 C6 1 | - .5 E5 .5 G5 .5 Bb5 1 G5 .5 E5 1 |
    Bb5 .5 D6 1 Bb5 .5 G5 .5 E5 .5 G5 1 | C5 .5 E5 .5 G5 .5 Bb5 1 A5 .5 G5 1 |
    A5 .5 F5 .5 C5 .5 F5 1 A5 .5 C6 1 | Bb5' 1 G5' 1 E5' 1 - 1""",
)
MERRY_GO_ROUND = Theme(
    "Bb | Bbm6 | F | D7 | G7 | C7 | F D7 | Gm7 C7",
    """D6 1.5 Bb5 .5 F5 1 Bb5 1 | Db6 1.5 Bb5 .5 G5 1 Bb5 1 | C6 1.5 A5 .5 F5 1 A5 1 |
    F#5 .5 A5 .5 C6 .5 D6 1 C6 .5 A5 1 |
    B5 1.5 G5 .5 D5 1 F5 1 | E5 .5 G5 .5 Bb5 .5 C6 1 Bb5 .5 G5 1 |
    A5 .5 C6 .5 F5 1 F#5 .5 A5 .5 C6 1 | Bb5 .5 G5 .5 D5 1 E5 1 - 1""",
)
HOME = Theme(
    "Fmaj7 | Dm7 | Gm7 | C7 | Am7 | D7 | Gm7 | C7",
    """C5 .5 F5 .5 A5 1.5 G5 .5 F5 1 | A5 1.5 F5 .5 D5 1 - 1 | Bb4 .5 D5 .5 F5 1.5 G5 .5 A5 1 | G5 1.5 E5 .5 C5 1 - 1 |
    C5 .5 E5 .5 G5 1.5 A5 .5 C6 1 | D6 1.5 C6 .5 F#5 1 - 1 | Bb5 1 A5 .5 G5 .5 D5 1 F5 1 | E5 2 - 2""",
)
