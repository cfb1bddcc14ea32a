"""The music of bosses. Each brings the tunes of his laboratory with him, and the one for trouble."""

from score import Piece, Section, Theme, bass, comp, lead, pad, ripple, second
from themes import (
    ARCHIVE,
    CATALOGUE,
    CLIMB,
    CROWN,
    DECREE,
    DOME,
    GLARE,
    MARCH,
    ORBIT,
    PEANUTS,
    RACE,
    STAMPEDE,
    TROUBLE,
    UNDERGROWTH,
)

# Belchior, king of the kettles: a march for someone who takes himself seriously

_guard = [
    bass("tuba", "r---..r-5---..l-", 1, 0.95),
    bass("timpani", "r.......5.....5.", 1, 0.9),
    comp("trombone", "....x-......x-..", 50, 65),
    comp("accordion", "....x-......x-.."),
]
_parade = {
    "kick": "9.......8....... 9.....5.8.......",
    "snare": "6..67.6.6.667.66 6..67.6.6.667666",
    "low_tom": "..............6. ..........6.7.7.",
    "hat": "..4...4...4...4.",
    "cork": "............6...",
}
_boil = {
    "kick": "8...8...8...8...",
    "bubbles": "........6....... ................",
    "hat": "4.3.4.3.4.3.4.3.",
    "low_tom": "7..7..7.7..7..7.",
}
_parade_fill = {"snare": "5.5.6.6.77778899", "tom": "7...7...7...7.7."}


def _march(theme, *parts, drums=_parade, band=_guard, force=(1, 1)):
    return Section(theme, [*parts, *band], drums, _parade_fill, {"crash": "9..............."}, force)


_boiling = [bass("tuba", "r-r-r-r-r-r-r-r-", 1), bass("timpani", "r.r.r.r.r.r.r.rr", 1), pad("tremolo")]

BELCHIOR = Piece(
    tempo=126,
    echo={"kettle": 0.15},
    intro=[_march(Theme("A7 | A7"), pad("brass", 53, 70, 0.9), drums=_boil, band=_boiling, force=(0.6, 1.1))],
    body=[
        _march(MARCH, lead("brass"), lead("trombone", 0, 0.9, "second")),
        _march(MARCH, lead("trumpet", 1), lead("trombone", 0, 0.9, "second"), lead("xylophone", 1, 0.6, "ripple")),
        _march(CROWN, lead("horn"), pad("strings"), ripple("xylophone", "x.x.x.x.x.x.x.x.")),
        _march(TROUBLE, lead("kettle"), second("brass"), drums=_boil, band=_boiling, force=(0.8, 1.1)),
        _march(MARCH, lead("accordion", 1), second("horn"), pad("strings")),
        _march(CLIMB, lead("trumpet"), second("trombone"), pad("strings")),
        _march(CROWN, lead("kettle"), second("clarinet"), lead("brass", 0, 0.7, "counter")),
        _march(MARCH, lead("trumpet", 1), lead("brass", 0, 0.95, "second"), lead("strings", 1, 0.8, "counter")),
    ],
)

# Tantrunk: a big band on the drums of the jungle

_herd = [
    bass("upright_bass", "r---5---r---3-l-", 0, 0.95),
    bass("baritone_sax", "r-....r-....r.l.", 1, 0.8),
    comp("piano", "......x-......x.", 53, 72),
]
_jungle = {
    "kick": "9.......9.......",
    "low_tom": "9...6.9.6.9.6... 9...6.9.6.9.6.6.",
    "tom": "..6...........7. ..6.........7.8.",
    "hat": "....6.......6...",
    "cowbell": "................ ............5...",
}
_jungle_swing = {
    "kick": "8...6...8...6...",
    "ride": "6...6.4.6...6.4.",
    "snare": "....7.......7..4",
    "hat": "....5.......5...",
}
_jungle_fill = {"snare": "7.7.7.7.8.8.8888", "low_tom": "9...9...9...9.9.", "tom": "..8...8...8...8."}


def _stampede(theme, *parts, drums=_jungle, force=(1, 1)):
    return Section(theme, [*parts, *_herd], drums, _jungle_fill, {"crash": "9..............."}, force)


_shout = comp("brass", "................ x..x..X-....x.x.", 55, 72, 0.95)

TANTRUNK = Piece(
    tempo=152,
    swing=0.15,
    kit=8,
    intro=[_stampede(Theme("Dm | Dm"), force=(0.8, 1))],
    body=[
        _stampede(STAMPEDE, lead("trombone"), lead("baritone_sax", -1, 0.9, "second"), _shout),
        _stampede(STAMPEDE, lead("trumpet"), second("alto_sax"), _shout),
        _stampede(PEANUTS, lead("trumpet"), second("trombone"), drums=_jungle_swing),
        _stampede(UNDERGROWTH, lead("clarinet"), pad("organ"), force=(0.85, 1.05)),
        _stampede(STAMPEDE, lead("alto_sax"), second("trombone"), _shout),
        _stampede(TROUBLE, lead("muted_trumpet"), second("trombone"), pad("tremolo"), drums=_jungle, force=(0.8, 1.1)),
        _stampede(PEANUTS, lead("brass"), ripple("xylophone", "x.x.x.x.x.x.x.x."), drums=_jungle_swing),
        _stampede(UNDERGROWTH, lead("alto_sax"), second("clarinet"), drums=_jungle_swing),
        _stampede(STAMPEDE, lead("trombone"), second("baritone_sax"), _shout),
        _stampede(
            PEANUTS, lead("trumpet"), second("trombone"), lead("clarinet", 0, 0.7, "counter"), drums=_jungle_swing
        ),
    ],
)

