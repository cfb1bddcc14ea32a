#!/usr/bin/env python3
"""Writes the bottling hall that is seen through the window of the main menu.

    tools/models/make_laboratory.py [content/art/3d]

A unit is 100 units of the interface. The window's pane is the plane z = 0 around (0, 0), with a radius of 1.22.
"""
import math
import os
import sys

from mesh import GltfWriter, Mesh, box, lathe, quad, write_animation, write_meshes

WALL, FAR, MIDDLE, NEAR = "#4a8194", "#3b7389", "#33687e", "#1f4a62"
FLOOR, EDGE, DUSK, INK = "#173a52", "#4b8a9a", "#a3ad99", "#173a52"
GLASS, GLASS_DARK, LABEL, CAP = "#62a3b0", "#4f8fa0", "#93bcb8", "#a3ad99"
METAL, METAL_DARK, EYE = "#8f9fc0", "#66769c", "#dfe3d0"
GROUND = -1.9

FOLDER = sys.argv[1] if len(sys.argv) > 1 else os.path.join(os.path.dirname(__file__), "../../content/art/3d")


def make_arch(x, z, width, height, low, colour):
    """A window with a round top"""
    middle, radius = low + height - width / 2, width / 2
    arc = [(x + radius * math.cos(a * math.pi / 8), middle + radius * math.sin(a * math.pi / 8), z) for a in range(9)]
    mesh = quad((x - radius, low, z), (x + radius, low, z), (x + radius, middle, z), (x - radius, middle, z), colour)
    return mesh + Mesh((((x, middle, z), arc[i], arc[i + 1]), colour) for i in range(8))


def make_tank(radius, height):
    return lathe([(radius, 0, FAR), (radius, height * 0.3, EDGE), (radius, height * 0.36, FAR),
                  (radius, height * 0.8, FAR), (radius * 0.55, height * 0.95, MIDDLE),
                  (radius * 0.3, height, MIDDLE), (radius * 0.3, height * 1.4, MIDDLE)], 14)


def make_bottle():
    body = lathe([(0, 0, GLASS_DARK), (0.13, 0, GLASS_DARK), (0.15, 0.03, GLASS), (0.15, 0.1, LABEL), (0.15, 0.24, GLASS),
                  (0.15, 0.3, GLASS), (0.06, 0.42, GLASS), (0.055, 0.5, CAP), (0.075, 0.5, CAP), (0.075, 0.56, CAP),
                  (0, 0.56, CAP)], 12)
    return body, body.outline(0.014, NEAR)


def make_way(depth=-2.5, steps=400):
    """The bottles' way, in equal steps: over the head of whoever stands before the window, and out of sight"""
    points = [(x, 1.3 - 0.1 * x ** 2 - 0.075 * x ** 4, depth) for x in (5.0 * i / steps - 2.5 for i in range(steps + 1))]
    lengths = [0]
    for former, point in zip(points, points[1:]):
        lengths.append(lengths[-1] + math.dist(former, point))
    return [points[next(i for i, length in enumerate(lengths) if length >= lengths[-1] * step / 100 - 1e-6)]
            for step in range(101)]


WAY = make_way()


def rail(share):
    return WAY[round(share * 100)]


def make_hall():
    hall = quad((-9, -4, -10), (9, -4, -10), (9, 7, -10), (-9, 7, -10), WALL)
    for x in (-4.4, -1.45, 1.5, 4.45):
        hall += make_arch(x, -9.95, 1.9, 4.6, -0.6, EDGE) + make_arch(x, -9.9, 1.6, 4.3, -0.45, DUSK)
        hall += box(x, 1.2, -9.85, 0.1, 3.4, 0.05, EDGE) + box(x, 1.6, -9.85, 1.6, 0.1, 0.05, EDGE)
    hall += quad((-9, GROUND, 0), (9, GROUND, 0), (9, GROUND, -10), (-9, GROUND, -10), MIDDLE)
    for z in (-3, -5, -7, -9):
        hall += quad((-9, GROUND + 0.01, z), (9, GROUND + 0.01, z), (9, GROUND + 0.01, z - 0.12),
                     (-9, GROUND + 0.01, z - 0.12), NEAR)
    hall += box(0, 3.6, -6, 18, 0.22, 0.22, MIDDLE) + box(0, -1.3, -5.2, 18, 0.14, 0.7, NEAR)
    for x in range(-6, 7, 2):
        hall += box(x, -1.6, -5.2, 0.1, 0.6, 0.5, NEAR)
    return hall


