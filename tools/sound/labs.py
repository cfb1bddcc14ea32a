"""The music of runs: each laboratory has a band of its own."""

from score import Piece, Section, Theme, bass, comp, lead, pad, ripple, second
from themes import (
    ARCHIVE,
    CATALOGUE,
    CLIMB,
    CONVEYOR,
    DOME,
    DREAM,
    GARDEN,
    GARDEN_OPEN,
    LEAVES,
    MEMORIES,
    ORBIT,
    RACE,
    RACE_OPEN,
    STARS,
    TELMO,
    UNDERGROWTH,
)

# The Bottling Hall: brass over rattling belts

_hall = [
    bass("finger_bass", "r-r-8-r-r-r-8-l- r-r-8-r-5-5-3-l-"),
    comp("muted_guitar", "..x...x...x...x."),
    comp("organ", "..x-..x-..x-..x-"),
]
_belts = {
    "kick": "9...8...9...8... 9...8...9...8.5.",
    "snare": "....8.......8... ....8.......8..3",
    "hat": "5.3.7.3.5.3.7.3.",
    "open_hat": "..4...4...4...4.",
    "cork": "...........5.... ......4....5..4.",
    "tambourine": "....5.......5...",
}
_belts_light = {
    "kick": "8.......8.......",
    "stick": "....6..5....6...",
    "hat": "5.3.5.3.5.3.5.3.",
    "cork": "......6..6..6...",
}
_belts_fill = {
    "snare": "....8...5.5.6788",
    "tom": "........7..7....",
    "low_tom": "..............7.",
    "bubbles": "8...............",
}


def _in_hall(theme, *parts, drums=_belts, band=_hall, force=(1, 1)):
    return Section(theme, [*parts, *band], drums, _belts_fill, {"crash": "7..............."}, force)


HALL = Piece(
    tempo=138,
    kit=8,
    echo={"bottle": 0.2, "alto_sax": 0.15},
    intro=[_in_hall(Theme("Dm | Dm | Bb | A7"), ripple("marimba", "x.xxx.xxx.xxx.xx"), drums=_belts_light)],
    body=[
        _in_hall(RACE_OPEN, lead("trumpet")),
        _in_hall(RACE, lead("trumpet"), second("alto_sax"), ripple("marimba", "x.xxx.xxx.xxx.xx")),
        _in_hall(CLIMB, lead("alto_sax"), pad("strings"), ripple("marimba")),
        _in_hall(RACE_OPEN, lead("accordion"), second("trombone")),
        _in_hall(
            CONVEYOR,
            lead("marimba"),
            lead("glass", 0, 0.6, "counter"),
            pad("organ"),
            drums=_belts_light,
            band=[bass("finger_bass", "r-------5-----l-"), comp("muted_guitar", "..x..x....x..x..")],
            force=(0.8, 1.1),
        ),
        _in_hall(CLIMB, lead("trumpet"), second("trombone"), pad("strings"), ripple("marimba")),
        _in_hall(TELMO, lead("bottle"), second("alto_sax"), ripple("glockenspiel", "x...x...x...x...")),
        _in_hall(RACE_OPEN, lead("alto_sax"), second("trombone"), ripple("marimba", "x.xxx.xxx.xxx.xx")),
        _in_hall(RACE, lead("trumpet"), second("trombone"), lead("accordion", 0, 0.7, "counter"), pad("strings")),
    ],
)

# The Glass Garden: the plants dance

_garden = [
    bass("upright_bass", "r-----5-5-----5- r-----5-5---3-l-"),
    comp("nylon_guitar", "x--x--x...x--x.. ..x--x..x--x..x."),
]
_congas = {
    "kick": "7.....5.7.....5.",
    "stick": "6..6..6...6..6.. ....6..6..6.....",
    "shaker": "5353535353535353",
    "conga": "....6.......6.55",
    "low_conga": "......6...6.....",
    "bubbles": "................ ........4.......",
}
_congas_light = {"shaker": "5353535353535353", "triangle": "..4.......4.....", "low_conga": "6.....6.....6..."}
_congas_full = {**_congas, "agogo": "6..5..6...5.6...", "snare": "....6.......6..."}
_congas_fill = {"timbale": "....6.6.7.7.8.88", "conga": "6.6.............", "bubbles": "8..............."}


def _in_garden(theme, *parts, drums=_congas, force=(1, 1)):
    return Section(theme, [*parts, *_garden], drums, _congas_fill, {"splash": "6..............."}, force)


GLASS_GARDEN = Piece(
    tempo=124,
    echo={"flute": 0.2, "steel_drum": 0.15, "bottle": 0.2},
    intro=[_in_garden(Theme("F6 | F6 | Gm7 | C7"), ripple("kalimba", "x.xx.xx.x.xx.xx."), drums=_congas_light)],
    body=[
        _in_garden(GARDEN_OPEN, lead("marimba", 0, 0.95)),
        _in_garden(GARDEN, lead("steel_drum"), second("marimba"), drums=_congas_full),
        _in_garden(LEAVES, lead("flute"), pad("strings"), ripple("kalimba", "x.x.x.x.x.x.x.x.")),
        _in_garden(GARDEN, lead("muted_trumpet"), second("trombone"), drums=_congas_full),
        _in_garden(
            UNDERGROWTH, lead("clarinet"), pad("organ"), ripple("marimba", "x..x..x...x..x.."), force=(0.85, 1.05)
        ),
        _in_garden(TELMO, lead("steel_drum"), second("flute")),
        _in_garden(LEAVES, lead("bottle"), second("clarinet"), pad("strings"), drums=_congas_light, force=(0.8, 1.1)),
        _in_garden(
            GARDEN, lead("steel_drum"), second("muted_trumpet"), lead("flute", 0, 0.6, "counter"), drums=_congas_full
        ),
    ],
)

