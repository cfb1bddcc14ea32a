#!/usr/bin/env python3
"""Writes the bottling hall that is seen through the window of the main menu.

    tools/models/make_laboratory.py [content/art/3d]

A unit is 100 units of the interface. The window's pane is the plane z = 0 around (0, 0), with a radius of 1.22. The
hero stands in front of it, so only the parts above him and beside his legs are visible.
"""
import math
import os
import sys

from mesh import GltfWriter, Mesh, ball, box, disc, lathe, quad, write_animation, write_meshes
from rides import RIDES

WALL_TOP, WALL, FAR, MIDDLE, NEAR = "#3a7288", "#74b0ac", "#559399", "#47848f", "#2f6378"
FLOOR, FLOOR_FAR = "#5d9ca1", "#84bbb2"
EDGE, SHINE, TANK, LAMP = "#7fb5ae", "#93c6bd", "#4a8895", "#ffe9b0"
GLASS, GLASS_DARK, LIQUID, LABEL, CAP = "#8fc7c6", "#6fadb3", "#5aa0ad", "#d5dcc0", "#c08f74"
METAL, METAL_DARK, EYE, INK = "#b4cfcb", "#86aab0", "#fff1c9", "#24506a"
GROUND = -1.75

FOLDER = sys.argv[1] if len(sys.argv) > 1 else os.path.join(os.path.dirname(__file__), "../../content/art/3d")


# The room

def make_window_wall(z, left, right, low, top, holes):
    """A wall with arches: (middle, width, lower edge, upper edge) of each, from the left"""
    def shade(y):
        """Mist lies on the ground."""
        share = min(max((y - GROUND) / 4.5, 0), 1)
        return "#" + "".join(f"{round(int(WALL[i:i + 2], 16) * (1 - share) + int(WALL_TOP[i:i + 2], 16) * share):02x}"
                             for i in (1, 3, 5))

    def piece(x0, x1, y0, y1):
        return quad((x0, y0, z), (x1, y0, z), (x1, y1, z), (x0, y1, z), (shade(y0), shade(y0), shade(y1), shade(y1)))

    wall, edge = Mesh(), left
    for middle, width, sill, height in holes:
        radius, spring = width / 2, height - width / 2
        wall += piece(edge, middle - radius, low, top) + piece(middle - radius, middle + radius, low, sill)
        arc = [(middle - radius * math.cos(math.pi * i / 14), spring + radius * math.sin(math.pi * i / 14))
               for i in range(15)]
        for (x0, y0), (x1, y1) in zip(arc, arc[1:]):
            wall += quad((x0, y0, z), (x1, y1, z), (x1, top, z), (x0, top, z),
                         (shade(y0), shade(y1), shade(top), shade(top)))
        # Bars, and a sill that catches the light
        wall += box(middle, (sill + height) / 2, z, 0.09, height - sill, 0.1, FAR)
        wall += box(middle, spring - 0.35, z, width, 0.09, 0.1, FAR)
        wall += box(middle, sill, z + 0.1, width + 0.3, 0.14, 0.3, EDGE)
        edge = middle + radius
    return wall + piece(edge, right, low, top)


def make_room():
    room = make_window_wall(-10, -9, 9, GROUND, 7, [(x, 2.1, -0.2, 4.3) for x in (-4.5, -1.5, 1.5, 4.5)])
    room += quad((-9, GROUND, 0), (9, GROUND, 0), (9, GROUND, -10), (-9, GROUND, -10),
                 (FLOOR, FLOOR, FLOOR_FAR, FLOOR_FAR))
    for x in range(-8, 9, 2):
        room += quad((x - 0.03, GROUND + 0.005, 0), (x + 0.03, GROUND + 0.005, 0), (x + 0.03, GROUND + 0.005, -10),
                     (x - 0.03, GROUND + 0.005, -10), FAR)
    room += box(0, 3.75, -7.5, 18, 0.2, 0.2, FAR) + box(0, 3.4, -7.5, 18, 0.1, 0.1, FAR)
    return room


