"""The rides as they are exhibited in the hall: on a stage, a little more than one unit high."""
import math

from mesh import Mesh, ball, box, disc, lathe, quad

BODY, BODY_DARK, PANE, TRIM, SOLE = "#8fb4c4", "#6c93a8", "#cfe3d6", "#d5dcc0", "#c08f74"


def make_boots(x=0.16):
    return box(-x, 0.09, 0.04, 0.2, 0.18, 0.32, SOLE) + box(x, 0.09, 0.04, 0.2, 0.18, 0.32, SOLE)


def make_cooler():
    box_part = box(0, 0.5, 0, 0.66, 0.6, 0.5, BODY) + box(0, 0.5, 0.26, 0.36, 0.28, 0.02, TRIM)
    dome = lathe([(0.3, 0.8, PANE), (0.3, 1.1, PANE), (0.24, 1.27, PANE), (0.1, 1.36, PANE), (0, 1.37, PANE)], 14)
    return make_boots() + box_part + dome


def make_topsy():
    legs = make_boots()
    for x in (-0.14, 0.14):
        legs += box(x, 0.28, 0, 0.13, 0.24, 0.13, BODY_DARK)
    upside_down = Mesh((tuple((x, 1.44 - y, z) for x, y, z in reversed(corners)), colour)
                       for corners, colour in legs.triangles)
    window = disc(0, 0.72, 0.425, 0.28, TRIM) + disc(0, 0.72, 0.43, 0.21, PANE)
    return legs + upside_down + ball(0, 0.72, 0, 0.84, 0.8, BODY) + window


def make_wheel():
    """A ring with the teeth of a crown cap"""
    wheel, steps, sides, radius, tube = Mesh(), 32, 10, 0.52, 0.09

    def point(i, j):
        around, across = 2 * math.pi * i / steps, 2 * math.pi * j / sides
        distance = radius + tube * math.cos(across)
        return distance * math.sin(around), 0.7 + distance * math.cos(around), 1.3 * tube * math.sin(across)
    for i in range(steps):
        for j in range(sides):
            colour = TRIM if j in (2, 3) else BODY
            wheel += quad(point(i, j), point(i, j + 1), point(i + 1, j + 1), point(i + 1, j), colour)
    for i in range(14):
        angle = 2 * math.pi * i / 14
        wheel += ball(0.64 * math.sin(angle), 0.7 + 0.64 * math.cos(angle), 0, 0.15, 0.15, BODY, 8, 6)
    return wheel


def make_hatch():
    shell = lathe([(0, 0.2, TRIM), (0.22, 0.24, TRIM), (0.38, 0.42, TRIM), (0.42, 0.66, TRIM),
                   (0.39, 0.72, BODY_DARK), (0, 0.7, BODY_DARK)], 12)
    neck = box(0.3, 0.95, 0, 0.12, 0.6, 0.12, BODY)
    outline = [(0, 1.16), (0.14, 1.22), (0.16, 1.34), (0.08, 1.46), (0, 1.5)]
    head = lathe([(radius, height, BODY) for radius, height in outline], 10).moved(x=0.3)
    beak = box(0.5, 1.3, 0, 0.14, 0.06, 0.08, SOLE)
    return make_boots(0.14) + shell + neck + head + disc(0.3, 1.33, 0.165, 0.05, PANE) + beak


def on_stage(ride):
    stage = lathe([(0.5, 0, BODY_DARK), (0.56, 0.03, BODY_DARK), (0.5, 0.2, TRIM), (0, 0.2, TRIM)], 20)
    return stage + ride.moved(y=0.2, scale=0.85)


RIDES = {"cooler": on_stage(make_cooler()), "topsy": on_stage(make_topsy()), "wheel": on_stage(make_wheel()),
         "hatch": on_stage(make_hatch())}
