"""The music of menus, results, the arcade and rides, and short pieces that are played once."""

from score import Piece, Section, Theme, bass, comp, counter, lead, pad, ripple, second
from themes import CANYON, DREAM, GALLOP, HOME, MERRY_GO_ROUND, PRAIRIE, RAG, STROLL, TELMO, TELMO_OPEN

# Menus: an easy swing on a warm evening

_lounge = [
    bass("upright_bass", "r-----5-r-----l-"),
    comp("electric_piano", "x---..x...x--..."),
    comp("nylon_guitar", "..x...x...x...x."),
]
_brushes = {
    "kick": "7.....4.7.......",
    "snare": "....5.......5..2 ....5....2..5.2.",
    "ride": "5...5.3.5...5.3.",
    "pedal": "....4.......4...",
    "cork": "......5......... ..........4...5.",
}
_brushes_light = {"ride": "5...4...5...4.3.", "snare": "....3.......3...", "shaker": "3.4.3.4.3.4.3.4."}
_brushes_fill = {"bubbles": "........7.......", "snare": "....5...4.4.5.56", "tom": "............5.6."}


def _menu(theme, *parts, drums=_brushes, force=(1, 1)):
    return Section(theme, [*parts, *_lounge], drums, _brushes_fill, {"splash": "4..............."}, force)


MENU = Piece(
    tempo=108,
    swing=0.12,
    kit=40,
    echo={"bottle": 0.2, "vibraphone": 0.2, "flute": 0.2},
    intro=[_menu(Theme("Gm7 C7", "- 2 C5 .5 E5 .5 G5 .5 Bb5 .5"), lead("vibraphone"), drums=_brushes_light)],
    body=[
        _menu(TELMO, lead("bottle")),
        _menu(TELMO_OPEN, lead("bottle"), second("clarinet"), lead("glockenspiel", 1, 0.4, "ripple")),
        _menu(DREAM, lead("clarinet"), pad("strings"), ripple("marimba", "x.x.x.x.x.x.x.x.")),
        _menu(TELMO, lead("muted_trumpet"), second("trombone"), ripple("vibraphone", "x.x.x.x.x.x.x.x.")),
        _menu(STROLL, lead("vibraphone"), drums=_brushes_light),
        _menu(DREAM, lead("flute"), second("clarinet"), pad("strings"), force=(0.8, 1.1)),
        _menu(TELMO, lead("accordion"), second("clarinet"), lead("glass", 1, 0.5, "ripple"), pad("strings")),
    ],
)

# Results: everyone goes home, humming

_soul = [
    bass("finger_bass", "r--r..5.r-..8.l. r--r..3.5-..8.l."),
    comp("electric_piano", "x-----..x-..x-.."),
    comp("jazz_guitar", "....x.......x..."),
]
_soul_drums = {
    "kick": "8..5....8.5..... 8..5....8.5....4",
    "snare": "....7..2.2..7... ....7..2.2..7..3",
    "hat": "5.3.5.3.5.3.5.35",
    "cork": "..........5..... ......5.......4.",
}
_soul_fill = {"snare": "....7...4.5.6.67", "bubbles": "8..............."}


def _results(theme, *parts):
    return Section(theme, [*parts, *_soul], _soul_drums, _soul_fill, {"crash": "4..............."})


RESULTS = Piece(
    tempo=100,
    swing=0.06,
    kit=8,
    echo={"muted_trumpet": 0.25, "alto_sax": 0.2, "bottle": 0.2},
    body=[
        _results(HOME, lead("bottle"), pad("strings")),
        _results(HOME, lead("alto_sax"), second("trombone"), pad("strings")),
        _results(DREAM, lead("muted_trumpet"), pad("organ"), ripple("vibraphone", "x.x.x.x.x.x.x.x.")),
        _results(TELMO, lead("marimba"), second("clarinet")),
        _results(HOME, lead("vibraphone"), pad("organ")),
        _results(DREAM, lead("flute"), second("clarinet"), pad("strings")),
        _results(TELMO_OPEN, lead("trumpet"), second("alto_sax"), pad("organ")),
    ],
)

# The arcade: a fairground that has had too much soda

_oompah = [
    bass("tuba", "r...5...r...5.l."),
    comp("accordion", "..x...x...x...x."),
    comp("honky_tonk", "....x.......x..."),
]
_fair = {
    "kick": "7.......7.......",
    "snare": "....6.......6..3 ....6....3..6.33",
    "hat": "..5...5...5...5.",
    "woodblock": "......5..5...... ..........5.5...",
    "cork": "..............6.",
}
_fair_light = {"woodblock": "6..6..6...6.6...", "hat": "..5...5...5...5."}
_fair_fill = {"snare": "6.666.666.6678.8", "bubbles": "8...............", "splash": "..............7."}


def _arcade(theme, *parts, drums=_fair):
    return Section(theme, [*parts, *_oompah], drums, _fair_fill, {"splash": "6..............."})