# Registra: order must be, and she keeps it at the organ

_office = [
    bass("bassoon", "r-r-r-r-5-5-5-l-", 1, 0.95),
    bass("finger_bass", "r---r---5---5-l-"),
    bass("timpani", "r...............", 1, 0.9),
    comp("church_organ", "x-------x-------", 50, 67, 0.7),
    comp("strings", "x.x.x.x.x.x.x.x.", 53, 72, 0.75),
]
_clerks = {
    "kick": "9.....7.9.......",
    "snare": "....8.......8..5 ....8..5..5.8.55",
    "castanets": "5.555.555.555.55",
    "woodblock": "....6.......6...",
    "hat": "5.4.5.4.5.4.5.4.",
}
_clerks_light = {"castanets": "5.555.555.555.55", "low_woodblock": "8.....7...7.....", "kick": "8..............."}
_clerks_fill = {"snare": "6.666.667.778899", "low_tom": "9.....9...9...9."}


def _decree(theme, *parts, drums=_clerks, force=(1, 1)):
    return Section(theme, [*parts, *_office], drums, _clerks_fill, {"crash": "8..............."}, force)


REGISTRA = Piece(
    tempo=140,
    kit=16,
    intro=[_decree(Theme("Dm | A7"), ripple("church_organ"), drums=_clerks_light)],
    body=[
        _decree(DECREE, lead("church_organ", 0, 0.95)),
        _decree(DECREE, lead("harpsichord", 0, 1), second("clarinet"), lead("trumpet", 0, 0.7, "counter")),
        _decree(CATALOGUE, lead("strings"), second("bassoon"), ripple("harpsichord")),
        _decree(ARCHIVE, lead("trumpet"), second("trombone")),
        _decree(TROUBLE, lead("xylophone"), second("clarinet"), pad("tremolo"), drums=_clerks_light, force=(0.8, 1.1)),
        _decree(CATALOGUE, lead("harpsichord"), lead("piccolo", 0, 0.7, "counter")),
        _decree(DECREE, lead("brass"), second("horn"), ripple("harpsichord")),
        _decree(ARCHIVE, lead("church_organ"), second("clarinet")),
        _decree(DECREE, lead("trumpet"), second("brass"), lead("church_organ", 0, 0.8, "counter")),
    ],
)

# Squint: a cold light that turns towards you

_beam = [
    bass("synth_bass", "r-r-r-r-r-r-r-r- r-r-r-r-r-r-8-l-", 0, 0.95),
    comp("strings", "x.x.xx.x.x.xx.x.", 53, 70, 0.75),
    ripple("square", "xxxxxxxxxxxxxxxx", 62, 80),
]
_alarm = {
    "kick": "9...9...9...9... 9...9...9..69...",
    "snare": "....9.......9... ....9.......9..5",
    "hat": "5555555555555555",
    "open_hat": "..6...6...6...6.",
    "low_tom": "..............7.",
}
_alarm_light = {"kick": "8.......8..8....", "hat": "5.5.5.5.5.5.5.55", "claps": "............7..."}
_alarm_fill = {"snare": "8.8.8.8.88888899", "low_tom": "8...8...8...8...", "tom": "..8...8...8...8."}


def _glare(theme, *parts, drums=_alarm, force=(1, 1)):
    return Section(theme, [*parts, *_beam], drums, _alarm_fill, {"crash": "8..............."}, force)


SQUINT = Piece(
    tempo=138,
    kit=24,
    echo={"theremin": 0.25, "celesta": 0.25},
    intro=[_glare(Theme("Dm | Bbm"), pad("choir"), drums=_alarm_light, force=(0.7, 1.1))],
    body=[
        _glare(GLARE, lead("theremin"), pad("choir")),
        _glare(GLARE, lead("brass"), second("horn")),
        _glare(ORBIT, lead("saw"), second("trumpet")),
        _glare(
            TROUBLE,
            lead("celesta", 1),
            lead("theremin", 0, 0.8, "second"),
            pad("tremolo"),
            drums=_alarm_light,
            force=(0.8, 1.1),
        ),
        _glare(DOME, lead("trumpet"), second("trombone")),
        _glare(GLARE, lead("strings", 0, 0.95), second("horn"), lead("theremin", 0, 0.7, "counter")),
        _glare(ORBIT, lead("brass"), second("trombone")),
        _glare(RACE, lead("trumpet"), second("alto_sax")),
        _glare(DOME, lead("theremin"), second("strings"), lead("brass", 0, 0.7, "counter")),
    ],
)