def make_tank(radius, height):
    """A bottle as high as a house, with a stripe of light on it"""
    glass = lathe([(radius, 0, LIQUID), (radius, height * 0.42, SHINE), (radius, height * 0.435, TANK),
                   (radius, height * 0.6, TANK), (radius * 0.8, height * 0.7, TANK),
                   (radius * 0.36, height * 0.82, TANK), (radius * 0.34, height * 0.94, MIDDLE),
                   (radius * 0.42, height * 0.94, MIDDLE), (radius * 0.42, height, MIDDLE), (0, height, MIDDLE)], 24)
    return glass + box(radius * 0.55, height * 0.36, radius * 0.9, radius * 0.13, height * 0.4, 0.02, EDGE)


def make_lamp():
    """It hangs from its pivot, and lights the mist below."""
    outline = [(0.34, -0.2), (0.3, -0.08), (0.16, 0.04), (0.05, 0.08), (0.015, 3)]
    shade = lathe([(radius, height, NEAR) for radius, height in outline], 14)
    return shade + disc(0, -0.21, 0, 0.3, LAMP, is_level=True)


def make_light():
    ground = GROUND - 1.75
    cone = quad((-1.15, ground, 0), (1.15, ground, 0), (0.3, -0.2, 0), (-0.3, -0.2, 0),
                (LAMP + "00", LAMP + "00", LAMP + "58", LAMP + "58"))
    return cone


def make_belt():
    belt = box(0, -1.16, -5, 18, 0.12, 0.6, NEAR) + box(0, -1.09, -4.69, 18, 0.03, 0.02, EDGE)
    for x in range(-7, 8, 2):
        belt += box(x, -1.5, -5, 0.12, 0.6, 0.4, NEAR)
    return belt


def make_bottle(scale=1):
    return lathe([(0, 0, GLASS_DARK), (0.13, 0, GLASS_DARK), (0.15, 0.03, LIQUID), (0.15, 0.1, LABEL),
                  (0.15, 0.24, LIQUID), (0.15, 0.29, GLASS), (0.06, 0.42, GLASS), (0.055, 0.5, CAP), (0.075, 0.5, CAP),
                  (0.075, 0.56, CAP), (0, 0.56, CAP)], 12).moved(scale=scale)


def write_room():
    room = GltfWriter()
    room.mesh("room", make_room(), is_lit=False)
    room.mesh("belt", make_belt(), is_lit=False)
    spacing = 0.8
    row = Mesh()
    for i in range(-9, 10):
        row += make_bottle(0.8).moved(x=i * spacing)
    row = room.mesh("row", row, translation=[0, -1.1, -5])
    room.animation("row", row, [0, 3], translation=[(0, -1.1, -5), (spacing, -1.1, -5)])
    room.mesh("rail", make_rail(), is_lit=False)

    for name, x, z, radius, height in (("tank_left", -3.1, -7.4, 1.05, 4.6), ("tank_right", 2.9, -6.8, 0.95, 4.1)):
        # It wobbles when somebody touches it.
        tank = room.mesh(name, make_tank(radius, height).shaded(0.12), is_lit=False, translation=[x, GROUND, z],
                         extras={"on_press": name, "radius": 2.2})
        room.animation(f"{name}_wobbles", tank, [0, 0.08, 0.2, 0.32, 0.5],
                       {"play_mode": "one_shot", "play_add_on": name},
                       scale=[(1, 1, 1), (1.1, 0.88, 1.1), (0.94, 1.07, 0.94), (1.03, 0.97, 1.03), (1, 1, 1)])
        for i, (place, size, seconds) in enumerate(((-0.45, 0.09, 5.0), (-0.1, 0.06, 3.7), (0.2, 0.11, 6.1))):
            low, high, front = GROUND + 0.1, GROUND + height * 0.4, z + radius + 0.05
            bubble = room.mesh(f"{name}_bubble_{i}", disc(0, 0, 0, size, SHINE), is_lit=False,
                               translation=[x + place * radius, low, front])
            times = [0, 0.15 * seconds, 0.9 * seconds, seconds]
            heights = [low, low + 0.12 * (high - low), high, high]
            room.animation(f"{name}_bubble_{i}", bubble, times, scale=[(0, 0, 0), (1, 1, 1), (1, 1, 1), (0, 0, 0)],
                           translation=[(x + (place + (0.06, -0.04)[step % 2]) * radius, y, front)
                                        for step, y in enumerate(heights)])

    for name, x, y, z, seconds in (("lamp_left", -1.75, 1.75, -4.6, 5.0), ("lamp_right", 1.85, 1.85, -4.9, 5.6)):
        lamp = room.mesh(name, make_lamp(), is_lit=False, translation=[x, y, z])
        light = room.mesh(f"{name}_light", make_light(), is_lit=False, translation=[x, y, z])
        turns = [(0, 0, math.sin(0.02 * math.sin(math.pi * i / 8)), 1) for i in range(17)]
        for node in (lamp, light):
            room.animation(f"{name}_{node}", node, [seconds * i / 16 for i in range(17)], rotation=turns)
    room.node("display_1", translation=[-1.68, GROUND, -4.3])
    room.write(f"{FOLDER}/hall")