# The Specimen Archive: whoever runs here does it on tiptoe

_archive = [
    bass("pizzicato", "r...5...r...5.l.", 1),
    bass("bassoon", "r.......5.....l.", 1, 0.7),
    comp("harpsichord", "....x..x....x... ....x..x..x.x..."),
]
_stamps = {
    "kick": "8.......8..5....",
    "stick": "....7.......7..4",
    "castanets": "..4.4...4.4...44",
    "woodblock": "5...........5... ......5...5.....",
    "hat": "4.3.4.3.4.3.4.3.",
    "cork": ".............6..",
}
_stamps_light = {"woodblock": "6.....5...5.....", "castanets": "....4.......4.44", "triangle": "4..............."}
_stamps_full = {**_stamps, "snare": "....7.......7..3", "kick": "8.....6.8..5...."}
_stamps_fill = {"snare": "....6...5.5.6677", "castanets": "6.666.6.........", "low_woodblock": "..........7...7."}


def _in_archive(theme, *parts, drums=_stamps, force=(1, 1)):
    return Section(theme, [*parts, *_archive], drums, _stamps_fill, {"splash": "5..............."}, force)


SPECIMEN_ARCHIVE = Piece(
    tempo=126,
    echo={"clarinet": 0.1, "celesta": 0.2},
    intro=[_in_archive(Theme("Dm | A7"), ripple("celesta", "x...x...x...x..."), drums=_stamps_light)],
    body=[
        _in_archive(ARCHIVE, lead("clarinet")),
        _in_archive(ARCHIVE, lead("xylophone"), second("clarinet"), drums=_stamps_full),
        _in_archive(MEMORIES, lead("oboe"), pad("strings"), ripple("celesta", "x.x.x.x.x.x.x.x.")),
        _in_archive(CATALOGUE, lead("harpsichord"), second("pizzicato"), drums=_stamps_full),
        _in_archive(TELMO, lead("bassoon"), lead("celesta", 0, 0.7, "counter"), drums=_stamps_light),
        _in_archive(ARCHIVE, lead("muted_trumpet"), second("clarinet"), pad("tremolo"), drums=_stamps_full),
        _in_archive(
            MEMORIES, lead("strings"), second("horn"), ripple("harpsichord", "x.x.x.x.x.x.x.x."), force=(0.85, 1.1)
        ),
        _in_archive(CATALOGUE, lead("clarinet"), second("xylophone"), pad("strings"), drums=_stamps_full),
    ],
)

# The Star Dome: one dances more lightly up here

_dome = [
    bass("synth_bass", "r-8-r-8-r-8-r-8- r-8-r-8-r-8-5-l-"),
    comp("clavinet", "..x...x..x..x..."),
    pad("synth_strings"),
]
_disco = {
    "kick": "9...9...9...9...",
    "snare": "....8.......8... ....8.......8..4",
    "claps": "....6.......6...",
    "hat": "5.3.5.3.5.3.5.35",
    "open_hat": "..6...6...6...6.",
}
_disco_light = {"hat": "5.3.5.3.5.3.5.3.", "kick": "7.......7......."}
_disco_fill = {"snare": "8...8...8.8.8888", "tom": "......7..7......", "bubbles": "8..............."}


def _in_dome(theme, *parts, drums=_disco, force=(1, 1)):
    return Section(theme, [*parts, *_dome], drums, _disco_fill, {"crash": "7..............."}, force)


STAR_DOME = Piece(
    tempo=124,
    kit=24,
    echo={"theremin": 0.25, "vibraphone": 0.3, "square": 0.2, "celesta": 0.25},
    intro=[_in_dome(Theme("Dm7 | Dm7 | Bbmaj7 | A7"), ripple("square"), drums=_disco_light, force=(0.7, 1))],
    body=[
        _in_dome(DOME, lead("theremin"), ripple("square")),
        _in_dome(ORBIT, lead("brass"), ripple("celesta", "x.x.x.x.x.x.x.x.")),
        _in_dome(DOME, lead("strings"), lead("theremin", 0, 0.7, "counter"), ripple("square")),
        _in_dome(STARS, lead("vibraphone"), pad("choir"), drums=_disco_light, force=(0.85, 1.05)),
        _in_dome(ORBIT, lead("saw"), second("brass"), ripple("square")),
        _in_dome(DREAM, lead("alto_sax"), ripple("vibraphone", "x.x.x.x.x.x.x.x.")),
        _in_dome(DOME, lead("trumpet"), second("strings"), ripple("square")),
        _in_dome(TELMO, lead("theremin"), second("vibraphone"), ripple("celesta", "x.x.x.x.x.x.x.x.")),
    ],
)