def make_rail():
    """A belt that follows the bottles' way"""
    belt, steps = Mesh(), 50
    for i in range(steps):
        (x0, y0, z), (x1, y1, _) = rail(i / steps), rail((i + 1) / steps)
        front, back = z + 0.22, z - 0.22
        top = MIDDLE if i % 2 else FAR
        belt += quad((x0, y0, front), (x1, y1, front), (x1, y1, back), (x0, y0, back), top)
        belt += quad((x0, y0 - 0.1, front), (x1, y1 - 0.1, front), (x1, y1, front), (x0, y0, front), NEAR)
        belt += quad((x0, y0 - 0.1, back), (x1, y1 - 0.1, back), (x1, y1 - 0.1, front), (x0, y0 - 0.1, front), FLOOR)
    return belt


def write_path(name, node_name, seconds, place, steps=40, is_camera=False):
    """A node that goes along a way, over and over"""
    file = GltfWriter()
    # The lens shows 1.25 to each side of the pane's middle, from 4 before it.
    node = file.camera(node_name, 2 * math.atan(1.25 / 4), 0.5, 30) if is_camera else file.node(node_name)
    file.animation(name, node, [seconds * i / steps for i in range(steps + 1)], [place(i / steps) for i in range(steps + 1)])
    file.write(f"{FOLDER}/{name}")


def write_robot():
    bones = [("body", "-sceneroot-", (0, 0.5, 0)), ("head", "body", (0, 0.95, 0)),
             ("leg_left", "-sceneroot-", (0.12, 0.4, 0)), ("leg_right", "-sceneroot-", (-0.12, 0.4, 0))]
    body = lathe([(0, 0.36, METAL_DARK), (0.2, 0.36, METAL), (0.26, 0.6, METAL), (0.2, 0.92, METAL_DARK), (0, 0.96, METAL)], 10)
    head = (box(0, 1.16, 0, 0.46, 0.34, 0.36, METAL) + box(-0.1, 1.18, 0.19, 0.1, 0.12, 0.02, EYE)
            + box(0.1, 1.18, 0.19, 0.1, 0.12, 0.02, EYE) + box(0, 1.42, 0, 0.04, 0.2, 0.04, METAL_DARK))
    meshes = []
    for name, mesh in (("body", body), ("head", head),
                       ("leg_left", box(0.12, 0.2, 0.03, 0.13, 0.4, 0.2, METAL_DARK)),
                       ("leg_right", box(-0.12, 0.2, 0.03, 0.13, 0.4, 0.2, METAL_DARK))):
        meshes += [(name, mesh, True, name), (f"{name}_ink", mesh.outline(0.022, INK), False, name)]
    write_meshes(f"{FOLDER}/robot.mesh", meshes, bones)

    frames = []
    for i in range(48):
        turn = 2 * math.pi * i / 48
        hop = (0, 0.04 * abs(math.sin(turn)), 0)
        frames.append([(0.04 * math.sin(2 * turn), hop), (-0.05 * math.sin(2 * turn), (0, 0, 0)),
                       (0.5 * math.sin(turn), (0, 0, 0)), (-0.5 * math.sin(turn), (0, 0, 0))])
    write_animation(f"{FOLDER}/robot.anim", bones, frames)

    ways = GltfWriter()
    for name, x, z, kind, following in (("door", -4.5, -4.0, "spawn", "left"), ("left", -1.9, -3.6, "stop", "door;belt"),
                                        ("belt", 0, -4.2, "normal", "left;right"), ("right", 1.9, -3.6, "rest", "belt;gate"),
                                        ("gate", 4.5, -4.0, "stop", "right")):
        ways.node(name, translation=[x, GROUND, z], extras={"node_type": kind, "nodes": following})
    ways.write(f"{FOLDER}/robot_path")


os.makedirs(FOLDER, exist_ok=True)
room = GltfWriter()
room.mesh("hall", make_hall(), is_lit=False)
room.mesh("rail", make_rail(), is_lit=False)
for name, x, z, radius, height in (("tank_left", -2.9, -7, 0.8, 2.7), ("tank_right", 2.7, -6.5, 0.75, 2.9)):
    # It wobbles when somebody touches it.
    tank = room.mesh(name, make_tank(radius, height), is_lit=False, translation=[x, GROUND, z],
                     extras={"on_press": name, "radius": 2.2})
    room.animation(f"{name}_wobbles", tank, [0, 0.08, 0.2, 0.32, 0.5],
                   [(1, 1, 1), (1.1, 0.88, 1.1), (0.94, 1.07, 0.94), (1.03, 0.97, 1.03), (1, 1, 1)], path="scale",
                   play_mode="one_shot", play_add_on=name)
room.write(f"{FOLDER}/hall")
bottle, ink = make_bottle()
write_meshes(f"{FOLDER}/bottle.binmodel", [("bottle", bottle, True, None), ("ink", ink, False, None)])
write_robot()
write_path("belt_path", "carrier", 30, rail, steps=100)
write_path("camera_path", "camera", 16, lambda s: (0.22 * math.sin(2 * math.pi * s), 0.08 * math.sin(4 * math.pi * s), 4),
           is_camera=True)