# The conveyor belt: bottles hang from a rail that comes from the back, passes above the hero's head and returns.

def rail(share):
    angle = (share * 2 - 1) * 1.75
    return 3.9 * math.sin(angle), 1.78, -8.0 + 6.0 * math.cos(angle)


def make_rail():
    way, steps, width = Mesh(), 48, 0.035
    for i in range(steps):
        (x0, y, z0), (x1, _, z1) = rail(i / steps), rail((i + 1) / steps)
        way += quad((x0, y - width, z0), (x1, y - width, z1), (x1, y + width, z1), (x0, y + width, z0), NEAR)
    return way


def write_goods():
    hook = lathe([(0.012, -0.16, INK), (0.012, 0.02, INK)], 5)
    bottle = make_bottle(1.15).moved(y=-0.8)
    ink = bottle.outline(0.016, INK)
    write_meshes(f"{FOLDER}/bottle.binmodel", [("bottle", bottle, True, None), ("ink", ink, False, None),
                                               ("hook", hook, False, None)])


def write_path(name, node_name, seconds, place, steps=40, is_camera=False, turn=None):
    """A node that follows a path endlessly"""
    file = GltfWriter()
    # From 4 units in front of the pane, the camera sees 1.25 to each side of its centre.
    node = file.camera(node_name, 2 * math.atan(1.25 / 4), 0.5, 30) if is_camera else file.node(node_name)
    shares = [i / steps for i in range(steps + 1)]
    tracks = {"translation": [place(share) for share in shares]}
    if turn:
        tracks["rotation"] = [(0, 0, math.sin(turn(share) / 2), math.cos(turn(share) / 2)) for share in shares]
    file.animation(name, node, [seconds * share for share in shares], **tracks)
    file.write(f"{FOLDER}/{name}")


# The robot