ARCADE = Piece(
    tempo=132,
    swing=0.08,
    echo={"kettle": 0.15, "xylophone": 0.1},
    intro=[_arcade(Theme("C7"), ripple("xylophone", "x.x.x.x.x.x.x.x."))],
    body=[
        _arcade(RAG, lead("honky_tonk", 0, 0.95)),
        _arcade(RAG, lead("clarinet"), second("trombone"), lead("xylophone", 1, 0.5, "ripple")),
        _arcade(MERRY_GO_ROUND, lead("kettle"), pad("organ"), ripple("glockenspiel", "x...x...x...x...")),
        _arcade(TELMO, lead("xylophone"), second("accordion")),
        _arcade(RAG, lead("trumpet"), second("clarinet")),
        _arcade(STROLL, lead("honky_tonk"), drums=_fair_light),
        _arcade(MERRY_GO_ROUND, lead("accordion"), second("clarinet"), lead("glockenspiel", 1, 0.5, "ripple")),
        _arcade(TELMO_OPEN, lead("whistle"), second("banjo"), pad("organ")),
        _arcade(RAG, lead("trumpet"), second("trombone"), lead("xylophone", 1, 0.5, "ripple")),
    ],
)

# Rides: a gallop. They are short, so the theme comes at once.

_riders = [
    bass("upright_bass", "r...5...r...5..."),
    comp("banjo", "..x.x.x...x.x.x."),
    comp("accordion", "..x...x...x...x."),
]
_hooves = {
    "kick": "9...7...9...7...",
    "snare": "..6...6...6...66 ..6...6..56...66",
    "woodblock": "6..66..66..66..6",
    "hat": "....5.......5...",
    "cork": "..............7. ......5.......7.",
}
_hooves_light = {"woodblock": "6..66..66..66..6", "kick": "8.......8......."}
_hooves_fill = {"snare": "6.666.666.667788", "tom": "........6...7.8."}


def _ride(theme, *parts, drums=_hooves):
    return Section(theme, [*parts, *_riders], drums, _hooves_fill, {"crash": "7..............."})


RIDE = Piece(
    tempo=172,
    intro=[
        Section(
            Theme("C7", "C5 .5 D5 .5 E5 .5 F5 .5 G5 .5 A5 .5 Bb5 .5 B5 .5"),
            [lead("xylophone"), lead("trumpet"), *_riders],
            {"snare": "4.5.5.6.6.7.7788"},
        )
    ],
    body=[
        _ride(GALLOP, lead("xylophone"), second("trumpet")),
        _ride(CANYON, lead("trumpet"), second("trombone"), pad("strings")),
        _ride(GALLOP, lead("banjo"), second("clarinet"), lead("piccolo", 0, 0.7, "counter")),
        _ride(PRAIRIE, lead("horn"), lead("strings", 0, 0.8, "second"), ripple("banjo", "x.x.x.x.x.x.x.x.")),
        _ride(GALLOP, lead("trumpet"), second("trombone"), lead("xylophone", 0, 0.6, "counter")),
        _ride(CANYON, lead("whistle"), pad("strings"), drums=_hooves_light),
        _ride(GALLOP, lead("accordion"), second("clarinet")),
        _ride(PRAIRIE, lead("trumpet"), second("horn"), pad("strings"), ripple("xylophone", "x.x.x.x.x.x.x.x.")),
        _ride(CANYON, lead("clarinet"), second("bassoon")),
        _ride(TELMO, lead("banjo"), second("accordion"), lead("piccolo", 0, 0.6, "counter")),
        _ride(GALLOP, lead("trumpet"), second("trombone"), lead("xylophone", 0, 0.6, "counter"), pad("strings")),
    ],
)

# A boss is beaten: Telmo's first notes, as loud as brass can play them

VICTORY = Piece(
    tempo=160,
    tail=1.8,
    ending=[
        Section(
            Theme("F | Bb C", "C5' .5 C5' .25 C5' .25 F5 .75 A5 .25 C6 2 | Bb5 1 A5' .5 Bb5' .5 C6 1 Bb5' .5 C6' .5"),
            [
                lead("trumpet", 0, 1),
                lead("brass", 0, 1, "second"),
                second("trombone", 0, 1),
                comp("horn", "x---x---x-------", 48, 66, 0.9),
                bass("tuba", "r---r-..r-------", 1, 1),
                bass("timpani", "r...r.r.r.rrr.rr", 1, 1),
                counter("glockenspiel", "- 2 F6 .25 A6 .25 C7 .25 A6 .25 F6 .25 A6 .25 C7 .5 | - 4"),
            ],
            {"snare": "8.888...8.889.89", "kick": "9...9...9......."},
            {"snare": "8...8...66778899", "kick": "9.......9......."},
            {"crash": "9..............."},
        ),
        Section(
            Theme("F", "F6 3 - 1"),
            [
                lead("strings", 0, 1),
                comp("trumpet", "X-----------....", 77, 85, 1),
                comp("brass", "X-----------....", 65, 73, 1),
                comp("trombone", "X-----------....", 53, 66, 0.95),
                comp("strings", "X-----------....", 60, 78, 0.95),
                bass("tuba", "r-----------....", 1, 1),
                bass("timpani", "r.rrr...........", 1, 1),
                ripple("glockenspiel", "xxxxxxxx........", 77, 90),
            ],
            {"kick": "9...9...........", "snare": "9...9...........", "crash": "9..............."},
        ),
    ],
)

# The run is over: the same notes from an armchair

FAREWELL = Piece(
    tempo=116,
    swing=0.1,
    kit=40,
    mix={"vibraphone": -6},
    tail=1,
    ending=[
        Section(
            Theme("Bbmaj7 C7 | F6", "A5 .5 F5 .5 D5 .5 F5 .5 E5 .5 G5 1 E5 .5 | F5 2 - 2"),
            [
                lead("clarinet"),
                second("horn"),
                pad("strings"),
                bass("upright_bass", "r-------r------- r-------........"),
                ripple("vibraphone", "................ ..x.x.x.........", 60, 78),
            ],
            {"cork": "................ ........6......."},
        ),
    ],
)