def write_robot():
    bones = [("body", "-sceneroot-", (0, 0.42, 0)), ("head", "body", (0, 0.98, 0)),
             ("arm_left", "body", (0.27, 0.82, 0)), ("arm_right", "body", (-0.27, 0.82, 0)),
             ("leg_left", "-sceneroot-", (0.12, 0.4, 0)), ("leg_right", "-sceneroot-", (-0.12, 0.4, 0))]
    body = ball(0, 0.66, 0, 0.58, 0.66, METAL) + disc(0, 0.64, 0.295, 0.1, LABEL) + disc(0, 0.64, 0.3, 0.06, CAP)
    antenna = box(0, 1.52, 0, 0.03, 0.16, 0.03, INK) + ball(0, 1.63, 0, 0.13, 0.13, CAP, 10)
    head = ball(0, 1.22, 0, 0.68, 0.5, METAL, 20) + antenna
    for x in (-0.13, 0.13):
        head += disc(x, 1.22, 0.335, 0.08, EYE) + disc(x + 0.01, 1.22, 0.34, 0.04, INK)
    arm = lathe([(0, -0.36, METAL_DARK), (0.075, -0.3, METAL_DARK), (0.06, -0.2, METAL), (0.05, 0.02, METAL),
                 (0, 0.04, METAL)], 8)
    leg = lathe([(0, 0, METAL_DARK), (0.1, 0, METAL_DARK), (0.1, 0.07, METAL_DARK), (0.06, 0.13, METAL),
                 (0.06, 0.4, METAL), (0, 0.4, METAL)], 8)
    meshes = []
    for name, mesh in (("body", body), ("head", head),
                       ("arm_left", arm.moved(0.31, 0.82)), ("arm_right", arm.moved(-0.31, 0.82)),
                       ("leg_left", leg.moved(0.12, 0, 0.02)), ("leg_right", leg.moved(-0.12, 0, 0.02))):
        meshes += [(name, mesh, True, name), (f"{name}_ink", mesh.outline(0.022, INK), False, name)]
    write_meshes(f"{FOLDER}/robot.mesh", meshes, bones)

    def ease(share):
        return math.sin(min(max(share, 0), 1) * math.pi / 2)

    still = (0, 0, 0)
    walk, rest = [], []
    for i in range(48):
        turn = 2 * math.pi * i / 48
        swing = 0.55 * math.sin(turn)
        walk.append([((0.05 * math.sin(2 * turn), 0, 0), (0, 0.04 * abs(math.sin(turn)), 0)),
                     ((-0.05 * math.sin(2 * turn), 0, 0.06 * math.sin(turn)), still), ((-swing, 0, 0.12), still),
                     ((swing, 0, -0.12), still), ((swing, 0, 0), still), ((-swing, 0, 0), still)])
    for i in range(180):  # he looks around, and greets
        turn = 2 * math.pi * i / 180
        raised = ease((i - 40) / 20) * ease((150 - i) / 20)
        rest.append([((0, 0, 0), (0, 0.012 * math.sin(2 * turn), 0)),
                     ((0, 0.35 * math.sin(turn), 0.1 * raised), still),
                     ((0, 0, raised * (2.5 + 0.35 * math.sin(8 * turn)) + 0.12), still), ((0, 0, -0.12), still),
                     ((0, 0, 0), still), ((0, 0, 0), still)])
    write_animation(f"{FOLDER}/robot.anim", bones, walk)
    write_animation(f"{FOLDER}/robot_rest.anim", bones, rest)

    ways = GltfWriter()
    for name, x, z, kind, following in (("door", -4.3, -3.7, "spawn", "belt"),
                                        ("belt", 0, -3.7, "normal", "door;right"),
                                        ("right", 1.9, -3.6, "rest", "belt;gate"),
                                        ("gate", 4.3, -3.7, "stop", "right")):
        ways.node(name, translation=[x, GROUND, z], extras={"node_type": kind, "nodes": following})
    ways.write(f"{FOLDER}/robot_path")


os.makedirs(FOLDER, exist_ok=True)
write_room()
write_goods()
write_robot()
for ride_name, ride in RIDES.items():
    write_meshes(f"{FOLDER}/{ride_name}.binmodel", [("ride", ride, True, None),
                                                    ("ink", ride.outline(0.02, INK), False, None)])
write_path("belt_path", "carrier", 36, rail, steps=100, turn=lambda share: 0.09 * math.sin(24 * math.pi * share))
write_path("camera_path", "camera", 16, is_camera=True,
           place=lambda share: (0.22 * math.sin(2 * math.pi * share), 0.08 * math.sin(4 * math.pi * share), 4))
